import { watch } from 'vue'
import { useRead } from '@/core/read/useRead'
import { entityService } from '@/core/records/entityService'
import { go, page } from '@/framework/recordScreen'
import { attempt } from '@/ui/attempt'
import { ask } from '@/ui/dialogs/dialogs'
import { t } from '@/ui/translate'

async function offerAccount(subcontractorId: string): Promise<void> {
  const answer = await ask({
    title: t('SUBCONTRACTOR.USER'),
    message: t('SUBCONTRACTOR.MISSING'),
    buttons: [
      { label: t('BOOTBOX.ACTIONS.CONTINUE'), value: false, style: 'default' },
      { label: t('BOOTBOX.ACTIONS.CREATE_USER'), value: true, style: 'primary' },
    ],
  })
  // The question also goes when the user is on the way to another page.
  if (answer !== false && !page.stateBeingChanged) await go('subcontractor.main', { subcontractorId })
}

/**
 * A job's documents are handed in by the firm, so somebody there needs an account: offers to make one first.
 * Whoever can't see the accounts isn't asked.
 */
export function useMissingAccount(subcontractorId: string | false | undefined): void {
  const users = useRead(
    () => !!page.user?.hasPermission('USER_LIST') && subcontractorId,
    (id) => entityService.queryList('user', { subcontractorId: id }),
  )
  watch(
    () => users.data,
    (data) => subcontractorId && data?.length === 0 && void attempt(() => offerAccount(subcontractorId)),
  )
}
