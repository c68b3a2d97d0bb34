import { expect, test, vi } from 'vitest'
import { LmsPdfRangeItem } from '../course/lmsItemModel'
import { sizeWholePdfs } from './wholePdfs'

vi.mock('../pdf/pdfRenderService', () => ({
  getNumPages: async (url: string) => {
    if (url.includes('lost')) throw new Error('No connection')
    return 2
  },
}))

test.each([
  ['read', 3, [0, 1]],
  ['lost', 3, [0, 1, 2]],
  ['lost', null, [0]],
])('a PDF that is %s and was stored with %s pages shows %j', async (id, pdfDocumentPageCount, pages) => {
  const pdf: LmsPdfRangeItem = {
    _class: LmsPdfRangeItem,
    pdfResourceRef: { _id: id },
    pdfPageIndices: [0],
    pdfDocumentPageCount,
  }
  await sizeWholePdfs({ sections: [{ contentItems: [pdf] }] } as never)
  expect(pdf.pdfPageIndices).toEqual(pages)
})
