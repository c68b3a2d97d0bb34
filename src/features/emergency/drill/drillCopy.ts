import { onScopeDispose, watch } from 'vue'
import { page } from '@/core/page'
import type { EntityDetail } from '@/framework/records/entityDetail'
import type { Drill } from './drill'

const key = 'drillFormData'

/** The drill as it was left, with what tells whether it may be filled in again. */
interface Copy extends Drill {
  /** Others may sign in to the same tab. */
  _user?: string
  /** The id of the drill, or for a new one that of the company it is made for. */
  _of?: string
  /** The other fields may have changed on the server since. */
  _changed?: string[]
}

const ownerOf = ({ _id, companyRefs }: Drill) => _id ?? companyRefs?.[0]?._id

function take(): Copy | undefined {
  try {
    return (JSON.parse(sessionStorage.getItem(key) ?? 'null') as Copy | null) ?? undefined
  } catch {
    return undefined
  }
}

function store(copy: Copy): void {
  try {
    sessionStorage.setItem(key, JSON.stringify(copy))
  } catch {
    // Full or switched off: the work is lost, as the user was told on leaving.
  }
}

function purge(): void {
  try {
    sessionStorage.removeItem(key)
  } catch {
    // Switched off: nothing is stored.
  }
}

function changedFields(before: Drill, now: Drill): string[] {
  const fields = Object.keys({ ...before, ...now }) as (keyof Drill)[]
  return fields.filter((field) => JSON.stringify(before[field]) !== JSON.stringify(now[field]))
}

function fillIn(drill: Drill, copy: Copy): void {
  const [own] = drill.companyRefs ?? []
  for (const field of (copy._changed ?? []) as (keyof Drill)[]) Object.assign(drill, { [field]: copy[field] })
  // The drill's own company stays the first.
  const others = drill.companyRefs?.filter(({ _id }) => _id !== own?._id) ?? []
  drill.companyRefs = own ? [own, ...others] : others
}

/**
 * Keeps what was typed into a drill when its page is left without saving, and fills it in again when that
 * drill is edited next in this tab. The result forgets it.
 */
export function useDrillCopy(
  screen: Pick<EntityDetail<Drill>, 'record' | 'beingEdited'>,
  onRestored: () => void,
): () => void {
  /** The drill before it was edited; undefined while nothing is to be kept. */
  let before: Drill | undefined

  function begin(): void {
    const { record } = screen
    before = JSON.parse(JSON.stringify(record)) as Drill
    const copy = take()
    if (!copy || copy._user !== page.user?._id || copy._of !== ownerOf(record)) return
    fillIn(record, copy)
    purge()
    onRestored()
  }
  function forget(): void {
    before = undefined
    // What is kept of another drill stays.
    if (take()?._of === ownerOf(screen.record)) purge()
  }
  watch(
    () => screen.beingEdited,
    (isEdited, wasEdited) => (isEdited ? begin() : wasEdited && forget()),
    { immediate: true, flush: 'sync' },
  )
  onScopeDispose(() => {
    const _changed = before && changedFields(before, screen.record)
    if (before && _changed?.length)
      store({ ...screen.record, _user: page.user?._id, _of: ownerOf(before), _changed })
  })
  return forget
}
