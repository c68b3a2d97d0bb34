import type { EntityReference, ReferenceItem, TulanRecord } from '@/core/records/types'
import { codeText } from '@/ui/translate'

/** The figure that a company reports for one month. */
export interface Metric extends TulanRecord {
  specRef?: EntityReference
  /** Any moment of the month. */
  validOnDate?: number
  value?: number
}

/** What is reported; its id is a code that its name repeats. */
export interface MetricSpec extends ReferenceItem {
  _class: string
  /** Orders those that users enter. */
  externalId: number | string
  categoryIds?: string[]
  /** Is offered where many values are looked at or entered at once. */
  showOnBulkInsert?: boolean
  /** What a calculated one follows from. */
  dependentOnMetricSpecIds?: string[]
  expressionText?: string
}

export const metricClass = 'com.halvestor.tulan.model.metric.Metric'

/** Of a specification, a reference to one, or its code. */
export function metricName(spec: { name?: string } | string | null | undefined): string {
  const code = typeof spec === 'string' ? spec : spec?.name
  return code ? codeText(`METRIC.NAME.${code}`) : ''
}
