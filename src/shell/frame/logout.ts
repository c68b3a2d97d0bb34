import { clientConfig } from '@/core/config'
import { page } from '@/core/page'
import { authService } from '@/core/session/authService'
import { forgetUser } from '@/core/session/loginService'
import { logout as requestLogout } from '@/core/session/signInRequests'
import { ask } from '@/ui/dialogs'
import { events } from '@/ui/events'
import { t } from '@/ui/translate'

declare module '@/ui/events' {
  interface AppEvents {
    /** The user signs out: open forms keep their unsaved work on the device. */
    saveEntityToLocalStorageAfterLogout: undefined
  }
}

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
  events.emit('saveEntityToLocalStorageAfterLogout')
  forgetUser()
  authService.forget()
  page.stateBeingChanged = true
  await endSession()
  clientConfig.goToLogin()
}
