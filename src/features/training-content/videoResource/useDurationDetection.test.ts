/*
 * Mounts a bare component around the composable, because detection starts in `onMounted`, and
 * follows its state while addresses are typed, lengths arrive and the fake clock runs out. The
 * first test walks one form through successive addresses, so each step builds on the one before.
 * The second looks only at what mounting does.
 */
import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { nextTick, reactive } from 'vue'
import type { VideoResource } from '../onlineTraining'
import { useDurationDetection } from './useDurationDetection'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function openForm(fields: VideoResource) {
  const video = reactive(fields)
  let detection!: ReturnType<typeof useDurationDetection>
  mount({
    setup: () => {
      detection = useDurationDetection(video)
      return () => null
    },
  })
  async function type(url: string): Promise<void> {
    video.url = url
    detection.detect()
    // The watcher on the length settles the state only with the next flush.
    await nextTick()
  }
  return { video, ...detection, type }
}

test('the length comes from the preview, and goes with the address that it belonged to', async () => {
  const { video, state, type, onDurationKnown } = openForm({})
  await type('https://vimeo.com/1')
  expect(state).toMatchObject({ isPending: true, previewed: 'https://vimeo.com/1' })
  onDurationKnown(90)
  await nextTick()
  expect([video.durationInMilliseconds, state.isPending]).toEqual([90_000, false])

  await type('https://vimeo.com/1')
  expect(video.durationInMilliseconds).toBe(90_000)
  await type('https://vimeo.com/2')
  expect([video.durationInMilliseconds, state.isPending]).toEqual([undefined, true])
  vi.advanceTimersByTime(45_000)
  expect(state).toMatchObject({ isPending: false, hasFailed: true })
  video.durationInMilliseconds = 60_000
  await nextTick()
  expect(state.hasFailed).toBe(false)

  // An empty address drops the preview but not the last probed address, so coming back to it keeps
  // the 60 s.
  await type('')
  expect(state.previewed).toBeUndefined()
  await type('https://vimeo.com/2')
  expect([video.durationInMilliseconds, state.previewed]).toEqual([60_000, 'https://vimeo.com/2'])
})

// In turn: YouTube is never waited for, a bare id has no preview, 5000 ms are already a length,
// and `http` is shorter than five characters.
test.each([
  ['https://youtu.be/abc', undefined, 'https://youtu.be/abc'],
  ['0a1b2c3d-4e5f-6789-abcd-ef0123456789', undefined, undefined],
  ['https://vimeo.com/1', 5000, 'https://vimeo.com/1'],
  ['http', undefined, undefined],
])('nothing is waited for with %s and a length of %s', (url, durationInMilliseconds, previewed) => {
  const { state } = openForm({ url, durationInMilliseconds })
  expect(state).toEqual({ isPending: false, hasFailed: false, previewed })
})
