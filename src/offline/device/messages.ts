/** From a page to the worker. */
export type PageMessage =
  | { type: 'TRIGGER_SYNC'; baseUrl: string }
  | { type: 'PRE_CACHE_ENTITY'; entityClass: string; restPath: string | null; moduleId?: string }

export interface SyncResult {
  successCount: number
  failCount: number
  totalCount: number
}

/** How a replay goes, from the worker to its pages or from a page to itself. */
export type SyncMessage =
  | { type: 'TULAN_SYNC_START'; count: number }
  | { type: 'TULAN_SYNC_SUCCESS'; entityId: string; url: string }
  | { type: 'TULAN_SYNC_ITEM_FAILED'; url: string; status: number; error: unknown }
  | ({ type: 'TULAN_SYNC_COMPLETE' } & SyncResult)
  | { type: 'TULAN_SESSION_EXPIRED_SYNC_PAUSED' }

const syncTag = 'tulan-write-queue'

export const isQueueSync = (tag: string): boolean => tag === syncTag

/** Asks the browser to wake the worker when there is a connection, also with no page open. Few browsers can. */
export async function registerBackgroundSync(registration?: ServiceWorkerRegistration): Promise<void> {
  const { sync } = (registration ?? {}) as { sync?: { register(tag: string): Promise<void> } }
  await sync?.register(syncTag).catch(() => {})
}
