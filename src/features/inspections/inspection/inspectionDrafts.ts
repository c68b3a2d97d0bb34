import { type DraftEntries, drafts } from '@/offline/drafts'
import { type Answer, calculateScore, type InspectionSection, itemToSend, setValue } from './checklist'
import type { Inspection, InspectionChecklistItem } from './inspection'

interface DraftSection {
  items?: InspectionChecklistItem[]
}

const prefix = 'INS-'
const itemsPrefix = 'INS-ITEMS-'

export const draftEntries = (inspection: Inspection, sections: InspectionSection[]): DraftEntries => ({
  [prefix + inspection._id]: inspection,
  [itemsPrefix + inspection._id]: sections.map(({ answers, ...section }) => ({
    ...section,
    sectionScore: calculateScore(answers).score,
    items: answers.map((answer) => ({ ...itemToSend(answer), isNew: !answer.stored })),
  })),
})

export async function readDraft(id: string) {
  const [inspection, sections] = await Promise.all([
    drafts.read<Inspection>(prefix + id),
    drafts.read<DraftSection[]>(itemsPrefix + id),
  ])
  return inspection && { inspection, items: (sections ?? []).flatMap(({ items = [] }) => items) }
}

/** Those that can be read. */
export async function draftedInspections(): Promise<Inspection[]> {
  const keys = drafts.keys(prefix).filter((key) => !key.startsWith(itemsPrefix))
  const all = await Promise.all(keys.toSorted().map((key) => drafts.read<Inspection>(key)))
  return all.filter((inspection): inspection is Inspection => !!inspection?._id)
}

export const removeDraft = (id: string): void => drafts.remove(prefix + id, itemsPrefix + id)

/** An answer that the server has keeps its id, so that it is updated. */
export function restoreAnswers(answers: readonly Answer[], items: readonly InspectionChecklistItem[]): void {
  const byQuestion = new Map(items.map((item) => [item.specItemRef?._id, item]))
  for (const answer of answers) {
    const item = byQuestion.get(answer.question._id)
    if (!item) continue
    if (!answer.stored) answer.item._id = item._id
    answer.item.comment = item.comment
    setValue(answer, item.fieldValue?.value)
  }
}
