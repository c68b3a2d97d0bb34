import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { RichContent } from '@/framework/fields/editor/blocks'
import type { MetricSpec } from '../metric/metric'

/** A metric that a report shows. */
export interface MetricTarget extends EntityReference {
  name: string
  /** What it should not exceed. */
  target?: number
}

/** What the reports of each period are made from. */
export interface MetricReportSpec extends TulanRecord {
  description?: string
  state?: string
  valueScope?: 'MONTHLY' | 'YEARLY'
  startDate?: number
  endDate?: number
  applicableCompaniesContainerRefs?: EntityReference[]
  tags?: EntityReference[]
  reportContent?: RichContent
  /** The metrics that the content names. */
  metricSpecRefs?: MetricTarget[]
  /** Further ones that have to be entered, because those are calculated from them. */
  dependentOnMetricSpecRefs?: MetricSpec[]
}

export const metricReportSpecClass = 'com.halvestor.tulan.model.metric.report.MetricReportSpec'
