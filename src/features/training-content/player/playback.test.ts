/*
 * Checks the rules for ranges, seeking, keys and repeated fetching, row by row, mostly at their
 * limits. The functions get times and state as arguments, so neither a player nor a clock is
 * needed.
 */
import { expect, test } from 'vitest'
import {
  correctedTime,
  effectiveEnd,
  maySeekTo,
  mayFetchAgain,
  nearestAllowed,
  playbackOf,
  type PlaybackSettings,
  silentFrameDelay,
  timeAfterKey,
} from './playback'

const of = (settings: Partial<PlaybackSettings> = {}) => playbackOf({ videoId: 'abc', ...settings })

// Columns are the settings, then the expected element id, position key and instance key. An open
// start reads as 0 in the position key but as "full" in the instance key.
test.each<[string, Partial<PlaybackSettings>, element: string, key: string, instance?: string]>([
  ['the whole video', {}, 'video-abc', 'video_position_abc'],
  ['a named whole', { segmentKey: ' s1 ' }, 'video-abc', 'video_position_abc', 's1_full_full'],
  [
    'an open end',
    { segmentKey: 's1', rangeStartSec: 10 },
    'video-abc-s1',
    'video_position_v2_abc_s1_10_full',
    's1_10_full',
  ],
  [
    'an open start',
    { rangeEndSec: '120' },
    'video-abc-seg',
    'video_position_v2_abc_seg_0_120',
    'seg_full_120',
  ],
  [
    'the key of the host',
    { rangeEndSec: 5, playbackInstanceKey: ' k ' },
    'video-abc-seg',
    'video_position_v2_abc_seg_0_5',
    'k',
  ],
  ['no bounds at all', { rangeStartSec: '', rangeEndSec: -1 }, 'video-abc', 'video_position_abc'],
  ['text and nothing', { rangeStartSec: 'x', rangeEndSec: null }, 'video-abc', 'video_position_abc'],
])('%s has its own names', (_case, settings, elementId, positionKey, playbackInstanceKey) => {
  // Only position keys of a range contain "v2", so the expected key also tells whether isRanged
  // must be true.
  expect(of(settings)).toMatchObject({ elementId, positionKey, isRanged: positionKey.includes('v2') })
  expect(of(settings).playbackInstanceKey).toBe(playbackInstanceKey)
})

// A length of NaN or 0 counts as unknown, and the bound of the range then holds alone.
test.each([
  [{}, 60, 60],
  [{ rangeEndSec: 90 }, 60, 60],
  [{ rangeEndSec: 30 }, 60, 30],
  [{ rangeEndSec: 30 }, NaN, 30],
  [{ rangeEndSec: 30 }, 0, 30],
  // Else the range would be over before it begins.
  [{ rangeStartSec: 40, rangeEndSec: 30 }, 60, 60],
])('%o of %d seconds ends at %d', (settings, duration, end) => {
  expect(effectiveEnd(of(settings), duration)).toBe(end)
})

test.each([
  ['1.5 s beyond what was watched', 21.5, undefined],
  ['2.5 s beyond it', 22.5, 20],
  ['far beyond the end', 99, 20],
  ['just before the start', 8.5, undefined],
  ['long before the start', 7, 10],
  ['within what was watched', 15, undefined],
])('a player that lands %s', (_case, time, corrected) => {
  expect(correctedTime(time, { start: 10, furthest: 20, end: 30 })).toBe(corrected)
})

// Clicks get no tolerance: 20.1 is refused where a player landing there may stay. A drag to 31
// stops at 20, the lesser of furthest and end.
test.each([
  [9, false, 10],
  [10, true, 10],
  [20, true, 20],
  [20.1, false, 20],
  [31, false, 20],
])('the bar at %d s: a click may is %s, a drag leads to %d', (time, allowed, dragged) => {
  const limits = { start: 10, furthest: 20, end: 30 }
  expect(maySeekTo(time, limits)).toBe(allowed)
  expect(nearestAllowed(time, limits)).toBe(dragged)
})

// Steps are 5 s and stay within the video: 3 - 5 leads to 0, and 58 + 5 to 60.
test.each([
  ['ArrowLeft', 3, false, 0],
  ['ArrowLeft', 12, true, 7],
  ['ArrowRight', 12, false, 12],
  ['ArrowRight', 12, true, 17],
  ['ArrowRight', 58, true, 60],
])('%s at %d s, free: %s, leads to %d', (key, time, isFree, next) => {
  expect(timeAfterKey(key, time, 60, isFree)).toBe(next)
})

// From 30 to 90 s makes 60 000 ms plus 1200 of allowance. An end of 40 before a start of 50 is no
// bound, so there is nothing to wait for.
test.each([
  [30, 90, 61_200],
  [0, 0.1, 1300],
  [50, 40, undefined],
  [10, undefined, undefined],
])('a silent frame from %s to %s s is over after %s ms', (rangeStartSec, rangeEndSec, delay) => {
  expect(silentFrameDelay(of({ rangeStartSec, rangeEndSec }))).toBe(delay)
})

// At 10 000 ms a last fetch at 6001 is 3999 ms ago and too recent, while 6000 just reaches the
// 4000 needed. A count of 4 refuses whatever the time.
test.each([
  ['an address for good', { expiring: false, lastAt: -Infinity, count: 0 }, false],
  ['the first failure', { expiring: true, lastAt: -Infinity, count: 0 }, true],
  ['a failure too soon', { expiring: true, lastAt: 6001, count: 1 }, false],
  ['a later one', { expiring: true, lastAt: 6000, count: 3 }, true],
  ['the fifth in a row', { expiring: true, lastAt: 0, count: 4 }, false],
])('%s is replaced: %o %s', (_case, state, replaced) => {
  expect(mayFetchAgain(state, 10_000)).toBe(replaced)
})
