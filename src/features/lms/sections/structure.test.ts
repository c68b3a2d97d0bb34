/*
 * Checks the structure helpers, the PDF groups and the read-only table against one small course.
 * That course is built anew before each test, because the tests change it in place: its first
 * section holds a video with two stored parts between two plain items, its second a group of two
 * items. The PDF tests mostly bring lists or groups of their own and use the course just where a
 * helper asks for one.
 */
import { reactive } from 'vue'
import { beforeEach, expect, it } from 'vitest'
import { resolveIncompleteMessageKey } from '../authoring/completion'
import {
  ClickContinueAttendanceCourseItem,
  type LmsContentItem,
  type LmsCourse,
  LmsItemGroup,
  LmsPdfRangeItem,
  LmsVideoItem,
  QuizUserAttendanceCheckpointCourseItem,
} from '../course/lmsItemModel'
import { workingStateOf } from '../course/workingState'
import {
  isPdfBackedGroup,
  isSplittable,
  onPdfPageCountChanged,
  onPdfResourceSelectionChanged,
  splitPdfRangeItem,
} from './pdfGroups'
import { buildReadonlySectionRows } from './readonlyRows'
import {
  addItem,
  addMixedGroup,
  addSection,
  contentsOf,
  duplicateEntry,
  duplicateSection,
  moveSection,
  prepareStructure,
} from './structure'

const click = (id: string): LmsContentItem => ({ _class: ClickContinueAttendanceCourseItem, id, _id: id })
/** 25 minutes, checked every ten: as stored, with two of the parts that the server makes of it. */
const film = (): LmsContentItem[] => [
  {
    _class: LmsVideoItem,
    id: 'film',
    _id: 'film',
    videoRef: { _id: 'v', name: 'Film', durationInMilliseconds: 1_500_000 },
    attendanceIntervalSec: 600,
    compiledVideoLogicalKey: 'film',
    attendanceGateSpecs: [],
  },
  { _class: LmsVideoItem, id: 'part', segmentStartSec: 0, segmentEndSec: 600 },
  click('check'),
]
/**
 * Ties the stored entries 'part' and 'check' to the film, as its first range and its first gate.
 * The tests below expect both to be treated as belonging to the video and not as entries in their
 * own right.
 */
const compiledVideoItemIdPool = { 'range:film:0': 'part', 'gate:film:0': 'check' }
const ids = (list: readonly { id?: string }[] | undefined) => list?.map(({ id }) => id)
const orders = (list: readonly { order?: number }[] | undefined) => list?.map(({ order }) => order)

let course: LmsCourse
beforeEach(() => {
  // Reactive, as in the editor. Entries read back from it are proxies, so the tests take them from
  // the course rather than from the literals when they compare identity.
  course = reactive({
    ownerId: 'tenant',
    compiledVideoItemIdPool,
    sections: [
      { sectionId: 'one', title: 'One', contentItems: [click('a'), ...film(), click('b')] },
      {
        sectionId: 'two',
        title: 'Two',
        contentItems: [{ _class: LmsItemGroup, id: 'g', title: 'Group', items: [click('c'), click('d')] }],
      },
    ],
  })
})

it('a stored course gets what its editor relies on, and keeps its ids', () => {
  // One flag in the older, positive form and one already in the form that is kept.
  const former = { descriptionVisibleToTrainee: true, introFrameHiddenFromTrainee: true }
  const stored = reactive<LmsCourse>({
    sections: [{ ...former, contentItems: [{ _class: LmsItemGroup, _id: 'kept' }] }],
  })
  prepareStructure(stored)
  const [section] = stored.sections!
  // The section had no id and gets one of 24 hex digits, while the group's stored _id becomes its
  // id. A description that was visible turns into one that isn't hidden, so the value is inverted.
  expect(section).toMatchObject({
    sectionId: expect.stringMatching(/^[\da-f]{24}$/),
    order: 0,
    introFrameHiddenFromTrainee: true,
    descriptionHiddenFromTrainee: false,
    contentItems: [{ id: 'kept', items: [], traineeDirectionsHiddenFromTrainee: false }],
  })
  expect(section).not.toHaveProperty('descriptionVisibleToTrainee')
})

