/*
 * Plays the video step against a test server to see when it holds its trainee and when it moves on
 * by itself. The media events are triggered by hand, so no video is really played. Each test sets
 * the server's answer before mounting, since the step starts reading at once.
 */
import { enableAutoUnmount, flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { testServer } from '@/core/http/testServer'
import { useRealTexts } from '@/ui/testTexts'
import { ClickContinueAttendanceCourseItem, LmsQuizItem, LmsVideoItem } from '../../course/lmsItemModel'
import { showStep } from './testStep'
import VideoStep from './VideoStep.vue'

enableAutoUnmount(afterEach)
beforeEach(async () => {
  await useRealTexts('en')
})

const server = testServer()
const video = { _id: 'v1', _class: '.V', name: 'Five steps', videoProvider: 'OTHER' }
const item = {
  _id: 'i1',
  _class: LmsVideoItem,
  videoRef: { _id: 'v1' },
  segmentStartSec: 0,
  segmentEndSec: 4,
}

// A video or a checkpoint follows without a press of Next. Before a quiz the gate opens too, but
// the trainee has to go on themselves.
test.each([
  [ClickContinueAttendanceCourseItem, 1],
  [LmsVideoItem, 1],
  [LmsQuizItem, 0],
])('at its end, before an item of %s, it moves on %i times', async (_class, times) => {
  // Two requests are told apart by path: one for the address to play from, the other for the
  // video's record.
  server.answer = ({ path }) => ({ body: path.endsWith('playback-url') ? { url: '/five.webm' } : video })
  const { view, player, isHeld } = showStep(VideoStep, item as never, { next: { _class } as never })
  await vi.waitFor(() => expect(view.find('video').exists()).toBe(true), 20_000)
  expect(isHeld()).toBe(true)
  await view.get('video').trigger('play')
  await view.get('video').trigger('ended')
  await flushPromises()
  expect(isHeld()).toBe(false)
  expect(player.completeOrAdvancePlayback).toHaveBeenCalledTimes(times)
})

test('a video that can not be read holds nobody, and says so', async () => {
  server.answer = () => ({ status: 500 })
  const { view, isHeld } = showStep(VideoStep, item as never)
  await flushPromises()
  expect(isHeld()).toBe(false)
  expect(view.text()).toContain('You may continue')
})

test('a video that the line has kept away isn’t passed over', async () => {
  server.answer = () => null
  const { view, player, isHeld } = showStep(VideoStep, item as never, { next: item as never })
  await vi.waitFor(() => expect(view.text()).toContain('Try again'))
  // An item follows here, so an empty list of calls shows that the step stayed put rather than
  // having nowhere to go.
  expect([isHeld(), player.completeOrAdvancePlayback.mock.calls]).toEqual([true, []])
  server.answer = () => ({ body: video })
  await view.get('.read-failure button').trigger('click')
  await vi.waitFor(() => expect(view.text()).not.toContain('Try again'))
  // The failure is gone, but the video has yet to be watched.
  expect(isHeld()).toBe(true)
})

test('a late answer moves nobody who has left the video', async () => {
  let answer = () => {}
  server.answer = () => new Promise((resolve) => (answer = () => resolve({ status: 404 })))
  const { view, player } = showStep(VideoStep, item as never, { next: item as never })
  // Lets the request go out, so that answer is set. Without this, the call below would do nothing
  // and the test would prove nothing.
  await flushPromises()
  view.unmount()
  answer()
  await flushPromises()
  expect(player.completeOrAdvancePlayback).not.toHaveBeenCalled()
})
