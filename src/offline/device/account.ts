import { withLock } from '@/core/locks'
import { allStores, databaseStore, inEach, statusCache } from './answerStores'

/** Kept among the answers, where the worker can read it too, and gone with them. */
const cacheKey = 'account'
const lock = 'tulan-answers'

/** The user whose answers the device holds; nobody after a logout. */
export async function deviceAccount(): Promise<string | undefined> {
  return (await databaseStore.get(cacheKey).catch(() => undefined))?.data as string | undefined
}

async function clear(): Promise<void> {
  await inEach(allStores, (store) => store.clear())
}

/** Makes the stored answers this user's: those of anybody else go. */
export const claimDevice = (account: string): Promise<void> =>
  withLock(lock, async () => {
    if ((await deviceAccount()) === account) return
    await clear()
    const mark = { cacheKey, url: '', cleanUrl: '', method: '', data: account, timestamp: Date.now() }
    await inEach([databaseStore], (store) => store.put(mark))
  })

/** For the logout. Queued writes and the client's own files stay. */
export const forgetAnswers = (): Promise<void> =>
  withLock(lock, async () => {
    await clear()
    await globalThis.caches?.delete(statusCache.name).catch(() => {})
  })

/** Changes stored answers, one change at a time, unless the device has changed hands meanwhile. Never fails. */
export const changeAnswers = (account: string | undefined, change: () => Promise<unknown>): Promise<void> =>
  withLock(lock, async () => {
    if (account && (await deviceAccount()) === account) await change()
  }).catch(() => {})
