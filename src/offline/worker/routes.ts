import { isHtmlPage } from '@/core/http/htmlPage'
import { isUnreachable } from '@/core/http/repeatable'
import { changeAnswers, deviceAccount } from '../device/account'
import { getCachedQueryResponse, keepAnswer, queuedFile } from '../device/answers'
import { getCacheStore, pictures, postCacheStore, statusCache } from '../device/answerStores'
import { stamped } from '../device/limitedCache'
import { emptyAnswer, fallbackHeader, parsed, readKind } from '../device/requests'
import { assetsRouteHandler, isClientFile } from './files'
import type { FetchEvent } from './scope'

type Handler = (event: FetchEvent) => Promise<Response>

/** The header tells the page that the server did not answer. */
const fromDevice = (data: unknown, status = 200) =>
  Response.json(data, { status, headers: { [fallbackHeader]: 'true' } })

/** Undefined when the server is away, also where a gateway says so in its place. */
async function tryNetwork(request: Request): Promise<Response | undefined> {
  const answer = await fetch(request).catch(() => undefined)
  return answer && !isUnreachable(answer) ? answer : undefined
}

const inBackground = (event: FetchEvent, work: Promise<unknown>) => event.waitUntil(work.catch(() => {}))

async function jsonOf(answer: Response): Promise<unknown> {
  const text = await answer.text()
  return isHtmlPage(text, answer.headers.get('Content-Type')) ? undefined : JSON.parse(text)
}

/** Records and queries: the network first, since a record's old text would be stored by the next save. */
const readHandler: Handler = async (event) => {
  const { method, url } = event.request
  const isGet = method === 'GET'
  const askedAt = Date.now()
  const request = {
    method,
    url,
    data: isGet ? undefined : parsed(await event.request.clone().text()) || undefined,
  }
  const account = deviceAccount()
  const answer = await tryNetwork(event.request)
  if (answer?.ok) {
    const keep = async (copy: Response) =>
      keepAnswer(
        [isGet ? getCacheStore : postCacheStore],
        { request, data: await jsonOf(copy), askedAt },
        await account,
      )
    inBackground(event, keep(answer.clone()))
  }
  if (answer) return answer
  try {
    const known =
      (await getCachedQueryResponse(request, await account)) ?? (isGet ? undefined : emptyAnswer(request))
    if (known !== undefined) return fromDevice(known)
    return fromDevice({ error: isGet ? 'OFFLINE_NOT_CACHED' : 'POST_CACHE_MISS', url }, 404)
  } catch (failure) {
    return fromDevice({ error: 'SW_CRITICAL_ERROR', message: (failure as Error).message }, 500)
  }
}

const storedFileHandler: Handler = async (event) => {
  const { url } = event.request
  const account = await deviceAccount()
  const answer = await tryNetwork(event.request)
  if (answer?.status === 200 && answer.headers.get('Content-Type')?.startsWith('image/')) {
    const keep = async (picture: Blob) => changeAnswers(account, () => pictures.put(url, picture))
    inBackground(event, answer.clone().blob().then(keep))
  }
  if (answer && answer.status !== 404) return answer
  const file = (await queuedFile(url, account)) ?? (answer ? undefined : await pictures.get(url))
  // Opened as a page, a drawing or an HTML file could run scripts in the client's name.
  if (file) return new Response(file, { headers: { 'Content-Security-Policy': 'sandbox' } })
  return answer ?? fromDevice({ error: 'OFFLINE_NOT_CACHED', url }, 404)
}

const statusRouteHandler: Handler = async (event) => {
  // Probes differ only in their time.
  const key = event.request.url.split('?')[0]!
  const answer = await tryNetwork(event.request)
  if (answer?.ok && answer.headers.get('Content-Type')?.includes('json'))
    inBackground(event, statusCache.put(key, stamped(answer.clone())))
  if (answer) return answer
  const known = await statusCache.match(key)
  if (known) return fromDevice(await known.json())
  return key.endsWith('/is-logged-in')
    ? fromDevice({ value: true })
    : fromDevice({ error: 'OFFLINE_STATUS_MISS' }, 404)
}

/** The page sees by the header that it has to send the logout again. */
const logoutRouteHandler: Handler = async ({ request }) =>
  (await tryNetwork(request)) ?? fromDevice({ value: true })

/** None for a request that goes to the network untouched, as all writes do: the page keeps them. */
export function handlerOf(request: Request): Handler | undefined {
  const { method, url } = request
  if (method === 'GET') {
    const { pathname } = new URL(url)
    if (isClientFile(request)) return assetsRouteHandler
    if (pathname.includes('/rest/tulan-status/')) return statusRouteHandler
    if (request.destination === 'image' && pathname.includes('/rest/tulan/')) return storedFileHandler
    if (pathname.endsWith('/rest/logout')) return logoutRouteHandler
  }
  const kind = readKind({ method, url })
  return kind && (kind === 'file' ? storedFileHandler : readHandler)
}
