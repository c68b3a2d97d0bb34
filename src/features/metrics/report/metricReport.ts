import dayjs from 'dayjs'
import { dayHere } from '@/core/days'
import { createReference } from '@/core/records/references'
import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { ShownStat } from '@/framework/tiles/useStats'
import { clock } from '@/ui/clock'
import { t } from '@/ui/translate'
import type { Metric, MetricSpec } from '../metric/metric'
import { metricName } from '../metric/metric'
import type { MetricReportSpec } from '../reportSpec/metricReportSpec'

/** One period of what a specification describes; the server makes it. */
export interface MetricReport extends TulanRecord {
  metricReportSpecRef?: EntityReference
  /** First and last day. */
  startDate?: number
  endDate?: number
  dueDate?: number
  tags?: EntityReference[]
}

/** How much of what a report needs has been entered. */
export interface Completion {
  /** What every company has to enter. */
  requiredMetricSpecs?: MetricSpec[]
  /** By the company's id: what it still has to enter. */
  requiredAndNotPresentMetricSpecsPerCompany?: Record<string, Pick<MetricSpec, '_id'>[]>
  relatedCompanyRefs?: EntityReference[]
  alreadyInputtedMetrics?: Metric[]
  totalCompanies?: number
  totalRequired?: number
  totalInputted?: number
  completionPercentage?: number
}

/** A company that has values to enter, with what each is called. */
export interface MissingRow {
  _id: string
  companyRef?: EntityReference
  missing: string[]
}

const missingByCompany = ({ requiredAndNotPresentMetricSpecsPerCompany: missing = {} }: Completion) =>
  Object.entries(missing)

export function missingRows(completion: Completion): MissingRow[] {
  const { requiredMetricSpecs = [], relatedCompanyRefs = [] } = completion
  return missingByCompany(completion).map(([_id, specs]) => ({
    _id,
    companyRef: relatedCompanyRefs.find((company) => company._id === _id),
    missing:
      specs.length === requiredMetricSpecs.length
        ? [t('METRICREPORT.ALL_METRICS_MISSING')]
        : specs.map((spec) => metricName(spec._id)),
  }))
}

export function completionTiles(
  completion: Completion,
  { metricSpecRefs = [] }: MetricReportSpec,
): ShownStat[] {
  const { totalCompanies = 0, totalRequired, totalInputted, completionPercentage } = completion
  const tile = (name: string, figure: ShownStat['figure'], isRatio = false): ShownStat => ({
    name: t(`METRICREPORT.STATS.${name}`),
    description: isRatio ? t(`METRICREPORT.STATS.${name}_DESC`) : undefined,
    icon: 'fa fa-tachometer',
    context: 'DASHBOARD',
    type: isRatio ? 'ratio' : 'count',
    figure,
  })
  const complete = totalCompanies - missingByCompany(completion).length
  return [
    tile('RELATED_METRICS', { count: metricSpecRefs.length }),
    ...(totalCompanies > 0
      ? [tile('COMPANY_COMPLETION', { count: complete, total: totalCompanies }, true)]
      : []),
    tile('DATA_COMPLETION', { count: totalInputted, total: totalRequired }, true),
    tile('DATA_COMPLETION_PERCENTAGE', { count: completionPercentage }),
  ]
}

/** The report of the first month, which is never stored; of the last one where the specification has no start. */
export function exampleReport(spec: MetricReportSpec): MetricReport {
  const start = spec.startDate
    ? dayjs(dayHere(spec.startDate))
    : dayjs(clock.now()).subtract(1, 'month').startOf('month')
  return {
    ownerId: spec.ownerId,
    startDate: start.valueOf(),
    endDate: start.add(1, 'month').subtract(1, 'day').valueOf(),
    metricReportSpecRef: createReference(spec),
  }
}
