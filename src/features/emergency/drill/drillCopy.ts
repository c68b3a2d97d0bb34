import { onScopeDispose, watch } from 'vue'
import { isSameContent } from '@/core/records/mergeRecord'
import type { EntityDetail } from '@/framework/records/entityDetail'
import { copyOf, editAgain, type KeptEdit } from '@/framework/records/lifeCycle/draft'
import { attempt } from '@/ui/attempt'
import { drafts, useDraft } from '@/offline/drafts'
import type { Drill } from './drill'

/** A new drill is known by the company it is made for. */
const keyOf = ({ _id, companyRefs }: Drill) => `drillFormData-${_id ?? companyRefs?.[0]?._id}`

function fillIn(drill: Drill, kept: KeptEdit<Drill>): boolean {
  const [own] = drill.companyRefs ?? []
  const replacesOthers = editAgain(drill, kept)
  // The drill's own company stays the first.
  const others = drill.companyRefs?.filter(({ _id }) => _id !== own?._id) ?? []
  drill.companyRefs = own ? [own, ...others] : others
  return replacesOthers
}

/**
 * Keeps what is typed into a drill, also when its page is left without saving, and fills it in again when that
 * drill is edited next. The result forgets it.
 */
export function useDrillCopy(
  screen: Pick<EntityDetail<Drill>, 'record' | 'beingEdited'>,
  onRestored: (replacesOthers: boolean) => void,
): () => void {
  const { record } = screen
  /** The drill before it was edited; undefined while nothing is to be kept. */
  let edit: { key: string; before: Drill } | undefined
  let isGone = false
  onScopeDispose(() => (isGone = true))

  async function begin(): Promise<void> {
    const own = { key: keyOf(record), before: copyOf({ ...record }) }
    const kept = await drafts.read<KeptEdit<Drill>>(own.key)
    if (isGone || !screen.beingEdited) return
    edit = own
    if (kept) onRestored(fillIn(record, kept))
  }
  function forget(): void {
    drafts.remove(edit?.key ?? keyOf(record))
    edit = undefined
  }
  watch(
    () => screen.beingEdited,
    (isEdited, wasEdited) => (isEdited ? void attempt(begin) : wasEdited && forget()),
    { immediate: true, flush: 'sync' },
  )
  useDraft(
    () =>
      edit &&
      !isSameContent(edit.before, record) && { [edit.key]: { before: edit.before, edited: { ...record } } },
    { staysBehind: true },
  )
  return forget
}
