/*
 * Sends router and window events to the listeners that a single `followNavigation` call installs,
 * and checks what the user gets to see. The listeners stay on for the whole run, and
 * `refusedReads` and `alerts` are shared with the code under test, so what one step leaves behind
 * is the starting point of the next.
 */
import { expect, test, vi } from 'vitest'
import { refusedReads, showForbiddenDialog } from '@/core/http/forbiddenDialog'
import { inform } from '@/ui/dialogs/dialogs'
import { events } from '@/ui/events'
import { alerts, myalert } from '@/ui/messages/myalert'
import { followNavigation } from './pageEvents'

vi.mock('@/ui/dialogs/dialogs', { spy: true })
// Never settles, so the handler stops at its `await` and doesn't go on to `go('home')`.
vi.mocked(inform).mockReturnValue(new Promise(() => {}))

vi.mock('@/core/http/forbiddenDialog', { spy: true })
vi.mocked(showForbiddenDialog).mockResolvedValue()

followNavigation()

test('a record that an offline device lacks gets an alert and no other message', () => {
  const fail = (reason: unknown) => {
    // The listener answers by setting `handled` on this very object, so it has to be kept to be
    // read after the emit.
    const error = { state: 'drill', params: {}, reason, fromAddress: true, handled: false }
    events.emit('state-change-error', error)
    return error.handled
  }
  expect(fail(new Error('broken'))).toBe(false)
  expect(fail({ offlineNotCached: true })).toBe(true)
  expect(vi.mocked(inform).mock.calls).toEqual([[{ message: 'OFFLINE.RECORD_NOT_AVAILABLE_OFFLINE' }]])
})

test('a page that needs what the server refuses says so; one that opens without it does not', () => {
  const dialog = vi.mocked(showForbiddenDialog)
  const change = { state: 'drill', params: {} }
  const fail = (onRefused?: () => void) =>
    events.emit('state-change-error', {
      ...change,
      onRefused,
      reason: { _ignorable: true },
      fromAddress: false,
      handled: false,
    })
  // An ignorable reason alone opens nothing: `refusedReads.any` is still false.
  fail()
  refusedReads.any = true
  // The start of a change clears the flag, so a refusal from the page before doesn't count for the
  // next one.
  events.emit('state-change-start', change)
  fail()
  refusedReads.any = true
  const stay = vi.fn()
  fail(stay)
  expect(stay).toHaveBeenCalledOnce()
  expect(dialog).not.toHaveBeenCalled()
  // The flag is still true, as an error doesn't clear it; without `onRefused` the dialog has to
  // speak.
  fail()
  expect(dialog).toHaveBeenCalledOnce()
})

test('an error goes with its page, but not unread, and no other message does', () => {
  const change = { state: 'drill', params: {} }
  const openPage = (whileLoading = () => {}) => {
    events.emit('state-change-start', change)
    whileLoading()
    events.emit('state-change-success', change)
    return alerts.map(({ message }) => message)
  }
  // Any press marks the errors shown at that moment as read.
  const press = () => void window.dispatchEvent(new Event('pointerdown'))
  // Comes before the alerts, so "Mail not sent" is still unread when the first page opens and
  // outlives it.
  press()
  myalert('success', 'Saved')
  myalert('error', 'Mail not sent', { keep: true })
  expect(openPage()).toEqual(['Saved', 'Mail not sent'])
  press()
  // This press comes after the start has fixed which errors go. "Mail not sent" was read before
  // and is dismissed; "Not found" is read only now and goes with the next page.
  const failing = () => {
    myalert('error', 'Not found', { keep: true })
    press()
  }
  expect(openPage(failing)).toEqual(['Saved', 'Not found'])
  expect(openPage()).toEqual(['Saved'])
})

// Either `_ignorable` or status 0 is enough. A reason of undefined must not throw when its fields
// are read.
test.each([
  [{ _ignorable: true, status: 500 }, true],
  [{ status: 0 }, true],
  [{ status: 500 }, false],
  [new Error('a fault'), false],
  [undefined, false],
])('drops a rejection that is dealt with: %o', (reason, isDropped) => {
  // Without `cancelable`, `preventDefault` would have no effect and `defaultPrevented` would stay
  // false.
  const event = Object.assign(new Event('unhandledrejection', { cancelable: true }), { reason })
  window.dispatchEvent(event)
  expect(event.defaultPrevented).toBe(isDropped)
})
