import { defineAsyncComponent } from 'vue'

export type { UserNotification } from './notification'
export { notifications, notificationService } from './notificationService'
// Every page shows it.
export { default as ApplicationHeaderNotificationItem } from './ApplicationHeaderNotificationItem.vue'
export { listenForNotifications } from './pushedMessages'

export const NotificationList = defineAsyncComponent(() => import('./NotificationList.vue'))
export const NotificationModal = defineAsyncComponent(() => import('./NotificationModal.vue'))
export const BrowserAndMobileNotificationPermission = defineAsyncComponent(
  () => import('./prompts/BrowserAndMobileNotificationPermission'),
)
export const MobileAppInstallSuggestion = defineAsyncComponent(
  () => import('./prompts/MobileAppInstallSuggestion.vue'),
)
