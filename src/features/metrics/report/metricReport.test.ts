/*
 * Checks what a metric report shows: the period of its example, the companies that still have
 * gaps, and the figures on its tiles. One completion record serves the last two.
 */
import { expect, test } from 'vitest'
import { type Completion, completionTiles, exampleReport, missingRows } from './metricReport'

/**
 * Takes months from 1 to 12, while Date counts them from 0.
 */
const day = (year: number, month: number, date: number) => new Date(year, month - 1, date).getTime()

test.each([
  [day(2024, 1, 31), day(2024, 2, 28)],
  [day(2024, 3, 1), day(2024, 3, 31)],
])('the example covers the first month: %s', (startDate, endDate) =>
  expect(exampleReport({ _id: 's1', startDate })).toMatchObject({
    startDate,
    endDate,
    metricReportSpecRef: { _id: 's1' },
  }),
)

const spec = (_id: string) => ({ _id, name: _id, _class: 'MetricSpec', externalId: 1 })
/**
 * 'c1' lacks both required metrics and gets one message for all, 'gone' is not among the related
 * companies and so has no reference, and 'c3' and 'c4' lack nothing and get no row.
 */
const completion: Completion = {
  requiredMetricSpecs: [spec('a'), spec('b')],
  requiredAndNotPresentMetricSpecsPerCompany: {
    c2: [spec('b')],
    c1: [spec('a'), spec('b')],
    gone: [spec('a')],
  },
  relatedCompanyRefs: ['c1', 'c2', 'c3', 'c4'].map((_id) => ({ _id, name: _id })),
  totalCompanies: 5,
  totalRequired: 10,
  totalInputted: 6,
  completionPercentage: 60,
}

test('what companies still have to enter', () =>
  expect(missingRows(completion)).toEqual([
    { _id: 'c2', companyRef: { _id: 'c2', name: 'c2' }, missing: ['B'] },
    { _id: 'c1', companyRef: { _id: 'c1', name: 'c1' }, missing: ['METRICREPORT.ALL_METRICS_MISSING'] },
    { _id: 'gone', companyRef: undefined, missing: ['A'] },
  ]))

test('the figures of a report, without companies where it has none', () => {
  const figures = (found: Completion) =>
    completionTiles(found, { metricSpecRefs: [spec('a')] }).map(({ figure }) => figure)
  expect(figures(completion)).toEqual([
    { count: 1 },
    { count: 2, total: 5 },
    { count: 6, total: 10 },
    { count: 60 },
  ])
  // With no companies to count, the tile for 2 of 5 disappears and three remain.
  expect(figures({ ...completion, totalCompanies: 0 })).toHaveLength(3)
})
