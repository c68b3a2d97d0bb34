import { beforeEach, expect, test, vi } from 'vitest'
import { events } from '@/ui/events'
import type { Media } from './frameMedia'
import { playbackOf, type PlaybackSettings } from './playback'
import { watchPlayback } from './watchPlayback'

/** Plays when it is told how far. */
class TestMedia extends EventTarget implements Media {
  duration = NaN
  paused = true
  ended = false
  muted = false
  volume = 1
  private time = 0
  private rate = 1

  tell = (name: string) => void this.dispatchEvent(new Event(name))
  get currentTime() {
    return this.time
  }
  set currentTime(time) {
    this.time = time
    this.tell('seeking')
    this.tell('seeked')
  }
  get playbackRate() {
    return this.rate
  }
  set playbackRate(rate) {
    this.rate = rate
    this.tell('ratechange')
  }
  load(duration: number) {
    this.duration = duration
    this.tell('durationchange')
    this.tell('loadedmetadata')
  }
  async play() {
    this.paused = false
    this.tell('play')
  }
  pause() {
    if (this.paused) return
    this.paused = true
    this.tell('pause')
  }
  playTo(time: number) {
    void this.play()
    while (this.time < time && !this.paused) {
      this.time = Math.min(time, this.time + 0.25)
      vi.advanceTimersByTime(250)
      this.tell('timeupdate')
    }
  }
}

vi.useFakeTimers({ now: 1_800_000_000_000 })
beforeEach(() => localStorage.clear())

const hour = 3_600_000
const key = 'video_position_v1'
const keep = (position: number, hours: number, at = key) =>
  localStorage.setItem(at, JSON.stringify({ position, timestamp: Date.now() - hours * hour }))
const kept = () => (JSON.parse(localStorage.getItem(key) ?? '{}') as { position?: number }).position

function open(settings: Partial<PlaybackSettings> = {}, isFree = false) {
  const media = new TestMedia()
  const onWatched = vi.fn<() => void>()
  const videoId = settings.videoId ?? 'v1'
  const playback = playbackOf({ videoId, ...settings })
  const guard = watchPlayback(media, {
    playback,
    videoId,
    isFree,
    onWatched,
    onStarted: () => {},
    onDuration: () => {},
  })
  media.load(60)
  return { media, guard, onWatched }
}

test.each([
  ['where the trainee left it', 20, 71, {}, 20],
  ['from the start after three days', 20, 73, {}, 0],
  ['where its range begins', 50, 1, { rangeStartSec: 10, rangeEndSec: 40 }, 10],
])('a video goes on %s', (_case, position, hours, range, time) => {
  keep(position, hours, playbackOf({ videoId: 'v1', ...range }).positionKey)
  expect(open(range).media.currentTime).toBe(time)
})

test('a trainee can go back, but neither skip nor hurry', () => {
  const { media, guard, onWatched } = open()
  media.playTo(10)
  media.currentTime = 4
  expect(media.currentTime).toBe(4)
  media.currentTime = 59
  expect(media.currentTime).toBe(10)
  media.playbackRate = 2
  expect(media.playbackRate).toBe(1)
  expect(guard.limits()).toEqual({ start: 0, furthest: 10, end: 60 })

  media.playTo(15)
  expect(kept()).toBeGreaterThan(12)
  media.pause()
  expect(kept()).toBe(15)
  media.tell('ended')
  media.tell('ended')
  expect(onWatched).toHaveBeenCalledOnce()
  // The host still has to store it.
  expect(kept()).toBe(15)
  guard.forgetPosition()
  guard.stop()
  expect(kept()).toBeUndefined()
})

test('a range stops at its end and counts once', () => {
  const { media, onWatched } = open({ rangeStartSec: 10, rangeEndSec: 12 })
  media.playTo(30)
  expect(media).toMatchObject({ paused: true, currentTime: 12 })
  expect(onWatched).toHaveBeenCalledOnce()
})

test('an author moves freely and leaves nothing behind', () => {
  const { media, guard, onWatched } = open({}, true)
  media.currentTime = 50
  media.playTo(60)
  media.tell('ended')
  guard.stop()
  expect(onWatched).not.toHaveBeenCalled()
  expect(localStorage.length).toBe(0)
})

test('a video that starts pauses the others, but not another player of the same one', () => {
  const [one, same, other] = [open(), open(), open({ videoId: 'v2' })]
  void one.media.play()
  void same.media.play()
  expect(one.media.paused).toBe(false)
  void other.media.play()
  expect([one, same, other].map(({ media }) => media.paused)).toEqual([true, true, false])
  events.emit('pause-all-videos-except', 'a frame')
  expect(other.media.paused).toBe(true)
})
