/*
 * Puts the database and two browser caches behind one interface for stored answers. Each store is
 * wrapped by `sealing`, so query and data pass through the seal on the way in and out, while keys
 * and addresses stay as given. Pictures share a cache with one of the stores but have their own
 * access. `inEach` applies one piece of work to several stores and tolerates failures.
 */
import { withoutNulls } from '@/core/http/json'
import { type OfflineQueryCacheRecord as Stored, withDatabase } from './database'
import { openedData, sealedData, sealedFile, unsealedFile } from './healthSeal'
import { limitedCache, plainCache, type ResponseCache, stamped, storedAt } from './limitedCache'

/** A place for the answers of reads. Keys begin with the request's address. */
export interface AnswerStore {
  get(key: string): Promise<Stored | undefined>
  put(answer: Stored): Promise<unknown>
  delete(key: string): Promise<unknown>
  keys(prefix: string): Promise<string[]>
  clear(): Promise<unknown>
}

const getCache = limitedCache('tulan-get-cache', 86_400)
/**
 * Not among `allStores`, so clearing those leaves it; whoever wants it gone has to delete it by
 * name.
 */
export const statusCache = plainCache('tulan-status-cache')
const postCache = plainCache('tulan-post-cache')

/** Answers about somebody's health are kept sealed, and so is what was asked for. */
const sealing = (store: AnswerStore): AnswerStore => ({
  ...store,
  async get(key) {
    const stored = await store.get(key)
    if (!stored) return undefined
    return {
      ...stored,
      query: await openedData(stored.query),
      data: withoutNulls(await openedData(stored.data)),
    }
  },
  async put(answer) {
    const { url, query, data } = answer
    // Writes a copy, so the caller's answer keeps its readable query and data.
    return store.put({ ...answer, query: await sealedData(url, query), data: await sealedData(url, data) })
  },
})

export const databaseStore = sealing({
  get: (key) => withDatabase((database) => database.get('queryCache', key)),
  put: (answer) => withDatabase((database) => database.put('queryCache', answer)),
  delete: (key) => withDatabase((database) => database.delete('queryCache', key)),
  // The upper bound takes in the keys that continue the prefix: 'a/b' also finds 'a/b?x=1'.
  keys: (prefix) =>
    withDatabase((database) =>
      database.getAllKeys('queryCache', IDBKeyRange.bound(prefix, `${prefix}\uffff`)),
    ),
  clear: () => withDatabase((database) => database.clear('queryCache')),
})

/** Beside the answer's data, which is the entry's body. */
const requestHeader = 'X-Stored-Request'

function storeIn(cache: ResponseCache): AnswerStore {
  return {
    async get(cacheKey) {
      const entry = await cache.match(cacheKey)
      const request = entry?.headers.get(requestHeader)
      // An entry without the header, such as a picture in the same cache, counts as not found.
      if (!entry || !request) return undefined
      const known = JSON.parse(decodeURIComponent(request)) as Stored
      return { ...known, cacheKey, data: await entry.json(), timestamp: storedAt(entry) }
    },
    put({ cacheKey, data, timestamp, ...request }) {
      // Header values can't hold every character, so the JSON is percent-encoded: 'ü' becomes
      // '%C3%BC'. `get` has to decode it before parsing.
      const headers = { [requestHeader]: encodeURIComponent(JSON.stringify(request)) }
      return cache.put(cacheKey, stamped(Response.json(data, { headers }), timestamp))
    },
    delete: async (key) => (await caches.open(cache.name)).delete(key),
    async keys(prefix) {
      const requests = await (await caches.open(cache.name)).keys()
      // A cache lists absolute addresses, so a relative prefix finds nothing.
      return requests.map(({ url }) => url).filter((url) => url.startsWith(prefix))
    },
    // Drops the whole cache, and with the one behind `getCacheStore` the pictures too.
    clear: () => caches.delete(cache.name),
  }
}

/** Pictures that were shown, without the headers that may name the file. */
export const pictures = {
  async put(url: string, picture: Blob): Promise<void> {
    await getCache.put(url, stamped(new Response(await sealedFile(picture))))
  },
  // A picture that can't be unsealed is reported like one that was never kept.
  async get(url: string): Promise<Blob | undefined> {
    const kept = await getCache.match(url)
    // An earlier release kept them unsealed.
    return kept && unsealedFile(await kept.blob()).catch(() => undefined)
  },
}

export const getCacheStore = sealing(storeIn(getCache))
export const postCacheStore = sealing(storeIn(postCache))
export const allStores = [databaseStore, getCacheStore, postCacheStore]

/** Does the same in several stores. One that the platform lacks or that fails is passed over. */
export async function inEach<Result>(
  stores: AnswerStore[],
  work: (store: AnswerStore) => Promise<Result>,
): Promise<Result[]> {
  // The async wrapper turns a synchronous throw, as where `caches` doesn't exist, into a rejection
  // that `allSettled` can hold. Failed stores leave no gap: if the first of three fails, two
  // results return, so an index doesn't identify a store.
  const results = await Promise.allSettled(stores.map(async (store) => work(store)))
  return results.flatMap((result) => (result.status === 'fulfilled' ? [result.value] : []))
}
