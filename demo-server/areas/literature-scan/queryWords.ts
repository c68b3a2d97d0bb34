/*
 * Registers the query words of three record paths through `defineArea`.
 */
import { defineArea } from '../../areas.ts'

export default defineArea({
  queryWords: {
    'crawl-result': ['disableSort'],
    'crawl-result/session': ['crawlResourceId', 'onlyLast'],
    'pharma/adverse-reaction': ['drugIds'],
  },
})
