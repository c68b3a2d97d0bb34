/*
 * Exposes the notification service, its shared list and the push listener directly, while the
 * visible parts go through lazyPart, each with a dynamic import of its component.
 */
import { lazyPart } from '@/core/lazyPart'

export { notifications, notificationService } from './notificationService'
export { listenForNotifications } from './pushedMessages'

export const ApplicationHeaderNotificationItem = lazyPart(
  () => import('./ApplicationHeaderNotificationItem.vue'),
)
export const NotificationList = lazyPart(() => import('./NotificationList.vue'))
export const NotificationModal = lazyPart(() => import('./NotificationModal.vue'))
export const BrowserAndMobileNotificationPermission = lazyPart(
  () => import('./prompts/BrowserAndMobileNotificationPermission'),
)
