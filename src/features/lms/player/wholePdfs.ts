import {
  lmsItemClassOf,
  lmsPdfPageIndicesOrFirst,
  LmsPdfRangeItem,
  type LmsContentItem,
  type LmsCourse,
} from '../course/lmsItemModel'
import { lmsManagedResourceUrl } from '../course/resourceAddress'
import { resolvePdfDocumentPageCount } from '../pdf/pageCounts'
import { getNumPages } from '../pdf/pdfRenderService'
import { isOutOfReach } from './outOfReach'

type Items = readonly (LmsContentItem | null)[] | undefined

/** Items that name only the first page show all of their PDF. */
function wholePdfsIn(items: Items): LmsPdfRangeItem[] {
  return (items ?? []).flatMap((item) => {
    if (!item) return []
    if ('items' in item) return wholePdfsIn(item.items)
    if (lmsItemClassOf(item) !== LmsPdfRangeItem) return []
    const pdf = item as LmsPdfRangeItem
    const pages = lmsPdfPageIndicesOrFirst(pdf)
    return pages.length === 1 && pages[0] === 0 && pdf.pdfResourceRef?._id ? pdf : []
  })
}

/**
 * Names all pages of PDFs that are shown whole. One that can't be read now has as many as the course says. Rejects
 * when that doesn't tell either: with its first page alone, a bad connection would complete it.
 */
export async function sizeWholePdfs(course: LmsCourse, identifierToken?: string): Promise<void> {
  const pdfs = [
    ...(course.sections ?? []).flatMap((section) => wholePdfsIn(section?.contentItems)),
    ...wholePdfsIn(course.flattenedCourseItems),
  ]
  const ids = [...new Set(pdfs.map(({ pdfResourceRef }) => pdfResourceRef!._id))]
  const failures = new Map<string, unknown>()
  const counts = new Map(
    await Promise.all(
      ids.map(async (id): Promise<[string, number]> => {
        const url = lmsManagedResourceUrl(identifierToken, id, course._id)!
        const count = await getNumPages(url).catch((failure: unknown) => void failures.set(id, failure))
        return [id, count ?? 0]
      }),
    ),
  )
  for (const pdf of pdfs) {
    const id = pdf.pdfResourceRef!._id
    const known = counts.get(id) || resolvePdfDocumentPageCount(pdf.pdfResourceRef, pdf.pdfDocumentPageCount)
    if (!known && failures.has(id) && isOutOfReach(failures.get(id))) throw failures.get(id)
    const count = known || 1
    if (count > 1) pdf.pdfPageIndices = [...Array(count).keys()]
  }
}
