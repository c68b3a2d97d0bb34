import { rest, RestFailure } from '@/core/http/myrest'
import { offline } from '@/core/http/hooks'
import type { Method, RestCall } from '@/core/http/types'

/**
 * Where a call goes below `tulan`. Text is split at "/"; so is the first element of a list, while each
 * one after it is a segment of its own and may hold any text.
 */
export type Path = string | readonly [address: string, ...segments: (string | undefined)[]]
type Options = Pick<
  RestCall,
  | 'params'
  | 'data'
  | 'cacheable'
  | 'showError'
  | 'confirmation'
  | 'beforeSending'
  | 'findOutcome'
  | 'unattended'
>

/** Nothing was asked for, or the offline device doesn't hold it. */
export class NoRecord extends Error {
  readonly _ignorable = true
  constructor(readonly offlineNotCached = false) {
    super(offlineNotCached ? 'Not on this device' : 'No record is given')
  }
}

/**
 * Gives a value in place of a failed request's answer, for what a page can open without.
 *
 * @example const audits = await entityService.queryList('audit').catch(otherwise(undefined))
 */
export const otherwise =
  <Value>(value: Value) =>
  (failure: unknown): Value => {
    if (failure instanceof RestFailure) return value
    throw failure
  }

/** The same, but only for what the user may not see: any other failure stays one. */
export const ifRefused =
  <Value>(value: Value) =>
  (failure: unknown): Value => {
    if (failure instanceof RestFailure && failure.status === 403) return value
    throw failure
  }

export async function send<Answer>(call: RestCall): Promise<Answer> {
  const answer = await rest<Answer>(call)
  // An offline device answers so for what it doesn't hold.
  if (answer == null && call.method === 'GET' && offline.isOffline()) throw new NoRecord(true)
  return answer
}

export function segmentsOf(path: Path): (string | undefined)[] {
  if (typeof path === 'string') return path.split('/')
  if (!path.every(Boolean)) throw new NoRecord()
  const [address, ...segments] = path
  return [...address.split('/'), ...segments]
}

const ask =
  (method: Method) =>
  async <Answer>(path: Path, options: Options = {}): Promise<Answer> =>
    send({ method, root: 'tulan', segments: segmentsOf(path), ...options })

/**
 * Calls a path below `tulan` for which `entityService` has no operation; rejects when it fails.
 *
 * @example await post(['employee/department', departmentId], { data: employeeIds })
 */
export const get = ask('GET')
export const post = ask('POST')
export const put = ask('PUT')
export const remove = ask('DELETE')
