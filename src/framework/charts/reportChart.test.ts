/*
 * Feeds small aggregates to reportChart and checks both the drawn values and the records behind
 * them. A numeric point name leads to a chart over days or months, any other to a chart of names,
 * which may be ranked, compared or laid out by month. The points that pointsAt returns then go
 * through drillDownTo or choicesOf, which build the query for a list. The service is started once
 * beforehand, because labels and dates come from it.
 */
import { beforeAll, expect, it } from 'vitest'
import { i18nService } from '@/core/i18n/i18nService'
import { testServer } from '@/core/http/testServer'
import { useRealTexts } from '@/ui/testTexts'
import {
  type Aggregate,
  choicesOf,
  drillDownTo,
  namesakes,
  reportChart,
  type ReportPoint,
} from './reportChart'

beforeAll(async () => {
  testServer()
  await i18nService.start('main')
})

const day = (year: number, month: number, date: number) => new Date(year, month - 1, date).getTime()
/**
 * The query spans one day to its last millisecond, which overPeriod later stretches to the whole
 * period.
 */
const dated = (time: number, value = 1): ReportPoint => ({
  name: time,
  value: { value },
  query: { creationDateFrom: time, creationDateTo: time + 86_399_999 },
})
const aggregate = (...groups: ReportPoint[][]): Aggregate => ({
  name: 'REPORT.GENERAL.CREATIONDATE_COUNT',
  value: groups.map((value, index) => ({ name: `group ${index}`, value })),
})

it('tells a year by its months, each of which leads to all of its days', () => {
  const chart = reportChart(
    aggregate([dated(day(2026, 1, 30)), dated(day(2026, 1, 3), 2), dated(day(2026, 4, 1))]),
  )
  // January 3 to April 1 is 88 days, above the limit of 62, so the unit is the month: 1 + 2 in
  // January, and zeros for the two empty months.
  expect(chart.series[0]!.values).toEqual([3, 0, 0, 1])
  expect(drillDownTo('by day', 'January', chart.pointsAt(0, 0)).query).toEqual({
    creationDateFrom: day(2026, 1, 1),
    creationDateTo: day(2026, 1, 31) + 86_399_999,
  })
})

it('leads to a whole month in which the clock changes', () => {
  // The bounds move by calendar days: from November 3 the start goes back 2 days and the end
  // forward 27. Adding multiples of 24 hours instead would be an hour off after a clock change.
  const chart = reportChart(aggregate([dated(day(2015, 11, 3)), dated(day(2016, 4, 1))]))
  expect(chart.pointsAt(0, 0)[0]!.query).toEqual({
    creationDateFrom: day(2015, 11, 1),
    creationDateTo: day(2015, 12, 1) - 1,
  })
})

it('tells a few weeks by their days, also across the change of the clock', () => {
  const chart = reportChart(aggregate([dated(day(2026, 3, 27)), dated(day(2026, 4, 2))]))
  // Dates 32 and 33 of March roll over to April 1 and 2, and each category is a local midnight.
  expect(chart.categories).toEqual([27, 28, 29, 30, 31, 32, 33].map((date) => day(2026, 3, date)))
  expect(chart.series[0]!.values).toEqual([1, 0, 0, 0, 0, 0, 1])
})

it('names records without a place or date, and leaves them out of the days', async () => {
  await useRealTexts('en')
  const without: ReportPoint = { value: { value: 4 }, query: {} }
  // No name is a number here, so these are charted by name, and the missing one gets the text of
  // UNDEFINED. Equal values keep their order when ranked.
  expect(reportChart(aggregate([without, { ...without, name: 'Office' }])).categories).toEqual([
    'Not specified',
    'Office',
  ])
  // One numeric name is enough for a chart over days. The undated point has no finite day, so its
  // 4 is in neither bar.
  const over = reportChart(aggregate([dated(day(2026, 3, 27)), without, dated(day(2026, 3, 28), 2)]))
  expect(over).toMatchObject({ kind: 'bar', series: [{ values: [1, 2] }] })
})

it('lays compared groups side by side, and ranks a single one', () => {
  const point = (name: string, value: number): ReportPoint => ({ name, value: { value } })
  const compared = reportChart(aggregate([point('a', 1), point('b', 2)], [point('b', 5)]))
  expect(compared).toMatchObject({
    kind: 'bar',
    categories: ['a', 'b'],
    series: [{ values: [1, 2] }, { values: [null, 5] }],
  })
  // A server leaves out an empty list.
  const withNone = { name: 'a', value: [{ name: 'none' }, { name: 'one', value: [point('a', 1)] }] }
  // A group without a list still keeps its series, so that positions match the groups.
  expect(reportChart(withNone).series).toMatchObject([{ values: [null] }, { values: [1] }])
  // And what it has no number for.
  const unknown = aggregate([{ name: 'c' }, point('a', 1), { name: 'b', value: {} }])
  // A missing figure ranks as 0 but is still shown as null, and c stays ahead of b because the
  // sort is stable.
  expect(reportChart(unknown)).toMatchObject({
    categories: ['a', 'c', 'b'],
    series: [{ values: [1, null, null] }],
  })
  const single = reportChart(aggregate([point('a', 1), point('b', 2)]))
  expect(single).toMatchObject({ kind: 'rows', categories: ['b', 'a'] })
  // Index 0 is the row after ranking, not the first point of the input.
  expect(single.pointsAt(0, 0)).toEqual([point('b', 2)])
})