it('new sections, groups and items stand last', () => {
  const empty = reactive<LmsCourse>({ ownerId: 'tenant' })
  const section = addSection(empty)
  const group = addMixedGroup(empty, section)
  const quiz = addItem(empty, group, QuizUserAttendanceCheckpointCourseItem)
  const pdf = addItem(empty, section, LmsPdfRangeItem)
  expect(empty.sections).toEqual([section])
  // The quiz went into the group, so the section counts two entries: the group at 0 and the PDF
  // item at 1.
  expect(orders(section.contentItems)).toEqual([0, 1])
  expect(section.contentItems![1]).toBe(pdf)
  // Page 0 alone is how the whole document is stored, so a new item starts out showing all of it.
  expect(pdf).toMatchObject({ ownerId: 'tenant', pdfPageIndices: [0], skippable: false })
  expect(quiz).toMatchObject({
    presentWithinSec: 60,
    quizInfo: { quizSpecRef: null, numberOfQuestion: 1, requiredScore: 100 },
  })
  // A new mixed group has no document, file name or PDF item, so nothing marks it as made from a
  // PDF.
  expect(isPdfBackedGroup(group)).toBe(false)
})

it('a copy stands behind its source and what is hidden there, with ids of its own', () => {
  const [one, two] = course.sections!
  const list = contentsOf(one!)
  const copy = duplicateEntry(course, list, list[1]!)
  // The source is at index 1, but the copy lands at 4: 'part' and 'check' belong to the film and
  // must stay directly behind it.
  expect(ids(list)).toEqual(['a', 'film', 'part', 'check', copy!.id, 'b'])
  expect(orders(list)).toEqual([0, 1, 2, 3, 4, 5])
  // With the same key, the copy and its source would count as one compiled video.
  expect((copy as LmsVideoItem).compiledVideoLogicalKey).not.toBe('film')

  const section = duplicateSection(course, two!)!
  expect(course.sections!.indexOf(section)).toBe(2)
  const [group] = section.contentItems as LmsItemGroup[]
  expect(group!.title).toBe('Group')
  expect(ids([group!, ...group!.items!])).not.toContain('c')
  // An entry that isn't in the list has no place for a copy, so the answer is undefined.
  expect(duplicateEntry(course, list, click('elsewhere'))).toBeUndefined()
})

it('sections move within the course only', () => {
  const [one, two] = course.sections!
  // With two sections the valid places are 0 and 1; -1 and 2 are refused and leave the order as it
  // was.
  expect(moveSection(course, one!, -1)).toBe(false)
  expect(moveSection(course, two!, 2)).toBe(false)
  expect(moveSection(course, two!, 0)).toBe(true)
  // The stored order is renumbered along with the move.
  expect(course.sections!.map(({ sectionId, order }) => [sectionId, order])).toEqual([
    ['two', 0],
    ['one', 1],
  ])
})

it('a read-only table numbers what authors see', () => {
  const numbers = (index: number) =>
    buildReadonlySectionRows(course, course.sections![index]!).map(({ kind, number }) => `${kind} ${number}`)
  // The film lasts 1500 seconds and is checked every 600, which fits three segments, ending at
  // 600, 1200 and 1500, with a checkpoint after each: six parts. The stored 'part' and 'check'
  // take no numbers, so the last item is 1.3.
  expect(numbers(0)).toEqual([
    'item 1.1',
    'compiledVideo 1.2',
    ...[1, 2, 3, 4, 5, 6].map((part) => `part 1.2.${part}`),
    'item 1.3',
  ])
  // The group's own number is empty, hence the trailing space, but its place still shows in 2.1.1.
  expect(numbers(1)).toEqual(['group ', 'item 2.1.1', 'item 2.1.2'])
})

const pagesAreWrong = 'LMS_COURSE.PDF_SELECTION_INVALID_GENERIC'
const pdf = (id: string, pdfPageIndices: number[], pdfDocumentPageCount?: number): LmsPdfRangeItem => ({
  _class: LmsPdfRangeItem,
  id,
  pdfResourceRef: { _id: 'document' },
  pdfPageIndices,
  pdfDocumentPageCount,
})

it.each([
  { pages: [0, 1, 2, 3, 4], kept: [0, 1, 2], moved: [3, 4] },
  { pages: [2, 5, 7, 9], kept: [2, 5], moved: [7, 9] },
  // The whole document.
  { pages: [0], count: 6, kept: [0, 1, 2], moved: [3, 4, 5] },
  // The first page alone would be the whole document again.
  { pages: [0, 1], kept: [0, 1] },
  { pages: [4, 0], kept: [4, 0] },
  { pages: [0], kept: [0] },
  { pages: [3], kept: [3] },
])('pages $pages are split into $kept and $moved', ({ pages, count, kept, moved }) => {
  // The item is read back from the reactive list, because the split looks it up there by identity.
  const list = reactive<LmsContentItem[]>([pdf('x', pages, count), click('after')])
  const item = list[0] as LmsPdfRangeItem
  item.minViewDurationSec = 60
  workingStateOf(item).pdfSelectionMode = 'full'
  // A case without moved pages expects a refusal, with the item's pages and time left alone.
  expect(splitPdfRangeItem(course, list, item)).toBe(!!moved)
  const shown = list.filter((one) => one._class === LmsPdfRangeItem).map((one) => one.pdfPageIndices)
  expect(shown).toEqual(moved ? [kept, moved] : [kept])
  // Else saving would make it the whole document again.
  if (moved) expect(workingStateOf(item).pdfSelectionMode).toBeUndefined()
  // Every page keeps its time, and neither item is incomplete.
  const share = moved ? kept.length / (kept.length + moved.length) : 1
  // Five pages with 60 seconds are split three to two, so 36 seconds stay and 24 go with the new
  // item.
  const times = list.filter((one) => one._class === LmsPdfRangeItem).map((one) => one.minViewDurationSec)
  expect(times).toEqual(moved ? [60 * share, 60 - 60 * share] : [60])
})

