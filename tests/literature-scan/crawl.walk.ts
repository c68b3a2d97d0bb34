import { sampleSources } from '../../demo-server/areas/literature-scan/crawlSources.ts'
import { defineWalkHints } from '../walk/hints.ts'

const accounts = ['pharma']

export default defineWalkHints({
  crawlBuckets: { accounts },
  crawlBucket: { accounts },
  'managing-entity.new-crawlBucket': { accounts },
  crawlcontainers: { accounts },
  crawlcontainer: { accounts },
  'crawlcontainer-new': { accounts },
  crawlresource: { accounts, params: { crawlResourceId: sampleSources[0]!.resource._id } },
  crawlsessions: { accounts },
  crawlsession: {
    accounts,
    params: async ({ first }) => ({ crawlSessionId: (await first('crawl-result/session'))?._id }),
  },
})
