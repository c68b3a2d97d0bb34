// @vitest-environment node
import { expect, test } from 'vitest'
import type { EmployeeQuery } from '../../../src/core/employees/employeeQuery.ts'
import { companyId } from '../../seed/companies.ts'
import { providerId } from '../../seed/tenants.ts'
import type { StoredRecord } from '../../records/store.ts'
import { useServer } from '../../testing/testServer.ts'

const server = useServer()

type Employee = StoredRecord & { name: string; age: number; gender: string; occupation: string }
const companyIds = [companyId('metal')]

// Each row pairs a query with a plain predicate that says the same. The predicate filters the
// company's full list, and the server's answer has to equal the result, order included. The rows
// also cover an empty `ids`, which must not exclude everybody, and Turkish letters typed as plain
// ones.
test.each<[EmployeeQuery, (employee: Employee) => boolean]>([
  [{ gender: 'FEMALE', ageAfter: 40 }, ({ gender, age }) => gender === 'FEMALE' && age > 40],
  [{ occupationExactList: ['Kaynakçı'] }, ({ occupation }) => occupation === 'Kaynakçı'],
  [{ occupationLikeList: ['operator'], ids: [] }, ({ occupation }) => /operatörü/i.test(occupation)],
  [{ nameLike: 'isildak' }, ({ name }) => name.includes('Işıldak')],
])('the criteria %j choose exactly the employees that fit', async (query, fits) => {
  const admin = await server.signIn('admin')
  const find = async (wanted: EmployeeQuery) => {
    // `companyIds` comes last, so both the full list and the filtered one stay within the same
    // company.
    const answer = await admin.post('tulan/employee/query', { ...wanted, companyIds })
    return (answer.data as { list: Employee[] }).list
  }
  const all = await find({})
  const fitting = all.filter(fits)
  // Without this, a row that fits nobody would pass by comparing two empty lists.
  expect(fitting).not.toEqual([])
  expect(await find(query)).toEqual(fitting)
})

test('a template becomes one group of the tenant, whose members are counted and told apart', async () => {
  const admin = await server.signIn('admin')
  const template = {
    _id: 'OCC_TMPL_Kaynakçı',
    _class:
      'com.halvestor.tulan.model.employee.group.template.EmployeeOccupationQueryBasedDynamicEmployeeGroupTemplate',
    name: 'Kaynakçı',
    occupation: 'Kaynakçı',
  }
  const address = 'tulan/custom-employee-group'
  const make = (ownerId: string, body: object = template) =>
    admin.post(`${address}/create-or-return-from-template/${ownerId}`, body)
  const { data } = await make(providerId)
  const group = data as StoredRecord
  expect(group).toMatchObject({ name: 'Kaynakçı', fromTemplateRef: { _id: template._id } })
  // Asking again with the same template returns the existing group, not a second one.
  expect((await make(providerId)).data).toEqual(group)
  // An owner other than the signed-in user's own tenant is refused.
  expect((await make('another')).status).toBe(403)
  // This body carries no `_class` and no criterion, so it doesn't count as a template.
  expect((await make(providerId, { _id: 'x', name: 'x' })).status).toBe(400)

  const members = (await admin.post(`${address}/show-group`, [group._id])).data as Employee[]
  expect(members.every(({ occupation }) => occupation === 'Kaynakçı')).toBe(true)
  // The count has to agree with the members actually shown.
  expect((await admin.get(`${address}/count-group/${group._id}`)).data).toBe(members.length)

  // Who leaves a group is remembered.
  await admin.put(address, { ...group, query: { ids: [members[0]!._id] } })
  const log = await admin.post('tulan/employee-group-employee-content-transition-log/query', {
    employeeGroupIds: [group._id],
  })
  const { list } = log.data as { list: StoredRecord[] }
  // The changed query keeps only the first member, so each of the others leaves one entry: five
  // members would give four.
  expect(list).toHaveLength(members.length - 1)
  expect(list[0]).toMatchObject({ transitionType: 'REMOVE' })
})

test('groups show their members only as far as the rights go, and follow a company query', async () => {
  const address = 'tulan/custom-employee-group'
  const safety = await server.signIn('safety')
  const { data } = await safety.post(`${address}/query/with-companyquery`, {
    companyQuery: { ids: companyIds },
  })
  const ids = (data as { list: StoredRecord[] }).list.map(({ _id }) => _id)
  const members = (await safety.post(`${address}/show-group`, ids)).data as Employee[]
  // The next check looks for forbidden fields and would pass on an empty list, so there have to be
  // members.
  expect(members).not.toEqual([])
  // `in` tests for the key itself, so even a field sent as null would fail.
  expect(members.filter((one) => 'bloodType' in one || 'chronicDiseaseRefs' in one)).toEqual([])

  const guard = await server.signIn('security')
  // This user may see neither the members nor the relationships of a group, even with valid ids.
  expect((await guard.post(`${address}/show-group`, ids)).status).toBe(403)
  expect((await guard.get(`${address}/relationships/${ids[0]}`)).status).toBe(403)
  expect((await safety.post('tulan/triggered-event-definition', { name: 'No class' })).status).toBe(400)
})
