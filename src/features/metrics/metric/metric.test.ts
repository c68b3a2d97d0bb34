/*
 * Covers the helpers around metrics: the date filter a list opens with, the choice of metrics for
 * saved reports, the key of a month's value, the order of entry, readable formulas, the chooser's
 * items, and the rows and marks of details. They share one small catalogue of four specifications,
 * one of them calculated and one in another category. Real English texts are loaded first, since
 * several expectations compare displayed names.
 */
import { beforeAll, expect, test, vi } from 'vitest'
import { clock } from '@/ui/clock'
import { useRealTexts } from '@/ui/testTexts'
import { detailRows, marksOf } from './detailRows'
import { duplicateKey } from './duplicates'
import type { MetricSpec } from './metric'
import { specsInReports, yearFilter } from './metricFilters'
import { enteredSpecs, readableFormula } from './metricSpecs'
import { isCategory, type SpecItem, specItems, withSpecs } from './specItems'

const spec = (name: string, externalId: number, more: Partial<MetricSpec> = {}): MetricSpec => ({
  _id: name,
  name,
  _class: 'com.halvestor.tulan.model.metric.MetricSpec',
  externalId,
  categoryIds: ['ACCIDENTS'],
  ...more,
})
/**
 * The class name alone makes a specification calculated, so spreading this over the default is
 * enough.
 */
const calculated = { _class: 'com.halvestor.tulan.model.metric.DependentMetricSpec' }
const specs = [
  spec('lost_days', 10),
  spec('total_incident_count', 9),
  spec('total_incident_count_frequency', 11, calculated),
  spec('worked_hours', 2, { categoryIds: ['WORKFORCE'] }),
]
const ids = (list: readonly { _id: string }[]) => list.map(({ _id }) => _id)

// Chooser items are sorted by their displayed names, so the texts affect the expected order as
// well as the wording.
beforeAll(() => useRealTexts('en'))

test.each([
  [
    new Date(2026, 0, 31, 23),
    '1 January 2025 - 31 December 2025',
    { validOnDateFrom: new Date(2025, 0, 1), validOnDateTo: new Date(2025, 11, 31) },
  ],
  [new Date(2026, 1, 1), '1 January 2026 and later', { validOnDateFrom: new Date(2026, 0, 1) }],
])('the list opens with the year that has figures: %s', (now, name, query) => {
  // The clock is fixed on both sides of the change: late on 31 January still gives the whole of
  // 2025, while 1 February gives 2026 from its first day.
  vi.spyOn(clock, 'now').mockReturnValue(now.getTime())
  const filter = yearFilter()
  expect(filter.name).toBe(name)
  // The filter holds its bounds as ISO texts while the table holds dates. Turning both into JSON
  // makes them comparable, and also makes the order of the keys count.
  expect(JSON.stringify(filter.query)).toBe(JSON.stringify(query))
})

test('a saved report chooses the metrics whose codes its charts name', () => {
  const find = (...names: string[]) => ids(specsInReports(names, specs))
  expect(find('METRIC.NAME.worked_hours', 'METRIC.NAME.lost_days')).toEqual(['worked_hours', 'lost_days'])
  // Codes are found as parts of a name, so the frequency chart also matches
  // 'total_incident_count'. Matches within one name follow the catalogue, and the second chart
  // adds nothing new.
  expect(find('METRIC.NAME.total_incident_count_frequency', 'METRIC.NAME.total_incident_count')).toEqual([
    'total_incident_count',
    'total_incident_count_frequency',
  ])
  expect(find('COMPANY.MULTIPLE_NAME')).toEqual([])
})

test('the month of a value is that of the local time', () => {
  // Both dates are built in local time close to the edge of a month, where a key made from UTC
  // could land in the neighbouring month.
  const key = (date: Date) => duplicateKey({ specRef: { _id: 'lost_days' }, validOnDate: date.getTime() })
  expect(key(new Date(2026, 2, 1, 0, 30))).toBe('lost_days-03-2026')
  expect(key(new Date(2025, 2, 31, 23, 59))).toBe('lost_days-03-2025')
})

