import { vi } from 'vitest'

export interface SeenRequest {
  method: string
  path: string
  query: string
  headers: Headers
  body: unknown
}

type Answer = { status?: number; body?: unknown; headers?: Record<string, string> }
/** Null stands for a lost connection. */
type Answering = (request: SeenRequest) => Answer | null | Promise<Answer | null>

/**
 * Stands in for the server in tests: keeps what was sent and answers with `answer`.
 *
 * @example const server = testServer(() => ({ body: { list: [] } }))
 */
export function testServer(answer: Answering = () => ({ body: {} })) {
  const server = { seen: [] as SeenRequest[], answer }
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    const { pathname, search } = new URL(address)
    const request: SeenRequest = {
      method: init.method ?? 'GET',
      path: pathname.replace('/rest/', ''),
      query: search.slice(1),
      headers: new Headers(init.headers),
      body: typeof init.body === 'string' ? JSON.parse(init.body) : init.body,
    }
    server.seen.push(request)
    const given = await server.answer(request)
    if (!given) throw new TypeError('Failed to fetch')
    const headers = { 'Content-Type': 'application/json', ...given.headers }
    const text = given.body === undefined ? '' : JSON.stringify(given.body)
    return new Response(text, { status: given.status ?? 200, headers })
  })
  return server
}
