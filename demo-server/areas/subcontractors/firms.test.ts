/*
 * Checks through the server's own routes that a firm's representative sees just that firm's
 * records, and that the accounts of representatives can be managed without handing out other
 * rights.
 */
import { expect, test } from 'vitest'
import type { Reference } from '../../context.ts'
import type { StoredRecord } from '../../records/store.ts'
import { useServer } from '../../testing/testServer.ts'

const server = useServer()

const firmOf = (record: StoredRecord) => (record.subcontractorRef as Reference | undefined)?._id
const listed = (answer: { data: unknown }) => (answer.data as { list: StoredRecord[] }).list

test('a representative gets the records of their own firm only', async () => {
  // The admin's view serves as the yardstick for what the representative should get.
  const [admin, marek] = [await server.signIn('admin'), await server.signIn('subcontractor')]
  const [own, ...others] = listed(await marek.post('tulan/subcontractor/query', {}))
  expect(others).toEqual([])
  for (const path of [
    'subcontractor-job',
    'subcontractor-employee',
    'subcontractor-machinery',
    'incentive',
  ]) {
    const all = listed(await admin.post(`tulan/${path}/query`, {}))
    // The lists are compared in order, so both users must get their records in the same sequence.
    const wanted = all.filter((record) => firmOf(record) === own!._id).map(({ _id }) => _id)
    // Without this, a path that has no records of the firm would pass with two empty lists.
    expect(wanted.length, path).toBeGreaterThan(0)
    expect(
      listed(await marek.post(`tulan/${path}/query`, {})).map(({ _id }) => _id),
      path,
    ).toEqual(wanted)
    const foreign = all.find((record) => firmOf(record) !== own!._id)!
    // A record of another firm answers as if it didn't exist, rather than as forbidden.
    expect((await marek.get(`tulan/${path}/${foreign._id}`)).status, path).toBe(404)
  }
})

test('whoever manages firms changes their accounts, but not the rights of these', async () => {
  const [admin, doctor] = [await server.signIn('admin'), await server.signIn('doctor')]
  const [firm] = listed(await admin.post('tulan/subcontractor/query', {}))
  const account = { givenName: 'Ece', surname: 'Demir', email: 'ece@firm.example' }
  // Asks for `ADMIN` on purpose: the account created below must come out as a mere representative.
  const sent = { account, relatedContractorRefs: [{ _id: firm!._id }], managingRoles: ['ADMIN'] }
  expect((await doctor.put('tulan/user/subcontractor-user', sent)).status).toBe(403)
  const created = (await admin.put('tulan/user/subcontractor-user', sent)).data as StoredRecord
  expect(created).toMatchObject({
    _class: '.SubcontractorUser',
    managingRoles: ['SUBCONTRACTOR_REPRESENTATIVE'],
  })
  // The same account again is a conflict while the first one exists, so this has to run before the
  // removal.
  expect((await admin.put('tulan/user/subcontractor-user', sent)).status).toBe(409)
  const report = 'tulan/subcontractor/excel-report/subcontractor-users'
  const sheet = await admin.post(report, { entityQuery: { ids: [firm!._id] } })
  expect([sheet.status, sheet.headers.get('Content-Type')]).toEqual([200, expect.stringContaining('sheet')])
  expect((await admin.delete(`tulan/user/subcontractor-user/${created._id}`)).status).toBe(200)
})
