/*
 * Turns a request configuration into a `fetch` call and its answer into a `Sent`. `requestOf` and
 * `fullAddress` prepare the call, `send` runs it under a time limit and the watch for a silent
 * line, and `bodyOf` reads the body by what was asked for and what came. A lost connection, an
 * abort and a body that breaks off all end as status 0, so callers look at the result instead of
 * catching errors. An HTML page nobody asked for is turned into a failure.
 */
import { clock } from '@/ui/clock'
import { asFailure, isHtmlPage, unexpectedPage } from './htmlPage'
import { parseInSlices, readInSlices } from './longLists'
import { watchSilence } from './silence'
import type { HttpAnswer, RequestConfig } from './types'

const timeout = 600_000

/**
 * `ok` can be false although the server answered with status 200, namely when an unexpected page
 * came.
 */
export interface Sent {
  ok: boolean
  response: HttpAnswer
}

/** Lists repeat their name; undefined and null are left out. */
function queryText(params: object = {}): string {
  // A single value is wrapped and so treated as a list of one: `{ a: [1, 2], b: null }` becomes
  // `a=1&a=2`. Objects are written as JSON.
  const query = new URLSearchParams()
  for (const [name, value] of Object.entries<unknown>({ ...params }))
    for (const item of [value].flat())
      if (item != null) query.append(name, typeof item === 'object' ? JSON.stringify(item) : String(item))
  return query.toString()
}

/** The address with its parameters. */
export function fullAddress({ url, params }: RequestConfig): string {
  const query = queryText(params)
  if (!query) return url
  // An address may already have a query: `x?a=1` with `{ b: 2 }` becomes `x?a=1&b=2`.
  return `${url}${url.includes('?') ? '&' : '?'}${query}`
}

type PlainBody = string | FormData | URLSearchParams

/**
 * These go to `fetch` as they are; other data, unless null or undefined, is sent as JSON.
 */
const isPlainBody = (data: unknown): data is PlainBody =>
  typeof data === 'string' || data instanceof FormData || data instanceof URLSearchParams

function requestOf({ method, headers, data, url }: RequestConfig): RequestInit {
  const sent = new Headers({ Accept: 'application/json, text/plain, */*', ...headers })
  const isJson = data != null && !isPlainBody(data)
  // A type given by the caller is kept. For a `FormData` none is set here, because the browser
  // must add the boundary between the parts itself.
  if (isJson && !sent.has('Content-Type')) sent.set('Content-Type', 'application/json')
  return {
    method,
    headers: sent,
    body: isJson ? JSON.stringify(data) : (data as PlainBody | undefined),
    credentials: 'include',
    // Reference lists carry the release in their address; everything else is asked anew.
    cache: url.includes('/reference/') ? 'default' : 'no-store',
  }
}

async function bodyOf(response: Response, { responseType, acceptsHtml }: RequestConfig): Promise<unknown> {
  const { ok, headers } = response
  const type = headers.get('Content-Type') ?? ''
  // Text is returned before any check for a page, so a caller who asks for text gets HTML as it
  // came.
  if (ok && responseType === 'text') return response.text()
  if (ok && responseType) {
    // A stored HTML file comes as an attachment.
    if (type.includes('text/html') && !acceptsHtml && !headers.has('Content-Disposition'))
      return unexpectedPage
    return responseType === 'blob' ? response.blob() : response.arrayBuffer()
  }
  // Failures arrive here even when a `responseType` was set, so that the server's reason can be
  // read.
  const text = await readInSlices(response)
  return ok && !acceptsHtml && isHtmlPage(text, type) ? unexpectedPage : parsed(text, type)
}

async function parsed(text: string, type: string): Promise<unknown> {
  if (!text) return null
  // Text that is neither declared as JSON nor begins like an object or a list is left alone, which
  // keeps long numeric ids intact.
  if (!type.includes('json') && !/^\s*[{[]/.test(text)) return text
  try {
    return await parseInSlices(text)
  } catch {
    // A body that only looks like JSON, or is declared so wrongly, is handed on as text and does
    // not make the call fail.
    return text
  }
}

/** Sends a request; one without an answer ends with status 0. Throws only for what can't be sent at all. */
export async function send(config: RequestConfig): Promise<Sent> {
  // This and the address are made outside the `try`: data that can't be written as JSON throws to
  // the caller and is not mistaken for a lost connection.
  const request = requestOf(config)
  const address = fullAddress(config)
  // The time limit and the silence watch share one controller; whichever comes first ends the
  // request.
  const abort = new AbortController()
  const stopTimer = clock.after(timeout, () => abort.abort())
  const stopWatching = watchSilence(config, () => abort.abort())
  try {
    const response = await fetch(address, { ...request, signal: abort.signal })
    // The watch ends as soon as the headers are there, since the line evidently works. The time
    // limit goes on and covers the body too.
    stopWatching(response)
    const data = await bodyOf(response, config)
    const headers = (name: string) => response.headers.get(name)
    const answer = { data, status: response.status, headers, config }
    return data === unexpectedPage
      ? { ok: false, response: asFailure(answer) }
      : { ok: response.ok, response: answer }
  } catch {
    // Also reached when the connection breaks while the body is read, so status 0 does not prove
    // that the server never answered.
    return { ok: false, response: { data: null, status: 0, headers: () => null, config } }
  } finally {
    stopTimer()
    // After an answer this is the second call; without a response it only stops the watch and
    // leaves the noted time of the answer as it is.
    stopWatching()
  }
}
