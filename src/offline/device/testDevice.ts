import 'fake-indexeddb/auto'
import { Blob } from 'node:buffer'
import { IDBFactory } from 'fake-indexeddb'
import { beforeEach, vi } from 'vitest'
import { claimDevice } from './account'
import { enqueueOfflineRequest } from './enqueue'

export const tulan = 'https://server/rest/tulan'
export const id = (letter: string): string => letter.repeat(24)

/** Every test begins with an empty device on which the user "ayse" works. */
export function useDevice(): void {
  beforeEach(async () => {
    globalThis.indexedDB = new IDBFactory()
    // The simulated page's own kind can't be stored.
    vi.stubGlobal('Blob', Blob)
    await claimDevice('ayse')
  })
}

export const queue = (
  method: string,
  path: string,
  data?: unknown,
  { account = 'ayse', mayBeStored = false } = {},
) => enqueueOfflineRequest({ method, url: `${tulan}/${path}`, headers: {}, data }, account, { mayBeStored })
