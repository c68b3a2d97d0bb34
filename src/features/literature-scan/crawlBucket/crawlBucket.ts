import type { EntityReference, TulanRecord } from '@/core/records/types'

export const crawlBucketClass = 'com.halvestor.tulan.model.crawl.definition.CrawlBucket'

/** The sources that are searched for some companies. */
export interface CrawlBucket extends TulanRecord {
  ownerId?: string
  crawlContainerRefs?: EntityReference[]
  /** The companies. */
  crawlReferences?: EntityReference[]
}
