/*
 * Carries one REST call from its description to a `RestResult`. The definition found for the call
 * and the config built from it travel together through confirmation, waiting overlay, device
 * storage and transport; the outcome then takes either the success path or the failure path, which
 * settle messages and analytics. A call whose earlier attempt is in doubt first looks for the
 * outcome of that attempt. The call itself goes out only after the user's consent and a current
 * session have been checked. Blocking groups are shared by all calls, so one can hold up another.
 */
import { clientConfig } from '@/core/config'
import { getServiceDef } from '@/core/patterns/serviceDefs'
import { serviceMessages } from '@/core/serviceMessages'
import { clock } from '@/ui/clock'
import { confirm } from '@/ui/dialogs/dialogs'
import { alerts, dismissFailureOf, myalert, reportFailureOf } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import { events } from '@/ui/events'
import { beginWaiting } from '@/ui/waiting/waiting'
import { addressPath, isRecord, requestKey } from './calls'
import { myhttpErrorHandler } from './errorHandler'
import { analytics, offline, session, tokenRecovery } from './hooks'
import { tellQueued } from './offlineWrites'
import { referenceQuery } from './referenceQuery'
import { callId, mayBeDone, repeats } from './repeats'
import { send, type Sent } from './transport'
import type { HttpAnswer, RequestConfig, RestCall, RestResult, ServiceDef } from './types'

type Row = ServiceDef | null
type Result = RestResult<unknown>

/**
 * Stands for a refused question, an ended session, a `beforeSending` that said no, or a step that
 * threw. Status -1 does not count as unanswered, unlike 0.
 */
const notSent: Result = { ok: false, data: null, status: -1 }

/**
 * The question that comes with the call wins over the one in the service messages. Without a row
 * nothing is asked, even if the call brings a question.
 */
async function isConfirmed(row: Row, question?: string): Promise<boolean> {
  const message = row && (question ?? serviceMessages.find(`${row.name}.confirmation`))
  if (!row || !message) return true
  const defaultLabel = row.name.includes('delete') ? 'ACTIONS.DELETE' : 'FORMS.YES'
  return confirm({
    title: serviceMessages.find(`${row.name}.title`) ?? t('ACTIONS.APPROVAL_REQUIRED'),
    message,
    confirmLabel: t(row.confirmButtonLabel ?? defaultLabel),
    cancelLabel: t(row.cancelButtonLabel ?? 'FORMS.NO'),
    confirmStyle: row.confirmButtonStyle ?? 'danger',
    cancelStyle: row.cancelButtonStyle ?? 'primary',
    // Whatever its colours, a call that asks first is hard to take back.
    destructive: true,
  })
}

async function configOf(call: RestCall): Promise<RequestConfig> {
  const { method, params, data, headers = {}, responseType, showError = true } = call
  let url = clientConfig.restBaseUrl + addressPath(call)
  // The returned text starts with its own `?`, so it can only follow a path that has no query yet.
  if (method === 'GET' && url.includes('/reference/')) url += await referenceQuery()
  const config: RequestConfig = {
    withCredentials: true,
    method,
    url,
    cache: false,
    showError,
    params,
    headers,
  }
  // Data given with any other method is dropped here.
  if (method === 'POST' || method === 'PUT') config.data = data
  if (responseType) config.responseType = responseType
  if (call.acceptsHtml) config.acceptsHtml = true
  if (call.unattended) config.unattended = true
  return config
}

/** Groups of calls of which only one may run at a time. */
const runningGroups = new Set<string>()

/**
 * Polls instead of queueing: with `repeatAfterBlock` 2 it looks again every 2000 ms, and whoever
 * looks first after the release gets in, not whoever came first. The caller must run the returned
 * function, or the group stays closed.
 */
async function enterGroup({ dataBlocking: group, repeatAfterBlock = 1 }: ServiceDef): Promise<() => void> {
  if (!group) return () => {}
  while (runningGroups.has(group)) await clock.wait(repeatAfterBlock * 1000)
  // Nothing is awaited between the last look and this line, so two waiting calls cannot both
  // enter.
  runningGroups.add(group)
  return () => runningGroups.delete(group)
}

