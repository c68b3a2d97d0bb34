import { type Changes, changesOf, makeAgain } from '@/core/records/changes'
import { type DraftEntries, drafts } from '@/offline/drafts'
import { type Answer, isChanged, setValue, typedIn } from './checklist'
import type { Inspection } from './inspection'

/** Only what was changed here, so that it can be laid over what others have saved since. */
interface DraftedChanges {
  fields: Changes
  /** By question. */
  answers: Record<string, { itemId: string; before: Typed; now: Typed }>
}
type Typed = ReturnType<typeof typedIn>

const prefix = 'INS-'
const itemsPrefix = 'INS-ITEMS-'

export const draftEntries = (
  inspection: Inspection,
  opened: Inspection,
  answers: readonly Answer[],
): DraftEntries => ({
  [prefix + inspection._id]: inspection,
  [itemsPrefix + inspection._id]: {
    fields: changesOf(opened, inspection),
    answers: Object.fromEntries(
      answers
        .filter(isChanged)
        .map(({ question, item, stored }) => [
          question._id,
          { itemId: item._id, before: typedIn(stored), now: typedIn(item) },
        ]),
    ),
  } satisfies DraftedChanges,
})

export const readDraft = (id: string): Promise<DraftedChanges | undefined> => drafts.read(itemsPrefix + id)

/** Those that can be read. */
export async function draftedInspections(): Promise<Inspection[]> {
  const keys = drafts.keys(prefix).filter((key) => !key.startsWith(itemsPrefix))
  const all = await Promise.all(keys.toSorted().map((key) => drafts.read<Inspection>(key)))
  return all.filter((inspection): inspection is Inspection => !!inspection?._id)
}

export const removeDraft = (id: string): void => drafts.remove(prefix + id, itemsPrefix + id)

/** True when somebody else has answered one of the questions since. */
export function restoreAnswers(answers: readonly Answer[], drafted: DraftedChanges['answers']): boolean {
  let replaces = false
  for (const answer of answers) {
    const kept = drafted[answer.question._id!]
    if (!kept) continue
    // An answer that the server has keeps its id, so that it is updated.
    if (!answer.stored) answer.item._id = kept.itemId
    const typed = typedIn(answer.item)
    const changes = changesOf(kept.before, kept.now)
    replaces = makeAgain(changes, typed) || replaces
    if (changes.comment) answer.item.comment = typed.comment
    if (changes.value) setValue(answer, typed.value)
  }
  return replaces
}
