import { watch } from 'vue'
import { useRead } from '@/core/read/useRead'
import { entityService } from '@/core/records/entityService'
import { page } from '@/framework/recordScreen'
import { useNavigation } from '@/framework/router/router'
import { attempt } from '@/ui/attempt'
import { ask } from '@/ui/dialogs/dialogs'
import { usePause } from '@/ui/dialogs/pause'
import { t } from '@/ui/translate'

/**
 * A job's documents are handed in by the firm, so somebody there needs an account: offers to make one first.
 * Whoever can't see the accounts isn't asked.
 */
export function useMissingAccount(subcontractorId: string | false | undefined): void {
  const users = useRead(
    () => !!page.user?.hasPermission('USER_LIST') && subcontractorId,
    (id) => entityService.queryList('user', { subcontractorId: id }),
  )
  const isMissing = () => users.data?.length === 0
  const { go } = useNavigation()
  const atPause = usePause()

  async function offerAccount(): Promise<void> {
    const answer = await ask({
      when: atPause(isMissing),
      title: t('SUBCONTRACTOR.USER'),
      message: t('SUBCONTRACTOR.MISSING'),
      buttons: [
        { label: t('BOOTBOX.ACTIONS.CONTINUE'), value: false, style: 'default' },
        { label: t('BOOTBOX.ACTIONS.CREATE_USER'), value: true, style: 'primary' },
      ],
    })
    // The question also goes when the user is on the way to another page.
    if (answer !== false && isMissing()) await go('subcontractor.main', { subcontractorId })
  }
  watch(isMissing, (now) => now && void attempt(offerAccount))
}
