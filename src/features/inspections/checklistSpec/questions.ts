import { entityService } from '@/core/records/entityService'
import { findText } from '@/ui/translate'
import type { ChecklistSpec, ChecklistSpecItem } from './checklistSpec'

export const questionIdsOf = ({ sections }: ChecklistSpec): string[] =>
  (sections ?? []).flatMap(({ itemRefs }) => itemRefs ?? []).flatMap((reference) => reference?._id ?? [])

/** The questions of a template, in any order; deleted ones are missing. */
export async function readQuestions(spec: ChecklistSpec): Promise<ChecklistSpecItem[]> {
  const ids = questionIdsOf(spec)
  // The device finds a cached answer by the exact body of the query.
  const query = { ids, ...(spec.archived && { includeArchiveds: true }) }
  return ids.length ? entityService.queryList<ChecklistSpecItem>('checklist-spec-item', query) : []
}

/** What a choice is called: a standard one in the user's language, any other as it was typed. */
export const choiceLabel = (name: string): string => findText(`INSPECTION.PREDEFINED_CHOICES.${name}`) ?? name
