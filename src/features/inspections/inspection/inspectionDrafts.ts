import { editAgain, type KeptEdit } from '@/framework/records/lifeCycle/draft'
import { type DraftEntries, drafts } from '@/offline/drafts'
import { type Answer, isChanged, setValue, typedIn } from './checklist'
import type { Inspection } from './inspection'

/** With what was there before, so that it can be laid over what others have saved since. */
interface DraftedEdits {
  fields: KeptEdit<Inspection>
  /** By question. */
  answers: Record<string, KeptEdit<ReturnType<typeof typedIn>> & { itemId: string }>
}

const prefix = 'INS-'
const itemsPrefix = 'INS-ITEMS-'

export const draftEntries = (
  inspection: Inspection,
  opened: Inspection,
  answers: readonly Answer[],
): DraftEntries => ({
  [prefix + inspection._id]: inspection,
  [itemsPrefix + inspection._id]: {
    fields: { before: opened, edited: inspection },
    answers: Object.fromEntries(
      answers
        .filter(isChanged)
        .map(({ question, item, stored }) => [
          question._id,
          { itemId: item._id, before: typedIn(stored), edited: typedIn(item) },
        ]),
    ),
  } satisfies DraftedEdits,
})

export const readDraft = (id: string): Promise<DraftedEdits | undefined> => drafts.read(itemsPrefix + id)

/** Those that can be read, and that nobody is working on in another tab. */
export async function draftedInspections(): Promise<Inspection[]> {
  const keys = (await drafts.leftBehind(prefix)).filter((key) => !key.startsWith(itemsPrefix))
  const all = await Promise.all(keys.toSorted().map((key) => drafts.read<Inspection>(key)))
  return all.filter((inspection): inspection is Inspection => !!inspection?._id)
}

export const removeDraft = (id: string): void => drafts.remove(prefix + id, itemsPrefix + id)

/** True when somebody else has answered one of the questions since. */
export function restoreAnswers(answers: readonly Answer[], drafted: DraftedEdits['answers']): boolean {
  let replaces = false
  for (const answer of answers) {
    const kept = drafted[answer.question._id!]
    if (!kept) continue
    // An answer that the server has keeps its id, so that it is updated.
    if (!answer.stored) answer.item._id = kept.itemId
    const typed = typedIn(answer.item)
    replaces = editAgain(typed, kept) || replaces
    answer.item.comment = typed.comment
    setValue(answer, typed.value)
  }
  return replaces
}
