import { entityService } from '@/core/records/entityService'
import { documentsAddress } from '@/framework/documents/documents'
import { ask, confirm } from '@/ui/dialogs/dialogs'
import { myalert } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'

/** Whether the document only leaves the job, or its files go too; nothing when the user gave up. */
export async function askHowToRemove(): Promise<'remove' | 'delete' | undefined> {
  const title = t('ACTIONS.APPROVAL_REQUIRED')
  const message = t('SUBCONTRACTOR_JOB.ASK_APPROVAL_BEFORE_DELETING_DOCUMENT')
  const answer = await ask<'remove' | 'delete' | undefined>({
    title,
    message,
    buttons: [
      { label: t('ACTIONS.CANCEL'), value: undefined, style: 'default' },
      { label: t('ACTIONS.REMOVE'), value: 'remove', style: 'warning', destructive: true },
      { label: t('ACTIONS.DELETE'), value: 'delete', style: 'danger' },
    ],
  })
  if (answer !== 'delete') return answer
  const isSure = await confirm({
    title,
    message,
    confirmLabel: t('ACTIONS.DELETE'),
    cancelLabel: t('ACTIONS.CANCEL'),
    confirmStyle: 'danger',
  })
  return isSure ? 'delete' : undefined
}

/** The ids of those that are gone. */
export async function deleteFiles(ids: readonly string[]): Promise<string[]> {
  const results = await Promise.all(
    ids.map(async (_id) => ({
      _id,
      result: await entityService.deleteById(documentsAddress, _id, { bypassApproval: true }),
    })),
  )
  // A request that failed has said so itself.
  if (results.some(({ result }) => result && !result.removed))
    myalert('pop-error', t('BOOTBOX.ALERTS.UNAUTHORIZED_TO_DELETE'))
  return results.flatMap(({ _id, result }) => (result && result.removed ? _id : []))
}
