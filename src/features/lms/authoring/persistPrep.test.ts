/*
 * Puts small courses through prepareEmbeddedCourseForPersistence, which edits them in place, and
 * checks what would be stored. Input that editors keep in the working state, such as typed pages
 * or minutes, has to end up in the stored fields, while ids, orders and times are put in order.
 * One test goes the other way and derives the mode and text of an editor from stored pages.
 */
import { expect, it } from 'vitest'
import {
  ClickContinueAttendanceCourseItem,
  LmsItemGroup,
  LmsPdfRangeItem,
  LmsVideoItem,
  QuizUserAttendanceCheckpointCourseItem,
  type LmsContentItem,
  type LmsCourse,
} from '../course/lmsItemModel'
import { workingStateOf, type LmsWorkingState } from '../course/workingState'
import { pdfPageRangesTextOf, pdfSelectionModeOf } from './pdfPageSelection'
import { prepareEmbeddedCourseForPersistence } from './persistPrep'

const recordId = /^[\da-f]{24}$/

function prepared(...contentItems: LmsContentItem[]): LmsContentItem[] {
  const course: LmsCourse = { sections: [{ sectionId: 's1', contentItems }] }
  prepareEmbeddedCourseForPersistence(course)
  return course.sections![0]!.contentItems!
}

// Ranges keep the typed order and repeats: "2 - 4,2" gives [1, 2, 3, 1]. An "x" is passed over
// among single pages but makes a list of ranges invalid. Page 1 alone is refused for a longer
// document, since a stored [0] stands for the whole of it.
it.each<[LmsWorkingState['pdfSelectionMode'], string, number | undefined, number[]]>([
  ['ranges', '1-3, 5', 10, [0, 1, 2, 4]],
  ['ranges', '2 - 4,2', undefined, [1, 2, 3, 1]],
  ['indices', '1 3, x 5', 10, [0, 2, 4]],
  ['full', '', 3, [0, 1, 2]],
  ['full', '', undefined, [0]],
  // What can't be stored leaves the stored pages as they are.
  ['ranges', '3-1', 10, [6, 7]],
  ['ranges', '0-2', 10, [6, 7]],
  ['ranges', '1-3, x', 10, [6, 7]],
  ['ranges', '12', 10, [6, 7]],
  ['ranges', '1-999999999', undefined, [6, 7]],
  ['indices', '11', 10, [6, 7]],
  ['indices', '', 10, [6, 7]],
  ['indices', '1', 10, [6, 7]],
  [undefined, '1-3', 10, [6, 7]],
])('stores the pages typed as %s "%s" of %s', (mode, text, pageCount, pages) => {
  // No valid row yields [6, 7], so finding these pages afterwards proves that nothing was written.
  const item: LmsPdfRangeItem = {
    _class: LmsPdfRangeItem,
    pdfResourceRef: { _id: 'p1', name: 'Handbook', pageCount },
    pdfPageIndices: [6, 7],
  }
  // Both text fields get the same input, so the mode alone decides how it is read.
  Object.assign(workingStateOf(item), {
    pdfSelectionMode: mode,
    pdfPageIndicesText: text,
    pdfPageRangesText: text,
  })
  expect(prepared(item)).toMatchObject([{ pdfPageIndices: pages }])
})

it('lowers a minimum viewing time to the length of the video', () => {
  const videoRef = { _id: 'v1', name: 'Harness', durationSec: 60 }
  // 90 is cut to 60 and 30 stays; null must remain null and not turn into the length.
  const items = [90, 30, null].map((minViewDurationSec) => ({
    _class: LmsVideoItem,
    videoRef,
    minViewDurationSec,
  }))
  expect(prepared(...(items as LmsContentItem[]))).toMatchObject(
    [60, 30, null].map((minViewDurationSec) => ({ minViewDurationSec })),
  )
})

it.each([
  [[0], 12, 'full', '1'],
  [[0, 1, 2], 3, 'full', '1-3'],
  [[0, 1, 2], 9, 'ranges', '1-3'],
  [[0, 1, 2, 4, 6, 7], 9, 'ranges', '1-3, 5, 7-8'],
  [[4, 1], 9, 'indices', '2, 5'],
])('opens the stored pages %j of %s as "%s"', (pdfPageIndices, pageCount, mode, text) => {
  // [4, 1] opens as single pages because a range can't express a descending order; the text
  // function sorts, so it still gives "2, 5".
  expect(pdfSelectionModeOf({ _class: LmsPdfRangeItem, pdfPageIndices }, pageCount)).toBe(mode)
  expect(pdfPageRangesTextOf(pdfPageIndices)).toBe(text)
})

it('gives every item both ids and its place, at any depth', () => {
  const group: LmsItemGroup = {
    _class: LmsItemGroup,
    id: ' g1 ',
    minViewDurationSec: 9,
    items: [
      { _class: QuizUserAttendanceCheckpointCourseItem, _id: 'q1', minViewDurationSec: 9 },
      { _class: LmsItemGroup, items: [{ _class: ClickContinueAttendanceCourseItem, minViewDurationSec: 9 }] },
    ],
  }
  // The number 7 is not kept as an id: a new one is expected in both fields.
  const old = { _class: LmsVideoItem, id: 7, _showPages: true } as unknown as LmsVideoItem
  const id = expect.stringMatching(recordId)
  // The click checkpoint keeps its minimum time of 9, while the quiz and the outer group lose
  // theirs.
  const click = { id, _id: id, order: 0, minViewDurationSec: 9 }
  expect(prepared(group, old)).toMatchObject([
    {
      _id: 'g1',
      order: 0,
      minViewDurationSec: null,
      items: [
        { id: 'q1', order: 0, minViewDurationSec: null },
        { id, order: 1, items: [click] },
      ],
    },
    { id, _id: id, order: 1, segmentStartSec: null },
  ])
  // The patterns above match each field separately, so only this line shows that both hold the
  // same id.
  expect(old.id).toBe(old._id)
  expect(old).not.toHaveProperty('_showPages')
})

it('settles the required time and the trainings of the sections', () => {
  // `_class` is stored as `type`, a null name becomes an empty string, and `extra` is dropped.
  const spec = { _id: 'x', name: null, _class: '.CustomTrainingSpec', extra: 1 }
  const course = {
    requiredTotalActiveDurationMs: 900.7,
    sections: [{ contributingSpecRef: spec }, { contributingSpecRef: { name: 'Fire' } }, {}],
  } as unknown as LmsCourse
  prepareEmbeddedCourseForPersistence(course)
  expect(course).toMatchObject({
    requiredTotalActiveDurationMs: 900,
    sections: [
      {
        order: 0,
        contentItems: [],
        contributingSpecRef: { _id: 'x', name: '', type: '.CustomTrainingSpec' },
      },
      { order: 1, contributingSpecRef: null },
      { order: 2 },
    ],
  })
  expect(course.sections![0]!.contributingSpecRef).not.toHaveProperty('extra')
  // A section without a reference must not gain one, not even null; null is for a reference
  // without an id, like "Fire".
  expect(course.sections![2]).not.toHaveProperty('contributingSpecRef')
  // Typed minutes replace the stored time: 30 × 60,000 = 1,800,000 ms.
  workingStateOf(course).requiredTotalActiveDurationMinutes = 30
  prepareEmbeddedCourseForPersistence(course)
  expect(course.requiredTotalActiveDurationMs).toBe(1_800_000)
})
