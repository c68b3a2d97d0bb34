/*
 * Checks, mostly in tables, how items are recognised and named, which pages and minimum times they
 * show, where their files are fetched and how attendance answers are compared. The functions under
 * test are called directly, without mounting a page.
 */
import { beforeAll, expect, test } from 'vitest'
import { useRealTexts } from '@/ui/testTexts'
import { normalizeAttendanceCompareValue, traineeAttendanceFieldValue } from './attendance'
import { lmsCourseItemDisplayName, lmsCourseItemReadonlyMinDuration } from './itemTexts'
import {
  isRangedLmsVideoItem,
  lmsItemIdOf,
  lmsItemKindOf,
  lmsPdfPageIndicesOrFirst,
  LmsPdfRangeItem,
  LmsVideoItem,
  QuizUserAttendanceCheckpointCourseItem,
  type LmsContentItem,
} from './lmsItemModel'
import { lmsManagedResourceUrl } from './resourceAddress'

// The last table compares whole English labels, not their keys.
beforeAll(() => useRealTexts('en'))

test('items are known by what older ones say too', () => {
  // A blank `id` gives way to `_id`, but 0 is an id and becomes '0'.
  expect([{ id: '  ', _id: 'abc' }, { id: 0 }, {}].map(lmsItemIdOf)).toEqual(['abc', '0', null])
  // 'toString' is inherited by every plain object, so a lookup that didn't ask for own keys would
  // find it.
  expect([{ type: LmsVideoItem }, { _class: 'toString' }, null].map(lmsItemKindOf)).toEqual([
    'video',
    'unknown',
    'unknown',
  ])
  expect(isRangedLmsVideoItem({ _class: LmsVideoItem, segmentStartSec: 0, segmentEndSec: null })).toBe(true)
})

// `parseInt` reads '4px' as 4; 'x' gives NaN and fails the test for at least 0, as -1 does. When
// nothing is left, the first page stands in.
test.each([
  [
    ['2', ' 3 ', 'x', -1, '4px'],
    [2, 3, 4],
  ],
  [['x'], [0]],
  [undefined, [0]],
])('the pages %j are %j', (pdfPageIndices, pages) =>
  expect(lmsPdfPageIndicesOrFirst({ pdfPageIndices })).toEqual(pages),
)

test.each([
  [null, 'r/1', null, 'resource/binary-resource/r%2F1'],
  ['a+b', 'r', 'c', 'tokened-content/a%2Bb/managed-resource/binary/r/c'],
  ['t', 'r', null, 'tokened-content/t/managed-resource/data/r'],
])('with the token %s, file %s and course %s: %s', (token, file, course, path) =>
  expect(lmsManagedResourceUrl(token, file, course)?.split('/rest/tulan/')[1]).toBe(path),
)

// A blank surname of the account is passed over for the actor's own. Phone numbers are compared by
// digits, so brackets, spaces and dashes don't matter. With `tckimlik` filled in, `uniqueName` is
// no longer asked.
test.each([
  ['SURNAME', { account: { surname: ' ' }, surname: 'Işık' }, 'IŞIK', true],
  ['CELLPHONE', { account: { phone: '05321234567' } }, '(0532) 123-45 67', true],
  ['BUSINESS_UNIQUE_NAME', { properties: { tckimlik: '100' }, uniqueName: '200' }, '200', false],
  ['BUSINESS_UNIQUE_NAME', { uniqueName: 'ayse.kaya' }, 'Ayse.Kaya', true],
  ['BUSINESS_UNIQUE_NAME', { uniqueName: 'ayse.kaya' }, 'anything', false],
] as const)('%s of %j answered with %s: %s', (field, actor, typed, fits) => {
  const [expected, answer] = [traineeAttendanceFieldValue(actor, field), typed].map((value) =>
    normalizeAttendanceCompareValue(value, field),
  )
  expect(answer === expected).toBe(fits)
})

const pdfResourceRef = { _id: 'r', name: 'Handbook' }
// The default of 60 s is shared out: 3 pages get 20 s each, 120 pages half a second, shown as
// 0:01. An own minimum of 90 s replaces it, 30 s for each of 3 pages. A lone [0] is named by the
// full page count when that is known, and more than 10 pages are written as a range.
test.each<[LmsContentItem, name: string, minimum: string]>([
  [{ _class: LmsPdfRangeItem, pdfPageIndices: [0] }, '1', '1:00'],
  [
    { _class: LmsPdfRangeItem, pdfResourceRef, pdfPageIndices: [0], pdfDocumentPageCount: 3 },
    'Handbook — 1, 2, 3',
    '1:00 (0:20 for each of 3 pages)',
  ],
  [
    { _class: LmsPdfRangeItem, pdfResourceRef, pdfPageIndices: [0], pdfDocumentPageCount: 120 },
    'Handbook — 1-120',
    '1:00 (0:01 for each of 120 pages)',
  ],
  [
    { _class: LmsPdfRangeItem, pdfResourceRef, pdfPageIndices: [0, 2, 3], minViewDurationSec: 90 },
    'Handbook — 1, 3, 4',
    '1:30 (0:30 for each of 3 pages)',
  ],
  [
    {
      _class: QuizUserAttendanceCheckpointCourseItem,
      quizInfo: { quizSpecRef: { _id: 'q', uniqueName: 'Q-1' } },
    },
    'Attendance check: quiz — Q-1',
    '',
  ],
])('%j is called "%s" and takes "%s"', (item, name, minimum) => {
  expect(lmsCourseItemDisplayName(item)).toBe(name)
  expect(lmsCourseItemReadonlyMinDuration(item, { defaultMinViewDurationSec: 60 })).toBe(minimum)
})
