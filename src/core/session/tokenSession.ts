import { clientConfig } from '@/core/config'
import { isRecord, isRecordWrite } from '@/core/http/calls'
import { showMessage } from '@/core/http/failureMessages'
import { navigation, type ReplayOutcome, type TokenRecovery } from '@/core/http/hooks'
import { callId } from '@/core/http/repeats'
import { send } from '@/core/http/transport'
import type { HttpAnswer, RequestConfig, ServerFailure } from '@/core/http/types'
import type { AppInfo } from '@/core/page'
import { reportFailureOf } from '@/ui/messages/myalert'

/** Renews the anonymous session behind a page that was opened with a content token. */

const errorStates: Record<string, string> = {
  TOKEN_EXPIRED: 'token-expired',
  TOKEN_NOT_SUITABLE: 'token-unsuitable',
}

const codeOf = (body: unknown): string => (isRecord(body) && (body as ServerFailure).Def) || ''

/** The page that says why a token doesn't open its content; undefined for other failures. */
export const tokenErrorState = (body: unknown): string | undefined => errorStates[codeOf(body)]

/** True when the failure was a token's, whose page is on its way. */
function showTokenError({ data }: HttpAnswer): boolean {
  const state = tokenErrorState(data)
  if (state) void navigation.go(state)
  return !!state
}

const infoPath = 'tulan-status/info'
let renewal: Promise<AppInfo | undefined> | undefined

async function renew(): Promise<AppInfo | undefined> {
  const { ok, response } = await send({
    method: 'GET',
    url: `${clientConfig.restBaseUrl}/${infoPath}`,
    withCredentials: true,
    cache: false,
    showError: false,
    headers: {},
  })
  return (ok && (response.data as AppInfo | null)) || undefined
}

export const anonymousSessionBootstrapService = {
  /** Renews the session by asking for the server's information; nothing when that failed. */
  revalidateSession: (): Promise<AppInfo | undefined> =>
    (renewal ??= renew().finally(() => (renewal = undefined))),
}

/** A lapsed session is refused without a word; an answer that says something means it. */
const saysNothing = (body: unknown): boolean => (typeof body === 'string' ? !body.trim() : !codeOf(body))

/** Nobody must take for handed in what the server did not accept. Whoever reads shows what is missing. */
function tellRefusal(config: RequestConfig): void {
  if (config.showError && isRecordWrite(config.method, config.url))
    reportFailureOf(callId(config), () => showMessage('pop-error', 'GENERAL.STATUS_OTHER'))
}

let lastRecovery: Promise<unknown> = Promise.resolve()

export const tokenedHttp401Recovery: TokenRecovery = {
  async scheduleReplay(config, failure, replay) {
    if (showTokenError(failure) || config.url.includes(infoPath))
      return { outcome: 'handled', success: false }
    if (!saysNothing(failure.data)) {
      tellRefusal(config)
      return { outcome: 'handled', success: false }
    }
    if (config.__tokenedSession401Retried) return { outcome: 'replay-failed', success: false }

    async function recover(): Promise<ReplayOutcome> {
      if (!(await anonymousSessionBootstrapService.revalidateSession())) {
        tellRefusal(config)
        return { outcome: 'replay-failed', success: false }
      }
      config.__tokenedSession401Retried = true
      const { ok, response } = await replay()
      // The token may have run out while the session had lapsed.
      if (!ok && !showTokenError(response) && response.status === 401) tellRefusal(config)
      return { outcome: ok ? 'replayed' : 'replay-failed', success: ok, response }
    }
    const recovery = lastRecovery.then(recover)
    lastRecovery = recovery.catch(() => {})
    return recovery
  },

  /** No 401 leads a visitor without an account to the login page. */
  handleBypass401(failure) {
    showTokenError(failure)
    return true
  },
}
