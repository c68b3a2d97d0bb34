import { viewer } from '@/core/session/viewer'
import { entityService } from '@/core/records/entityService'
import { ask } from '@/ui/dialogs/dialogs'
import { t } from '@/ui/translate'

/**
 * A job's documents are handed in by the firm, so somebody there needs an account. True: the user wants to
 * make one first. Whoever can't see the accounts isn't asked.
 */
export async function wantsAccountFirst(subcontractorId?: string): Promise<boolean> {
  if (!viewer()?.hasPermission('USER_LIST')) return false
  const users = await entityService.queryList('user', { subcontractorIds: [subcontractorId] })
  if (users.length) return false
  const answer = await ask({
    title: t('SUBCONTRACTOR.USER'),
    message: t('SUBCONTRACTOR.MISSING'),
    buttons: [
      { label: t('BOOTBOX.ACTIONS.CONTINUE'), value: false, style: 'default' },
      { label: t('BOOTBOX.ACTIONS.CREATE_USER'), value: true, style: 'primary' },
    ],
  })
  return answer !== false
}
