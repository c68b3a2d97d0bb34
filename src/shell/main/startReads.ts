import { watch } from 'vue'
import { page } from '@/core/page'
import { referenceService } from '@/core/records/referenceService'
import { storableListsLoad } from '@/core/records/storableLists'
import { notificationService } from '@/features/notifications'
import { loadLookups } from '@/framework/renderers/lookups'

/** What the server says of itself, for those who read it singly. */
export function followServerInfo(): void {
  watch(
    () => page.appInfo,
    (info) => {
      page.releaseVersion = info?.releaseVersion
      page.authenticationType = info?.authenticationType
    },
    { flush: 'sync' },
  )
}

/**
 * Reads what most pages look at sooner or later, beside the first one: screens do without what hasn't
 * arrived or can't be read.
 */
export function readBesideFirstPage(): void {
  void notificationService.refreshUnread()
  // Kept for whoever asks for them.
  for (const list of ['job-contract-scopes', 'summary-groups']) referenceService.getList(list).catch(() => {})
  storableListsLoad()
  loadLookups()
}
