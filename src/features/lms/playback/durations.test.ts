/*
 * Feeds small courses and single values to the rules for durations. `courseOf` wraps one item in
 * one section, so the steps that `getPlaybackFrames` finds stem from that item alone. The same
 * course is then read twice: as the weight of each step and as the estimate for the whole, which
 * differ for PDFs. The later tests cover publishing, the stored bounds of a video part, and units.
 */
import { expect, test } from 'vitest'
import {
  ClickContinueAttendanceCourseItem,
  LmsImageSlideItem,
  LmsPdfRangeItem,
  LmsQuizItem,
  LmsVideoItem,
  type LmsCourse,
  type LmsCourseItem,
} from '../course/lmsItemModel'
import {
  estimateMinCourseSeconds,
  evaluateContentDurationViability,
  finalizeVideoSegmentForPersistence,
  formatDurationHuman,
  inferVideoSegmentMode,
  minViewSecToOptionalMinutes,
  playbackFrameExpectedSec,
  requiredDurationMsToParts,
  requiredDurationPartsToMs,
  resolveVideoDurationSec,
} from './durations'
import { getPlaybackFrames } from './frames'

const courseOf = (item: LmsCourseItem, fields: LmsCourse = {}): LmsCourse => ({
  ...fields,
  sections: [{ contentItems: [item] }],
})

const slide: LmsCourseItem = { _class: LmsImageSlideItem }
const pages: LmsCourseItem = { _class: LmsPdfRangeItem, pdfPageIndices: [0, 1, 2, 3] }
const part: LmsCourseItem = {
  _class: LmsVideoItem,
  videoRef: { _id: 'v', durationInMilliseconds: 300_000 },
  segmentStartSec: 30,
  segmentEndSec: 100,
}

// Four pages share 90 s as 22.5 each, rounded up to 23. Their sum would be 92, so the estimate
// counts the PDF once, with 90. The video part plays from 30 to 100, which is 70 s, unless a
// longer minimum wins. The quiz doesn't use its 5 and falls back to 60.
test.each<[string, LmsCourse, weights: number[], estimate: number]>([
  ['a slide by the course', courseOf(slide, { defaultMinViewDurationSec: 30 }), [30], 30],
  ['a slide that nothing is said about', courseOf(slide), [60], 60],
  [
    'pages, rounded up, and once in all',
    courseOf({ ...pages, minViewDurationSec: 90 }),
    [23, 23, 23, 23],
    90,
  ],
  ['pages without a minimum', courseOf(pages), [60, 60, 60, 60], 60],
  ['a part of a video', courseOf(part), [70], 70],
  ['a minimum longer than the video', courseOf({ ...part, minViewDurationSec: 120 }), [120], 120],
  ['a quiz', courseOf({ _class: LmsQuizItem, minViewDurationSec: 5 }), [60], 60],
  ['a checkpoint', courseOf({ _class: ClickContinueAttendanceCourseItem, presentWithinSec: 45 }), [45], 45],
])('counts %s', (_, course, weights, estimate) => {
  // Frames of another kind weigh 0 and would only add zeros to the list.
  const steps = getPlaybackFrames(course).filter(({ kind }) => kind === 'step')
  expect(steps.map((frame) => playbackFrameExpectedSec(frame, course))).toEqual(weights)
  expect(estimateMinCourseSeconds(course)).toBe(estimate)
})

test('a course can be published when its content is as long as it asks', () => {
  const course = courseOf(
    { ...slide, minViewDurationSec: 3000 },
    { requiredTotalActiveDurationMs: 3_600_000 },
  )
  // 3600 s are asked for and 3000 s are there, so 600 s are missing. Exactly as much as is asked
  // for is enough, as the next case shows.
  expect(evaluateContentDurationViability(course)).toMatchObject({ viable: false, shortfallMs: 600_000 })
  course.requiredTotalActiveDurationMs = 3_000_000
  expect(evaluateContentDurationViability(course)).toMatchObject({ viable: true, shortfallMs: 0 })
  expect(evaluateContentDurationViability({})).toEqual({ configured: false, viable: true })
})

// A missing end becomes the end of the video, one beyond it is cut to 300, and fractions are
// dropped. Bounds that span the whole video are stored as none.
test.each([
  [10, null, 'segment', [10, 300]],
  [0, 300, 'full', [null, null]],
  [0, 120.5, 'segment', [0, 120]],
  [20, 900, 'segment', [20, 300]],
  [null, null, 'full', [null, null]],
] as const)('from %s to %s of 300 s is stored as %s: %s', (segmentStartSec, segmentEndSec, mode, bounds) => {
  const item = { ...part, segmentStartSec, segmentEndSec } as LmsVideoItem
  // Has to be read first, since finalizing overwrites the bounds that it is inferred from.
  expect(inferVideoSegmentMode(item)).toBe(mode)
  finalizeVideoSegmentForPersistence(item)
  expect([item.segmentStartSec, item.segmentEndSec]).toEqual(bounds)
})

// Rounding comes before the split into units, so 59.6 gives 1:00 and not 0:60. Zero is a length; a
// negative or missing value is none.
test.each([
  [0, '0:00'],
  [65, '1:05'],
  [3725, '1:02:05'],
  [59.6, '1:00'],
  [-1, ''],
  [null, ''],
])('%s seconds are shown as "%s"', (seconds, text) => expect(formatDurationHuman(seconds)).toBe(text))

test('lengths are read and entered in several units', () => {
  // A zero says nothing, so the next unit is tried: the text '1500' is 1.5 s, rounded to 2.
  expect(resolveVideoDurationSec({ duration: 0, durationMs: '1500' })).toBe(2)
  expect([null, 0, 61].map(minViewSecToOptionalMinutes)).toEqual([null, null, 2])
  // Minutes are capped at 59, so 75 of them don't run over into another hour.
  expect(requiredDurationPartsToMs(1, 75)).toBe((60 + 59) * 60_000)
  expect(requiredDurationPartsToMs('', 0)).toBeNull()
  expect(requiredDurationMsToParts(5_430_000)).toEqual({ hours: 1, minutes: 30 })
})
