import { watch } from 'vue'
import { page } from '@/core/page'
import { authService } from '@/core/session/authService'
import { referenceService } from '@/core/records/referenceService'
import { storableListsLoad } from '@/core/records/storableLists'
import { notificationService } from '@/features/notifications'
import { loadLookups } from '@/framework/renderers/lookups'
import { confirm } from '@/ui/dialogs/dialogs'
import { t } from '@/ui/translate'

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

/** Without the user's rights the client would look as if there were little to do. */
export async function offerToReadUserAgain(): Promise<void> {
  const user = await authService.user.catch(() => undefined)
  if (!user?.isIncomplete) return
  const again = await confirm({
    message: t('START.USER_FAILED'),
    confirmLabel: t('START.TRY_AGAIN'),
    cancelLabel: t('ACTIONS.CANCEL'),
  })
  if (again) location.reload()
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
