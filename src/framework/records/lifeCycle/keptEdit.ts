import { isSameContent, isStoredAs, mergeRecord, replacesOther } from '@/core/records/mergeRecord'

type Fields = Record<string, unknown>

/** A record before an edit and after it, as kept on the device. */
export interface KeptEdit<Kind extends object = object> {
  before: Kind
  edited: Kind
  /** As it was sent meanwhile, each time without an answer: the server may have it. */
  sent?: Kind[]
  /** The server had not answered for it yet. */
  isNew?: boolean
}

/**
 * What the user has seen the server have, or given to it: whatever differs from that now was changed by others. What was
 * sent has arrived if most of what it changed is there: somebody else may have made or undone a part of it.
 */
export function baseOf<Kind extends object>(
  newest: Kind,
  { before, sent = [], isNew }: Omit<KeptEdit<Kind>, 'edited'>,
): Kind {
  function hasArrived(base: Fields, next: Fields): boolean {
    // The server doesn't keep the client's own flags.
    const isChanged = (name: string) => !name.startsWith('_') && !isSameContent(base[name], next[name])
    const changed = Object.keys({ ...base, ...next }).filter(isChanged)
    const now = newest as Fields
    const unchanged = changed.filter((name) => isSameContent(base[name], now[name]))
    return changed.filter((name) => isStoredAs(next[name], now[name])).length > unchanged.length
  }
  return sent.reduce(
    (base, next, index) => ((isNew && !index) || hasArrived(base as Fields, next as Fields) ? next : base),
    before,
  )
}

/**
 * Makes the edit in the record as it is by now; true when that replaces what somebody else has changed since. Where the
 * server doesn't have the record, nothing of what was sent has arrived.
 */
export function editAgain<Kind extends object>(record: Kind, kept: KeptEdit<Kind>, isStored = true): boolean {
  const newest = { ...record }
  const base = isStored ? baseOf(newest, kept) : kept.before
  const merged = mergeRecord(base, kept.edited, newest)
  Object.assign(record, merged.record)
  return replacesOther(base, kept.edited, newest, merged)
}

/** The server has all of the edit: to make it again would change nothing. */
export function isSaved<Kind extends object>(newest: Kind, kept: KeptEdit<Kind>): boolean {
  const now = { ...newest }
  editAgain(now, kept)
  return isSameContent(now, newest)
}
