import { myrest } from '@/core/http/myrest'
import type { Method, RestResult } from '@/core/http/types'

/** Which documents of the index are meant; the ids say of what. */
type Scope =
  | 'result'
  | 'resource-results'
  | 'last-resource-results'
  | 'session'
  /** The ids of the source and of the session. */
  | 'session-resource-results'

const act = (method: Method, ...action: string[]): Promise<RestResult<unknown>> =>
  // Some are GETs that act, so they are never answered from the cache.
  myrest({ method, root: 'tulan', segments: ['crawl-result', 'action', ...action], cacheable: false })

/** What can be done with the documents that were collected. The request layer tells how it went. */
export const crawlIndex = {
  /** Whether they are initial data, which scans leave out. */
  mark: (scope: Scope, isInitial: boolean, ...ids: string[]) =>
    act('GET', 'reset', `mark-${scope}-as-${isInitial ? '' : 'not-'}initial`, ...ids),
  /** Deletes all documents of a source or of a session. */
  reset: (what: 'resource' | 'session', id: string) => act('DELETE', 'reset', what, id),
  /** Deletes what the last session collected from a source. */
  deleteLast: (resourceId: string) => act('DELETE', 'delete', 'last-resource-results', resourceId),
  /** Reads all sources of a container now. */
  crawl: (containerId: string) => act('GET', 'crawl', containerId),
}
