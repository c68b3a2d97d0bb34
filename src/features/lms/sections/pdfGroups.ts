import {
  isLmsItemGroup,
  lmsPdfPageIndicesOrFirst,
  LmsPdfRangeItem,
  type LmsContentItem,
  type LmsCourse,
  type LmsItemGroup,
  type PdfResourceRef,
} from '../course/lmsItemModel'
import { workingStateOf } from '../course/workingState'
import { beginPdfPages, choosePdf } from '../items/pdfPages'
import {
  inferPdfPageCountFromResourceRef,
  resolvePdfDocumentPageCount,
  resolvePdfPageCountForAuthoring,
} from '../pdf/pageCounts'
import { allPdfPages } from '../authoring/pdfPageSelection'
import { insertAfter, newItem } from './structure'

/** Groups whose items are the pages of one PDF, and the items that show a part of one. */

const isPdfItem = (item: LmsContentItem | null | undefined): item is LmsPdfRangeItem =>
  item?._class === LmsPdfRangeItem

export const isPdfBackedGroup = (entry: LmsContentItem | null | undefined): entry is LmsItemGroup =>
  isLmsItemGroup(entry) &&
  (entry.pdfImportDeck === true ||
    !!entry.sourcePdfResourceRef ||
    (!!entry.pageCount && !!entry.sourcePdfFileName) ||
    !!entry.items?.some(isPdfItem))

export const pdfGroupPageCountExceedsOne = (group: LmsItemGroup): boolean =>
  isPdfBackedGroup(group) && Number(group.pageCount) > 1

/** The one item of a group that shows the whole document gets all of its pages. */
export function onPdfPageCountChanged(group: LmsItemGroup): void {
  const pageCount = Math.floor(Number(group.pageCount))
  const [item, ...others] = group.items ?? []
  if (!(pageCount > 1) || others.length || !isPdfItem(item)) return
  const pages = item.pdfPageIndices
  if (pages?.length === 1 && pages[0] === 0) item.pdfPageIndices = allPdfPages(pageCount)
}

async function probeGroupPdfPageCount(group: LmsItemGroup): Promise<void> {
  const state = workingStateOf(group)
  const document = group.sourcePdfResourceRef
  state.pdfPageCountProbeInProgress = !!document && !inferPdfPageCountFromResourceRef(document)
  if (!document) return
  const pageCount = await resolvePdfPageCountForAuthoring(document)
  // The author may have chosen another document by now.
  if (group.sourcePdfResourceRef?._id !== document._id) return
  state.pdfPageCountProbeInProgress = false
  if (!pageCount) return
  group.pageCount = pageCount
  onPdfPageCountChanged(group)
}

/** Items that show the group's document get the new one; those with one of their own keep it. */
export async function onPdfResourceSelectionChanged(
  group: LmsItemGroup,
  document: PdfResourceRef | null,
): Promise<void> {
  const state = workingStateOf(group)
  // The author may clear it before they choose another.
  state.formerPdfId = group.sourcePdfResourceRef?._id ?? state.formerPdfId
  const isOfGroup = ({ pdfResourceRef: shown }: LmsPdfRangeItem) =>
    !shown?._id || shown._id === state.formerPdfId
  group.sourcePdfResourceRef = document
  group.sourcePdfFileName = document?.fileName || document?.name || ''
  const followers = document ? (group.items ?? []).filter(isPdfItem).filter(isOfGroup) : []
  for (const item of followers) beginPdfPages(item)
  await Promise.all([...followers.map((item) => choosePdf(item, document)), probeGroupPdfPageCount(group)])
}

/** The first page alone stands for the whole document. */
export function pagesOf(item: LmsPdfRangeItem): number[] {
  const pages = lmsPdfPageIndicesOrFirst(item)
  if (pages.length > 1 || pages[0] !== 0) return pages
  return allPdfPages(resolvePdfDocumentPageCount(item.pdfResourceRef, item.pdfDocumentPageCount))
}

export const isSplittable = (item: LmsContentItem): item is LmsPdfRangeItem =>
  isPdfItem(item) && pagesOf(item).length > 1

/**
 * Shows the second half of an item's pages in an item of its own, right after it. Nothing happens, and the answer
 * is false, where a half would be the first page alone: that is stored as the whole document.
 */
export function splitPdfRangeItem(course: LmsCourse, list: LmsContentItem[], item: LmsPdfRangeItem): boolean {
  const pages = pagesOf(item)
  const half = Math.ceil(pages.length / 2)
  const parts = [pages.slice(0, half), pages.slice(half)]
  const isFirstPageAlone = parts.some(({ length, 0: page }) => length === 1 && page === 0)
  if (pages.length < 2 || !list.includes(item) || isFirstPageAlone) return false
  const rest = newItem(course, LmsPdfRangeItem) as LmsPdfRangeItem
  const { pdfResourceRef = null, pdfDocumentPageCount = null } = item
  Object.assign(rest, { pdfResourceRef, pdfDocumentPageCount, pdfPageIndices: parts[1] })
  item.pdfPageIndices = parts[0]
  // Each page keeps its time.
  const total = Number(item.minViewDurationSec)
  if (total > 1) {
    item.minViewDurationSec = Math.round((total * half) / pages.length)
    rest.minViewDurationSec = total - item.minViewDurationSec
  }
  // Its form reads the pages anew.
  workingStateOf(item).pdfSelectionMode = undefined
  insertAfter(course, list, item, rest)
  return true
}
