import { clientConfig } from '@/core/config'
import { page } from '@/core/page'
import { authService } from '@/core/session/authService'
import { forgetUser } from '@/core/session/login/loginService'
import { logout as requestLogout } from '@/core/session/login/signInRequests'
import { releaseSession } from '@/core/session/sessionOwner'
import { keepDrafts } from '@/shell/keepDrafts'
import { ask } from '@/ui/dialogs/dialogs'
import { t } from '@/ui/translate'

async function isSessionEnded(): Promise<boolean> {
  const { ok, data, status } = await requestLogout()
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

export async function logout(): Promise<void> {
  const drafts = keepDrafts()
  forgetUser()
  authService.forget()
  page.stateBeingChanged = true
  await endSession()
  await drafts
  releaseSession()
  clientConfig.goToLogin()
}
