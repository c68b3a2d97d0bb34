/*
 * Checks resuming, progress and the switch for gates as plain functions, with nothing mounted. One
 * small course is laid out as a flat list of frames, and the tests for resuming and for PDF pages
 * point into that list by index. A change to the course therefore shifts the expected numbers, and
 * the weights further down have to stay in step with the frames too.
 */
import { expect, test } from 'vitest'
import {
  LmsPdfRangeItem,
  LmsVideoItem,
  type LmsCourse,
  type LmsCourseItem,
  type LmsItemProgress,
} from '../course/lmsItemModel'
import { getPlaybackFrames } from '../playback/frames'
import { areGatesEnforced, pdfSlotFields, progressAt, progressTicks, resumeIndex } from './progress'

const video = (id: string): LmsCourseItem => ({ _class: LmsVideoItem, id })
/**
 * Progress in a PDF is counted in slots, 0 to 4 here, and not in these page indices.
 */
const pdf: LmsCourseItem = { _class: LmsPdfRangeItem, id: 'pdf', pdfPageIndices: [4, 0, 2, 3, 1] }
const course: LmsCourse = {
  description: 'Welcome',
  sections: [
    { order: 0, title: 'One', contentItems: [video('a'), pdf] },
    {
      order: 1,
      title: 'Two',
      contentItems: [
        { _class: 'com.halvestor.tulan.model.lms.spec.LmsItemGroup', id: 'g', items: [video('b')] },
      ],
    },
  ],
}
// Course, section, a, five pages, section, group, b.
const frames = getPlaybackFrames(course)

// With slots 0 to 2 read, the PDF goes on at slot 3, which is frame 3 + 3 = 6. Once all five are
// read, the next open step is b at 10, and stepping back over the group and its section gives 8.
// Without allowResume: false, the last case would give 3.
test.each<[string, Record<string, LmsItemProgress>, number, LmsCourse?]>([
  ['nothing done: at the introductions', {}, 0],
  ['the first step begun: the same', { a: { progressStatus: 'IN_PROGRESS' } }, 0],
  ['in the middle of a PDF', { a: done(), pdf: pages(2) }, 6],
  ['a PDF whose pages were all read', { a: done(), pdf: pages(4) }, 8],
  ['the first step of a group: its introductions first', { a: done(), pdf: done() }, 8],
  ['a missed checkpoint is not done', { a: { progressStatus: 'FAILED' }, pdf: done(), b: done() }, 0],
  ['everything done: at the last step', { a: done(), pdf: done(), b: done() }, 10],
  ['a course that always starts anew', { a: done() }, 0, { allowResume: false }],
])('goes on after %s', (_, progress, index, settings = {}) => {
  // Guards the indices above: if the layout of frames changes, this fails before a puzzling index
  // does.
  expect(frames).toHaveLength(11)
  expect(resumeIndex(settings, frames, progress)).toBe(index)
})

function done(): LmsItemProgress {
  return { progressStatus: 'COMPLETED' }
}
function pages(lastCompletedPdfPlaybackSlotIndex: number): LmsItemProgress {
  return { progressStatus: 'IN_PROGRESS', lastCompletedPdfPlaybackSlotIndex }
}

test('progress goes by the seconds of the frames', () => {
  const weights = [0, 0, 30, 10, 10, 10, 10, 10, 0, 0, 40]
  // The second section starts after 30 + 50 of 120 seconds, which is 66.7 percent. Its group
  // starts at the same point, as introductions weigh nothing here, and the equal tick is kept.
  expect(progressTicks(frames, weights)).toEqual([0, 66.7, 66.7])
  expect(progressAt(weights, 3)).toEqual({
    percent: 25,
    elapsedSec: 30,
    totalSec: 120,
    remainingSec: 90,
    step: 4,
    stepCount: 11,
  })
  // The last frame counts as 100 percent although its own 40 seconds are still to come.
  expect(progressAt(weights, 10)).toMatchObject({ percent: 100, remainingSec: 40 })
  // Without any seconds the position decides: index 1 of a highest index of 3.
  expect(progressAt([0, 0, 0, 0], 1).percent).toBe(33.3)
  expect(progressAt([60], 0).percent).toBe(100)
  expect(progressAt([], 0)).toMatchObject({ percent: 0, step: 0 })
})

test('the record of a PDF page says which of how many it was', () => {
  const page = frames[4]!
  // The check of the kind narrows the type; for another kind, false would be compared and the test
  // would fail.
  expect(page.kind === 'step' && pdfSlotFields(page)).toEqual({
    pdfPlaybackSlotIndexZeroBased: 1,
    pdfPlaybackSlotCountTotal: 5,
  })
})

test.each([
  [undefined, true],
  [null, true],
  ['', true],
  [true, true],
  [1, true],
  ['EVET', true],
  [false, false],
  ['false', false],
  ['0', false],
  ['maybe', false],
])('a place that says %j holds trainees: %s', (given, isHeld) => {
  expect(areGatesEnforced(given)).toBe(isHeld)
})
