import { clock } from '@/ui/clock'
import { myalert } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import { cacheKey, isCacheable, isRecordWrite, pathText } from './calls'
import { myhttp } from './myhttp'
import { prepareBody } from './offlineWrites'
import { isUnanswered } from './repeatable'
import type { RestCall, RestResult } from './types'

const cacheTime = 180_000

/** Answers of repeated reads, also of those still running. */
const cache = new Map<string, Promise<RestResult<unknown>>>()
let stopTimer = () => {}

/** Forgets every cached answer: for a navigation, an upload, and whoever knows that they are stale. */
export function clearCache(): void {
  cache.clear()
  stopTimer()
  stopTimer = clock.after(cacheTime, () => cache.clear())
}
clearCache()

async function share(call: RestCall): Promise<RestResult<unknown>> {
  const key = cacheKey(call)
  const known = cache.get(key)
  if (known) {
    const result = await known
    return result.ok ? { ok: true, data: result.data, status: 200 } : result
  }
  const answer = myhttp(call)
  cache.set(key, answer)
  const result = await answer
  // Nothing comes from a device without connection, which may have one at the next call.
  const isKept = result.ok && result.data != null
  if (!isKept && cache.get(key) === answer) cache.delete(key)
  return result
}

async function sendAlways(call: RestCall): Promise<RestResult<unknown>> {
  clearCache()
  const result = await myhttp(call)
  // A read sent while the write was running may hold the state before it.
  if (result.ok && isRecordWrite(call.method, pathText(call))) clearCache()
  return result
}

/**
 * The one road to the server's REST interface. Never rejects; a failure's message has been shown.
 *
 * @example const { ok, data } = await myrest<Info>({ method: 'GET', root: 'tulan-status', segments: ['info'] })
 */
export function myrest<Body>(call: RestCall): Promise<RestResult<Body>> {
  const prepared = prepareBody(call)
  const result = isCacheable(prepared)
    ? share({ ...prepared, headers: { ...prepared.headers, 'X-Cache-Enabled': 'true' } })
    : sendAlways(prepared)
  return result as Promise<RestResult<Body>>
}

/** A request failed, and the request layer has told what the user has to know of it. */
export class RestFailure extends Error {
  /** Whoever acts on success only need not catch it. */
  readonly _ignorable = true
  constructor(
    readonly data: unknown,
    readonly status: number,
    readonly call?: RestCall,
  ) {
    super(`Request failed with status ${status}`)
  }

  /** The server has said no. Without an answer it may have done it all the same. */
  get isRefusal(): boolean {
    return this.status > 0 && !isUnanswered(this)
  }

  /** For what the user has asked for: a refused read says nothing of itself. */
  tell(): void {
    const { status, call } = this
    if (status !== 403 || !call || call.showError === false) return
    if (!isRecordWrite(call.method, pathText(call)))
      myalert('pop-error', t('SERVICE_MESSAGES.GENERAL.STATUS_403'))
  }
}

/**
 * `myrest` for callers that only want the answer: rejects with a `RestFailure`.
 *
 * @example const info = await rest<Info>({ method: 'GET', root: 'tulan-status', segments: ['info'] })
 */
export async function rest<Body>(call: RestCall): Promise<Body> {
  const result = await myrest<Body>(call)
  if (!result.ok) throw new RestFailure(result.data, result.status, call)
  return result.data
}
