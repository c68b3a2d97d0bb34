import type { Finding, FindingDecision, LiteratureScan, MatchedDocument, Passage } from './scan'

/** The groups in which findings are shown. */
export type FindingGroup = 'open' | 'approved' | 'denied' | 'clinicalResearch'

/** What a reviewer can do with one finding. */
export type FindingAction =
  | 'approve'
  | 'deny'
  | 'clinicalResearch'
  | 'show'
  | 'peek'
  | 'detail'
  | 'react'
  | 'initial'

const groups: Record<FindingGroup, (decision: FindingDecision | undefined) => unknown> = {
  open: (decision) => !decision,
  approved: (decision) => decision?.approved,
  denied: (decision) => decision?.denied,
  clinicalResearch: (decision) => decision?.clinicalResearch,
}

export const findingsIn = (group: FindingGroup, { keywordScanResultItems = [] }: LiteratureScan): Finding[] =>
  keywordScanResultItems.filter(({ revisionInfo }) => groups[group](revisionInfo))

// The server marks the keywords that it found. Everything else is text of a foreign article.
const mark = /<em>(.*?)<\/em>/gs
const plainText = (text: string) => text.replaceAll(mark, '$1')

export const shownText = ({ original, revised }: Passage): string => plainText(revised ?? original)

/** The text in pieces, of which every second one is a keyword. */
export function piecesOf(passage: Passage): string[] {
  const keywords = [...new Set(Array.from(passage.original.matchAll(mark), ([, keyword]) => keyword!))]
  const text = shownText(passage)
  if (!keywords.length) return [text]
  const escaped = keywords.map((keyword) => keyword.replaceAll(/[.*+?^${}()|[\]\\]/g, String.raw`\$&`))
  return text.split(new RegExp(`(${escaped.join('|')})`))
}

/** The finding with corrected passages. */
export const withTexts = (finding: Finding, texts: readonly string[]): Finding => ({
  ...finding,
  elasticSearchResult: {
    ...finding.elasticSearchResult,
    highlightedContent: finding.elasticSearchResult.highlightedContent?.map((passage, index) => ({
      ...passage,
      beforeRevision: shownText(passage),
      revised: texts[index] ?? shownText(passage),
    })),
  },
})

/** Articles of the public database are read there. */
export const isPublicArticle = (
  { contentType = '', resourceName = '' }: MatchedDocument,
  { crawlBucketRef }: LiteratureScan,
): boolean =>
  contentType.includes('text/xml') ||
  resourceName.includes('Pubmed') ||
  !!crawlBucketRef?.name?.includes('Pubmed')

/** The id under which the public database has an article; undefined when the address names none. */
export function articleIdOf({ url = '' }: MatchedDocument): string | undefined {
  const id = /id=(\d*)&/.exec(url)?.[1] ?? /\/(\d.*)$/s.exec(url)?.[1]
  return id || undefined
}
