/*
 * Checks how `withScan` files a scan in a report: in a new section, in an existing one, or not
 * again. The sample scan has one approved and one denied finding, so it adds 1 to `itemCount`.
 */
import { expect, test } from 'vitest'
import { withScan } from './publishing'

const bucket = { _id: 'b1', name: 'Journals' }
const finding = (approved: boolean) => ({
  _id: String(approved),
  revisionInfo: { approved },
  elasticSearchResult: { id: 'a' },
})
const scan = {
  _id: 's1',
  name: 'Zalor',
  crawlBucketRef: bucket,
  keywordScanResultItems: [finding(true), finding(false)],
}
const sectionOf = (report: ReturnType<typeof withScan>, index = 0) =>
  report.sections?.[index]?.keywordScanPerEntityRefs?.map(({ _id }) => _id)

test('a scan gets a section that names its bucket both ways', () => {
  const report = withScan({ name: 'May' }, scan)
  expect(report).toMatchObject({
    itemCount: 1,
    sections: [{ relatedBucket: bucket, crawlBucketRefs: [bucket] }],
  })
  expect(sectionOf(report)).toEqual(['s1'])
})

// A bucket may be named in either field, and both forms must lead to the same section; the other
// bucket's section keeps `s0` alone.
test.each([{ relatedBucket: bucket }, { crawlBucketRefs: [bucket] }])(
  'it joins the section %j of its bucket, once',
  (section) => {
    const others = { relatedBucket: { _id: 'b2' }, keywordScanPerEntityRefs: [{ _id: 's0' }] }
    const report = withScan({ itemCount: 4, sections: [others, section] }, scan)
    expect(report.itemCount).toBe(5)
    expect([sectionOf(report), sectionOf(report, 1)]).toEqual([['s0'], ['s1']])
    // Identity matters, not just equality: `addToReport` skips the update when it gets the same
    // object back.
    expect(withScan(report, scan)).toBe(report)
  },
)
