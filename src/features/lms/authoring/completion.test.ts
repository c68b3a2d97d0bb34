/*
 * Checks which gap of an item its author is told about first, and in what order the gaps of a
 * whole course are found. The first two tests ask resolveIncompleteMessageKey about single items.
 * The other two go through the course walk, which looks into groups and leaves out what the server
 * made of a video.
 */
import { expect, it } from 'vitest'
import * as lms from '../course/lmsItemModel'
import { workingStateOf } from '../course/workingState'
import {
  countIncompleteItemsInCourse,
  findFirstIncompleteItem,
  findIncompleteItemsInCourse,
  resolveIncompleteMessageKey,
} from './completion'

/**
 * Has an id on purpose: the quiz row below refers to its quiz by name alone and still counts as
 * missing.
 */
const chosen = { _id: 'r1', name: 'Chosen' }

it.each<[lms.LmsContentItem | null, string | null]>([
  [{ _class: lms.LmsVideoItem, videoRef: chosen, minViewDurationSec: 30 }, null],
  [{ _class: lms.LmsVideoItem, videoRef: chosen, minViewDurationSec: 0 }, 'ITEM_AUTHORING_DURATION_REQUIRED'],
  [{ _class: lms.LmsHtmlContentItem, minViewDurationSec: 9 }, 'ITEM_AUTHORING_HTML_REQUIRED'],
  [
    { _class: lms.LmsQuizItem, quizInfo: { quizSpecRef: { name: 'Quiz' } as never } },
    'ITEM_AUTHORING_QUIZ_REQUIRED',
  ],
  [{ _class: lms.ClickContinueAttendanceCourseItem }, null],
  [{ _class: lms.LmsItemGroup }, null],
  [null, null],
])('asks for the first missing input of %j', (item, key) => {
  // A null key stays null through `&&`, so these rows expect no message at all.
  expect(resolveIncompleteMessageKey(item)).toBe(key && `LMS_COURSE.${key}`)
})

it('asks for a PDF before it asks for its pages', () => {
  const item: lms.LmsPdfRangeItem = { _class: lms.LmsPdfRangeItem, minViewDurationSec: 9 }
  // Two inputs are now missing at once, so only their order decides which message comes.
  workingStateOf(item).pdfPageSelectionInvalid = true
  expect(resolveIncompleteMessageKey(item)).toBe('LMS_COURSE.ITEM_AUTHORING_PDF_REQUIRED')
  item.pdfResourceRef = chosen
  expect(resolveIncompleteMessageKey(item)).toBe('LMS_COURSE.PDF_SELECTION_INVALID_GENERIC')
})

it('finds incomplete items in the order in which authors see them', () => {
  const quiz: lms.LmsQuizItem = { _class: lms.LmsQuizItem }
  const group: lms.LmsItemGroup = { _class: lms.LmsItemGroup, items: [quiz] }
  const section = { contentItems: [group] }
  const course = { sections: [section, { contentItems: [{ _class: lms.LmsImageSlideItem }] }] }
  expect(countIncompleteItemsInCourse(course)).toBe(2)
  expect(findFirstIncompleteItem(course)).toMatchObject({ item: quiz, section, groupSlot: group })
  expect(findFirstIncompleteItem({})).toBeNull()
})

it('asks for the quiz of a checkpoint where it is chosen: at the video, not at what the server made of it', () => {
  const checkpoint = { _class: lms.QuizUserAttendanceCheckpointCourseItem } as const
  const video: lms.LmsVideoItem = {
    _class: lms.LmsVideoItem,
    videoRef: chosen,
    minViewDurationSec: 900,
    attendanceIntervalSec: 600,
    attendanceGateSpecs: [{ ...checkpoint, logicalKey: 'q' }],
    compiledVideoLogicalKey: 'V',
  }
  // The note "gate:V:q" hides the item "made", so the missing quiz is reported once, at the video.
  const course: lms.LmsCourse = {
    sections: [{ contentItems: [video, { ...checkpoint, id: 'made' }] }],
    compiledVideoItemIdPool: { 'gate:V:q': 'made' },
  }
  expect(findIncompleteItemsInCourse(course)).toMatchObject([
    { item: video, messageKey: 'LMS_COURSE.ITEM_AUTHORING_QUIZ_REQUIRED' },
  ])
  // A null spec is an interval without a checkpoint. "made" still has no quiz, but stays hidden.
  video.attendanceGateSpecs = [null]
  expect(findFirstIncompleteItem(course)).toBeNull()
})
