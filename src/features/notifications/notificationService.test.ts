/*
 * Checks the notification service together with the push listener, against a test server and a
 * navigation that only records where it would go. The service's unread list and its sets of marked
 * ids live as long as the module, so they carry over from one test to the next. That is why the
 * tests use different ids: one marked as read earlier would be filtered out of a later answer.
 */
import { afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { registerNavigation } from '@/core/http/hooks'
import { testServer } from '@/core/http/testServer'
import { typeInfo } from '@/core/records/typeInfo'
import { addPostLoginCallback, isLoggedIn } from '@/core/session/login/loginService'
import { useUnsavedWork } from '@/framework/records/lifeCycle/unsavedWork'
import { toasts } from '@/ui/messages/myalert'
import type { UserNotification } from './notification'
import { notifications, notificationService } from './notificationService'
import { listenForNotifications } from './pushedMessages'

vi.mock('@/core/session/login/loginService')

const ref = (type: string, _id = '1') => ({ _id, type })
const eventEmitter = new EventTarget()
/**
 * Holds state names as well as paths, as both ways of navigating write into it.
 */
let opened: string[]
let server: ReturnType<typeof testServer>
const marks = () => server.seen.map(({ path }) => path).filter((path) => path.includes('markAs'))

// The bridge has to be in place before listening starts, since the push test later sends its
// messages through this emitter. Listening starts once for all tests, so a message isn't handled
// twice.
beforeAll(() => {
  for (const type of ['TASK', 'INCIDENT', 'COMPANY']) typeInfo.setTypeInfo(type, { href: type.toLowerCase() })
  registerNavigation({ go: async (state) => void opened.push(state), open: (path) => void opened.push(path) })
  Object.assign(window, { deviceBridge: { eventEmitter } })
  listenForNotifications()
})
beforeEach(() => {
  opened = []
  server = testServer(() => ({ body: [] }))
  vi.mocked(isLoggedIn).mockResolvedValue(true)
})
afterEach(() => void vi.unstubAllGlobals())

// A task goes before a module, and a module before the company. An entity of an unknown type opens
// nothing: it is still the chosen target, so the company isn't tried instead.
it.each<[Partial<UserNotification>, string[]]>([
  [{ taskRef: ref('TASK', 't'), entityRef: ref('a.TulanModule') }, ['task/t']],
  [{ entityRef: ref('a.TulanModule'), companyRef: ref('COMPANY') }, ['managing-entity.modules']],
  [{ entityRef: ref('INCIDENT', 'i'), companyRef: ref('COMPANY') }, ['incident/i']],
  [{ companyRef: ref('COMPANY', 'c') }, ['company/c']],
  [{ entityRef: ref('UNKNOWN'), companyRef: ref('COMPANY') }, []],
  [{ otherEntityRefs: [ref('.DeleteCommandRequest')] }, ['user-command-request-list']],
  [{}, []],
])('a click on %j opens %j and marks it', async (notification, targets) => {
  notificationService.clickOnMessage({ _id: 'n', ...notification })
  expect(opened).toEqual(targets)
  // Polled, because the navigation happens during the click, but the mark is sent only after
  // isLoggedIn has answered.
  await expect.poll(marks).toEqual(['tulan/message/notification/n/markAsRead'])
})

it('marks a read one not again, and one without a session after the next sign-in', async () => {
  notificationService.clickOnMessage({ _id: 'read', read: true })
  // The first click has already called isLoggedIn and keeps its answer of true, so only the second
  // click meets the missing session.
  vi.mocked(isLoggedIn).mockResolvedValue(false)
  notificationService.clickOnMessage({ _id: 'later' })
  await vi.waitFor(() => expect(addPostLoginCallback).toHaveBeenCalledOnce())
  // Nothing is sent for either: the first is already read, and the second waits in the callback.
  expect(marks()).toEqual([])
  vi.mocked(addPostLoginCallback).mock.calls[0]![0]()
  await expect.poll(marks).toEqual(['tulan/message/notification/later/markAsRead'])
})

it('marks thousands without sending all of it at once', async () => {
  notifications.unread = Array.from({ length: 25 }, (_, index) => ({ _id: `n${index}` }))
  let [open, most] = [0, 0]
  // Each answer is held back for a timer turn, so that the requests of one batch are open at the
  // same time and `most` can count them.
  server.answer = async () => {
    most = Math.max(most, ++open)
    await new Promise((resolve) => setTimeout(resolve))
    open--
    return { body: {} }
  }
  const marking = notificationService.markAllAsRead()
  // Checked before awaiting: the list empties at once and doesn't wait for the server.
  expect(notifications.unread).toEqual([])
  await marking
  // The 25 ids go out in batches of 10, 10 and 5, so there are never more than 10 open.
  expect([new Set(marks()).size, most]).toEqual([25, 10])
})

it('loses nothing to a failed read, and revives nothing from an answer older than the mark', async () => {
  const unread = () => notifications.unread.map(({ _id }) => _id)
  server.answer = () => ({ body: [{ _id: 'a' }, { _id: 'b' }] })
  await notificationService.refreshUnread()
  // This read is still under way when "a" is marked. Its answer lists "a" again, which the set of
  // marked ids filters out, and "b" was known before, so nothing is new.
  const reading = notificationService.refreshUnread()
  notificationService.markNotificationAsRead('a')
  expect(await reading).toEqual([])
  expect(unread()).toEqual(['b'])

  // A failed read yields no list at all, which is different from an empty one, so "b" stays.
  server.answer = () => ({ status: 500 })
  await notificationService.refreshUnread()
  expect(unread()).toEqual(['b'])
})

it('takes what the user has marked as unread for no news', async () => {
  notificationService.markNotificationAsUnread('old')
  server.answer = () => ({ body: [{ _id: 'old' }, { _id: 'new' }] })
  expect(await notificationService.refreshUnread()).toEqual([{ _id: 'new' }])
  // Both are in the shared list; only the returned news leaves out "old".
  expect(notifications.unread).toHaveLength(2)
})

// A tap opens the notification even over unsaved work. Without a tap, unsaved work turns it into a
// toast.
it.each([
  { isTapped: true, isEditing: true, opens: true },
  { isTapped: false, isEditing: false, opens: true },
  { isTapped: false, isEditing: true, opens: false },
])('a push message on the phone: %j', async ({ isTapped, isEditing, opens }) => {
  // Lets the composable run without a component. Stopping the scope ends its effects, so that they
  // don't reach into the next case.
  const form = effectScope()
  form.run(() => useUnsavedWork(() => isEditing))
  toasts.length = 0
  const message = JSON.stringify({ _id: 'p', subject: 'Fall', entityRef: ref('INCIDENT', 'i') })
  eventEmitter.dispatchEvent(
    new CustomEvent('message', { detail: { payload: { message }, clickNotification: isTapped } }),
  )
  form.stop()
  expect(opened).toEqual(opens ? ['incident/i'] : [])
  expect(toasts.map(({ message }) => message)).toEqual(opens ? [] : ['Fall'])
  // One request goes out in each case, but it is a mark only if the notification was opened.
  // Waiting for it first gives the count of 0 a meaning, as nothing might have been sent yet.
  await expect.poll(() => server.seen.length).toBe(1)
  expect(marks()).toHaveLength(opens ? 1 : 0)
})
