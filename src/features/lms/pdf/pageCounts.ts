import { lmsManagedResourceUrl } from '../course/resourceAddress'
import type { PdfResourceRef } from '../course/lmsItemModel'
import { getNumPages } from './pdfRenderService'

/** How many pages a chosen PDF has: its reference often says so, else the document is read once. */

type Reference = Partial<PdfResourceRef> | null | undefined

/** Counts may be stored as texts. */
function wholeCount(value: unknown): number | null {
  const count = Math.floor(Number(value))
  return count > 0 && Number.isFinite(count) ? count : null
}

export const inferPdfPageCountFromResourceRef = (reference: Reference): number | null =>
  wholeCount(reference?.pageCount) ??
  wholeCount(reference?.numberOfPages) ??
  wholeCount(reference?.pdfPageCount)

export const resolvePdfDocumentPageCount = (reference: Reference, storedCount?: unknown): number | null =>
  inferPdfPageCountFromResourceRef(reference) ?? wholeCount(storedCount)

const idOf = (reference: Reference) => reference?._id || (reference as { id?: string } | null | undefined)?.id

export const managedResourceAuthoringBytesUrl = (reference: Reference): string | null =>
  lmsManagedResourceUrl(null, idOf(reference))

export function stampPageCountOnResourceRef(reference: Reference, count: unknown): void {
  const pages = wholeCount(count)
  if (reference && pages) reference.pageCount = pages
}

const counts = new Map<string, Promise<number | null>>()

async function readPageCount(reference: Reference): Promise<number | null> {
  try {
    const pages = wholeCount(await getNumPages(managedResourceAuthoringBytesUrl(reference) ?? ''))
    stampPageCountOnResourceRef(reference, pages)
    return pages
  } catch {
    return null
  }
}

/** Never rejects: without an answer the author chooses pages unchecked. A document is read once a page. */
export async function resolvePdfPageCountForAuthoring(reference: Reference): Promise<number | null> {
  const known = inferPdfPageCountFromResourceRef(reference)
  const id = idOf(reference)
  if (known || !id) return known
  let count = counts.get(id)
  if (!count) counts.set(id, (count = readPageCount(reference)))
  return count
}
