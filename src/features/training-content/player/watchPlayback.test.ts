/*
 * Runs `watchPlayback` against a media element made of plain fields and events, with fake time
 * that moves along with the playing. `open` ties the two together and then loads a video of 60
 * seconds, after which the tests move, play or pause it and look at the time it ends up at, the
 * stored position and the callbacks. The platform case sends window messages instead, and the last
 * one checks how several videos on a page affect each other.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { events } from '@/ui/events'
import { type Media, VimeoMedia } from './frameMedia'
import { playbackOf, type PlaybackSettings } from './playback'
import { startPlaying, watchPlayback } from './watchPlayback'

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
  /**
   * The events fire inside the assignment, so the guard's correction has already happened when it
   * returns. With 10 as the furthest point, setting 59 leaves 10: the `seeking` listener assigns
   * again from within.
   */
  set currentTime(time) {
    this.time = time
    this.tell('seeking')
    this.tell('seeked')
  }
  get playbackRate() {
    return this.rate
  }
  /**
   * Setting 2 makes the listener set 1, which fires `ratechange` once more; that second round
   * changes nothing and so ends the nesting.
   */
  set playbackRate(rate) {
    this.rate = rate
    this.tell('ratechange')
  }
  load(duration: number) {
    this.duration = duration
    this.tell('durationchange')
    this.tell('loadedmetadata')
  }
  /**
   * Fires `play` even when it is already playing, so each `playTo` restarts the guard's two
   * seconds between saves.
   */
  async play() {
    this.paused = false
    this.tell('play')
  }
  pause() {
    if (this.paused) return
    this.paused = true
    this.tell('pause')
  }
  /**
   * Moves in quarter seconds and advances the fake clock by the same amount, so eight steps make
   * up the two seconds between saves. The loop also ends when a listener pauses the video, which
   * is how a range stops it early.
   */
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
/**
 * Backdates the entry: 73 hours puts it past the three days for which a position is kept, 71 does
 * not.
 */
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
  // Has to come after `watchPlayback`, whose `loadedmetadata` listener moves the video to where it
  // begins.
  media.load(60)
  return { media, guard, onWatched }
}

test.each([
  ['where the trainee left it', 20, 71, {}, 20],
  ['from the start after three days', 20, 73, {}, 0],
  ['where its range begins', 50, 1, { rangeStartSec: 10, rangeEndSec: 40 }, 10],
])('a video goes on %s', (_case, position, hours, range, time) => {
  // A range may have a key of its own, so the key is taken from the same `playbackOf` that `open`
  // uses.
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
  // Playing on from 10 saves at 12 and again at 14; the pause below then saves 15 without waiting
  // for the interval.
  expect(kept()).toBeGreaterThan(12)
  media.pause()
  expect(kept()).toBe(15)
  media.tell('ended')
  media.tell('ended')
  expect(onWatched).toHaveBeenCalledOnce()
  guard.stop()
  // It still has to be noted on the server.
  expect(kept()).toBe(15)
})

test('a range stops at its end and counts once', () => {
  const { media, onWatched } = open({ rangeStartSec: 10, rangeEndSec: 12 })
  media.playTo(30)
  expect(media).toMatchObject({ paused: true, currentTime: 12 })
  // Playing again at the end of a range goes back to its start, and the second run to 12 isn't
  // reported again.
  void media.play()
  expect(media.currentTime).toBe(10)
  media.playTo(30)
  expect(media).toMatchObject({ paused: true, currentTime: 12 })
  expect(onWatched).toHaveBeenCalledOnce()
})

test('a range behind the end of its video does not hang the page', () => {
  // The start is capped at the end of the video, so 30 is corrected to 60 and the correction
  // itself needs no other.
  const { media } = open({ rangeStartSec: 100, rangeEndSec: 120 })
  media.currentTime = 30
  expect(media.currentTime).toBe(60)
})

test.each([
  ['NotAllowedError', 2, true],
  // Somebody has paused it.
  ['AbortError', 1, false],
])('a start that fails with %s is tried %i times', async (name, tries, muted) => {
  const media = new TestMedia()
  // Each call is rejected, so the muted second try fails too, and `startPlaying` still has to
  // resolve.
  const play = vi.spyOn(media, 'play').mockRejectedValue(new DOMException('', name))
  await startPlaying(media)
  expect(play).toHaveBeenCalledTimes(tries)
  expect(media.muted).toBe(muted)
})

test("a platform's video that media keys have moved goes back", () => {
  const frame = document.body.appendChild(document.createElement('iframe'))
  const source = frame.contentWindow!
  const asked = vi.spyOn(source, 'postMessage')
  const media = new VimeoMedia(frame)
  const playback = playbackOf({ videoId: 'v9' })
  const nothing = () => {}
  const calls = { onWatched: nothing, onStarted: nothing, onDuration: nothing }
  const guard = watchPlayback(media, { playback, videoId: 'v9', isFree: false, ...calls })
  const tell = (event: string, seconds: number) => {
    const data = { event, data: { seconds, duration: 60 } }
    window.dispatchEvent(new MessageEvent('message', { source, origin: 'https://player.vimeo.com', data }))
  }
  tell('play', 0)
  // A page in the background hears less often.
  vi.advanceTimersByTime(8000)
  tell('timeupdate', 8)
  expect(guard.limits().furthest).toBe(8)
  // No time has passed since second 8, so this leap to 50 can't come from playing.
  tell('timeupdate', 50)
  expect(guard.limits().furthest).toBe(8)
  expect(asked).toHaveBeenLastCalledWith({ method: 'setCurrentTime', value: 8 }, '*')
  guard.stop()
  media.destroy()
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

test('whoever watches is not idle', () => {
  const noticed = vi.fn<() => void>()
  const stop = events.on('activity', noticed)
  const { media } = open()
  // The video is still paused here, and a `timeupdate` of a paused one is no activity.
  media.tell('timeupdate')
  expect(noticed).not.toHaveBeenCalled()
  media.playTo(1)
  expect(noticed).toHaveBeenCalled()
  stop()
})

test('a video that starts pauses the others, but not another player of the same one', () => {
  const [one, same, other] = [open(), open(), open({ videoId: 'v2' })]
  void one.media.play()
  void same.media.play()
  expect(one.media.paused).toBe(false)
  void other.media.play()
  expect([one, same, other].map(({ media }) => media.paused)).toEqual([true, true, false])
  // No open video has this id, so the one still playing is paused as well.
  events.emit('pause-all-videos-except', 'a frame')
  expect(other.media.paused).toBe(true)
})
