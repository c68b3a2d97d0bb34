import { lmsPdfPageIndicesOrFirst, type LmsPdfRangeItem, type PdfResourceRef } from '../course/lmsItemModel'
import { workingStateOf } from '../course/workingState'
import {
  allPdfPages,
  parsePdfPageSelection,
  pdfPageRangesTextOf,
  pdfSelectionModeOf,
  type PdfSelectionMode,
} from '../authoring/pdfPageSelection'
import {
  resolvePdfDocumentPageCount,
  resolvePdfPageCountForAuthoring,
  stampPageCountOnResourceRef,
} from '../pdf/pageCounts'

/** Which document an item shows, and which of its pages, while the author chooses them. */

export const pageCountOf = (item: LmsPdfRangeItem): number | null =>
  resolvePdfDocumentPageCount(item.pdfResourceRef, item.pdfDocumentPageCount)

function refreshPdfSelectionTexts(item: LmsPdfRangeItem): void {
  const pages = lmsPdfPageIndicesOrFirst(item)
  Object.assign(workingStateOf(item), {
    pdfPageIndicesText: pages.map((page) => page + 1).join(', '),
    pdfPageRangesText: pdfPageRangesTextOf(pages),
  })
}

/** Shows the stored pages as they were chosen. */
export function beginPdfPages(item: LmsPdfRangeItem): void {
  const state = workingStateOf(item)
  state.pdfSelectionMode ??= pdfSelectionModeOf(item, pageCountOf(item))
  state.pdfPageSelectionInvalid = false
  refreshPdfSelectionTexts(item)
}

const typedPagesOf = (item: LmsPdfRangeItem): string | undefined => {
  const { pdfSelectionMode, pdfPageRangesText, pdfPageIndicesText } = workingStateOf(item)
  return pdfSelectionMode === 'ranges' ? pdfPageRangesText : pdfPageIndicesText
}

/** What a new item begins with; until its document has been read, that stands for all of it. */
const firstPage = '1'
const isUnread = (item: LmsPdfRangeItem) =>
  !item.pdfResourceRef?._id || workingStateOf(item).pdfPageCountProbeInProgress

function selectionOf(item: LmsPdfRangeItem) {
  const { pdfSelectionMode: mode = 'full' } = workingStateOf(item)
  const pageCount = pageCountOf(item)
  const typed = typedPagesOf(item)
  if (mode === 'full' || (typed === firstPage && isUnread(item)))
    return { valid: true, values: allPdfPages(pageCount) } as const
  return parsePdfPageSelection(typed, mode, pageCount)
}

/** Takes over what was typed; the last pages that made sense stay until it does. */
export function syncPdfPageIndicesFromText(item: LmsPdfRangeItem): void {
  const selection = selectionOf(item)
  workingStateOf(item).pdfPageSelectionInvalid = !selection.valid
  if (!selection.valid) return
  item.pdfPageIndices = selection.values
  refreshPdfSelectionTexts(item)
}

export function setPdfSelectionMode(item: LmsPdfRangeItem, mode: PdfSelectionMode): void {
  workingStateOf(item).pdfSelectionMode = mode
  syncPdfPageIndicesFromText(item)
}

/** Key of what is wrong with the typed pages. */
export function pdfPagesProblem(item: LmsPdfRangeItem): string | undefined {
  if (!workingStateOf(item).pdfPageSelectionInvalid) return undefined
  const selection = selectionOf(item)
  if (selection.valid) return undefined
  if (selection.reason === 'firstPageOnly') return 'LMS_COURSE.PDF_SELECTION_FIRST_PAGE_ONLY'
  return pageCountOf(item)
    ? 'LMS_COURSE.PDF_SELECTION_INVALID_WITH_PAGE_COUNT'
    : 'LMS_COURSE.PDF_SELECTION_INVALID_GENERIC'
}

/** Finds out how many pages the document has, and checks the chosen ones against that. */
export async function probePdfPageCount(item: LmsPdfRangeItem): Promise<void> {
  const id = item.pdfResourceRef?._id
  const state = workingStateOf(item)
  if (!id) {
    state.pdfPageCountProbeInProgress = false
    return
  }
  state.pdfPageCountProbeInProgress = true
  const pageCount = await resolvePdfPageCountForAuthoring(item.pdfResourceRef)
  // The author may have chosen another document by now.
  if (item.pdfResourceRef?._id !== id) return
  state.pdfPageCountProbeInProgress = false
  if (pageCount) {
    stampPageCountOnResourceRef(item.pdfResourceRef, pageCount)
    item.pdfDocumentPageCount = pageCount
    if (typedPagesOf(item) === firstPage) {
      item.pdfPageIndices = allPdfPages(pageCount)
      refreshPdfSelectionTexts(item)
    }
  }
  syncPdfPageIndicesFromText(item)
}

export async function choosePdf(item: LmsPdfRangeItem, reference: PdfResourceRef | null): Promise<void> {
  item.pdfResourceRef = reference
  item.pdfDocumentPageCount = null
  const probe = probePdfPageCount(item)
  syncPdfPageIndicesFromText(item)
  await probe
}
