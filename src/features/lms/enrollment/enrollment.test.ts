/*
 * Checks the rows an administrator sees of a trainee's run: steps, quizzes, audit events and the
 * completed count. Most tests share one small course, turned once into a map of its items, and
 * pass that map to the row builders. Labels are compared as English words, which is why the real
 * texts are loaded before any test runs.
 */
import { beforeAll, expect, test } from 'vitest'
import { useRealTexts } from '@/ui/testTexts'
import {
  LmsHtmlContentItem,
  LmsImageSlideItem,
  LmsQuizItem,
  type LmsAuditEvent,
  type LmsItemProgress,
} from '../course/lmsItemModel'
import { auditRows, completedItemsText, playedItemsOf, progressRows, quizRows } from './enrollment'

beforeAll(() => useRealTexts('en'))

/**
 * The sections are listed against their order on purpose: the text has section order 0 and becomes
 * step 1, the quiz becomes step 2. One item is known by _id, the other by id, and both must be
 * found.
 */
const played = playedItemsOf({
  sections: [
    {
      order: 1,
      contentItems: [
        { _class: LmsQuizItem, _id: 'quiz', quizInfo: { quizSpecRef: { name: 'Fire' } as never } },
      ],
    },
    { order: 0, contentItems: [{ _class: LmsHtmlContentItem, id: 'text', traineeDirections: 'Read it' }] },
  ],
})
const about = (_id: string, fields: object = {}) => ({ itemRef: { _id, type: '', name: '' }, ...fields })

test('progress is shown in the order of the course, and last what the course no longer has', () => {
  const removed = { _id: 'b', type: '', name: 'Old picture', _class: LmsImageSlideItem }
  // This class has no label of its own, so the last part of its name, Game, is shown. Neither this
  // item nor the removed picture has a step number, so their ids decide and a comes before b.
  const unknown = { _id: 'a', type: '', name: '', _class: 'model.lms.spec.Game' }
  const rows = progressRows(
    [{ itemRef: removed }, { itemRef: unknown }, about('quiz'), about('text')] as LmsItemProgress[],
    played,
  )
  const shown = rows.map((row) => [
    row.stepPlaybackOrder,
    row.stepTypeLabel,
    row.stepDisplayName,
    row.stepDescription,
  ])
  expect(shown).toEqual([
    [1, 'Text', '', 'Read it'],
    [2, 'Quiz', 'Fire', ''],
    [undefined, 'Game', '', ''],
    [undefined, 'Picture', 'Old picture', ''],
  ])
})

test("the server's own list numbers the steps", () => {
  // The empty first entry is skipped but still takes number 1, which leaves 2 for the quiz.
  const flattenedCourseItems = [null, { _class: LmsQuizItem, _id: 'quiz' } as const]
  expect(playedItemsOf({ flattenedCourseItems }).get('quiz')?.order).toBe(2)
})

// The text row has no performed quiz and drops out of the list.
test('a quiz without a name is listed by its id', () => {
  const rows = progressRows(
    [about('text'), about('quiz', { performedQuizRef: { _id: 'q1' } })] as LmsItemProgress[],
    played,
  )
  expect(quizRows(rows)).toMatchObject([{ quizId: 'q1', quizLabel: 'q1', stepPlaybackOrder: 2 }])
})

test('the newest event comes first, with its page as people count them', () => {
  // An event without a date counts as 0 and goes last. Page 0 in the key is shown as 1, and a key
  // with no digits gives no page.
  const events: LmsAuditEvent[] = [
    { eventKey: 'LMS_PDF_FILE_PAGE=x' },
    { creationDate: 1, eventKey: 'LMS_PDF_FILE_PAGE=0' },
    { creationDate: 2 },
  ]
  expect(auditRows(events, played).map((row) => [row.creationDate, row.auditPdfDisplayPageOneBased])).toEqual(
    [
      [2, undefined],
      [1, 1],
      [undefined, undefined],
    ],
  )
})

test.each([
  [{}, ''],
  [{ completedItemCount: 3 }, '3 / —'],
  [{ completedItemCount: 0, totalItemCount: 5 }, '0 / 5'],
])('completed items of %o', (run, text) => expect(completedItemsText(run)).toBe(text))
