/*
 * Checks both ends of a metric block's values: the query that asks for them and the tables made
 * from the answer. The first cases vary the block, the companies and the enabled modules, and
 * compare the query. The later ones feed the table functions hand-made aggregates, nested as
 * metric, group and month. The targets 5 and 9 of the two metrics come back in the expected rows
 * over time.
 */
import { expect, test } from 'vitest'
import type { ModuleId } from '@/catalog'
import type { Aggregate } from '@/framework/charts/reportChart'
import type { MetricTarget } from '../metricReportSpec'
import { type MetricBlock, metricBlockOf } from './metricBlock'
import { comparisonsFor, valuesQuery } from './valuesQuery'
import { comparedValues, latestValues, type MetricValues, timeTables } from './valueTables'

const container = (kind: string) => `com.halvestor.tulan.company.container.${kind}CompanyContainer`
const cases: MetricTarget = { _id: 'cases', name: 'cases', target: 5 }
const rate: MetricTarget = { _id: 'rate', name: 'rate', target: 9 }

// The result has the order in which the comparisons are declared, and the one that needs no module
// is there even when none is enabled.
test.each<[ModuleId[], string]>([
  [[], 'NO_COMPARISON'],
  [['GLOBAL'], 'NO_COMPARISON COUNTRY CONTINENT'],
  [['MULTICOMPANY', 'GLOBAL'], 'NO_COMPARISON FACILITY PROVINCE COUNTRY CONTINENT'],
])('comparisons with %j', (modules, expected) =>
  expect(comparisonsFor((module) => modules.includes(module)).join(' ')).toBe(expected),
)

/**
 * Restricts nothing, so its id must not reach the query, whereas that of the bucket must.
 */
const everywhere = { _id: 'all', type: container('AllCompanies') }
const bucket = { _id: 'bucket', type: container('CompanyBucket') }
const byCountry = {
  reportConfig: {
    companyContainerClassToUseForComparison: container('LocatedCountryCompanies'),
    comparisonNeeded: true,
  },
}
// The last two values are the parts expected in the query and whether companies play a role in it.
// A container without a type, like `odd`, is left out, and a comparison whose module is off leaves
// the configuration empty.
test.each<
  [string, Partial<MetricBlock>, object[], modules: ModuleId[], expected: object, companyQuery: boolean]
>([
  [
    'of the specification',
    {},
    [everywhere],
    [],
    { entityQuery: { specIds: ['cases'], validOnDateFrom: 1 } },
    false,
  ],
  [
    'of the report, for some companies',
    { timeFrame: 'ONLY_CURRENT_REPORT' },
    [everywhere, bucket, { _id: 'odd' }],
    [],
    {
      entityQuery: { specIds: ['cases'], validOnDateFrom: 5, validOnDateTo: 6 },
      companyQuery: { companyContainerIds: ['bucket'] },
    },
    true,
  ],
  [
    'of all times, by country',
    { timeFrame: 'ALL_TIMES', comparisonType: 'COUNTRY' },
    [everywhere],
    ['GLOBAL'],
    { entityQuery: { specIds: ['cases'] }, companyQuery: {}, ...byCountry },
    true,
  ],
  [
    'without the module for the comparison',
    { comparisonType: 'COUNTRY' },
    [],
    [],
    { reportConfig: {} },
    false,
  ],
])('values %s', (_, data, containers, modules, expected, companyQuery) => {
  // The specification starts at 1 and has no end, the report runs from 5 to 6: the dates in the
  // query show which of the two was used.
  const asked = valuesQuery(
    metricBlockOf({ metricSpecRefs: [cases], ...data }),
    {
      metricReportSpec: { startDate: 1, applicableCompaniesContainerRefs: containers as MetricTarget[] },
      metricReport: { startDate: 5, endDate: 6 },
    },
    (module) => modules.includes(module),
  )
  // Only the parts that a case names are compared, but each of them in full, so a surplus date
  // would fail.
  expect(asked).toEqual({ query: expect.objectContaining(expected), companyQuery })
})

/**
 * The months keep the order in which they are written, which lets a case hand them over unsorted.
 */
const group = (name: string, months: Record<string, number>) => ({
  name,
  value: Object.entries(months).map(([name, value]) => ({ name, value: { value } })),
})
const valuesOf = (...aggregates: Aggregate[]): MetricValues => ({ list: [], report: { aggregates } })
const compared = valuesOf(
  { name: 'METRIC.NAME.rate', value: [group('North', { '01.2026': 4 }), group('South', { '01.2026': 6 })] },
  {
    name: 'METRIC.NAME.cases',
    value: [group('North', { '02.2026': 1, '12.2025': 2 }), group('South', { '12.2025': 3 })],
  },
)

test('a table has the last month of all companies, or each group', () => {
  const alone = valuesOf({
    name: 'METRIC.NAME.cases',
    value: [group('METRIC.NAME.cases', { '01.2026': 7, '12.2025': 9 })],
  })
  // There is neither an aggregate nor a listed value for rate, so its value is undefined, which
  // `toEqual` takes as absent. For cases January 2026 beats December 2025, although '12' sorts
  // after '01' as text, and the month is named because there are two.
  expect(latestValues([rate, cases], alone)).toEqual([
    { metric: rate },
    { metric: cases, value: 7, period: '01.2026' },
  ])
  expect(comparedValues([rate], compared)).toMatchObject([
    { group: 'North', value: 4 },
    { group: 'South', value: 6 },
  ])
})

test('a table over time sums up counts, but no rates, and breaks at the end of a year', () => {
  const { periods, rows } = timeTables([rate, cases], compared, new Set(['rate']))
  // Three periods fit into one table, even across the turn of the year.
  expect(periods).toEqual([['12.2025', '01.2026', '02.2026']])
  const shown = rows.map(({ code, group, values, totals }) => [
    code,
    group,
    values.get('12.2025'),
    totals.get('01.2026'),
  ])
  // In December the 2 of North and the 3 of South make the 5 of all. The first row of rate is a
  // bare heading, because rates aren't added up; its groups have their own 4 and 6 as totals.
  expect(shown).toEqual([
    ['cases', undefined, 5, undefined],
    ['cases', 'North', 2, undefined],
    ['cases', 'South', 3, undefined],
    ['rate', undefined, undefined, undefined],
    ['rate', 'North', undefined, 4],
    ['rate', 'South', undefined, 6],
  ])
  // The heading of rate has no value to compare, hence no target.
  expect(rows.map(({ target }) => target)).toEqual([5, 5, 5, undefined, 9, 9])
  // Index 12 starts over with month 1 and the next year, so the thirteenth is '01.2026'.
  const months = Array.from({ length: 13 }, (_, index) => [
    `${String((index % 12) + 1).padStart(2, '0')}.${index < 12 ? 2025 : 2026}`,
    1,
  ])
  const long = valuesOf({ name: 'METRIC.NAME.cases', value: [group('All', Object.fromEntries(months))] })
  // With 13 periods the limit of 12 is passed, and the split by year leaves 12 and 1.
  expect(timeTables([cases], long, new Set()).periods.map(({ length }) => length)).toEqual([12, 1])
})
