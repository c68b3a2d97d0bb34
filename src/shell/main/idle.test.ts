/*
 * Runs watchIdle on a fake clock and records in steps, in order, what it causes: the event for
 * drafts, requests to the server, and leaving or reloading the page. The order matters, because
 * drafts must be kept before the page goes away.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { registerOffline } from '@/core/http/hooks'
import { testServer } from '@/core/http/testServer'
import { confirm } from '@/ui/dialogs/dialogs'
import { events } from '@/ui/events'
import { watchIdle } from './idle'

vi.mock('@/ui/dialogs/dialogs', { spy: true })

const steps: string[] = []
events.on('saveEntityToLocalStorageAfterLogout', () => steps.push('keep drafts'))
const minutes = (number: number) => vi.advanceTimersByTimeAsync(number * 60_000)

beforeEach(() => {
  vi.useFakeTimers()
  localStorage.clear()
  steps.length = 0
  vi.mocked(confirm).mockClear()
  vi.spyOn(location, 'reload').mockImplementation(() => steps.push('reload'))
  vi.spyOn(location, 'assign').mockImplementation((address) => void steps.push(`leave for ${address}`))
  testServer(({ path }) => (steps.push(path), { body: { value: true } }))
})
afterEach(() => vi.useRealTimers())

test('forms can keep their drafts before the page is read again', async () => {
  vi.mocked(confirm).mockResolvedValue(true)
  watchIdle()
  await minutes(20)
  expect(steps).toEqual([])
  await minutes(1)
  // Drafts are kept once when the question comes up and again just before the reload.
  expect(steps).toEqual(['keep drafts', 'keep drafts', 'reload'])
})

test('the session of an empty desk ends, but not while its user works in another tab', async () => {
  // A promise that never settles is a question nobody answers.
  vi.mocked(confirm).mockReturnValue(new Promise(() => {}))
  const workElsewhere = () => localStorage.setItem('lastSignOfLife', String(Date.now()))
  localStorage.setItem('userProfile', '{"_id":"u1"}')
  watchIdle()
  await minutes(15)
  // Work in another tab at minute 15 restarts the count: nothing is asked at minute 34, but it is
  // by 36.
  workElsewhere()
  await minutes(19)
  expect(confirm).not.toHaveBeenCalled()
  await minutes(2)
  expect(confirm).toHaveBeenCalled()
  // Even with the question open, work elsewhere postpones the end, from here past minute 55.
  workElsewhere()
  await minutes(19)
  expect(steps).toEqual(['keep drafts'])
  await minutes(2)
  expect(steps).toEqual(['keep drafts', 'logout', 'keep drafts', 'leave for /login'])
  expect(localStorage.getItem('userProfile')).toBeNull()
})

test('without a connection the question waits for the user', async () => {
  vi.mocked(confirm).mockReturnValue(new Promise(() => {}))
  let isOffline = true
  registerOffline({ isOffline: () => isOffline })
  watchIdle()
  // However long the wait, no logout is tried offline; it follows within a minute of the
  // connection's return.
  await minutes(92)
  expect(steps).toEqual(['keep drafts'])
  isOffline = false
  await minutes(1)
  expect(steps).toEqual(['keep drafts', 'logout', 'keep drafts', 'leave for /login'])
})
