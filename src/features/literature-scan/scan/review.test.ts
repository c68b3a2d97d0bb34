/*
 * Covers the pure helpers of the review: finding an article's id and origin, splitting and
 * correcting passages, and grouping findings by decision.
 */
import { expect, test } from 'vitest'
import { articleIdOf, findingsIn, isPublicArticle, piecesOf, withTexts } from './review'

// The first pattern also matches inside `pmid=123&`. An empty `id=&` counts as a match, so the
// path is not tried and the result is undefined.
test.each([
  ['https://articles.example/?pmid=123&x', '123'],
  ['https://articles.example/abstract/987/full', '987/full'],
  ['https://articles.example/?id=&x=1', undefined],
  ['https://articles.example/abstract', undefined],
])('%s is article %s', (url, id) => expect(articleIdOf({ id: 'a', url })).toBe(id))

// The comparison is case-sensitive: `pubmed` does not count, while a bucket name containing
// `Pubmed` is enough.
test.each([
  [{ contentType: 'text/xml; charset=utf-8' }, 'Dergiler', true],
  [{ resourceName: 'Pubmed Central' }, 'Dergiler', true],
  [{ resourceName: 'pubmed' }, 'Dergiler', false],
  [{}, 'Pubmed 2026', true],
])('%j in "%s": public %s', (document, name, expected) =>
  expect(isPublicArticle({ id: 'a', ...document }, { crawlBucketRef: { _id: 'b', name } })).toBe(expected),
)

test('keywords stay marked in a corrected passage, and foreign markup is text', () => {
  const original = 'Dose of <em>Zalor</em> (500 mg) <img src=x onerror=alert(1)>'
  expect(piecesOf({ original })).toEqual(['Dose of ', 'Zalor', ' (500 mg) <img src=x onerror=alert(1)>'])
  // Keywords come from the original even when the correction has no marks. The leading empty piece
  // keeps them at the odd indexes.
  expect(piecesOf({ original, revised: 'Zalor helped' })).toEqual(['', 'Zalor', ' helped'])
})

test('a correction keeps the text that it replaces', () => {
  const finding = {
    _id: 'f',
    elasticSearchResult: {
      id: 'a',
      highlightedContent: [{ original: '<em>A</em> b' }, { original: 'c', revised: 'd' }],
    },
  }
  // Only one text is given, so the second passage keeps its shown text, `d`. That is also its
  // `beforeRevision`, not the original `c`.
  expect(withTexts(finding, ['A B']).elasticSearchResult.highlightedContent).toEqual([
    { original: '<em>A</em> b', beforeRevision: 'A b', revised: 'A B' },
    { original: 'c', beforeRevision: 'd', revised: 'd' },
  ])
})

test('a decision without any answer is in no group', () => {
  const keywordScanResultItems = [{}, undefined, { approved: true }].map((revisionInfo, index) => ({
    _id: String(index),
    revisionInfo,
    elasticSearchResult: { id: 'a' },
  }))
  const ids = (group: 'open' | 'approved' | 'denied') =>
    findingsIn(group, { keywordScanResultItems }).map(({ _id }) => _id)
  // An empty decision is still an object, so finding `0` is not open, yet neither flag is set.
  expect([ids('open'), ids('approved'), ids('denied')]).toEqual([['1'], ['2'], []])
})
