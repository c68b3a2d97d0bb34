/*
 * Checks where a page count comes from: the reference, a stored number, or a read through the
 * mocked `getNumPages`. Resetting the mock doesn't empty the module's map of counts, so a test
 * that expects a read needs ids not asked for before.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { resolvePdfDocumentPageCount, resolvePdfPageCountForAuthoring } from './pageCounts'

const getNumPages = vi.hoisted(() => vi.fn())
vi.mock('./pdfRenderService', () => ({ getNumPages }))
beforeEach(() => getNumPages.mockReset())

test.each([
  [{ _id: 'r', pageCount: '12' }, undefined, 12],
  [{ _id: 'r', pageCount: 0, numberOfPages: 7.9 }, undefined, 7],
  [{ _id: 'r' }, 4.6, 4],
  [{ _id: 'r' }, 0, null],
])('%j, stored with %s pages, has %s', (reference, stored, pages) =>
  expect(resolvePdfDocumentPageCount(reference, stored)).toBe(pages),
)

test('a PDF is read once, whoever asks and whatever comes of it', async () => {
  getNumPages.mockResolvedValueOnce(3).mockRejectedValueOnce(new Error('gone'))
  const first = { _id: 'good', name: 'Handbook' }
  // Both share one read by their id, but only the reference that started it is stamped with the
  // count.
  expect(await Promise.all([first, { _id: 'good' }].map(resolvePdfPageCountForAuthoring))).toEqual([3, 3])
  expect(first).toMatchObject({ pageCount: 3 })
  expect(await resolvePdfPageCountForAuthoring({ _id: 'bad' })).toBeNull()
  expect(await resolvePdfPageCountForAuthoring({ _id: 'bad' })).toBeNull()
  expect(getNumPages).toHaveBeenCalledTimes(2)
})
