import { isRecord } from '@/core/http/calls'
import type { DeviceRequest } from './requests'

function shortHash(text: string): string {
  let hash = 0
  for (let index = 0; index < text.length; index++) hash = ((hash << 5) - hash + text.charCodeAt(index)) | 0
  return String(Math.abs(hash))
}

/** SHA-1 in hexadecimal; pages that are not served securely have no digest and get a short number. */
export async function hashRequestBody(text: string): Promise<string> {
  if (!text) return 'empty'
  try {
    const digest = await crypto.subtle.digest('SHA-1', new TextEncoder().encode(text))
    return Array.from(new Uint8Array(digest), (byte) => byte.toString(16).padStart(2, '0')).join('')
  } catch {
    return shortHash(text)
  }
}

/** The bounds of a query that ask for everything since some moment, such as `creationDateFrom` alone. */
export function openBounds(query: unknown): [name: string, since: number][] {
  if (!isRecord(query)) return []
  return Object.entries(query).flatMap(([name, value]) =>
    name.endsWith('From') && typeof value === 'number' && !(`${name.slice(0, -4)}To` in query)
      ? [[name, value]]
      : [],
  )
}

/** "The last three months" begin at another moment at each visit, so that moment is no part of the key. */
export async function answerKey({ method, url, data }: DeviceRequest): Promise<string> {
  const moving = openBounds(data).map(([name]) => [name, 'since'])
  const body = moving.length ? { ...(data as object), ...Object.fromEntries(moving) } : (data ?? {})
  return `${url}__${method}__${await hashRequestBody(typeof body === 'string' ? body : JSON.stringify(body))}`
}

function withoutRepeats(): (name: string, value: unknown) => unknown {
  const seen = new WeakSet<object>()
  return (_name, value) => {
    if (typeof value !== 'object' || !value) return value
    if (seen.has(value)) return undefined
    seen.add(value)
    return value
  }
}

/** A copy by way of JSON, without what leads in a circle; null for what can't be written at all. */
export function safeClone<Value>(value: Value): Value | null {
  if (value == null) return value
  for (const replacer of [undefined, withoutRepeats()]) {
    try {
      return JSON.parse(JSON.stringify(value, replacer)) as Value
    } catch {
      continue
    }
  }
  return null
}
