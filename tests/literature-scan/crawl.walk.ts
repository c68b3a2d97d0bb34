/*
 * Supplies ids for addresses that need one: a fixed sample source, and a session looked up on
 * demand, undefined if none is found.
 */
import { sampleSources } from '../../demo-server/areas/literature-scan/crawlSources.ts'
import { defineWalkHints } from '../walk/hints.ts'

export default defineWalkHints({
  crawlresource: { params: { crawlResourceId: sampleSources[0]!.resource._id } },
  crawlsession: {
    params: async ({ first }) => ({ crawlSessionId: (await first('crawl-result/session'))?._id }),
  },
})
