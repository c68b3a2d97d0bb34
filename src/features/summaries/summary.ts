import type { EntityReference, ReferenceItem, TulanRecord } from '@/core/records/types'

export type SummaryType = 'DAILY' | 'WEEKLY' | 'MONTHLY'

/** Keys of what the periods are called. */
export const periods: Record<SummaryType, string> = {
  DAILY: 'SUMMARY.TODAY',
  WEEKLY: 'SUMMARY.THIS_WEEK',
  MONTHLY: 'SUMMARY.THIS_MONTH',
}

/** Records of one kind that need attention within a period. */
export interface AlertSummary extends TulanRecord {
  summaryType: SummaryType
  /** Of the summary groups, such as "EXAMINATION". */
  summaryGroupRef?: EntityReference
  /** A kind within the group. */
  summaryDetailName?: string
  /** The server leaves out a zero. */
  count?: number
  /** The records that were looked at. */
  totalItems?: number
  /** The server's own message. */
  content?: string
  relatedEntities?: EntityReference[]
}

export type ConsolidatedSummaries = Partial<Record<SummaryType, AlertSummary[]>>

export interface SummaryGroup extends ReferenceItem {
  category: string
  /** "WEEKLY_AND_MONTHLY" where users can ask for reminders. */
  alertType?: string
}

export interface CategorySummaries {
  category: string
  /** Of the first of its groups. */
  name?: string
  summaries: AlertSummary[]
  count: number
}

/** It has pages of its own. */
const hiddenCategory = 'TRAINING_SPEC'

/** A summary whose group is not known is left out. */
export function summariesByCategory(
  summaries: readonly AlertSummary[],
  groups: readonly SummaryGroup[],
): CategorySummaries[] {
  const found = new Map<string, CategorySummaries>()
  for (const summary of summaries) {
    const { category, name } = groups.find(({ _id }) => _id === summary.summaryGroupRef?._id) ?? {}
    if (!category || category === hiddenCategory) continue
    const entry = found.get(category) ?? { category, name, summaries: [], count: 0 }
    entry.summaries.push(summary)
    entry.count += summary.count ?? 0
    found.set(category, entry)
  }
  return [...found.values()]
}
