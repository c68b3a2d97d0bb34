import { reactive } from 'vue'
import { myrest } from '@/core/http/myrest'
import { typeInfo } from '@/core/records/typeInfo'
import type { EntityReference } from '@/core/records/types'
import { clock } from '@/ui/clock'

export interface UserNotification {
  _id: string
  subject?: string
  content?: string
  priority?: 'MINOR' | 'MODERATE' | 'URGENT'
  creationDate?: number
  taskRef?: EntityReference
  entityRef?: EntityReference
  companyRef?: EntityReference
}

/** The user's unread notifications, one list for every view of them. */
export const notifications = reactive({ unread: [] as UserNotification[] })

/** None when they can't be read. */
export async function getUnreadNotificationsValidNow(creationDateFrom?: number): Promise<UserNotification[]> {
  const { ok, data } = await myrest<UserNotification[] | null>({
    method: 'POST',
    root: 'tulan',
    segments: ['message', 'notification', 'query'],
    data: { includeRead: 'false', includeUnread: 'true', validOn: clock.now(), creationDateFrom },
    cacheable: false,
  })
  return ok && Array.isArray(data) ? data : []
}

export function markNotificationAsRead(notification: UserNotification | string): void {
  const id = typeof notification === 'string' ? notification : notification._id
  const index = notifications.unread.findLastIndex(({ _id }) => _id === id)
  if (index >= 0) notifications.unread.splice(index, 1)
  void myrest({ method: 'GET', root: 'tulan', segments: ['message', 'notification', id, 'markAsRead'] })
}

/** Opens the page of what the notification is about. */
export function openNotification(notification: UserNotification): void {
  markNotificationAsRead(notification)
  const subject = notification.taskRef ?? notification.entityRef ?? notification.companyRef
  if (subject) typeInfo.gotoEntityDetailPage(subject)
}