it('tells departments of one name apart', () => {
  const department = (id: string, value: number): ReportPoint => ({
    name: 'Production',
    value: { value },
    query: { departmentIds: [id] },
  })
  const departments = {
    ...aggregate([department('a', 1), department('b', 4), { ...department('c', 2), name: 'Office' }]),
    name: 'DEPARTMENT.MULTIPLE_NAME',
  }
  // Only the two that share a name need their company looked up; Office is left out.
  expect(namesakes(departments)).toEqual({ address: 'department', ids: ['a', 'b'] })
  const companies = new Map([
    ['a', 'Acme'],
    ['b', 'Shipyard'],
  ])
  // Equal names within a group are numbered, as "1 Production" and "2 Production", so they stay
  // two rows. Office has no company in the map and keeps its bare name.
  const chart = reportChart(departments, companies)
  expect(chart).toMatchObject({
    categories: ['Production · Shipyard', 'Office', 'Production · Acme'],
    series: [{ values: [4, 2, 1] }],
  })
  expect(chart.pointsAt(0, 2)).toEqual([department('a', 1)])
  expect(choicesOf(departments.name, chart)).toEqual([
    { name: 'Production · Shipyard', query: { departmentIds: ['b'] } },
    { name: 'Office', query: { departmentIds: ['c'] } },
    { name: 'Production · Acme', query: { departmentIds: ['a'] } },
  ])
})

it('offers nothing to switch to where groups are compared, or records can’t be told apart', () => {
  const [open, other]: ReportPoint[] = [
    { name: 'open', value: { value: 2 }, query: { filter: 'Open' } },
    { name: 'other', value: { value: 1 } },
  ]
  const choices = (...groups: ReportPoint[][]) => choicesOf('STATE', reportChart(aggregate(...groups)))
  // The second point has no query, so nothing could select its records and it is no choice.
  expect(choices([open!, other!])).toEqual([{ name: 'open', query: { filter: 'Open' } }])
  expect(choices([open!], [open!])).toEqual([])
})

it('compares companies month by month, whichever has the first, and also those without a value', () => {
  const month = (name: string): ReportPoint => ({ name, value: { value: 1 } })
  const chart = reportChart(aggregate([month('02.2026'), month('03.2026')], [month('12.2025')]))
  // Months are compared as counts: 12.2025 is 2025 * 12 + 11 = 24311 and 03.2026 is 24314, which
  // makes four places, with 01.2026 filled in.
  expect(chart).toMatchObject({
    kind: 'area',
    categories: ['12.2025', '01.2026', '02.2026', '03.2026'],
    series: [{ values: [null, null, 1, 1] }, { values: [1, null, null, null] }],
  })
  expect(chart.pointsAt(0, 1)).toEqual([])

  // Year 0202 would stretch the axis to 21890 months, far over the limit of 240, so the months are
  // only sorted and no gaps are filled.
  const mistyped = reportChart(aggregate([month('03.2026'), month('01.2026'), month('02.0202')]))
  expect(mistyped.categories).toEqual(['02.0202', '01.2026', '03.2026'])
})

// An empty query on a chart of places asks for records without one, while ids that are present are
// kept. Without a query there is nothing to select by.
it.each([
  ['LOCATION.NAME', {}, { locationIds: ['undefined'] }],
  ['ZONE.TITLE', { zoneIds: ['z'] }, { zoneIds: ['z'] }],
  ['NCR.STATE', undefined, undefined],
])('a value of %s with %o selects %o', (chart, query, selected) => {
  expect(drillDownTo(chart, 'name', [{ name: 'name', value: { value: 1 }, query }]).query).toEqual(selected)
})

it('leads from a country to the records of all its provinces', () => {
  const province = (id: string): ReportPoint => ({
    name: id,
    value: { value: 1 },
    query: { provinceIds: [id] },
  })
  // Lists under the same field are united, whereas a later value would otherwise replace the
  // earlier one.
  const { query } = drillDownTo('REPORT.GENERAL.REGIONS', 'Turkey', [province('tr-06'), province('tr-34')])
  expect(query).toEqual({ provinceIds: ['tr-06', 'tr-34'] })
})
