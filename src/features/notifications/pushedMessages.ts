import { page } from '@/core/page'
import { hasUnsavedWork } from '@/framework/records/lifeCycle/unsavedWork'
import type { PushMessageDetail } from '@/ui/deviceBridge'
import { openDialogs } from '@/ui/dialogs/dialogs'
import { events } from '@/ui/events'
import { myalert } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import { contentOf, notificationIn, type UserNotification } from './notification'
import { notifications, notificationService } from './notificationService'

function announce(notification: UserNotification): void {
  const { subject } = notification
  const content = contentOf(notification)
  myalert('pop-info', content || subject, { title: content ? subject : undefined, keep: true })
}

async function readArrivals(): Promise<void> {
  if (!page.user) return
  // Without an earlier answer there is no telling which of them are new.
  const knewOthers = notifications.isLoaded && !notifications.hasFailed
  const [arrived, ...more] = await notificationService.refreshUnread()
  if (!arrived || !knewOthers) return
  if (more.length) myalert('pop-info', t('NOTIFICATION.ARRIVED', { count: more.length + 1 }), { keep: true })
  else announce(arrived)
}

function onWorkerMessage({ data: message }: MessageEvent): void {
  const notification = message?.type === 'notificationClick' && notificationIn(message.data)
  if (notification) notificationService.clickOnMessage(notification)
}

function onPhoneMessage(event: Event): void {
  const { payload, clickNotification: wasTapped } = (event as CustomEvent<PushMessageDetail>).detail
  const notification = notificationIn(payload)
  if (!notification) return
  const isBusy = hasUnsavedWork() || openDialogs.length > 0
  if (wasTapped || !isBusy) return notificationService.clickOnMessage(notification)
  announce(notification)
  void notificationService.refreshUnread()
}

/** Follows clicks on push messages, and keeps the unread list current while the page is open. */
export function listenForNotifications(): void {
  // The channel's messages have no fixed format, so any of them is a reason to look.
  events.on('ReceivedBroadcast', () => void readArrivals())
  events.on('push-channel-returned', () => void readArrivals())
  events.on('tulan-network-status', ({ online }) => online && void readArrivals())
  if (window.deviceBridge) window.deviceBridge.eventEmitter.addEventListener('message', onPhoneMessage)
  else navigator.serviceWorker?.addEventListener('message', onWorkerMessage)
}
