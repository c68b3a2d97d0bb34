import { answeredWrites, otherReads, queries, withHealthData, withoutHealthData } from '@/catalog/calls'
import type { Method, RestCall } from './types'

/** How a call is told apart: its path, the keys it is looked up by, and what kind of call it is. */

/** True for a JSON object; false for lists, form data, files and the like. */
export const isRecord = (value: unknown): value is Record<string, unknown> =>
  Object.prototype.toString.call(value) === '[object Object]'

const elements = ({ root, segments = [] }: RestCall) => [root, ...segments]

/** The path as its caller gave it, such as "tulan/incident/query". */
export const pathText = (call: RestCall): string => elements(call).join('/')

/** The path as it is sent: every element encoded, a missing one written ".". */
export function addressPath(call: RestCall): string {
  const parts = [...call.root.split('/'), ...(call.segments ?? [])]
  return parts.map((part) => `/${encodeSegment(part)}`).join('')
}

function encodeSegment(segment: string | undefined): string {
  // A browser would take it for "one level up", however it is encoded.
  if (segment === '..') throw new URIError('".." is no path segment')
  return encodeURIComponent(segment || '.')
}

/** What the request patterns are matched against, such as "POST:/tulan/incident/query". */
export function requestKey(call: RestCall): string {
  const path = elements(call).map((element) => `/${element || '.'}`)
  const { byPassApproval }: { byPassApproval?: unknown } = call.params ?? {}
  const bypass = byPassApproval === true ? '?byPassApproval' : ''
  return `${call.method}:${path.join('')}${bypass}`
}

/** The path below `tulan/`, the same for a visitor with a content token as for a user. */
const belowTulan = (address: string) =>
  /(?:^|\/)tulan\/(?:tokened-content\/[^/?]+\/)?([^?]*)/.exec(address)?.[1] ?? ''

const anyOf = (paths: readonly string[]) =>
  paths.join('|').replaceAll('<type>', '[\\w-]+(/[\\w-]+){0,2}').replaceAll('<word>', '[^/]+')
const matcher = (paths: readonly string[]) => new RegExp(`^(${anyOf(paths)})$`)

const queryPaths = matcher(queries)
const readPaths = matcher([...queries, ...otherReads])
const answeredPaths = matcher(answeredWrites)
const healthPaths = matcher(withHealthData)
const otherPaths = new RegExp(`^(${anyOf(withoutHealthData)})(/|$)`)

/** True for the address of a POST that asks for records or figures. */
export const isQuery = (address: string): boolean => queryPaths.test(belowTulan(address))

/** True for a call that changes records; `address` is its path, with or without the server. */
export function isRecordWrite(method: Method, address: string): boolean {
  const path = belowTulan(address)
  return !!path && method !== 'GET' && !(method === 'POST' && readPaths.test(path))
}

/** True for a call whose body is kept nowhere. */
export const sendsPassword = (address: string, body?: unknown): boolean =>
  address.includes('password') || /"\w*password":"[^"]/i.test(JSON.stringify(body) ?? '')

/** True for a call about somebody's health: its body is in no report, and on the device only sealed. */
export function isAboutHealth(address: string): boolean {
  const path = belowTulan(address)
  return !!path && (healthPaths.test(path) || !otherPaths.test(path))
}

/** True for a call that the device may keep and send later. What a one-time token opens belongs to no account. */
export function isQueueable(method: Method, address: string, body?: unknown): boolean {
  if (answeredPaths.test(belowTulan(address)) || address.includes('tulan/tokened-content/')) return false
  return isRecordWrite(method, address) && !sendsPassword(address, body)
}

const singleRecord = /^tulan\/[A-Za-z_-]+\/[A-Za-z0-9]{24}$/

/** Only reads that are known to change nothing; a GET may act, as `.../complete` does. */
export function isCacheable(call: RestCall): boolean {
  if (call.cacheable === false) return false
  const last = elements(call).at(-1)
  if (call.method === 'POST') return last === 'query' || last === 'authorized'
  if (call.method !== 'GET') return false
  const path = pathText(call)
  return (
    last === 'cached' ||
    last === 'authorized' ||
    path.startsWith('tulan/reference') ||
    singleRecord.test(path)
  )
}

/** Lists count as sets: the same ids in another order ask for the same thing. */
function withSortedLists(body: unknown): unknown {
  if (!isRecord(body)) return body
  const fields = Object.entries(body)
  return Object.fromEntries(
    fields.map(([name, value]) => [name, Array.isArray(value) ? value.toSorted() : value]),
  )
}

/** Equal for calls that one answer can serve. */
export function cacheKey(call: RestCall): string {
  const { method, params = null, data, responseType } = call
  const path = pathText(call)
  try {
    const body = method === 'POST' && data ? withSortedLists(data) : null
    return JSON.stringify({ method, path, params, data: body, responseType })
  } catch {
    return `${method}:${path}`
  }
}
