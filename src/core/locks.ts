/** Held while the session changes, and while a queued write is sent in it. */
export const sessionLock = 'tulan-session'

const turns = new Map<string, Promise<unknown>>()

/**
 * Runs `work` while no other tab and no worker holds the lock of this name; after `patience` milliseconds
 * it runs without. A page that is not served securely has no such locks, and takes turns only with itself.
 *
 * @example await withLock('tulan-write-queue', sendAll)
 */
export async function withLock<Result>(
  name: string,
  work: () => Promise<Result>,
  patience?: number,
): Promise<Result> {
  const locks = globalThis.navigator?.locks
  if (!locks) {
    const turn = (turns.get(name) ?? Promise.resolve()).then(work, work)
    turns.set(name, turn)
    return turn
  }
  let hasBegun = false
  const begin = () => ((hasBegun = true), work())
  const signal = patience ? AbortSignal.timeout(patience) : undefined
  try {
    return await locks.request(name, { signal }, begin)
  } catch (failure) {
    if (hasBegun) throw failure
    return work()
  }
}
