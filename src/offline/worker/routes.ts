import { isRecord } from '@/core/http/calls'
import { isHtmlPage } from '@/core/http/htmlPage'
import { isUnanswered, isUnreachable } from '@/core/http/repeatable'
import { changeAnswers, deviceAccount } from '../device/account'
import { getCachedQueryResponse, keepAnswer, queuedFile } from '../device/answers'
import { getCacheStore, pictures, postCacheStore, statusCache } from '../device/answerStores'
import { enqueueOfflineRequest } from '../device/enqueue'
import { stamped } from '../device/limitedCache'
import { registerBackgroundSync } from '../device/messages'
import { isOfflineEnabled, type Write } from '../device/queue'
import { emptyAnswer, fallbackHeader, type Fields, parsed, readKind } from '../device/requests'
import { assetsRouteHandler, isClientFile } from './files'
import { type FetchEvent, worker } from './scope'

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

async function writeOf(request: Request): Promise<Write> {
  const { method, url } = request
  const { 'content-type': type = '', ...all } = Object.fromEntries(request.headers)
  // The browser adds its own again.
  const headers = Object.fromEntries(Object.entries(all).filter(([name]) => /^(x-|skip-)/.test(name)))
  if (!type.startsWith('multipart/'))
    return { method, url, headers, data: parsed(await request.text()) || {} }

  const fields: Fields = {}
  let upload: Write['upload']
  for (const [name, value] of await request.formData()) {
    if (typeof value === 'string') fields[name] = parsed(value)
    else if (name === 'data') fields.data = parsed(await value.text())
    else upload ??= { fields, fileField: name, fileName: value.name, file: value }
  }
  return { method, url, headers, data: isRecord(fields.data) ? fields.data : fields, upload }
}

/** A write that the device can't keep fails as it would without a worker. */
const offlineAwareWriteHandler: Handler = async ({ request }) => {
  const copy = request.clone()
  const account = await deviceAccount()
  const answer = await fetch(request).catch(() => Response.error())
  if (!isUnreachable(answer)) return answer
  try {
    const write = await writeOf(copy)
    if (!account || !isOfflineEnabled(write)) return answer
    const data = await jsonOf(answer.clone()).catch(() => null)
    const mayBeStored = isUnanswered({ status: answer.status, data })
    const queued = await enqueueOfflineRequest(write, account, { mayBeStored })
    void registerBackgroundSync(worker.registration)
    return fromDevice(queued, 202)
  } catch {
    return answer
  }
}

/** Records and queries: the network first, since a record's old text would be stored by the next save. */
const readHandler: Handler = async (event) => {
  const { method, url } = event.request
  const isGet = method === 'GET'
  const read = {
    method,
    url,
    data: isGet ? undefined : parsed(await event.request.clone().text()) || undefined,
  }
  const account = deviceAccount()
  const answer = await tryNetwork(event.request)
  if (answer?.ok) {
    const keep = async (copy: Response) =>
      keepAnswer([isGet ? getCacheStore : postCacheStore], read, await jsonOf(copy), await account)
    inBackground(event, keep(answer.clone()))
  }
  if (answer) return answer
  try {
    const known =
      (await getCachedQueryResponse(read, await account)) ?? (isGet ? undefined : emptyAnswer(read))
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

/** None for a request that goes to the network untouched. */
export function handlerOf(request: Request): Handler | undefined {
  const { method, url, headers } = request
  if (headers.has('X-Offline-Sync-Replay')) return undefined
  if (method === 'GET') {
    const { pathname } = new URL(url)
    if (isClientFile(request)) return assetsRouteHandler
    if (pathname.includes('/rest/tulan-status/')) return statusRouteHandler
    if (request.destination === 'image' && pathname.includes('/rest/tulan/')) return storedFileHandler
    if (pathname.endsWith('/rest/logout')) return logoutRouteHandler
  }
  const kind = readKind({ method, url })
  if (kind) return kind === 'file' ? storedFileHandler : readHandler
  return headers.get('X-Offline-Enabled') === 'true' && url.includes('/rest/tulan/')
    ? offlineAwareWriteHandler
    : undefined
}
