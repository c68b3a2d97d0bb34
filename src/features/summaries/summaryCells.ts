import type { EntityReference } from '@/core/records/types'
import { label } from '@/framework/renderers/factories'
import { emptyCell } from '@/framework/renderers/markup'
import type { RendererKind } from '@/framework/renderers/rendererKind'
import { t } from '@/ui/translate'

const periods: Record<string, string> = {
  DAILY: 'SUMMARY.TODAY',
  WEEKLY: 'SUMMARY.THIS_WEEK',
  MONTHLY: 'SUMMARY.THIS_MONTH',
}
export const summaryPeriod = label((value: string) => (periods[value] ? t(periods[value]) : ''))

export const summaryGroup = label((group: string) => t(`SUMMARY.GROUPS.${group}.NAME`))

interface AlertSummary {
  summaryType?: string
  summaryGroupRef?: EntityReference
  count?: number
  summaryDetailName?: string
}

/** "3 examinations are overdue." */
export function summarySentence(summary: AlertSummary): string | undefined {
  const { summaryType, summaryGroupRef, count, summaryDetailName: detail } = summary
  if (!summaryGroupRef) return undefined
  const time = !summaryType || summaryType === 'DAILY' ? 'NOW' : 'FUTURE'
  return t(`SUMMARY.GROUPS.${summaryGroupRef._id}.MULTIPLE.${time}`, { count, detail })
}

export const summaryContent: RendererKind<unknown, AlertSummary> = (_value, type, row) =>
  summarySentence(row) ?? emptyCell(type)
