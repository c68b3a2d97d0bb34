/*
 * Reads the session whose id is in the URL, for the state of the session page.
 */
import { entityService } from '@/core/records/entityService'
import type { PendingValues } from '@/framework/router/stateDef'
import type { CrawlSession } from './crawlSession'

export const readSession = ({ params }: PendingValues) =>
  entityService.queryById<CrawlSession>('crawl-result/session', params.crawlSessionId)
