/*
 * Builds the query for the values that a metric block shows. The metrics come from the block, the
 * dates from the specification or the report, and the companies from the containers of the
 * specification. One table of comparisons decides both what can be chosen and which container
 * class is sent, so a stored comparison whose module is off is treated as none.
 */
import type { ModuleId } from '@/catalog'
import type { EntityQuery, ReportQuery } from '@/core/records/types'
import type { MetricReport } from '../../report/metricReport'
import type { MetricReportSpec } from '../metricReportSpec'
import type { ComparisonType, MetricBlock } from './metricBlock'

/** The companies of a comparison are counted together by what contains them. */
const container = (kind: string) => `com.halvestor.tulan.company.container.${kind}CompanyContainer`
const allCompanies = container('AllCompanies')

/**
 * An entry without `module` is always on offer; one without `by` leaves the report configuration
 * empty.
 */
const comparisons: Record<ComparisonType, { module?: ModuleId; by?: string }> = {
  NO_COMPARISON: {},
  FACILITY: { module: 'MULTICOMPANY', by: container('CompanyBucket') },
  PROVINCE: { module: 'MULTICOMPANY', by: container('LocatedProvinceCompanies') },
  COUNTRY: { module: 'GLOBAL', by: container('LocatedCountryCompanies') },
  CONTINENT: { module: 'GLOBAL', by: container('LocatedContinentCompanies') },
}

type IsEnabled = (module: ModuleId) => boolean

export const comparisonsFor = (isEnabled: IsEnabled): ComparisonType[] =>
  (Object.keys(comparisons) as ComparisonType[]).filter((type) => {
    const { module } = comparisons[type]
    return !module || isEnabled(module)
  })

/** What a document is filled in for. */
export interface FilledIn {
  metricReportSpec: MetricReportSpec
  metricReport: MetricReport
}

function timesOf({ timeFrame }: MetricBlock, { metricReportSpec, metricReport }: FilledIn): EntityQuery {
  if (timeFrame === 'ALL_TIMES') return {}
  const { startDate, endDate } = timeFrame === 'ONLY_CURRENT_REPORT' ? metricReport : metricReportSpec
  // A date that is missing or 0 leaves out its key: a specification with only a start sends
  // `validOnDateFrom` alone.
  return { ...(startDate && { validOnDateFrom: startDate }), ...(endDate && { validOnDateTo: endDate }) }
}

/** What a block asks the server for; without `companyQuery` it needs the entity query alone. */
export function valuesQuery(
  block: MetricBlock,
  filledIn: FilledIn,
  isEnabled: IsEnabled,
): { query: Required<ReportQuery>; companyQuery: boolean } {
  const containers = filledIn.metricReportSpec.applicableCompaniesContainerRefs ?? []
  // Leaves out the container of all companies, which narrows nothing down, and those with neither
  // `type` nor `_class`. With only that container the list is empty and the company query stays
  // `{}`.
  const companyContainerIds = containers
    .filter(
      (one: { type?: string; _class?: string }) =>
        ![undefined, allCompanies].includes(one.type ?? one._class),
    )
    .map(({ _id }) => _id)
  // False if the comparison isn't available and undefined for NO_COMPARISON; both mean that
  // nothing is compared.
  const by = comparisonsFor(isEnabled).includes(block.comparisonType) && comparisons[block.comparisonType].by
  return {
    query: {
      entityQuery: {
        specIds: block.metricSpecRefs.map(({ _id }) => _id),
        ...timesOf(block, filledIn),
      },
      companyQuery: companyContainerIds.length ? { companyContainerIds } : {},
      reportConfig: by ? { companyContainerClassToUseForComparison: by, comparisonNeeded: true } : {},
    },
    companyQuery: !!by || companyContainerIds.length > 0,
  }
}
