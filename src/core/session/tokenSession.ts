import { clientConfig } from '@/core/config'
import { isRecord } from '@/core/http/calls'
import { navigation, type ReplayOutcome, type TokenRecovery } from '@/core/http/hooks'
import { send } from '@/core/http/transport'
import type { HttpAnswer, ServerFailure } from '@/core/http/types'
import type { AppInfo } from '@/core/page'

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

let lastRecovery: Promise<unknown> = Promise.resolve()

export const tokenedHttp401Recovery: TokenRecovery = {
  async scheduleReplay(config, failure, replay) {
    if (showTokenError(failure) || config.url.includes(infoPath) || !saysNothing(failure.data))
      return { outcome: 'handled', success: false }
    if (config.__tokenedSession401Retried) return { outcome: 'replay-failed', success: false }

    async function recover(): Promise<ReplayOutcome> {
      if (!(await anonymousSessionBootstrapService.revalidateSession()))
        return { outcome: 'replay-failed', success: false }
      config.__tokenedSession401Retried = true
      const { ok, response } = await replay()
      // The token may have run out while the session had lapsed.
      if (!ok) showTokenError(response)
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
