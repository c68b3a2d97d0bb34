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

const belowTulan = (address: string) => /(?:^|\/)tulan(\/[^?]*)/.exec(address)?.[1] ?? ''

/** Whole segments behind the record type: "report-spec" is a type, and saving one is a write. */
const queryVerb = /^\/stats\/|.\/(query(-[\w-]+)?|count|report|cached|authorized)(\/|$)/

/** Words in the path of other POSTs that change no record. */
const readMarks = [
  'excel-report',
  'pdf',
  '-to-download',
  'event-log',
  'can-approve',
  'roles-with-right',
  '/name-like',
  '/generate-identifier',
  '/show-group',
  '/groups-of',
  '/show-required',
  '/get-required-specs',
  '/relationships',
  '/sustainability-standard-owners',
  '/job-assignments-for-roles',
  '/capacity-plan/',
  '/getNext',
  '/next-mandatory-date/',
  '/scraper/',
  '/all-included-default',
  '/training-certificate/detail',
  '/employee-training-classification/',
  '/missing-employee-counts',
  '/populate-sync-training-call/',
]

/** True for the address of a POST that asks for records or figures. */
export const isQuery = (address: string): boolean => queryVerb.test(belowTulan(address))

/** True for a call that changes records; `address` is its path, with or without the server. */
export function isRecordWrite(method: Method, address: string): boolean {
  const path = belowTulan(address)
  if (method === 'GET' || !path || path === '/error') return false
  if (method === 'POST' && path === '/form-templates') return false
  return !isQuery(address) && !readMarks.some((mark) => path.includes(mark))
}

/** True for a call whose body is kept nowhere. */
export const sendsPassword = (address: string, body?: unknown): boolean =>
  address.includes('password') || /"\w*password":"[^"]/i.test(JSON.stringify(body) ?? '')

const healthPaths =
  /\/(examination|healthcare|health-vital|prescription|sensitive-info|employee-health-record|vaccination|immuni|occupational-disease|activity-permission|jobtransfer|returntowork|psychological-exam|employee-owned|ibys)/

/** True for a call about somebody's health: its body is in no report, and on the device only sealed. */
export const isAboutHealth = (address: string): boolean => healthPaths.test(belowTulan(address))

/** The screen goes on with what the server makes of these, such as the id of a new revision. */
const needsAnswer = /\/(revision|import[\w-]*|convert-risks|create-or-return-from-template)(\/|$)/

/** True for a call that the device may keep and send later. What a one-time token opens belongs to no account. */
export function isQueueable(method: Method, address: string, body?: unknown): boolean {
  const path = belowTulan(address)
  if (needsAnswer.test(path) || path.startsWith('/tokened-content/')) return false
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
