import { limitedCache, stamped } from '../device/limitedCache'
import { type FetchEvent, worker } from './scope'

/** Filled in by the build: what an offline page may load, by its path beside the worker. */
declare const RELEASE: { id: string; files: string[] }

const releasePrefix = 'tulan-release-'
const releaseCache = releasePrefix + RELEASE.id
const assetsCache = limitedCache('tulan-assets-cache', 604_800)
const folder = new URL('./', worker.location.href).href
const releaseFiles = new Set(RELEASE.files.map((name) => folder + name))
const fetchesAtOnce = 5

/** The name of such a file changes with its content. */
const isHashed = (url: string) => url.startsWith(`${folder}assets/`)

/** Fetches the release's files. Rejects when one is missing, which leaves the former worker in charge. */
export async function installRelease(): Promise<void> {
  const cache = await caches.open(releaseCache)
  const left = [...releaseFiles]
  async function fetchRest(): Promise<void> {
    for (let url = left.pop(); url; url = left.pop()) {
      if (await cache.match(url)) continue
      const known = isHashed(url) && (await caches.match(url))
      const answer = known || (await fetch(url, { cache: isHashed(url) ? 'default' : 'no-cache' }))
      if (!answer.ok) throw new Error(`${url}: ${answer.status}`)
      await cache.put(url, stamped(answer))
    }
  }
  await Promise.all(Array.from({ length: fetchesAtOnce }, fetchRest))
}

/** The last complete release stays: pages that are open still load their screens from it. */
export async function dropOldReleases(): Promise<void> {
  const others = (await caches.keys()).filter(
    (name) => name.startsWith(releasePrefix) && name !== releaseCache,
  )
  const mark = `${folder}installed`
  let isPreviousFound = false
  for (const cacheName of others.toReversed()) {
    if (!isPreviousFound && (await caches.match(mark, { cacheName }))) isPreviousFound = true
    else await caches.delete(cacheName)
  }
  await (await caches.open(releaseCache)).put(mark, new Response())
}

export function isClientFile({ url, destination }: Request): boolean {
  const { pathname } = new URL(url)
  if (!url.startsWith(folder) || /\/(rest|plugins|control)\/|atmosphere|bridge/i.test(pathname)) return false
  return (
    ['document', 'script', 'style', 'image', 'font', 'worker'].includes(destination) ||
    /\/assets?\//.test(pathname)
  )
}

/** A page and its scripts come from one release: a newer page would name files that the device lacks. */
async function fromRelease(url: string): Promise<Response | undefined> {
  const path = url.split(/[?#]/)[0]!
  const name = [path, `${path}.html`].find((one) => releaseFiles.has(one))
  return name ? caches.match(name, { cacheName: releaseCache }) : undefined
}

async function refresh(request: Request, event: FetchEvent): Promise<Response> {
  const answer = await fetch(request)
  if (answer.status === 200)
    event.waitUntil(assetsCache.put(request.url, stamped(answer.clone())).catch(() => {}))
  return answer
}

async function withoutNetwork({ url, mode }: Request): Promise<Response> {
  const known = await caches.match(url)
  if (known) return known
  if (mode !== 'navigate') return new Response('Offline resource not cached', { status: 404 })
  return Response.redirect(folder + (url.split(/[?#]/)[0] === folder ? 'main' : 'login'))
}

export async function assetsRouteHandler(event: FetchEvent): Promise<Response> {
  const { request } = event
  const own = (await fromRelease(request.url)) ?? (isHashed(request.url) && (await caches.match(request.url)))
  if (own) return own
  const stale = await assetsCache.match(request.url)
  const fresh = refresh(request, event)
  if (!stale) return fresh.catch(() => withoutNetwork(request))
  event.waitUntil(fresh.catch(() => {}))
  return stale
}
