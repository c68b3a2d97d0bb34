import type { AlertSummary } from '@/features/summaries'
import { findText } from '@/ui/translate'

export interface AlertGroup {
  _id: string
  name?: string
  summaries: AlertSummary[]
}

/** Missing trainings have a page of their own. */
const hiddenGroup = 'TRAINING_SPEC'

/** Groups and their alerts stay in the order of the answer. */
export function groupAlerts(summaries: readonly AlertSummary[]): AlertGroup[] {
  const groups = new Map<string, AlertGroup>()
  for (const summary of summaries) {
    const { _id, name } = summary.summaryGroupRef ?? {}
    if (!_id || _id === hiddenGroup) continue
    const group = groups.get(_id) ?? { _id, name, summaries: [] }
    group.summaries.push(summary)
    groups.set(_id, group)
  }
  return [...groups.values()]
}

const text = (part: 'TITLE' | 'DESCRIPTION', { _id }: AlertGroup) =>
  findText(`SUMMARY.EMPLOYEE_ALERT.${part}.${_id}`)

/** The server decides which groups there are; one without a text here goes by the server's name. */
export const titleOf = (group: AlertGroup): string => text('TITLE', group) ?? group.name ?? group._id
export const descriptionOf = (group: AlertGroup): string | undefined => text('DESCRIPTION', group)
