/*
 * Replays a queue with one write against a test server and counts the calls of `checkLine`. If the
 * write stays unsent, a retry is planned and the connection is checked; if it is taken, neither
 * happens.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { registerOffline } from '@/core/http/hooks'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import { id, queue, useDevice } from './device/testDevice'
import { replayOfflineQueue } from './sync'

useDevice()
beforeEach(() => {
  // Unsent writes are looked up by the page's user, so the user must be set before the replay.
  page.user = new SessionUser({ _id: 'ayse', account: { _id: 'ayse' } })
})

test.each([
  ['nobody answers', 1],
  ['all is sent', 0],
])('the line is checked after a run in which %s: %i', async (what, times) => {
  const checkLine = vi.fn(async () => {})
  registerOffline({ checkLine })
  await queue('POST', 'zone', { _id: id('a') })
  testServer(({ path, body }) => {
    // Null stands for a server that does not answer.
    if (what === 'nobody answers') return null
    if (path.endsWith('is-logged-in')) return { body: { value: true } }
    // `self` has to name the same user as the page; other requests get their own body back.
    return path.endsWith('self') ? { body: { _id: 'ayse' } } : { body }
  })
  await replayOfflineQueue()
  expect(checkLine).toHaveBeenCalledTimes(times)
})
