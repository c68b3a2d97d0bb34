/*
 * Types a container that embeds its sources as whole objects, so a source is reached through its
 * container.
 */
import type { TulanRecord } from '@/core/records/types'
import type { CrawlResource } from '../crawlResource/crawlResource'

export const crawlContainerClass = 'com.halvestor.tulan.model.crawl.definition.CrawlContainer'

/** A group of literature sources. */
export interface CrawlContainer extends TulanRecord {
  tags?: string[]
  crawlResources?: CrawlResource[]
}
