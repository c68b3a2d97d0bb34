import { isRecord } from './calls'
import { unexpectedPage } from './htmlPage'

/** Which calls may be sent again after one whose answer was lost: the server may have done it. */

/** Where records are posted to, with their own id or without; whatever else is posted is a command. */
const recordPath =
  /^(((healthcare|pharma)\/)?[\w-]+(\/[A-Za-z0-9]{24})?|form\/risk-eval|resource\/[\w-]+(\/base-64)?)$/
const harmlessCommand =
  /\/update-|-stemming\/|\/create-or-return-|\/preview\/|\/(monitoringPlanItem|convert-risks|save-quiz|upload-session|contact)$/
const creatingPut = /\/(revision|[\w-]*import)(\/|$)/
/** Some GETs send messages to people or prescriptions to the insurer, or start a search. */
const startingGet = /\/(send[-/]|sign\/|delete-without-sign\/|literature-scan\/scan\/|action\/crawl\/)/

const hasId = (record: unknown) => isRecord(record) && !!(record._id || record.id)

export interface RepeatedCall {
  method: string
  url: string
  data?: unknown
  /** A file, which is stored under an id of its own. */
  upload?: unknown
}

export const startsSomething = ({ method, url }: RepeatedCall): boolean =>
  method === 'GET' && startingGet.test(url)

/** Sent twice, the call has the effect of one: the server knows by its id what it already has. */
export function isRepeatable(call: RepeatedCall): boolean {
  const { method, url, data, upload } = call
  const path = /(?:^|\/)(?:tulan|admin)\/([^?]*)/.exec(url)?.[1] ?? ''
  const records = [data].flat()
  if (upload || method === 'DELETE') return true
  if (method === 'GET') return !startsSomething(call)
  if (method === 'POST')
    return harmlessCommand.test(path) || (recordPath.test(path) && !!records.length && records.every(hasId))
  const namesRecord = /\/[A-Za-z0-9]{24}(\/|$)/.test(path)
  const isOfStored = namesRecord || records.every((record) => hasId(record) || !isRecord(record))
  return isOfStored && !creatingPut.test(path)
}

/** The server, or the gateway before it, is away; the same request may succeed later. */
export const isUnreachable = ({ status }: { status: number }): boolean => status <= 0 || status >= 502

/**
 * The server is away, and may have done it before. It gives a reason when it is too busy to begin, and a proxy that
 * answers with a page of its own has passed nothing on.
 */
export const isUnanswered = ({ status, data }: { status: number; data?: unknown }): boolean =>
  isUnreachable({ status }) &&
  status >= 0 &&
  data !== unexpectedPage &&
  !(status === 503 && isRecord(data) && data.Def)
