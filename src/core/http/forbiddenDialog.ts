import { clientConfig } from '@/core/config'
import { page } from '@/core/page'
import { clock } from '@/ui/clock'
import { ask, openDialogs } from '@/ui/dialogs/dialogs'
import { myalert } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import { navigation } from './hooks'

/**
 * The server has refused something since the last change of page. Only a page that can't open for it tells the user;
 * what else is refused leaves its place empty.
 */
export const refusedReads = { any: false }

let isOpen = false

/**
 * Tells that the user may not see or do this, and leads away from it with `leave`; with null the user is still where
 * they came from. Above another dialog it is only a toast: what the user does there goes on.
 */
export async function showForbiddenDialog(leave: (() => void) | null = () => history.back()): Promise<void> {
  if (isOpen) return
  if (openDialogs.length) return myalert('pop-error', t('SERVICE_MESSAGES.GENERAL.STATUS_403'))
  isOpen = true
  const supportEmail = page.appInfo?.supportEmail || clientConfig.supportEmail
  try {
    await ask({
      title: t('SERVICE_MESSAGES.FORBIDDEN_BOOTBOX.HEADER'),
      titleStyle: 'danger',
      message: supportEmail
        ? t('SERVICE_MESSAGES.FORBIDDEN_BOOTBOX.CONTENT') + supportEmail
        : t('SERVICE_MESSAGES.FORBIDDEN_BOOTBOX.WITHOUT_CONTACT'),
      buttons: [{ label: t('ACTIONS.GO_BACK'), value: true, style: 'warning' }],
    })
    if (leave) await leaveOrGoHome(leave)
  } finally {
    isOpen = false
  }
}

async function leaveOrGoHome(leave: () => void): Promise<void> {
  const address = location.href
  leave()
  await clock.wait(200)
  if (location.href === address) await navigation.go('home.dashboard').catch(() => navigation.go('home'))
}
