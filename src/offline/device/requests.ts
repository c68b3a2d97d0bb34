import { otherAddresses } from '@/catalog/addresses'
import { recordTypes } from '@/catalog/recordTypes'
import { isQuery } from '@/core/http/calls'

export type Fields = Record<string, unknown>

/** A request as the device knows it; `url` is absolute and has the parameters. */
export interface DeviceRequest {
  method: string
  url: string
  data?: unknown
}

/** What an address below `tulan/` is about. */
export interface Target {
  /** Everything before "/tulan/". */
  baseUrl: string
  /** The record type's whole path, such as "healthcare/intervention". */
  address: string
  /** The same, except that all kinds of stored files count as "resource". */
  entityPath: string
  /** What is asked of the type. */
  rest: string[]
}

export const fallbackHeader = 'X-Offline-Cache-Fallback'

const addresses = new Set<string>([...recordTypes.map(({ path }) => path), ...otherAddresses])

export const isRecordId = (segment = ''): boolean => /^[A-Za-z0-9]{24}$/.test(segment)

export function targetOf(url: string): Target | undefined {
  const { origin, pathname } = new URL(url)
  const [, before, path] = /^(.*?\/rest)\/tulan\/(.+)$/.exec(pathname) ?? []
  if (!path) return undefined
  const segments = path.split('/')
  const length = addresses.has(segments.slice(0, 2).join('/')) ? 2 : 1
  const address = segments.slice(0, length).join('/')
  const entityPath = segments[0] === 'resource' ? 'resource' : address
  return { baseUrl: origin + before, address, entityPath, rest: segments.slice(length) }
}

export const recordRead = ({ baseUrl, address }: Target, id: string): DeviceRequest => ({
  method: 'GET',
  url: `${baseUrl}/tulan/${address}/${id}`,
})

const listReads =
  /^(reference\/|name-list\/|job\/of-user\/)|\/(authorized|parent-node-names)$|\/(node-names-of-parent|get-binary-resource-ids-by-owner-entity)\//
const valueReads =
  /^(stats\/|entity\/(any-entity|implementor)\/|auth-delegation\/can-modify-entity\/|velshare\/(self-details|remote-training-status)$)|\/(cached|query[\w-]*|present-or-default|[\w-]+-owners)(\/|$)/
const listQueries = /^query(\/(report|relevant|with-companyquery|report-with-companyquery))?$/

export type ReadKind = 'record' | 'records' | 'file' | 'list' | 'count' | 'value'

function kindOfGet({ address, rest }: Target): ReadKind | undefined {
  const path = [address, ...rest].join('/')
  if (listReads.test(path)) return 'list'
  if (address === 'resource/binary-resource') return rest[0]?.includes('exists') ? 'value' : 'file'
  if (valueReads.test(path)) return 'value'
  if (rest[0]?.startsWith('count')) return 'count'
  if (!addresses.has(address)) return undefined
  if (!rest.length) return 'list'
  return rest.length === 1 && isRecordId(rest[0]) ? 'record' : undefined
}

/**
 * What a request reads, if the device may answer it. GETs are named one by one, because some of them act
 * (`.../complete`): one that is missing here fails without a connection.
 */
export function readKind({ method, url }: DeviceRequest): ReadKind | undefined {
  const target = targetOf(url)
  if (!target) return method === 'GET' && url.endsWith('/tulan-status/info') ? 'value' : undefined
  // What a one-time token opens belongs to no account, and messages are asked for by the moment.
  if (/^(tokened-content|message\/notification)$/.test(target.address)) return undefined
  if (method === 'GET') return kindOfGet(target)
  if (method !== 'POST' || !isQuery(new URL(url).pathname)) return undefined
  if (listQueries.test(target.rest.join('/'))) return 'records'
  return target.rest[0] === 'count' ? 'count' : 'value'
}

/** The answer to a read of which the device has nothing; undefined where "nothing" would be a wrong answer. */
export function emptyAnswer(request: DeviceRequest): unknown {
  const kind = readKind(request)
  if (request.method === 'GET') return kind === 'list' ? [] : kind === 'count' ? { count: 0 } : undefined
  if (!kind || kind === 'count') return undefined
  const { pathname } = new URL(request.url)
  if (pathname.includes('/stats/')) return { count: 0 }
  if (pathname.includes('/cached')) return {}
  return /\/(query|report)/.test(pathname) ? { list: [] } : []
}

export function headerOf(headers: Record<string, string>, name: string): string | undefined {
  return headers[name] ?? headers[name.toLowerCase()]
}

/** A text that is no JSON stays a text. */
export function parsed(data: unknown): unknown {
  if (typeof data !== 'string') return data
  try {
    return JSON.parse(data)
  } catch {
    return data
  }
}
