/*
 * Checks how the player records that a training video was watched, and how it copes with refused
 * requests and expired addresses. Most tests mount the real player against `testServer`, fire
 * media events by hand and compare the requests in `server.seen` with the emitted `complete`. The
 * server's answers depend on `open` and `isRefused`, which are reset before each test. The last
 * test mounts `YouTubeFrame` alone and plays the part of the embedded page with window messages.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import { vuetify } from '@/ui/theme/vuetify'
import { texts } from '@/ui/translate'
import type { VideoResource } from '../onlineTraining'
import type { Trainee } from '../trainee'
import LoggingVideoPlayer from './LoggingVideoPlayer.vue'
import YouTubeFrame from './YouTubeFrame.vue'
import { playbackOf } from './playback'

const video: VideoResource = {
  _id: 'v1',
  _class: '.V',
  name: 'Five steps',
  ownerId: 't1',
  videoProvider: 'OTHER',
}
const spec = { _id: 's1', type: '.CustomTrainingSpec' }
const signedIn: Trainee = { kind: 'selfService' }
const global = { plugins: [vuetify, texts] }

/**
 * The unfinished viewings that the server's query finds.
 */
let open: object[] = []
/**
 * Makes writes fail, while the playback address and the query still get their answers.
 */
let isRefused = false
const server = testServer(({ path }) => {
  if (path.includes('playback-url')) return { body: { url: '/five.webm', expiring: true } }
  if (path.endsWith('video-event/query')) return { body: { list: open } }
  return isRefused ? { status: 500 } : { body: {} }
})
/**
 * The query for viewings isn't a GET, so it has to be left out by its path.
 */
const written = () =>
  server.seen
    .filter(({ method, path }) => method !== 'GET' && !path.endsWith('query'))
    .map(({ method, path, body }) => [`${method} ${path}`, body])

beforeEach(() => {
  open = []
  isRefused = false
  server.seen.length = 0
  page.user = new SessionUser({ _id: 'u1', _class: '.EmployeeUser', name: 'Ada', account: { _id: 'a1' } })
})

async function watchToEnd(props: Partial<InstanceType<typeof LoggingVideoPlayer>['$props']>) {
  const player = mount(LoggingVideoPlayer, { props: { video, trainee: signedIn, ...props }, global })
  // The video element can be played only once the answer with its address has arrived.
  await flushPromises()
  await player.find('video').trigger('play')
  await player.find('video').trigger('ended')
  await flushPromises()
  return player
}

const event = { completed: true, videoRef: { _id: 'v1' }, ownerId: 't1', relatedSpecRef: spec }

test('a viewing is noted as a new record, with who watched it', async () => {
  await watchToEnd({ relatedTrainingSpecRef: spec })
  expect(server.seen.find(({ path }) => path.endsWith('query'))?.body).toEqual({
    createdByActorIds: ['u1'],
    completed: false,
    videoIds: ['v1'],
  })
  // The user's short class ".EmployeeUser" goes out as the full class name.
  const createdByRef = { _id: 'u1', type: 'com.halvestor.tulan.model.EmployeeUser' }
  expect(written()).toMatchObject([['POST tulan/video-event', { ...event, createdByRef }]])
})

test('of the viewings that were begun, the first is completed', async () => {
  open = [{ _id: 'e1', startDate: 5 }, { _id: 'e2' }]
  await watchToEnd({ relatedTrainingSpecRef: spec })
  // The whole record goes back with its `startDate`, and `toEqual` also proves that the second
  // viewing isn't written.
  expect(written()).toEqual([['PUT tulan/video-event', { _id: 'e1', startDate: 5, completed: true }]])
})

test('behind a content token the server knows who watches', async () => {
  await watchToEnd({ relatedTrainingSpecRef: spec, trainee: { kind: 'employeeToken', tokenId: 'k1' } })
  expect(server.seen[0]?.path).toBe('tulan/tokened-content/k1/video-resource/v1/playback-url')
  expect(written()).toMatchObject([['POST tulan/tokened-content/k1/video-event', event]])
  // Needs a check of its own, because `toMatchObject` passes over additional properties.
  expect(written()[0]![1]).not.toHaveProperty('createdByRef')
})

