import { defineAsyncComponent } from 'vue'

export { notifications, notificationService } from './notificationService'
export { listenForNotifications } from './pushedMessages'

export const ApplicationHeaderNotificationItem = defineAsyncComponent(
  () => import('./ApplicationHeaderNotificationItem.vue'),
)
export const NotificationList = defineAsyncComponent(() => import('./NotificationList.vue'))
export const NotificationModal = defineAsyncComponent(() => import('./NotificationModal.vue'))
export const BrowserAndMobileNotificationPermission = defineAsyncComponent(
  () => import('./prompts/BrowserAndMobileNotificationPermission'),
)
