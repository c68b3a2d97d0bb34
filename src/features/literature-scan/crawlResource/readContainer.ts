/*
 * Finds the container of a source by the source's id, taken from the URL when a page asks.
 */
import { entityService } from '@/core/records/entityService'
import { NoRecord } from '@/core/records/requests'
import type { PendingValues } from '@/framework/router/stateDef'
import type { CrawlContainer } from '../crawlContainer/crawlContainer'

/** The container that holds a source. */
export async function containerOf(resourceId?: string): Promise<CrawlContainer> {
  const [container] = await entityService.queryList<CrawlContainer>('crawl-container', { resourceId })
  // A missing id counts as no record whatever the query returned, so callers get either a
  // container or a NoRecord rejection.
  if (!resourceId || !container) throw new NoRecord()
  return container
}

export const containerOfPage = ({ params }: PendingValues) => containerOf(params.crawlResourceId)
