import { onScopeDispose, watch } from 'vue'
import { findCreated } from '@/core/records/findCreated'
import { isSameContent } from '@/core/records/mergeRecord'
import { otherwise } from '@/core/records/requests'
import type { EntityDetail } from '@/framework/records/entityDetail'
import { isSaved, type KeptEdit } from '@/framework/records/lifeCycle/keptEdit'
import { attempt } from '@/ui/attempt'
import { clock } from '@/ui/clock'
import { drafts, useDraft } from '@/offline/drafts'
import type { Drill } from './drill'

/** A new drill is known by the company it is made for. */
const keyOf = ({ _id, companyRefs }: Drill) => `drillFormData-${_id ?? companyRefs?.[0]?._id}`

type Form = Pick<EntityDetail<Drill>, 'record' | 'beingEdited' | 'keptEdit' | 'continueEdit'>

function fillIn({ record: drill, continueEdit }: Form, kept: KeptEdit<Drill>): boolean {
  const [own] = drill.companyRefs ?? []
  const replacesOthers = continueEdit(kept)
  // The drill's own company stays the first.
  const others = drill.companyRefs?.filter(({ _id }) => _id !== own?._id) ?? []
  drill.companyRefs = own ? [own, ...others] : others
  return replacesOthers
}

type KeptDrill = KeptEdit<Drill> & { keptAt: number }

/** The drill was stored, although its answer never came: what was typed after that is for its own form. */
async function moveToStored(key: string, kept: KeptDrill): Promise<boolean> {
  let stored: Drill | undefined
  for (const sent of (kept.isNew && kept.sent?.toReversed()) || [])
    stored ??= await findCreated('drill', { ...sent, creationDate: kept.keptAt })
  if (!stored) return false
  if (!isSaved(stored, kept)) await drafts.write({ [keyOf(stored)]: kept })
  drafts.remove(key)
  return true
}

/**
 * Keeps what is typed into a drill, also when its page is left without saving, and fills it in again when that
 * drill is edited next. The result forgets it.
 */
export function useDrillCopy(screen: Form, onRestored: (replacesOthers: boolean) => void): () => void {
  const { record } = screen
  /** Undefined while nothing is to be kept. */
  let ownKey: string | undefined
  let isGone = false
  onScopeDispose(() => (isGone = true))

  async function begin(): Promise<void> {
    const key = keyOf(record)
    const kept = await drafts.read<KeptDrill>(key)
    const isElsewhere = kept && !record._id && (await moveToStored(key, kept).catch(otherwise(false)))
    if (isGone || !screen.beingEdited) return
    ownKey = key
    if (!kept || isElsewhere || (record._id && isSaved({ ...record }, kept))) return
    onRestored(fillIn(screen, kept))
  }
  function forget(): void {
    drafts.remove(ownKey ?? keyOf(record))
    // Whoever has gone on typing during the save is still at it.
    ownKey = screen.beingEdited ? keyOf(record) : undefined
  }
  watch(
    () => screen.beingEdited,
    (isEdited, wasEdited) => (isEdited ? void attempt(begin) : wasEdited && forget()),
    { immediate: true, flush: 'sync' },
  )
  useDraft(
    () => {
      const edit = screen.keptEdit()
      if (!ownKey || (!edit.sent && isSameContent(edit.before, edit.edited))) return undefined
      return { [ownKey]: { ...edit, keptAt: clock.now() } satisfies KeptDrill }
    },
    { staysBehind: true },
  )
  return forget
}
