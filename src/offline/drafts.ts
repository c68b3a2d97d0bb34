import { onScopeDispose } from 'vue'
import { seal, unseal } from '@/core/crypto/deviceSeal'
import { page } from '@/core/page'
import { stored, storedText } from '@/core/storage'
import { clock } from '@/ui/clock'
import { events } from '@/ui/events'

declare module '@/ui/events' {
  interface AppEvents {
    /** The user has been away for long, and is about to be asked whether to stay signed in. */
    IdleTimeout: undefined
    /** The page is about to be left: open forms keep their unsaved work on the device. */
    saveEntityToLocalStorageAfterLogout: undefined
  }
}

/** By user id: two people who share a device may have a draft under the same key. */
type Copies = Record<string, { expires: number; sealed: string }>

/** Values by their keys in local storage; `undefined` removes one. */
export type DraftEntries = Record<string, unknown>

const lifetime = 7 * 24 * 60 * 60 * 1000
const writes = new Set<Promise<boolean>>()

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

async function write(userId: string, entries: DraftEntries): Promise<boolean> {
  const expires = clock.now() + lifetime
  const sealAll = Object.entries(entries).map(async ([key, value]) => ({
    key,
    sealed: value === undefined ? undefined : await seal(JSON.stringify({ userId, key, value })),
  }))
  const all = (await Promise.all(sealAll)).map((entry) => ({ ...entry, before: copiesAt(entry.key) }))
  const isKept = all.every(({ key, sealed, before: { [userId]: _own, ...others } }) =>
    put(key, sealed ? { ...others, [userId]: { expires, sealed } } : others),
  )
  if (!isKept) for (const { key, before } of all) put(key, before)
  return isKept
}

/**
 * Unsaved work on the device: sealed, readable only by the user who wrote it, and gone after a week.
 *
 * @example const examination = await drafts.read<Examination>(`${employeeId}-mandatory-`)
 */
export const drafts = {
  /** Keeps all of the entries or none; false when the device can't seal them or has no room. */
  write(entries: DraftEntries): Promise<boolean> {
    if (!page.user) return Promise.resolve(false)
    const running = write(page.user._id, entries)
      .catch(() => false)
      .finally(() => writes.delete(running))
    writes.add(running)
    return running
  },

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

  remove(...keys: string[]): void {
    for (const key of keys) {
      const { [page.user?._id ?? '']: _own, ...others } = copiesAt(key)
      put(key, others)
    }
  },

  /** Of all users. */
  removeExpired(): void {
    for (const key of allKeys())
      if (storedText(key).load()?.startsWith('{"sealedDrafts"')) put(key, copiesAt(key))
  },

  /** Settles when nothing is being written any more. */
  written: (): Promise<unknown> => Promise.all(writes),
}

/** The browser's question about unsaved work would keep an unattended page signed in. */
const leaveWithoutAsking = () =>
  window.addEventListener('beforeunload', (event) => event.stopImmediatePropagation(), {
    capture: true,
    once: true,
  })

/**
 * Keeps a form's work on the device when the user is idle or signed out; nothing while `entries` gives nothing.
 *
 * @example useDraft(() => screen.isNew && { [`${employeeId}-mandatory-`]: record })
 */
export function useDraft(entries: () => DraftEntries | false | undefined): void {
  async function keep(): Promise<boolean> {
    const work = entries()
    return !!work && drafts.write(work)
  }
  const stops = [
    events.on('IdleTimeout', () => void keep()),
    events.on('saveEntityToLocalStorageAfterLogout', async () => (await keep()) && leaveWithoutAsking()),
  ]
  onScopeDispose(() => stops.forEach((stop) => stop()))
}
