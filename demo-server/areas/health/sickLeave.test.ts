/*
 * Drives the sick leave endpoints over HTTP as a signed-in doctor. The first test takes a seeded
 * leave and queries around its edges, then prints it and asks for the referral sheet. The second
 * posts new leaves and looks at the status alone.
 */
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
  // The seed writes leaves of 10, 6 or 3 days, so a leave above 2 exists once a Turkish site is
  // seeded.
  const { _id, beginDate, endDate, createdByRef } = (data as { list: StoredRecord[] }).list.find(
    ({ reportDays }) => Number(reportDays) > 2,
  )!
  const [begin, end] = [Number(beginDate), Number(endDate)]
  // This window touches just the end of the leave, so an overlap has to be enough.
  expect(await find({ beginAndEndDateFrom: end - 1, beginAndEndDateTo: end + 1 })).toContain(_id)
  expect(await find({ beginAndEndDateFrom: end + 1 })).not.toContain(_id)
  expect(await find({ beginAndEndDateTo: begin - 1 })).not.toContain(_id)
  expect(await find({ createdByActorIds: [(createdByRef as { _id: string })._id] })).toContain(_id)

  const print = await client.get(`tulan/examinationReport/pdf/${_id}`)
  expect(print.headers.get('Content-Type')).toBe('application/pdf')
  const sheet = await client.post('tulan/healthcare/examination-referral/excel-report', { entityQuery: {} })
  expect(sheet.status).toBe(200)
})

// In the first row the end is twelve hours before the begin, yet both fall on 10 March in
// Istanbul, so it passes. Counted in UTC the end would be 9 March.
test.each([
  ['2026-03-10T12:00+03:00', '2026-03-10T00:00+03:00', 200],
  ['2026-03-10T01:00+03:00', '2026-03-09T00:00+03:00', 400],
])('a leave from %s to %s, by the days of Istanbul: %i', async (begin, end, status) => {
  const client = server.newClient()
  await client.signIn('doctor')
  const dates = { beginDate: Date.parse(begin), endDate: Date.parse(end) }
  const made = await client.post('tulan/examinationReport', dates)
  expect(made.status).toBe(status)
})
