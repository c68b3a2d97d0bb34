/*
 * Turns the period, group and count of a summary into cell texts. The period and group cells start
 * from their own value, whereas the content cell ignores it and builds a sentence from the row.
 */
import type { EntityReference } from '@/core/records/types'
import { label } from '@/framework/renderers/factories'
import { emptyCell } from '@/framework/renderers/markup'
import type { RendererKind } from '@/framework/renderers/rendererKind'
import { findText, t } from '@/ui/translate'
import { type AlertSummary, periods, type SummaryType } from './summary'

/** The server decides which groups there are; one without a text here goes by the server's name. */
export const groupName = ({ _id, name }: Pick<EntityReference, '_id' | 'name'>): string =>
  findText(`SUMMARY.GROUPS.${_id}.NAME`) ?? name ?? _id

export const summaryPeriod = label((value: SummaryType) => (periods[value] ? t(periods[value]) : ''))

export const summaryGroup = label((_id: string, row?: Partial<AlertSummary>) =>
  groupName({ _id, name: row?.summaryGroupRef?.name }),
)

/** "Examinations due: 3" */
export function summarySentence(summary: Partial<AlertSummary>): string | undefined {
  const { summaryType, summaryGroupRef: group, count = 0, summaryDetailName: detail = '' } = summary
  if (!group) return undefined
  // A missing type counts as daily.
  const time = !summaryType || summaryType === 'DAILY' ? 'NOW' : 'FUTURE'
  const sentence = findText(`SUMMARY.GROUPS.${group._id}.MULTIPLE.${time}`, { count, detail })
  // Without a sentence of its own, a group called Noise with a count of 2 gives "Noise: 2 ", and
  // the trim removes the space before the empty detail.
  return (sentence ?? `${groupName(group)}: ${count} ${detail}`).trim()
}

/**
 * A row without a group gets the empty cell; a count of zero still makes a sentence.
 */
export const summaryContent: RendererKind<unknown, Partial<AlertSummary>> = (_value, type, row) =>
  summarySentence(row) ?? emptyCell(type)
