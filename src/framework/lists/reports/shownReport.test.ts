/*
 * Passes a report with department points and some list rows to `shownReport` and compares the
 * names of the points that come back.
 */
import { expect, test } from 'vitest'
import { shownReport } from './shownReport'

test('departments of one name say whose they are, as the rows tell it', () => {
  const point = (name: string, id: string) => ({ name, value: { value: 1 }, query: { departmentIds: [id] } })
  const row = (id: string, company: string) => ({ departmentRef: { _id: id }, companyRef: { name: company } })
  const value = [point('Depo', 'd1'), point('Depo', 'd2'), point('Depo', 'unknown'), point('Boya', 'd3')]
  const report = { aggregates: [{ name: 'DEPARTMENT.MULTIPLE_NAME', value: [{ name: 'all', value }] }] }
  // `d1` and `d2` share a name but not a company, `unknown` has no row, and the first two rows
  // have no department.
  const rows = [{}, { departmentRef: null }, row('d1', 'Demir'), row('d2', 'Gemi'), row('d3', 'Gemi')]
  const shown = shownReport(report, rows, false).aggregates![0]!.value[0]!.value
  expect(shown.map(({ name }) => name)).toEqual(['Depo (Demir)', 'Depo (Gemi)', 'Depo', 'Boya'])
})
