/*
 * Decides whether the user may be asked for notification permission, and asks in two steps: first
 * a dialog of the page, then the browser's own question. askForPermission doesn't repeat the
 * checks of shouldAskForPermission, so the caller makes them first. A refusal in the dialog is
 * stored, while agreeing only sets a flag in memory.
 */
import { deviceDetectorService } from '@/core/deviceDetector'
import { offline } from '@/core/http/hooks'
import { page } from '@/core/page'
import { getAppConfig } from '@/core/session/appConfig'
import { authService } from '@/core/session/authService'
import { storedText } from '@/core/storage'
import { ask, isDialogOpen } from '@/ui/dialogs/dialogs'
import { usePause } from '@/ui/dialogs/pause'
import { t } from '@/ui/translate'

const refusedForGood = storedText('do-not-ask-for-notification-permission')
let doNotAskForNotificationPermisionForThisSession = false

/**
 * The test for `Notification` comes first, because reading its permission would throw where the
 * browser lacks it. Whatever text is stored counts as a refusal, not just "true".
 */
export const shouldAskForPermission = (): boolean =>
  'Notification' in window &&
  !deviceDetectorService.isPhoneApp &&
  Notification.permission !== 'granted' &&
  refusedForGood.load() === undefined &&
  !doNotAskForNotificationPermisionForThisSession

/** The question would cover a dialog, or land on the page that is being opened; the answer needs a connection. */
const isBadMoment = () => page.stateBeingChanged || isDialogOpen() || offline.isOffline() || !navigator.onLine

/** Explains what the browser's own question is for before it comes. */
export async function askForPermission(): Promise<void> {
  if (isBadMoment()) return
  const applicationName = page.applicationName ?? (await getAppConfig()).applicationName
  const isWanted = await ask({
    when: usePause()(() => !isBadMoment()),
    id: 'browser-notification-permission-modal',
    title: t('BOOTBOX.NOTIFICATION.BROWSER_NOTIFICATION_PERMISSION_TITLE'),
    message: t('BOOTBOX.NOTIFICATION.BROWSER_NOTIFICATION_PERMISSION_CONTENT', { applicationName }),
    buttons: [
      { label: t('ACTIONS.DO_NOT_ASK_NOTIFICATION_PERMISSION_AGAIN'), value: false, style: 'danger' },
      { label: t('ACTIONS.OK'), value: true, style: 'success' },
    ],
  })
  // Only an explicit false is remembered. Any other falsy result ends here without a trace, so the
  // question may come again.
  if (isWanted === false) refusedForGood.save('true')
  if (!isWanted) return
  // Set before the browser asks, so even a denied or failed request isn't repeated in this
  // session.
  doNotAskForNotificationPermisionForThisSession = true
  const permission = await Notification.requestPermission().catch(() => undefined)
  if (permission === 'granted') await authService.updateFirebaseTokenAfterPermissionGrant()
}
