/*
 * Calls the message functions, then reads the reactive lists `alerts` and `toasts` to see what
 * would be on the screen. Both lists and the toasts' timers belong to the module and outlive a
 * test, so a hook empties them before each one. Time passes on fake timers, which lets a test stop
 * one millisecond before a toast goes.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import {
  alerts,
  dismissFailureOf,
  dismissSuccess,
  dismissToast,
  holdToasts,
  myalert,
  reportFailureOf,
  toasts,
} from './myalert'

beforeEach(() => {
  vi.useFakeTimers()
  myalert()
  // `dismissToast` splices `toasts`, so the loop walks a copy; on the list itself it would skip
  // entries.
  for (const { id } of [...toasts]) dismissToast(id)
})

test.each([
  ['error', 'danger'],
  [undefined, 'info'],
  ['special', 'special'],
])('kind %s is an inline alert of type %s', (kind, type) => {
  myalert(kind, 'Text')
  expect(alerts).toMatchObject([{ type, message: 'Text' }])
  expect(toasts).toEqual([])
})

test('every call clears the inline alerts unless told to keep them', () => {
  myalert('info', 'One')
  myalert('info', 'Two', { keep: true })
  expect(alerts.map(({ message }) => message)).toEqual(['One', 'Two'])
  // Inline alerts are cleared before the kind is looked at, so a toast clears them too.
  myalert('pop-error', 'A toast')
  expect(alerts).toEqual([])
  expect(toasts).toMatchObject([{ type: 'error', message: 'A toast' }])
})

// A filled-in value isn't searched for placeholders again, and a placeholder without a value stays
// as it is.
test.each([
  ['%s of %s', ['1', '{{x}} %s'], '1 of {{x}} %s'],
  ['100 %', [], '100 %'],
  ['Typed by a user: {{x}}', [], 'Typed by a user: {{x}}'],
  ['%s left', [], '%s left'],
])('"%s" with %j', (message, values, shown) => {
  myalert('info', message, { values })
  expect(alerts[0]?.message).toBe(shown)
})

test('a failure that comes many times at once is one toast', () => {
  for (const message of ['Failed', 'Failed', 'Saved', 'Failed']) myalert('pop-error', message)
  expect(toasts.map(({ message }) => message)).toEqual(['Failed', 'Saved'])
  // The age must be below 3000 ms to count as the same failure, so at exactly 3000 a third toast
  // appears.
  vi.advanceTimersByTime(3000)
  myalert('pop-error', 'Failed')
  expect(toasts).toHaveLength(3)
})

test('a repeated success is one toast, whose time begins again', () => {
  myalert('pop-success', 'Saved')
  vi.advanceTimersByTime(9000)
  myalert('pop-success', 'Saved')
  expect(toasts).toHaveLength(1)
  // That is 18 seconds after the first call, but 9 into the renewed ten.
  vi.advanceTimersByTime(9000)
  expect(toasts).toHaveLength(1)
  vi.advanceTimersByTime(1000)
  expect(toasts).toHaveLength(0)
})

test('a success takes the place of the last one, and of no failure', () => {
  for (const [kind, message] of [
    ['pop-success', 'Finding saved'],
    ['pop-error', 'Photo refused'],
    ['pop-success', 'Finding completed'],
  ])
    myalert(kind, message)
  // The text is exchanged within the same toast, which therefore keeps its place before the
  // failure.
  expect(toasts.map(({ message }) => message)).toEqual(['Finding completed', 'Photo refused'])
  dismissSuccess()
  expect(toasts.map(({ message }) => message)).toEqual(['Photo refused'])
})

test('a message takes the place of the one that it names, while that is there', () => {
  myalert('pop-info', 'Filter added')
  myalert('pop-warning', 'Offline')
  myalert('pop-info', 'Filter removed', { replaces: 'Filter added' })
  // The call before has overwritten the text "Filter added", so nothing matches and this one is
  // appended.
  myalert('pop-info', 'From a colleague', { replaces: 'Filter added' })
  expect(toasts.map(({ message }) => message)).toEqual(['Filter removed', 'Offline', 'From a colleague'])
})

test('a toast goes after ten seconds, not counting the time it is held', () => {
  myalert('pop-info', 'Text')
  vi.advanceTimersByTime(9000)
  // 9000 ms are used up, so 1000 are left for when the hold ends.
  holdToasts(true)
  vi.advanceTimersByTime(60_000)
  holdToasts(false)
  vi.advanceTimersByTime(999)
  expect(toasts).toHaveLength(1)
  vi.advanceTimersByTime(1)
  expect(toasts).toHaveLength(0)
})

test('a failure that two calls share goes when both have succeeded, and takes no other message along', () => {
  for (const call of ['zones', 'departments'])
    reportFailureOf(call, () => myalert('pop-error', 'Server down'))
  // Shown outside `reportFailureOf`, it is linked to no call.
  myalert('pop-error', 'File too large')
  dismissFailureOf('zones')
  expect(toasts).toHaveLength(2)
  dismissFailureOf('departments')
  expect(toasts).toMatchObject([{ message: 'File too large' }])
})

test('one failure of two files names both', () => {
  for (const title of ['a.png', 'b.png', 'b.png']) myalert('pop-error', 'File too large', { title })
  expect(toasts.map(({ title }) => title)).toEqual(['a.png', 'b.png'])
})
