import { reactive } from 'vue'
import { navigation } from '@/core/http/hooks'
import { latest } from '@/core/latest'
import { get, otherwise, post } from '@/core/records/requests'
import { typeInfo } from '@/core/records/typeInfo'
import { addPostLoginCallback, isLoggedIn } from '@/core/session/login/loginService'
import { attempt } from '@/ui/attempt'
import { clock } from '@/ui/clock'
import { getCss, requestIdsOf, type UserNotification } from './notification'

const address = 'message/notification'

/** The user's unread notifications, one list for every view of them. */
export const notifications = reactive({
  unread: [] as UserNotification[],
  /** The first read has ended, with or without an answer. */
  isLoaded: false,
  /** The newest read failed, so there may be more. */
  hasFailed: false,
})

/** Marked on this page. An answer that was already on its way may still list them as unread. */
const markedRead = new Set<string>()
/** They come back with the next read, but are no news. */
const markedUnread = new Set<string>()

async function query(includeRead: boolean, includeUnread: boolean, more = {}): Promise<UserNotification[]> {
  const data = { includeRead: String(includeRead), includeUnread: String(includeUnread), ...more }
  return (await post<UserNotification[] | null>(`${address}/query`, { data, cacheable: false })) || []
}

const getUnreadNotificationsValidNow = (creationDateFrom?: number) =>
  query(false, true, { validOn: clock.now(), creationDateFrom })

const readUnread = latest(async () => ({
  list: await getUnreadNotificationsValidNow().catch(otherwise(undefined)),
}))

async function refreshUnread(): Promise<UserNotification[]> {
  const answer = await readUnread()
  if (!answer) return []
  const known = new Set(notifications.unread.map(({ _id }) => _id))
  if (answer.list) notifications.unread = answer.list.filter(({ _id }) => !markedRead.has(_id))
  notifications.isLoaded = true
  notifications.hasFailed = !answer.list
  return notifications.unread.filter(({ _id }) => !known.has(_id) && !markedUnread.has(_id))
}

const idOf = (notification: UserNotification | string) =>
  typeof notification === 'string' ? notification : notification._id

async function sendMark(id: string): Promise<void> {
  markedRead.add(id)
  // If the server didn't take the mark, the next read brings the notification back.
  await get([address, id, 'markAsRead']).catch(() => markedRead.delete(id))
}

function markNotificationAsRead(notification: UserNotification | string): void {
  const id = idOf(notification)
  const index = notifications.unread.findLastIndex(({ _id }) => _id === id)
  if (index >= 0) notifications.unread.splice(index, 1)
  void sendMark(id)
}

/** A few at a time: thousands of requests at once would keep the page from answering. */
async function markAllAsRead(): Promise<void> {
  const ids = notifications.unread.map(({ _id }) => _id)
  notifications.unread = []
  for (const id of ids) markedRead.add(id)
  while (ids.length) await Promise.all(ids.splice(0, 10).map(sendMark))
}

function markNotificationAsUnread(notification: UserNotification | string): void {
  const id = idOf(notification)
  markedRead.delete(id)
  markedUnread.add(id)
  void attempt(() => get([address, id, 'markAsUnread']))
}

async function markOnceSignedIn(notification: UserNotification): Promise<void> {
  const mark = () => markNotificationAsRead(notification)
  if (!(await isLoggedIn())) addPostLoginCallback(mark)
  else if (!notification.read) mark()
}

function clickOnMessage(notification: UserNotification): void {
  void markOnceSignedIn(notification)
  const { taskRef, entityRef, companyRef } = notification
  if (!taskRef && entityRef?.type?.includes('TulanModule')) {
    void navigation.go('managing-entity.modules')
    return
  }
  const target = taskRef ?? entityRef ?? companyRef
  if (target) typeInfo.gotoEntityDetailPage(target)
  // Only its approval request says what it is about.
  else if (requestIdsOf(notification).length) void navigation.go('user-command-request-list')
}

/**
 * Reads and marks the user's notifications, and opens what they are about. The queries reject on failure.
 *
 * @example notificationService.clickOnMessage(notifications.unread[0])
 */
export const notificationService = {
  getUnreadNotificationsValidNow,
  getReadNotificationsValidNow: () => query(true, false, { validOn: clock.now() }),
  getAllNotifications: () => query(true, true),
  /** Reads the shared list again and resolves with what is new in it. A failure leaves it as it is. */
  refreshUnread,
  markNotificationAsRead,
  markAllAsRead,
  /** The shared list doesn't have it again until its next read. */
  markNotificationAsUnread,
  getCss,
  clickOnMessage,
}
