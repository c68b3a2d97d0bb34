/*
 * Works out how far companies have got with the metrics that reports need for a month. It goes
 * from the report specifications to the companies they apply to, merges what each company must
 * enter, and sets that against the values on record to get the missing ones and a completion
 * percentage. The route shares its path with the one in missing.ts and gets the requests that name
 * report specifications. Besides this, the area adds starting values, a filter and simple counts
 * for reports and their specifications.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import type { Records } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'
import { monthOf } from './months.ts'
import { metricSpecs } from './references.ts'

interface ReportSpec extends StoredRecord {
  applicableCompaniesContainerRefs?: Reference[]
  metricSpecRefs?: Reference[]
  dependentOnMetricSpecRefs?: Reference[]
}

interface Metric extends StoredRecord {
  specRef: Reference
  companyRef: Reference
  validOnDate: number
}

interface Asked {
  metricReportSpecIds: string[]
  validOnDate: number
}

const entered = metricSpecs.filter((spec) => !('expressionText' in spec))

const companiesOf = (records: Records, spec: ReportSpec): StoredRecord[] =>
  records.query('company', {
    companyContainerIds: (spec.applicableCompaniesContainerRefs ?? []).map(({ _id }) => _id),
  })

/** What companies have to enter for these reports in a month. */
function requiredSpecs(records: Records, { metricReportSpecIds, validOnDate }: Asked) {
  const reportSpecs = records.query<ReportSpec>('metric-report-spec', { ids: metricReportSpecIds })
  // Shown metrics and the inputs of calculated ones count alike as needed.
  const idsOf = (spec: ReportSpec) =>
    [...(spec.metricSpecRefs ?? []), ...(spec.dependentOnMetricSpecRefs ?? [])].map(({ _id }) => _id)
  const companies = new Map<string, { company: StoredRecord; required: Set<string> }>()
  for (const spec of reportSpecs)
    for (const company of companiesOf(records, spec)) {
      // A company covered by several specifications keeps one entry, and its Set counts a metric
      // shared between them once.
      const known = companies.get(company._id) ?? { company, required: new Set() }
      companies.set(company._id, known)
      for (const id of idsOf(spec)) known.required.add(id)
    }

  const month = monthOf(validOnDate)
  // Calculated metrics drop out here, since nobody enters them; their inputs are required through
  // dependentOnMetricSpecRefs.
  const wanted = entered.filter(({ _id }) =>
    [...companies.values()].some(({ required }) => required.has(_id)),
  )
  const present = records
    .query<Metric>('metric', { specIds: wanted.map(({ _id }) => _id) })
    .filter((metric) => monthOf(metric.validOnDate) === month && companies.has(metric.companyRef._id))
  // The keys must have the same form as those looked up for lacking below, company first and then
  // metric.
  const known = new Set(present.map(({ companyRef, specRef }) => `${companyRef._id} ${specRef._id}`))

  let totalRequired = 0
  const missing: Record<string, unknown[]> = {}
  for (const [id, { required }] of companies) {
    const own = wanted.filter((spec) => required.has(spec._id))
    // Counts pairs of company and metric: three companies with eight metrics each make 24.
    totalRequired += own.length
    const lacking = own.filter((spec) => !known.has(`${id} ${spec._id}`))
    if (lacking.length) missing[id] = lacking
  }
  const totalMissing = Object.values(missing).flat().length
  // With 5 of 24 missing, 19 are in and the percentage is 79. Rounding down keeps 100 for the case
  // where nothing is missing, and nothing being required also counts as 100. If no metric is
  // wanted, the list of entered ones is emptied too.
  return {
    requiredMetricSpecs: wanted,
    requiredAndNotPresentMetricSpecsPerCompany: missing,
    relatedCompanyRefs: [...companies.values()].map(({ company: { _id, name } }) => ({
      type: 'COMPANY',
      _id,
      name,
    })),
    alreadyInputtedMetrics: wanted.length ? present : [],
    totalCompanies: companies.size,
    totalRequired,
    totalInputted: totalRequired - totalMissing,
    completionPercentage: totalRequired
      ? Math.floor((100 * (totalRequired - totalMissing)) / totalRequired)
      : 100,
  }
}

export default defineArea({
  defaults: { 'metric-report-spec': () => ({ state: 'Draft', archived: false }) },
  filters: {
    'metric-report': {
      // Keeps the reports made from one of the wanted specifications.
      specIds: (wanted, report) =>
        (wanted as string[]).includes((report.metricReportSpecRef as Reference | undefined)?._id ?? ''),
    },
  },
  reports: {
    METRIC_REPORTSPEC: ({ list }) => ({
      statValues: [{ name: 'METRICREPORTSPEC.MULTIPLE_NAME', value: list.length }],
    }),
    METRIC_REPORT: ({ list }) => ({
      statValues: [{ name: 'METRICREPORT.MULTIPLE_NAME', value: list.length }],
    }),
  },
  routes(app) {
    app.post('/tulan/metric/get-required-specs', async (c) => {
      c.var.records.demand('METRIC_LIST')
      return c.json(requiredSpecs(c.var.records, await c.req.json<Asked>()))
    })
  },
})
