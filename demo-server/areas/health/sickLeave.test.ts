import { expect, test } from 'vitest'
import type { StoredRecord } from '../../records/store.ts'
import { useServer } from '../../testing/testServer.ts'

const server = useServer()

test('a leave is found in each period that it reaches into, and can be printed', async () => {
  const client = server.newClient()
  await client.signIn('doctor')
  const find = async (query: object) => {
    const { data } = await client.post('tulan/examinationReport/query', query)
    return (data as { list: StoredRecord[] }).list.map(({ _id }) => _id)
  }
  const { data } = await client.post('tulan/examinationReport/query', {})
  const { _id, beginDate, endDate, createdByRef } = (data as { list: StoredRecord[] }).list.find(
    ({ reportDays }) => Number(reportDays) > 2,
  )!
  const [begin, end] = [Number(beginDate), Number(endDate)]
  expect(await find({ beginAndEndDateFrom: end - 1, beginAndEndDateTo: end + 1 })).toContain(_id)
  expect(await find({ beginAndEndDateFrom: end + 1 })).not.toContain(_id)
  expect(await find({ beginAndEndDateTo: begin - 1 })).not.toContain(_id)
  expect(await find({ createdByRef: [(createdByRef as { _id: string })._id] })).toContain(_id)

  const print = await client.get(`tulan/examinationReport/pdf/${_id}`)
  expect(print.headers.get('Content-Type')).toBe('application/pdf')
  const sheet = await client.post('tulan/healthcare/examination-referral/excel-report', { entityQuery: {} })
  expect(sheet.status).toBe(200)
})

test('a leave that ends before it begins is refused', async () => {
  const client = server.newClient()
  await client.signIn('doctor')
  const made = await client.post('tulan/examinationReport', { beginDate: 864e5 * 9, endDate: 864e5 * 7 })
  expect(made.status).toBe(400)
})
