import type { LmsPdfRangeItem } from '../course/lmsItemModel'

/** The pages of a PDF that an item shows: typed as people count them, stored from 0. */

export type PdfSelectionMode = 'full' | 'indices' | 'ranges'

export type PdfPageSelection =
  | { valid: true; values: number[] }
  | {
      valid: false
      /** "firstPageOnly": stored, it would mean the whole document. */
      reason: 'empty' | 'invalidRange' | 'invalidValue' | 'outOfBounds' | 'firstPageOnly'
    }

/** Where a document's length is unknown, a slip of the finger must not ask for millions of pages. */
const mostPages = 10_000

const invalid = (reason: Extract<PdfPageSelection, { valid: false }>['reason']) =>
  ({ valid: false, reason }) as const

function pagesOfPart(part: string, last: number): PdfPageSelection {
  const [, from, to] = /^(\d+)\s*-\s*(\d+)$/.exec(part)?.map(Number) ?? []
  if (from == null || to == null) {
    const page = Number.parseInt(part, 10)
    if (!(page >= 1)) return invalid('invalidValue')
    return page > last ? invalid('outOfBounds') : { valid: true, values: [page - 1] }
  }
  if (from > to || from < 1) return invalid('invalidRange')
  if (to > last) return invalid('outOfBounds')
  return { valid: true, values: Array.from({ length: to - from + 1 }, (_, index) => from - 1 + index) }
}

/** "1-3, 5" as ranges; "1 3, 5" as single pages, among which anything but a page is passed over. */
export function parsePdfPageSelection(
  text: string | null | undefined,
  mode: 'indices' | 'ranges',
  pageCount?: number | null,
): PdfPageSelection {
  const typed = (text ?? '').split(mode === 'ranges' ? ',' : /[,\s]+/).map((part) => part.trim())
  const parts = typed.filter((part) => (mode === 'ranges' ? part : Number.parseInt(part, 10) >= 1))
  const values: number[] = []
  for (const part of parts) {
    const pages = pagesOfPart(
      mode === 'ranges' ? part : String(Number.parseInt(part, 10)),
      pageCount || mostPages,
    )
    if (!pages.valid) return pages
    values.push(...pages.values)
    if (values.length > mostPages) return invalid('outOfBounds')
  }
  if (!values.length) return invalid('empty')
  const isFirstPageOnly = values.length === 1 && values[0] === 0 && pageCount !== 1
  return isFirstPageOnly ? invalid('firstPageOnly') : { valid: true, values }
}

/** "1-3, 5" for [0, 1, 2, 4]. */
export function pdfPageRangesTextOf(indices: readonly number[] | null | undefined): string {
  const pages = [...new Set(indices ?? [])]
    .filter((index) => index >= 0)
    .toSorted((one, other) => one - other)
  const runs: [number, number][] = []
  for (const page of pages) {
    const run = runs.at(-1)
    if (run?.[1] === page - 1) run[1] = page
    else runs.push([page, page])
  }
  return runs.map(([from, to]) => (from === to ? from + 1 : `${from + 1}-${to + 1}`)).join(', ') || '1'
}

export const allPdfPages = (pageCount: number | null | undefined): number[] =>
  pageCount && pageCount > 0 ? [...Array(pageCount).keys()] : [0]

/** How an author has chosen the stored pages: the mode in which an editor opens them. */
export function pdfSelectionModeOf(
  { pdfPageIndices }: LmsPdfRangeItem,
  pageCount?: number | null,
): PdfSelectionMode {
  const pages = pdfPageIndices?.length ? pdfPageIndices : [0]
  const isWhole = (whole: number[]) =>
    whole.length === pages.length && whole.every((page, index) => page === pages[index])
  if (isWhole([0]) || isWhole(allPdfPages(pageCount))) return 'full'
  // A range can't say an order of its own.
  const isAscending = pages.every((page, index) => !index || page > pages[index - 1]!)
  return isAscending && pdfPageRangesTextOf(pages).includes('-') ? 'ranges' : 'indices'
}
