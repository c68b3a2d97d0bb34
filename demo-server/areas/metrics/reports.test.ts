/*
 * Checks metric reports end to end against a server with sample data. The first test follows a
 * report specification to its reports, asks what is missing for each and compares companies by
 * province; the second makes sure that a rate over several companies is built from their summed
 * figures. The expected numbers depend on what samples.ts and sampleReports.ts put in.
 */
import { expect, test } from 'vitest'
import type { StoredRecord } from '../../records/store.ts'
import { useServer } from '../../testing/testServer.ts'

const server = useServer()

test('a report knows what is missing, and compares the places of its companies', async () => {
  const admin = await server.signIn('admin')
  const listOf = async (path: string, query: object) =>
    ((await admin.post(`tulan/${path}/query`, query)).data as { list: StoredRecord[] }).list
  const [spec] = await listOf('metric-report-spec', {})
  const reports = await listOf('metric-report', { specIds: [spec!._id] })
  expect(await listOf('metric-report', { specIds: ['0'] })).toEqual([])

  // The answers keep the order of the reports, so the same index fits both lists.
  const answers = await Promise.all(
    reports.map(({ startDate }) =>
      admin.post('tulan/metric/get-required-specs', {
        metricReportSpecIds: [spec!._id],
        validOnDate: startDate,
      }),
    ),
  )
  const missing = answers.map(
    ({ data }) => (data as Record<string, object>).requiredAndNotPresentMetricSpecsPerCompany!,
  )
  // Two months ago everything was sent in; for last month the samples leave out figures of two
  // companies, haulage and timber.
  expect(missing.map((one) => Object.keys(one).length)).toEqual([0, 2])
  const { totalRequired, totalInputted, requiredMetricSpecs } = answers[1]!.data as Record<
    string,
    number & unknown[]
  >
  expect(totalRequired! - totalInputted!).toBe(Object.values(missing[1]!).flat().length)
  // One company has sent in nothing for last month, so the longest list of missing metrics is as
  // long as the list of required ones.
  expect(Math.max(...Object.values(missing[1]!).map(({ length }) => length))).toBe(
    requiredMetricSpecs!.length,
  )

  const { data } = await admin.post('tulan/metric/query/report-with-companyquery', {
    entityQuery: { specIds: ['near_miss_count'], validOnDateFrom: reports[0]!.startDate },
    companyQuery: {},
    reportConfig: {
      comparisonNeeded: true,
      companyContainerClassToUseForComparison:
        'com.halvestor.tulan.company.container.LocatedProvinceCompaniesCompanyContainer',
    },
  })
  const [chart] = (data as { report: { aggregates: { value: { name: string }[] }[] } }).report.aggregates
  expect(chart!.value.map(({ name }) => name)).toEqual(expect.arrayContaining(['Kocaeli', 'Bursa']))
})

test("a rate of several companies is made of their figures, not of their companies' rates", async () => {
  const admin = await server.signIn('admin')
  // Gives the points of the first line of the first chart, keyed by month.
  const pointsOf = async (id: string) => {
    const { data } = await admin.post('tulan/metric/query/report', { specIds: [id] })
    const [chart] = (data as { report: Report }).report.aggregates
    return Object.fromEntries(chart!.value[0]!.value.map(({ name, value }) => [name, value.value]))
  }
  interface Report {
    aggregates: { value: { value: { name: string; value: { value: number } }[] }[] }[]
  }
  // The names follow the order of the ids, so trained holds the number of employees.
  const [rates, hours, trained] = await Promise.all(
    ['training_hours_per_employee', 'training_hours', 'employee_count'].map(pointsOf),
  )
  const month = Object.keys(rates!)[0]!
  // Reports round to four decimals, so the comparison is made to three.
  expect(rates![month]).toBeCloseTo(hours![month]! / trained![month]!, 3)
})
