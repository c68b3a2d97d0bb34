const storedAtHeader = 'X-Stored-At'
const mostEntries = 300

export const storedAt = (answer: Response): number => Number(answer.headers.get(storedAtHeader))

/** A copy that knows its age. It has forgotten redirects too, with which no page could be opened. */
export function stamped(answer: Response, time = Date.now()): Response {
  const headers = new Headers(answer.headers)
  headers.set(storedAtHeader, String(time))
  for (const name of ['Vary', 'Content-Encoding', 'Content-Length']) headers.delete(name)
  return new Response(answer.body, { status: answer.status, statusText: answer.statusText, headers })
}

/** A response cache that keeps the 300 newest entries and hands out none older than `seconds`. */
export function limitedCache(name: string, seconds: number) {
  return {
    name,
    async match(key: string): Promise<Response | undefined> {
      const answer = await caches.match(key, { cacheName: name })
      return answer && Date.now() - storedAt(answer) <= seconds * 1000 ? answer : undefined
    },
    async put(key: string, answer: Response): Promise<void> {
      const cache = await caches.open(name)
      await cache.put(key, answer)
      for (const oldest of (await cache.keys()).slice(0, -mostEntries)) await cache.delete(oldest)
    },
  }
}

export type ResponseCache = ReturnType<typeof limitedCache>

export const plainCache = (name: string): ResponseCache => ({
  name,
  match: (key) => caches.match(key, { cacheName: name }),
  put: async (key, answer) => (await caches.open(name)).put(key, answer),
})
