import type { EntityReference, TulanRecord } from '@/core/records/types'

export const literatureScanClass = 'com.halvestor.tulan.model.pharma.scan.KeywordScanPerEntityResult'

/** A piece of an article in which a keyword was found. */
export interface Passage {
  original: string
  /** As the reviewer has corrected it. */
  revised?: string
  /** What `revised` goes back to when the correction is given up. */
  beforeRevision?: string
}

/** The article that a finding is about. */
export interface MatchedDocument {
  /** Of the crawl result that holds the stored article. */
  id: string
  name?: string
  /** Where it was collected from. */
  url?: string
  contentType?: string
  resourceName?: string
  thumbnailPresent?: boolean
  highlightedContent?: Passage[]
}

/** How one finding was decided. */
export interface FindingDecision {
  approved?: boolean
  denied?: boolean
  clinicalResearch?: boolean
  revisionComments?: string
}

export interface Finding {
  _id: string
  /** Missing until it has been reviewed. */
  revisionInfo?: FindingDecision
  /** Adverse reactions that were recorded from it. */
  relatedAdverseReactionRefs?: EntityReference[]
  elasticSearchResult: MatchedDocument
}

/** The search for one drug in the articles of one crawl bucket. */
export interface LiteratureScan extends TulanRecord {
  type?: string
  /** The drug. */
  entityRef?: EntityReference
  crawlBucketRef?: EntityReference
  keywordScanResultItems?: Finding[]
  /** How many findings are approved; only in lists. */
  approvedCount?: number
  revisionInfo?: {
    published?: boolean
    approved?: boolean
    denied?: boolean
    revisionDate?: number
    revisedBy?: EntityReference
  }
}