test('only entered metrics are offered for entry, in the order of their numbers', () => {
  // The numbers are 2, 9 and 10; compared as plain text, 10 would come first.
  expect(ids(enteredSpecs(specs))).toEqual(['worked_hours', 'total_incident_count', 'lost_days'])
})

test('a formula has whole codes replaced, and names are not searched again', () => {
  const known = [...specs, spec('incidents', 5), spec('employee_count', 6)]
  expect(readableFormula('total_incident_count - lost_days * 1000 / other_code', known)).toBe(
    'Incidents - Lost days * 1000 / other_code',
  )
  // A code is a run of small letters and underscores, so the digit and the capital X end the run
  // and stay beside the replaced name.
  expect(readableFormula('lost_days2 + Xlost_days', known)).toBe('Lost days2 + XLost days')
})

test('categories are offered once, before the metrics, and add only what is missing', () => {
  const items = specItems(specs)
  expect(items.map(({ displayName }) => displayName)).toEqual([
    'Accidents',
    'Workforce',
    'Hours worked',
    'Incidents',
    'Lost days',
    'Total incident frequency',
  ])
  const [accidents] = items.filter(isCategory)
  expect(ids(accidents!.dependentMetricSpecs)).toEqual(['total_incident_count_frequency'])
  const chosen = items.filter((item): item is SpecItem => item._id === 'lost_days')
  // 'lost_days' is chosen already and keeps its place; the other two of the category are appended.
  // Adding the same category again changes nothing.
  const all = withSpecs(chosen, accidents!.metricSpecs)
  expect(ids(all)).toEqual(['lost_days', 'total_incident_count', 'total_incident_count_frequency'])
  expect(withSpecs(all, accidents!.metricSpecs)).toEqual(all)
  expect(all[1]).toMatchObject({ type: specs[1]!._class, categories: ['Accidents'] })
})

test('several groups have their totals first, and months follow each other across years', () => {
  // The first value of a group belongs to December 2024 and the second to January 2025, so sorting
  // by the plain text of the month would reverse them.
  const group = (name: string, ...values: number[]) => ({
    name,
    value: values.map((value, index) => ({ name: ['12.2024', '01.2025'][index]!, value: { value } })),
  })
  const rowsOf = (...value: ReturnType<typeof group>[]) =>
    detailRows({ name: 'METRIC.NAME.lost_days', value }, false).map((row) => [row.scope, row.name, row.value])
  expect(rowsOf(group('North', 1, 2))).toEqual([
    ['North', '12.2024', 1],
    ['North', '01.2025', 2],
  ])
  // 0.2 + 0.1 gives 0.30000000000000004 in floating point; sums are rounded to ten decimals, hence
  // the exact 0.3.
  expect(rowsOf(group('South', 3, 0.2), group('North', 1, 0.1))).toEqual([
    ['Total', '12.2024', 4],
    ['Total', '01.2025', 0.3],
    ['North', '12.2024', 1],
    ['North', '01.2025', 0.1],
    ['South', '12.2024', 3],
    ['South', '01.2025', 0.2],
  ])
  // Two groups would normally get totals, but rates can't be added up, so only the groups remain,
  // sorted by name.
  const rates = detailRows({ name: 'METRIC.NAME.LTIFR', value: [group('South', 3), group('North', 1)] }, true)
  expect(rates.map(({ scope }) => scope)).toEqual(['North', 'South'])
})

// A value equal to the target is still within it. Both 0 and null get the second mark, as neither
// shows that something was reported.
test.each([
  [12, ['ABOVE']],
  [10, ['WITHIN']],
  [0, ['WITHIN', 'MISSING']],
  [null, ['WITHIN', 'MISSING']],
])('%s beside a target of 10 is marked %s', (value, marks) => expect(marksOf(value, 10)).toEqual(marks))
