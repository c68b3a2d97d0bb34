import { onScopeDispose } from 'vue'
import { seal, unseal } from '@/core/crypto/deviceSeal'
import { page } from '@/core/page'
import { stored, storedText } from '@/core/storage'
import { clock } from '@/ui/clock'
import { events } from '@/ui/events'

/** By user id: two people who share a device may have a draft under the same key. */
type Copies = Record<string, { expires: number; sealed: string }>

/** Values by their keys in local storage; `undefined` removes one. */
export type DraftEntries = Record<string, unknown>

const lifetime = 7 * 24 * 60 * 60 * 1000
/** Which write or removal of a key was the last; a slower one before it must not undo it. */
const turns = new Map<string, symbol>()
/** What this page has written, so that the same isn't sealed again. */
const written = new Map<string, string>()

const entryAt = (key: string) => stored<{ sealedDrafts?: Copies } | null>(key)

function copiesAt(key: string): Copies {
  const copies = Object.entries(entryAt(key).load()?.sealedDrafts ?? {})
  return Object.fromEntries(copies.filter(([, copy]) => copy?.expires > clock.now()))
}

/** False when the browser refused it. */
function put(key: string, sealedDrafts: Copies): boolean {
  if (!Object.keys(sealedDrafts).length) {
    entryAt(key).purge()
    return true
  }
  const text = JSON.stringify({ sealedDrafts })
  storedText(key).save(text)
  return storedText(key).load() === text
}

function allKeys(): string[] {
  try {
    return Object.keys(localStorage)
  } catch {
    return []
  }
}

/** Held by the tab whose form works on the draft. */
const lockOf = (key: string) => `tulan-draft ${key}`

function takeTurn(keys: string[]): (key: string) => boolean {
  const turn = Symbol()
  for (const key of keys) turns.set(key, turn)
  return (key) => turns.get(key) === turn
}

async function write(userId: string, entries: DraftEntries): Promise<boolean> {
  const expires = clock.now() + lifetime
  const isLast = takeTurn(Object.keys(entries))
  const texts = Object.entries(entries).map(([key, value]) => ({
    key,
    text: value === undefined ? undefined : JSON.stringify({ userId, key, value }),
  }))
  const sealAll = texts
    .filter(({ key, text }) => !text || written.get(key) !== text)
    .map(async ({ key, text }) => ({ key, text, sealed: text && (await seal(text)) }))
  const all = (await Promise.all(sealAll))
    .filter(({ key }) => isLast(key))
    .map((entry) => ({ ...entry, before: copiesAt(entry.key) }))
  const isKept = all.every(({ key, sealed, before: { [userId]: _own, ...others } }) =>
    put(key, sealed ? { ...others, [userId]: { expires, sealed } } : others),
  )
  for (const { key, text = '', before } of all) {
    if (isKept) written.set(key, text)
    else put(key, before)
  }
  return isKept
}

/**
 * Unsaved work on the device: sealed, readable only by the user who wrote it, and gone after a week.
 *
 * @example const examination = await drafts.read<Examination>(`${employeeId}-mandatory-`)
 */
export const drafts = {
  /** Keeps all of the entries or none; false when the device can't seal them or has no room. */
  write: async (entries: DraftEntries): Promise<boolean> =>
    !!page.user && write(page.user._id, entries).catch(() => false),

  /** Undefined for one that is missing, expired, unreadable or another user's. */
  async read<Value>(key: string): Promise<Value | undefined> {
    const userId = page.user?._id
    const copy = userId && copiesAt(key)[userId]
    if (!copy) return undefined
    try {
      const opened = JSON.parse(await unseal(copy.sealed)) as { userId: string; key: string; value: Value }
      return opened.userId === userId && opened.key === key ? opened.value : undefined
    } catch {
      return undefined
    }
  },

  /** The user's own keys that begin with the prefix. */
  keys: (prefix: string): string[] =>
    allKeys().filter((key) => key.startsWith(prefix) && copiesAt(key)[page.user?._id ?? '']),

  /** Those of the keys that no open form, here or in another tab, works on. */
  async leftBehind(prefix: string): Promise<string[]> {
    const locks = await navigator.locks?.query()
    const held = new Set(locks?.held?.map(({ name }) => name))
    return drafts.keys(prefix).filter((key) => !held.has(lockOf(key)))
  },

  remove(...keys: string[]): void {
    takeTurn(keys)
    for (const key of keys) {
      written.delete(key)
      const { [page.user?._id ?? '']: _own, ...others } = copiesAt(key)
      put(key, others)
    }
  },

  /** Of all users. */
  removeExpired(): void {
    for (const key of allKeys())
      if (storedText(key).load()?.startsWith('{"sealedDrafts"')) put(key, copiesAt(key))
  },
}

/** Work on a form is kept this soon: a phone may close the page without a word. */
const rhythm = 1000
const signsOfWork = ['input', 'change', 'click', 'keydown']

/**
 * Keeps a form's work on the device while the user is at it, and whenever the page is hidden or left; nothing
 * while `entries` gives nothing. Leaving the form by a link gives the work up, unless it `staysBehind`. The screen offers
 * it back with `drafts.read`, and removes it once it is saved.
 *
 * @example useDraft(() => screen.isNew && { [`${employeeId}-mandatory-`]: record })
 */
export function useDraft(
  entries: () => DraftEntries | false | undefined,
  { staysBehind = false } = {},
): void {
  const ownKeys = new Set<string>()
  const left = new Promise<void>((resolve) => onScopeDispose(resolve))
  async function keep(): Promise<boolean> {
    const work = entries()
    if (!work) return false
    for (const key of Object.keys(work)) {
      if (!ownKeys.has(key)) void navigator.locks?.request(lockOf(key), { mode: 'shared' }, () => left)
      ownKeys.add(key)
    }
    return drafts.write(work)
  }

  let stopTimer: (() => void) | undefined
  function keepSoon(): void {
    stopTimer ??= clock.after(rhythm, () => {
      stopTimer = undefined
      void keep()
    })
  }
  const keepNow = () => void keep()
  const listening = new AbortController()
  const options = { capture: true, passive: true, signal: listening.signal }
  for (const name of signsOfWork) window.addEventListener(name, keepSoon, options)
  for (const name of ['visibilitychange', 'pagehide']) window.addEventListener(name, keepNow, options)
  const stop = events.on('saveEntityToLocalStorageAfterLogout', (running) => running.push(keep()))

  onScopeDispose(() => {
    listening.abort()
    stop()
    stopTimer?.()
    if (staysBehind) keepNow()
    else drafts.remove(...ownKeys)
  })
}