it('the document of a group reaches its pages', async () => {
  const group = reactive<LmsItemGroup>({ _class: LmsItemGroup, id: 'g', items: [pdf('x', [0])] })
  const item = group.items![0] as LmsPdfRangeItem
  // An item without a document counts as showing the group's, so it follows the new one.
  item.pdfResourceRef = null
  await onPdfResourceSelectionChanged(group, { _id: 'new', fileName: 'new.pdf', numberOfPages: 3 })
  expect(group).toMatchObject({ sourcePdfFileName: 'new.pdf', pageCount: 3 })
  // Page 0 alone stood for the whole document; with three pages known it's written out as all of
  // them.
  expect(item).toMatchObject({ pdfResourceRef: { _id: 'new' }, pdfPageIndices: [0, 1, 2] })

  await onPdfResourceSelectionChanged(group, null)
  // Clearing the document leaves the page count and the item's pages in place, and the group still
  // counts as PDF-backed through that item.
  expect(group).toMatchObject({ sourcePdfFileName: '', pageCount: 3 })
  expect(isPdfBackedGroup(group)).toBe(true)

  // Pages that were chosen stay, and so do those of several items.
  item.pdfPageIndices = [1]
  onPdfPageCountChanged(group)
  expect(item.pdfPageIndices).toEqual([1])
  group.items = [pdf('x', [0]), pdf('y', [0])]
  onPdfPageCountChanged(group)
  // Had either item been given all three pages, it could be split; an empty result shows that both
  // kept page 0.
  expect(group.items.filter(isSplittable)).toEqual([])
})

// In the second case the group has no document when 'next' arrives, so its items can be recognised
// just by the former id that was remembered.
it.each([
  { name: 'at once', choices: ['next'] },
  { name: 'once the old one was cleared', choices: [null, 'next'] },
])('items that show the document of their group show its next one, $name', async ({ choices }) => {
  const group = reactive<LmsItemGroup>({
    _class: LmsItemGroup,
    id: 'g',
    sourcePdfResourceRef: { _id: 'document', pageCount: 9 },
    items: [pdf('whole', [0, 1, 2, 3, 4, 5, 6, 7, 8], 9), pdf('part', [1, 2], 9), pdf('end', [7, 8], 9)],
  })
  const items = group.items as LmsPdfRangeItem[]
  // Shows a document other than the group's, so it must come through unchanged.
  items.push({ ...pdf('own', [4], 9), pdfResourceRef: { _id: 'other' } })
  for (const id of choices) await onPdfResourceSelectionChanged(group, id ? { _id: id, pageCount: 4 } : null)
  // The next document has four pages. The item with all nine old pages now gets all four, and [1,
  // 2] still fits. [7, 8] lies beyond the end but is kept, so that the author can be told.
  expect(items.map(({ pdfResourceRef, pdfPageIndices }) => [pdfResourceRef!._id, pdfPageIndices])).toEqual([
    ['next', [0, 1, 2, 3]],
    ['next', [1, 2]],
    ['next', [7, 8]],
    ['other', [4]],
  ])
  const incomplete = items.filter((item) => resolveIncompleteMessageKey(item) === pagesAreWrong)
  expect(ids(incomplete), 'its author is asked for other pages').toEqual(['end'])
})

// One sign of a PDF is enough, but a page count says nothing without a file name: 3 with 'a.pdf'
// passes, 3 with an empty name doesn't.
it.each([
  [{ pdfImportDeck: true }, true],
  [{ pageCount: 3, sourcePdfFileName: 'a.pdf' }, true],
  [{ pageCount: 3, sourcePdfFileName: '' }, false],
  [{ items: [pdf('x', [0])] }, true],
  [{ items: [click('a')] }, false],
] as [Partial<LmsItemGroup>, boolean][])('a group with %j shows a PDF: %s', (fields, expected) => {
  expect(isPdfBackedGroup({ _class: LmsItemGroup, ...fields })).toBe(expected)
})
