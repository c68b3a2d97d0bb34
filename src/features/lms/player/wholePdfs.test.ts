/*
 * Checks which pages a PDF shows after sizing, when its file can be read, can't be reached or is
 * broken. The address holds the id, so the id picks the outcome.
 */
import { expect, test, vi } from 'vitest'
import { LmsPdfRangeItem } from '../course/lmsItemModel'
import { sizeWholePdfs } from './wholePdfs'

vi.mock('../pdf/pdfRenderService', () => ({
  getNumPages: async (url: string) => {
    if (url.includes('lost')) throw new TypeError('Failed to fetch')
    if (url.includes('damaged')) throw new Error('Invalid PDF structure.')
    return 2
  },
}))

// Two pages that were read outweigh the stored 3. Undefined stands for a rejected sizing.
test.each([
  ['read', 3, [0, 1]],
  ['lost', 3, [0, 1, 2]],
  ['damaged', null, [0]],
  ['lost', null, undefined],
])('a PDF that is %s and was stored with %s pages shows %j', async (id, pdfDocumentPageCount, pages) => {
  const pdf: LmsPdfRangeItem = {
    _class: LmsPdfRangeItem,
    pdfResourceRef: { _id: id },
    pdfPageIndices: [0],
    pdfDocumentPageCount,
  }
  const sizing = sizeWholePdfs({ sections: [{ contentItems: [pdf] }] } as never)
  expect(await sizing.then(() => pdf.pdfPageIndices).catch(() => undefined)).toEqual(pages)
})
