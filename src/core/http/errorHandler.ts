import { clientConfig } from '@/core/config'
import { leaveForLogin, offerToSignIn, type Saved } from '@/core/leaving'
import { page } from '@/core/page'
import { serviceMessages } from '@/core/serviceMessages'
import { clock } from '@/ui/clock'
import { events } from '@/ui/events'
import { myalert } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import { isRecord, isRecordWrite } from './calls'
import { showMessage } from './failureMessages'
import { refusedReads, showForbiddenDialog } from './forbiddenDialog'
import { offline, tokenRecovery } from './hooks'
import { unexpectedPage } from './htmlPage'
import { isRepeatable } from './repeatable'
import { changesSomething, mayBeDone } from './repeats'
import type { HttpAnswer, RequestConfig, ServerFailure, ServiceDef } from './types'

export interface ReportedFailure {
  serverError: unknown
  errorRequest: RequestConfig
}

declare module '@/ui/events' {
  interface AppEvents {
    /** A request failed; the page frame hands it to `errorSubmitter`. */
    'submit-error': ReportedFailure
    /** The server is starting, or failed without saying why. */
    serviceUnavailable: undefined
    /** The server has done what it was asked for. */
    serviceAnswered: undefined
  }
}

type Row = ServiceDef | null

const sessionMemory = 60_000
let last401 = -Infinity

let isAsking = false

/** Offers to sign in again, and says what is saved all the same. */
export async function tellSessionEnded(saved: Saved): Promise<void> {
  isAsking = true
  const signIn = await offerToSignIn(saved).finally(() => (isAsking = false))
  // Whoever stays has something to keep: the next 401 counts as the first.
  last401 = -Infinity
  if (signIn) leaveForLogin({ unasked: true })
}

function handle401(row: Row, failure: HttpAnswer, silent: boolean): void {
  // While the user is asked, no other call may take the page away.
  if (tokenRecovery.handleBypass401(failure) || isAsking) return
  const now = clock.now()
  const isOver = failure.config.url.includes('user/self') || now - last401 < sessionMemory
  last401 = isOver ? -Infinity : now
  if (isOver) return leaveForLogin()
  // A single 401 may pass, but nobody must take for saved what was not.
  if (!silent && changesSomething(row, failure.config))
    void tellSessionEnded(failure.config.recordId ? 'ALL_BUT_FILES' : 'NOTHING')
}

const kindOf = (row: Row) => (!row || row.pop ? 'pop-error' : 'error')

const showOwnMessage = (row: Row) => !!row && showMessage(kindOf(row), `${row.name}.failure`)

function handle403(row: Row): void {
  showOwnMessage(row)
  void showForbiddenDialog()
  page.stateBeingChanged = false
}

/** The identifier lets support find the failure in the server's log. */
function showGeneral(kind: string, identifier?: string): void {
  const text = serviceMessages.find('SERVER.INTERNAL_SERVER_ERROR') ?? 'Sunucu hatası oluştu! (TULAN-SYS-002)'
  myalert(kind, identifier ? `${text} (ID: ${identifier})` : text)
}

/** The first message that exists is shown: the call's own, the error code's, the given one, a general one. */
function reportRequestFailure(
  row: Row,
  { data, config }: HttpAnswer,
  name: string,
  params?: unknown[],
): void {
  const isShown = showOwnMessage(row)
  events.emit('submit-error', { serverError: data, errorRequest: config })
  if (isShown) return
  const { Code, DefParams, identifier }: ServerFailure = isRecord(data) ? data : {}
  const kind = kindOf(row)
  if (Code && showMessage(kind, Code.replaceAll('-', '_'), DefParams)) return
  if (!showMessage(kind, name, params)) showGeneral(kind, identifier)
}

function handleOther(row: Row, failure: HttpAnswer): void {
  const { Def, DefParams }: ServerFailure = isRecord(failure.data) ? failure.data : {}
  if (Def) reportRequestFailure(row, failure, `SERVER.${Def}`, DefParams)
  else reportRequestFailure(row, failure, 'GENERAL.STATUS_OTHER', [failure.config.url])
  if (!Def || Def === 'STARTUP_NOT_FINISHED') events.emit('serviceUnavailable')
}

/** Neither "not saved" nor "saved" would be true. */
function handleDoubt({ status, data, config }: HttpAnswer, isHarmless: boolean): void {
  if (status === 0) offline.setOffline(true)
  else {
    events.emit('submit-error', { serverError: data, errorRequest: config })
    events.emit('serviceUnavailable')
  }
  myalert('pop-error', t(`SERVICE_MESSAGES.MAY_BE_DONE.${isHarmless ? 'TRY_AGAIN' : 'LOOK_FIRST'}`))
}

function handleNoAnswer(row: Row, config: RequestConfig): void {
  if (!offline.isOffline()) {
    offline.setOffline(true)
    showMessage('pop-error', 'GENERAL.STATUS_0', [config.url])
  } else if (changesSomething(row, config)) {
    // The device has not kept it, and nobody must take it for done.
    myalert('pop-error', t('OFFLINE.NEEDS_CONNECTION'))
  }
}

/**
 * Where every failed request ends: decides what the user learns of it, and whether the session is over.
 * `isHarmless` says that the request can be sent again without a second effect.
 */
export function myhttpErrorHandler(
  row: Row,
  failure: HttpAnswer,
  isHarmless = isRepeatable(failure.config),
): void {
  const { status, config } = failure
  const isReport = config.url.endsWith('/error')
  const silent = isReport || !config.showError
  if (!silent && mayBeDone(row, failure)) {
    handleDoubt(failure, isHarmless)
  } else if (status <= 0) {
    if (!silent) handleNoAnswer(row, config)
  } else if (failure.data === unexpectedPage) {
    if (!silent) showMessage(kindOf(row), 'GENERAL.UNEXPECTED_PAGE')
  } else if (status === 401 && !clientConfig.isLoginPage()) {
    handle401(row, failure, silent)
  } else if (status === 403) {
    if (!isRecordWrite(config.method, config.url)) refusedReads.any ||= config.showError
    else if (config.showError) handle403(row)
  } else if (!isReport) {
    if (status !== 404) handleOther(row, failure)
    else if (!silent && !(row && showMessage(kindOf(row), `${row.name}.notFound`)))
      reportRequestFailure(row, failure, 'GENERAL.STATUS_404', [config.url])
  }
}