// Each case lacks one condition for recording: a real viewing, a video not yet completed, or a
// training to record it for.
test.each([
  ['is only shown', { relatedTrainingSpecRef: spec, displayOnly: true }],
  ['was watched before', { relatedTrainingSpecRef: spec, video: { ...video, completed: true } }],
  ['belongs to no training', {}],
])('a video that %s tells its end and notes nothing', async (_case, props) => {
  const player = await watchToEnd({ ...props, playbackInstanceKey: 'k' })
  expect(written()).toEqual([])
  expect(player.emitted('complete')).toMatchObject([[{ resource: { _id: 'v1' }, playbackInstanceKey: 'k' }]])
})

test.each([
  ['begun before', [{ _id: 'e1' }]],
  ['new', []],
])('the end is told only once it is stored, and a viewing that is %s stays one', async (_case, begun) => {
  isRefused = true
  open = begun
  // Stands for a remembered position, which must outlive the refusal and go once the viewing is
  // stored.
  localStorage.setItem('video_position_v1', '{}')
  const player = await watchToEnd({ relatedTrainingSpecRef: spec })
  expect(player.emitted('complete')).toBeUndefined()
  expect(localStorage).toHaveLength(1)
  // The server has done it; only its answer was lost.
  open = []
  isRefused = false
  await player.find('[role=alert] button').trigger('click')
  await flushPromises()
  expect(player.emitted('complete')).toHaveLength(1)
  expect(localStorage).toHaveLength(0)
  // Both attempts must be the same request with the same `_id`. For a new viewing the id therefore
  // has to exist before the first attempt.
  const [first, second] = written()
  expect(first).toMatchObject([expect.anything(), { _id: expect.any(String) }])
  expect(second).toEqual(first)
})

test('an address that has expired is asked for again, and then the user is', async () => {
  const player = mount(LoggingVideoPlayer, { props: { video }, global })
  await flushPromises()
  const media = player.find('video')
  media.element.currentTime = 7
  await media.trigger('error')
  await flushPromises()
  // One request for the first address and one for its replacement, without asking the user.
  expect(server.seen).toHaveLength(2)
  // A new source starts at 0; the player has to go back to second 7 by itself. The duration is set
  // by hand because no real media is loaded here.
  media.element.currentTime = 0
  Object.defineProperty(media.element, 'duration', { value: 10 })
  await media.trigger('loadedmetadata')
  expect(media.element.currentTime).toBe(7)

  await media.trigger('error')
  // A second error sends nothing by itself, which keeps a broken video from causing endless
  // requests; the button does it.
  expect(server.seen).toHaveLength(2)
  await player.find('[role=alert] button').trigger('click')
  expect(server.seen).toHaveLength(3)
})

// The last value is the time in milliseconds until `watched`. A silent frame is timed by the
// clock, a little over the 60 seconds of the range. Once it has reported playing at 31, the clock
// alone no longer ends it, and 89.9 is near enough to 90 to count at once.
test.each([
  ['never says anything', [], 61_200],
  ['says that it plays', [{ event: 'infoDelivery', info: { playerState: 1, currentTime: 31 } }], undefined],
  ['reaches the end', [{ event: 'infoDelivery', info: { currentTime: 89.9 } }], 0],
])('the frame of a range that %s', async (_case, messages, watchedAfter) => {
  // Has to come before mounting, so that the timers of the frame are faked as well.
  vi.useFakeTimers()
  const playback = playbackOf({ videoId: 'v1', rangeStartSec: 30, rangeEndSec: 90 })
  const tube = { ...video, videoProvider: 'YOUTUBE', url: 'https://youtu.be/abc' } as const
  const frame = mount(YouTubeFrame, { props: { video: tube, playback, isPreview: false }, global })
  await frame.trigger('load')
  const source = (frame.element as HTMLIFrameElement).contentWindow
  const origin = 'https://www.youtube-nocookie.com'
  for (const data of messages) {
    // Claims the end of the video from the right window but a wrong origin. If it were accepted,
    // the case that only plays would report `watched`.
    const foreign = { source, origin: 'https://elsewhere.example', data: { event: 'onStateChange', info: 0 } }
    window.dispatchEvent(new MessageEvent('message', foreign))
    window.dispatchEvent(new MessageEvent('message', { source, origin, data: JSON.stringify(data) }))
  }
  let passed = 0
  // Moves the clock in steps of 100 ms, as the second operand of `&&` is the step, and gives up
  // after 100 seconds.
  while (!frame.emitted('watched') && passed < 100_000) vi.advanceTimersByTime((passed += 100) && 100)
  // Gives undefined when nothing was emitted, and 0 when it happened before the clock moved.
  expect(frame.emitted('watched') && passed).toBe(watchedAfter)
  vi.useRealTimers()
})
