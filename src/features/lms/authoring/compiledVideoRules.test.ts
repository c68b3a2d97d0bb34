/*
 * Pins down the rules for cutting a video and for its checkpoints. The tables cover boundaries and
 * the choice of intervals at their limits; the other tests follow checkpoints through a change of
 * kind, a change of the video's length or interval, and copying. What matters there is which keys
 * and settings survive, and that null, the author's choice of no checkpoint, is kept.
 */
import { expect, it } from 'vitest'
import {
  ClickContinueAttendanceCourseItem,
  LmsVideoItem,
  QuizUserAttendanceCheckpointCourseItem,
  type LmsCompiledVideo,
} from '../course/lmsItemModel'
import {
  attendanceCheckpointSpecFromTypeKey,
  attendanceIntervalPresetsForVideoDuration,
  buildSegmentBoundaries,
  defaultAttendanceIntervalSecForVideo,
  defaultAttendanceQuizInfo,
  duplicateAuthoredVideoItemIdentity,
  normalizeAttendanceIntervalForVideo,
  standaloneAttendanceCheckpointFromTypeKey,
  syncCompiledVideoCheckpointSpecsLength,
} from './compiledVideoRules'

// A length that is an exact multiple gets no second boundary at its end, an interval of 100 is
// raised to 300, and a length that is missing or infinite leaves only the start.
it.each([
  [1500, 600, [0, 600, 1200, 1500]],
  [1200, '600', [0, 600, 1200]],
  [250, 600, [0, 250]],
  [900, 100, [0, 300, 600, 900]],
  [undefined, 600, [0]],
  [Infinity, 600, [0]],
])('cuts a video of %s s every %s s', (duration, interval, boundaries) => {
  expect(buildSegmentBoundaries(duration, interval)).toEqual(boundaries)
})

// An interval must be strictly shorter than the video, or it would cut nothing: 600 s allows 300
// but not 600. The usual one is 600 where allowed, else the shortest.
it.each([
  [300, [], null],
  [301, [300], 300],
  [600, [300], 300],
  [601, [300, 600], 600],
  [900, [300, 600], 600],
  [901, [300, 600, 900], 600],
])('offers the intervals shorter than %s s', (duration, allowed, usual) => {
  expect(attendanceIntervalPresetsForVideoDuration(duration)).toEqual(allowed)
  expect(defaultAttendanceIntervalSecForVideo(duration)).toBe(usual)
})

// 450 would fit into 1000 s but is no preset, so the default of 600 replaces it.
it.each([
  [1000, 900, 900],
  [1000, 450, 600],
  [500, 900, 300],
  [200, 300, null],
])('gives a video of %s s at %s s the interval %s', (duration, interval, normalized) => {
  expect(normalizeAttendanceIntervalForVideo(duration, interval)).toBe(normalized)
})

it('keeps the key of a checkpoint through changes of its kind, but not the settings of another kind', () => {
  const quizInfo = { quizSpecRef: { _id: 'q1', name: 'Fire' }, numberOfQuestion: 3 }
  const quiz = {
    _class: QuizUserAttendanceCheckpointCourseItem,
    logicalKey: 'k1',
    presentWithinSec: 90,
    quizInfo,
  }
  expect(attendanceCheckpointSpecFromTypeKey('quiz', quiz)).toEqual({
    ...quiz,
    skippable: false,
    quizInfo: { ...quizInfo, requiredScore: 100 },
  })
  // The 90 seconds belonged to the quiz, so the click starts from the default of 60; going back to
  // a quiz does not recover the old questions either.
  const click = attendanceCheckpointSpecFromTypeKey('clickContinue', quiz)
  expect(click).toMatchObject({ logicalKey: 'k1', presentWithinSec: 60 })
  expect(attendanceCheckpointSpecFromTypeKey('quiz', click)).toMatchObject({
    logicalKey: 'k1',
    quizInfo: defaultAttendanceQuizInfo(),
  })
  expect(attendanceCheckpointSpecFromTypeKey('none', quiz)).toBeNull()
  // Every object inherits `toString`, so this passes only while kinds are looked up among own
  // properties.
  expect(attendanceCheckpointSpecFromTypeKey('toString', quiz)).toBeNull()
})

it('turns a checkpoint item into another kind of the same item', () => {
  const item = { _class: ClickContinueAttendanceCourseItem, _id: 'i1', order: 4, description: 'Still there?' }
  expect(standaloneAttendanceCheckpointFromTypeKey('dataCompare', item)).toMatchObject({
    id: 'i1',
    _id: 'i1',
    order: 4,
    description: 'Still there?',
    validationField: 'SURNAME',
    presentWithinSec: 60,
  })
  expect(standaloneAttendanceCheckpointFromTypeKey('none', item)).toBe(item)
})

it('fits the checkpoints to the boundaries, and leaves them alone while the length is unknown', () => {
  const chosen = { _class: QuizUserAttendanceCheckpointCourseItem, logicalKey: 'k1' } as const
  // Without a `videoRef` or a given duration the length is unknown, so the first call must change
  // nothing.
  const video: LmsCompiledVideo = { attendanceIntervalSec: 300, gateSpecs: [null, chosen] }
  syncCompiledVideoCheckpointSpecsLength(video)
  expect(video.gateSpecs).toEqual([null, chosen])
  syncCompiledVideoCheckpointSpecsLength(video, 1500)
  expect(video.gateSpecs).toMatchObject([
    null,
    chosen,
    { _class: ClickContinueAttendanceCourseItem },
    { _class: ClickContinueAttendanceCourseItem },
  ])
  const keys = video.gateSpecs?.map((spec) => spec?.logicalKey)
  // The four are undefined for the null entry, k1 and two fresh keys, so the added checkpoints do
  // not share one.
  expect(new Set(keys).size).toBe(4)
  // 1500 s at 900 s has one inner boundary, so only the first entry is left, and it is still null.
  video.attendanceIntervalSec = 900
  syncCompiledVideoCheckpointSpecsLength(video, 1500)
  expect(video.gateSpecs).toEqual([null])
})

it('gives a copied video new keys, also to its checkpoints', () => {
  const spec = { _class: ClickContinueAttendanceCourseItem, logicalKey: 'k1' } as const
  const copy = {
    _class: LmsVideoItem,
    attendanceIntervalSec: 300,
    compiledVideoLogicalKey: 'v1',
    attendanceGateSpecs: [spec, null],
  }
  duplicateAuthoredVideoItemIdentity(copy)
  expect(copy.compiledVideoLogicalKey).not.toBe('v1')
  expect(copy.attendanceGateSpecs).toEqual([{ ...spec, logicalKey: expect.not.stringMatching('k1') }, null])
  // The copy still shared this object with the original, so the new key must go into a fresh one.
  expect(spec.logicalKey).toBe('k1')
})
