/*
 * Checks how typed pages, stored page indices and the page count of a document are kept in step.
 * Typed pages count from one and `pdfPageIndices` from zero. The reader of documents is mocked, so
 * a test sets the count, a failure or a delay.
 */
import { reactive } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import { LmsPdfRangeItem } from '../course/lmsItemModel'
import { workingStateOf } from '../course/workingState'
import { getNumPages } from '../pdf/pdfRenderService'
import {
  beginPdfPages,
  choosePdf,
  pdfPagesProblem,
  probePdfPageCount,
  setPdfSelectionMode,
  syncPdfPageIndicesFromText,
} from './pdfPages'

vi.mock('../pdf/pdfRenderService', () => ({ getNumPages: vi.fn() }))
// `void` matters: `mockReset` returns the mock, and Vitest would call a function returned from
// `beforeEach` as its cleanup.
beforeEach(() => void vi.mocked(getNumPages).mockReset())

const itemOf = (fields: Partial<LmsPdfRangeItem> = {}) =>
  reactive<LmsPdfRangeItem>({ _class: LmsPdfRangeItem, pdfPageIndices: [0], ...fields })

function type(item: LmsPdfRangeItem, text: string): void {
  workingStateOf(item).pdfPageRangesText = text
  syncPdfPageIndicesFromText(item)
}

it('a new item shows the whole document, whichever is chosen', async () => {
  const item = itemOf()
  beginPdfPages(item)
  // The reference brings its own count, so the document is not read.
  await choosePdf(item, { _id: 'counted', pageCount: 3 })
  expect(item).toMatchObject({ pdfPageIndices: [0, 1, 2], pdfDocumentPageCount: 3 })
  expect(getNumPages).not.toHaveBeenCalled()

  vi.mocked(getNumPages).mockResolvedValue(2)
  await choosePdf(item, { _id: 'read' })
  expect(item).toMatchObject({ pdfPageIndices: [0, 1], pdfResourceRef: { pageCount: 2 } })

  vi.mocked(getNumPages).mockRejectedValue(new Error('gone'))
  await choosePdf(item, { _id: 'unreadable' })
  // With no count known, the whole document comes down to the first page.
  expect(item).toMatchObject({ pdfPageIndices: [0], pdfDocumentPageCount: null })
})

it.each([
  ['a part', [3, 4, 5]],
  ['an order of its own', [5, 1, 2, 1]],
  ['the whole', [0, 1, 2, 3, 4, 5, 6, 7]],
])('opening an item keeps its stored pages: %s', async (_name, pages) => {
  // Indices may repeat and run in any order, so [5, 1, 2, 1] must come back unsorted and with both
  // ones.
  const item = itemOf({ pdfPageIndices: pages, pdfResourceRef: { _id: 'a', pageCount: 8 } })
  beginPdfPages(item)
  await probePdfPageCount(item)
  syncPdfPageIndicesFromText(item)
  expect(item.pdfPageIndices).toEqual(pages)
})

it('pages that make no sense are told, and the last good ones stay', () => {
  const item = itemOf({ pdfResourceRef: { _id: 'a', pageCount: 6 } })
  beginPdfPages(item)
  setPdfSelectionMode(item, 'ranges')
  type(item, '3-5, 6')
  expect(item.pdfPageIndices).toEqual([2, 3, 4, 5])

  // Page 8 exceeds the 6 pages, so the whole text is refused, its valid part 3-5 included.
  type(item, '3-5, 8')
  expect(item.pdfPageIndices).toEqual([2, 3, 4, 5])
  expect(pdfPagesProblem(item)).toBe('LMS_COURSE.PDF_SELECTION_INVALID_WITH_PAGE_COUNT')
  type(item, '1')
  expect(pdfPagesProblem(item)).toBe('LMS_COURSE.PDF_SELECTION_FIRST_PAGE_ONLY')
  type(item, '1, 2')
  expect(pdfPagesProblem(item)).toBeUndefined()
})

it('who asks for ranges before the document has been read finds all pages there', async () => {
  const item = itemOf()
  beginPdfPages(item)
  setPdfSelectionMode(item, 'ranges')
  // A lone '1' stands for all pages as long as no document has been read.
  expect(pdfPagesProblem(item)).toBeUndefined()
  vi.mocked(getNumPages).mockResolvedValueOnce(4)
  // Not awaited yet, to look at the state while the probe is under way.
  const choice = choosePdf(item, { _id: 'being read' })
  expect(pdfPagesProblem(item)).toBeUndefined()
  await choice
  expect(workingStateOf(item).pdfPageRangesText).toBe('1-4')
  expect(item.pdfPageIndices).toEqual([0, 1, 2, 3])

  vi.mocked(getNumPages).mockRejectedValueOnce(new Error('gone'))
  type(item, '1')
  await choosePdf(item, { _id: 'cannot be read' })
  // The failed probe has ended, so '1' now means just the first page and is refused.
  expect(pdfPagesProblem(item)).toBe('LMS_COURSE.PDF_SELECTION_FIRST_PAGE_ONLY')
})

it('the count of a document that was replaced meanwhile is dropped', async () => {
  const item = itemOf()
  beginPdfPages(item)
  let answer = (_count: number) => {}
  // Stays pending until `answer` is called, so the second choice overtakes the first.
  vi.mocked(getNumPages).mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  const first = choosePdf(item, { _id: 'slow' })
  await choosePdf(item, { _id: 'quick', pageCount: 2 })
  // The item refers to 'quick' by now, so the probe for 'slow' returns before it writes its 90.
  answer(90)
  await first
  expect(item).toMatchObject({ pdfPageIndices: [0, 1], pdfDocumentPageCount: 2 })
})