async function sendWaiting(config: RequestConfig, row: Row): Promise<Sent> {
  // `dataBlocking` has an effect only in rows that also set `dataWaiting`. The overlay starts
  // after the group is entered, so the time spent queueing for it shows none.
  if (!row?.dataWaiting) return sendOrFallBack(config, row)
  const leaveGroup = await enterGroup(row)
  const endWaiting = beginWaiting(row.name)
  try {
    // The `await` matters: without it the overlay would end and the group open while the request
    // is still running.
    return await sendOrFallBack(config, row)
  } finally {
    endWaiting()
    leaveGroup()
  }
}

/** The server's answer as the device completes it, or what the device has in its place. */
async function withDevice(config: RequestConfig, row: Row, first: Sent): Promise<Sent> {
  let sent = first
  // Becomes a success before the check below, so it is completed by the device like any other
  // answer.
  if (repeats.wasDeleted(sent.response))
    sent = { ok: true, response: { ...sent.response, status: 200, data: { removed: true } } }
  if (sent.ok) {
    const { response } = sent
    if (isFromDevice(response)) return sent
    await offline.cacheQueryResponse(response)
    return { ok: true, response: await offline.withQueuedWrites(response) }
  }
  // A fallback that throws counts as none, and the caller gets the original failure.
  const fallback = await offline.handleOfflineFallback(config, row, sent.response).catch(() => null)
  return fallback ? { ok: true, response: fallback } : sent
}

async function sendOrFallBack(config: RequestConfig, row: Row): Promise<Sent> {
  // An answer from here ends the call without any request.
  const held = await offline.holdBack(config)
  if (held) return { ok: true, response: held }
  if (!navigator.onLine) config.sentOffline = true
  const answer = send(config)
  // Once it is on its way: nobody waits for a slow phone.
  const letGo = offline.hold(config)
  try {
    const sent = await answer
    // After a success `letGo` runs twice, with true here and with false in the `finally` block, so
    // it has to bear the second call. After a failure it runs once, when the fallback has been
    // tried.
    if (sent.ok) letGo(true)
    return await withDevice(config, row, sent)
  } finally {
    letGo(false)
  }
}

function report(row: Row, status: number): void {
  if (clientConfig.analyticsEnabled && row?.eventLog)
    analytics.track(row.name, { type: 'httpcall', success: true, status })
}

const isFromDevice = ({ headers }: HttpAnswer) => headers('X-Offline-Cache-Fallback') === 'true'

const isQueued = ({ method }: RequestConfig, { status, data }: HttpAnswer) =>
  method !== 'GET' && (status === 200 || status === 202) && isRecord(data) && !!(data._queued || data.offline)

/**
 * The caller gets back what it sent: a body `{ name: 'Fall' }` and an answer `{ _queued: true }`
 * give one object with both fields, the body winning where names meet. A 202 is passed on as 200.
 */
function succeedQueued(config: RequestConfig, row: Row, response: HttpAnswer): Result {
  if (isRecord(config.data)) Object.assign(response.data as object, config.data)
  tellQueued()
  report(row, 200)
  return { ok: true, data: response.data, status: 200, response }
}

function showSuccess({ headers }: RequestConfig, row: Row, data: unknown): void {
  if (!row || headers['Skip-Success-Message'] === 'true') return
  if (isRecord(data) && data.removed === false) return
  if (isRecord(data) && (data.resolution === 'ApprovalNeeded' || data.resolution === 'Forbidden')) return
  const message = serviceMessages.find(`${row.name}.success`)
  const keep = alerts.some(({ type }) => type === 'danger')
  if (message) myalert(row.pop ? 'pop-success' : 'success', message, { keep })
}

/**
 * The old failure message goes and the success is noted before the branch for queued writes, so
 * both also happen for them. What they skip is the `serviceAnswered` event and the usual success
 * message.
 */
