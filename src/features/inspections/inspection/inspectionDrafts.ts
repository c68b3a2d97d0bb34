import { offline } from '@/core/http/hooks'
import { entityService } from '@/core/records/entityService'
import { otherwise } from '@/core/records/requests'
import type { TulanRecord } from '@/core/records/types'
import { editAgain, isSaved, type KeptEdit } from '@/framework/records/lifeCycle/keptEdit'
import { type DraftEntries, drafts } from '@/offline/drafts'
import { type Answer, isChanged, setValue, type Typed, typedIn } from './checklist'
import type { Inspection } from './inspection'
import { readItems } from './inspectionReads'

/** With what was there before, so that it can be laid over what others have saved since. */
interface DraftedEdits {
  fields: KeptEdit<Inspection>
  /** By question. */
  answers: Record<string, KeptEdit<Typed> & { itemId: string }>
}

const prefix = 'INS-'
const itemsPrefix = 'INS-ITEMS-'

const editOf = ({ item, stored, sent }: Answer): KeptEdit<Typed> & { itemId: string } => ({
  itemId: item._id!,
  before: typedIn(stored),
  edited: typedIn(item),
  sent: sent?.map(typedIn),
  isNew: !stored,
})

export const draftEntries = (fields: KeptEdit<Inspection>, answers: readonly Answer[]): DraftEntries => ({
  [prefix + fields.edited._id]: fields.edited,
  [itemsPrefix + fields.edited._id]: {
    fields,
    answers: Object.fromEntries(
      answers
        .filter((answer) => answer.sent?.length || isChanged(answer))
        .map((answer) => [answer.question._id, editOf(answer)]),
    ),
  } satisfies DraftedEdits,
})

async function isWhole(id: string, { fields, answers }: DraftedEdits): Promise<boolean> {
  const [stored] = await entityService.queryList<Inspection>('inspection', { ids: [id] })
  if (!stored || !isSaved(stored, fields)) return false
  const drafted = Object.entries(answers)
  const items = drafted.length ? await readItems(id) : []
  return drafted.every(([questionId, edit]) => {
    const item = items.find(({ specItemRef }) => specItemRef?._id === questionId)
    return !!item && isSaved(typedIn(item), edit)
  })
}

/** Forgets one that the server has whole: its page was closed before the answer came. */
export async function readDraft(id: string): Promise<DraftedEdits | undefined> {
  const draft = await drafts.read<DraftedEdits>(itemsPrefix + id)
  if (!draft || !(await isWhole(id, draft).catch(otherwise(false)))) return draft
  removeDraft(id)
  return undefined
}

/** Those that can be read, and that nobody is working on in another tab. */
export async function draftedInspections(): Promise<Inspection[]> {
  const keys = (await drafts.leftBehind(itemsPrefix)).toSorted()
  const all = await Promise.all(keys.map((key) => readDraft(key.replace(itemsPrefix, ''))))
  return all.flatMap((draft) => (draft?.fields.edited._id ? draft.fields.edited : []))
}

export const removeDraft = (id: string): void => drafts.remove(prefix + id, itemsPrefix + id)

/** Answers whose new inspection never got to the server. What a device without a connection doesn't know may be there. */
async function findOrphans(id: string): Promise<TulanRecord[]> {
  const found = await entityService.queryList('inspection', { ids: [id] }, { showError: false })
  return found.length || offline.isOffline() ? [] : readItems(id)
}

/** The user gives it up, with what the server has of it alone. True when that was something. */
export async function discardDraft(id: string): Promise<boolean> {
  const draft = await drafts.read<DraftedEdits>(itemsPrefix + id)
  removeDraft(id)
  const orphans = draft?.fields.isNew ? await findOrphans(id).catch(otherwise([])) : []
  const deleteOne = ({ _id }: TulanRecord) =>
    entityService.deleteById('inspection-checklist-item', _id, { bypassApproval: true })
  await Promise.all(orphans.map(deleteOne))
  return orphans.length > 0
}

/** True when somebody else has answered one of the questions since. */
export function restoreAnswers(answers: readonly Answer[], drafted: DraftedEdits['answers']): boolean {
  let replaces = false
  for (const answer of answers) {
    const kept = drafted[answer.question._id!]
    if (!kept) continue
    // An answer that the server has keeps its id, so that it is updated.
    if (!answer.stored) answer.item._id = kept.itemId
    const typed = typedIn(answer.item)
    replaces = editAgain(typed, kept, !!answer.stored) || replaces
    answer.item.comment = typed.comment
    setValue(answer, typed.value)
  }
  return replaces
}
