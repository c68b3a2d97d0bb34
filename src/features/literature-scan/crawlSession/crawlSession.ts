import type { EntityReference, TulanRecord } from '@/core/records/types'

/** What a run did with one source. */
export interface ResourceCrawlSummary {
  crawlResourceRef: EntityReference
  totalVisited?: number
  totalStored?: number
  durationInMinutes?: number
  lastAdditionToIndexDate?: number
  failed?: boolean
}

/** One run in which the server read the literature sources. */
export interface CrawlSession extends TulanRecord {
  startedAt?: number
  completedAt?: number
  durationInMinutes?: number
  numberOfCrawledItems?: number
  totalContentLengthInMegabytes?: number
  resourceCrawlSummaries?: ResourceCrawlSummary[]
}
