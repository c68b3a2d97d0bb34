import { offline, session } from '@/core/http/hooks'
import { keepWork, leaveForLogin, losesNothing } from '@/core/leaving'
import { page } from '@/core/page'
import { authService } from '@/core/session/authService'
import { forgetUser } from '@/core/session/login/loginService'
import { pendingLogout } from '@/core/session/login/pendingLogout'
import { logout as requestLogout } from '@/core/session/login/signInRequests'
import { releaseSession } from '@/core/session/sessionOwner'
import { forgetOfflineAnswers, startedOfflineService } from '@/offline/start'
import { mayLeave, savesEnd } from '@/framework/records/lifeCycle/unsavedWork'
import { clock } from '@/ui/clock'
import { ask, confirm } from '@/ui/dialogs/dialogs'
import { t } from '@/ui/translate'

async function isSessionEnded(): Promise<boolean> {
  const { ok, data, status, response } = await requestLogout()
  if (ok ? response?.headers('X-Offline-Cache-Fallback') : status <= 0 && offline.isOffline()) {
    pendingLogout.keep()
    return true
  }
  // Without a session there is none to end.
  return ok ? data?.value !== false : status === 401
}

/** A session that goes on is a risk on a shared device, so nobody leaves without knowing. */
async function endSession(): Promise<void> {
  if (await isSessionEnded()) return
  const again = await ask({
    title: t('FRAME.STILL_SIGNED_IN.TITLE'),
    message: t('FRAME.STILL_SIGNED_IN.MESSAGE'),
    buttons: [
      { label: t('FRAME.STILL_SIGNED_IN.LEAVE'), value: false },
      { label: t('FRAME.STILL_SIGNED_IN.TRY_AGAIN'), value: true, style: 'primary' },
    ],
    dismissible: false,
  })
  if (again) await endSession()
}

async function mayLeaveUnsent(): Promise<boolean> {
  const number = await (await startedOfflineService())?.countUnsent()
  if (!number) return true
  return confirm({
    title: t('OFFLINE.UNSENT.TITLE'),
    message: t('OFFLINE.UNSENT.LOGOUT_QUESTION', { number }),
    confirmLabel: t('OFFLINE.UNSENT.LOGOUT'),
    cancelLabel: t('ACTIONS.CANCEL'),
  })
}

export async function logout(): Promise<void> {
  await savesEnd()
  if (!(await mayLeaveUnsent())) return
  if (!(await keepWork()) && !losesNothing() && !(await mayLeave())) return
  forgetUser()
  authService.forget()
  page.stateBeingChanged = true
  await forgetOfflineAnswers()
  await endSession()
  releaseSession()
  leaveForLogin({ sessionEnded: false, unasked: true })
}

const longestWait = 5000
const inTime = <Result>(work: Promise<Result>) => Promise.race([work, clock.wait(longestWait)])

/** Ends the session of an empty desk, unless another tab has done so. */
export async function leaveUnattended(): Promise<void> {
  if (!session.isCurrent()) return
  // Without a connection nobody could sign in again, so the device then stays usable.
  if (!offline.isOffline()) {
    authService.forget()
    await inTime(forgetOfflineAnswers())
    if (!(await inTime(isSessionEnded()))) pendingLogout.keep()
    releaseSession()
  }
  leaveForLogin({ sessionEnded: false })
}