function succeed(config: RequestConfig, row: Row, response: HttpAnswer): Result {
  const { data, status } = response
  dismissFailureOf(callId(config))
  repeats.noteSuccess(config)
  if (isFromDevice(response)) offline.setOffline(true)
  if (isQueued(config, response)) return succeedQueued(config, row, response)
  // The report of a failure comes right behind it, and may succeed where nothing else does.
  if (!isFromDevice(response) && !config.url.endsWith('/error')) events.emit('serviceAnswered')
  showSuccess(config, row, data)
  report(row, status)
  return { ok: true, data, status, response }
}

async function fail(
  { findOutcome }: RestCall,
  config: RequestConfig,
  row: Row,
  first: HttpAnswer,
): Promise<Result> {
  // Counts as success with null data, so no error is shown. Callers must expect null even when
  // `ok` is true, and the cache in `myrest` drops such an answer.
  if (first.status === 404 && isRecord(first.data) && first.data.error === 'OFFLINE_NOT_CACHED') {
    report(row, 200)
    return { ok: true, data: null, status: 200, response: first }
  }
  // The replay uses `send` directly, so it passes neither the overlay nor the device's storage
  // again.
  const recovery =
    first.status === 401 ? await tokenRecovery.scheduleReplay(config, first, () => send(config)) : undefined
  if (recovery?.outcome === 'replayed' && recovery.response) return succeed(config, row, recovery.response)
  // Sent again, the call may have failed for another reason.
  const failure = recovery?.response ?? first
  const { data, status } = failure
  repeats.noteFailure(row, failure, findOutcome)
  // A 401 stays silent when recovery has dealt with it and did not delegate. If recovery brings
  // back a 500 instead, that is shown.
  if (!recovery || recovery.outcome === 'delegate' || status !== 401)
    reportFailureOf(callId(config), () => myhttpErrorHandler(row, failure))
  report(row, status)
  // The field is left out rather than set to false, so an ordinary failure has exactly three
  // fields.
  return { ok: false, data, status, ...(mayBeDone(row, failure) && { mayBeDone: true }) }
}

/** The server has done it, though its answer never came; null when it has nothing. */
async function findDone({ findOutcome }: RestCall, config: RequestConfig): Promise<Sent | null | undefined> {
  const data = await findOutcome?.().catch(() => undefined)
  // Null means that the server has nothing, undefined that nobody can tell: there is no
  // `findOutcome`, or it failed. The question asked before a second attempt depends on the
  // difference.
  if (!data) return data === null ? null : undefined
  if (repeats.lacksCorrections(config, data))
    myalert('pop-warning', t('SERVICE_MESSAGES.MAY_BE_DONE.CORRECTED_SINCE'))
  // With no headers to find, this passes for an answer of the server and not of the device.
  return { ok: true, response: { data, status: 200, headers: () => null, config } }
}

/** Runs one request with all that its pattern asks for: confirmation, waiting overlay and messages. */
export async function myhttp(call: RestCall): Promise<Result> {
  const row = getServiceDef(requestKey(call))
  let config: RequestConfig
  let sent: Sent | null | undefined
  try {
    config = await configOf(call)
    const isAgain = repeats.isDoubtful(config)
    if (isAgain) sent = await findDone(call, config)
    if (!sent) {
      const isWanted = isAgain ? repeats.confirm(config, sent === null) : isConfirmed(row, call.confirmation)
      // The session is checked after the answer to the question, since it may end while the dialog
      // is open.
      if (!(await isWanted) || !session.isCurrent()) return notSent
      // The first attempt may have arrived while the question was open.
      if (isAgain) sent = await findDone(call, config)
    }
    if (!sent) {
      // Runs only when a request is really about to go out, not when the earlier attempt turned
      // out to be done.
      if (call.beforeSending && !(await call.beforeSending())) return notSent
      sent = await sendWaiting(config, row)
      // The server may refuse the second attempt because it has the first.
      const mayHaveIt = !sent.ok && (isAgain || mayBeDone(row, sent.response))
      // Both null and undefined leave the failure as it was; only a found outcome turns it into a
      // success.
      if (mayHaveIt) sent = (await findDone(call, config)) ?? sent
    }
  } catch (failure) {
    console.error(failure)
    return notSent
  }
  return sent.ok ? succeed(config, row, sent.response) : fail(call, config, row, sent.response)
}
