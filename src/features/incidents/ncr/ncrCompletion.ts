import { get } from '@/core/records/requests'
import { completePreventive } from '@/features/risk'
import { inform, page, t } from '@/framework/recordScreen'
import { ask } from '@/ui/dialogs/dialogs'
import { getRelatedPreventives, type Ncr, type NcrAction } from './ncr'

/** The actions to complete with the finding; nothing when the finding has to stay open. */
export async function askAboutOpenActions(
  ncr: Ncr,
  actions: readonly NcrAction[] | undefined,
): Promise<NcrAction[] | undefined> {
  const open = getRelatedPreventives(ncr, actions)
  if (!open.length) return []
  const names = { preventiveName: open.map(({ name }) => name).join(', ') }
  // A technician's completion of an action has to be approved first.
  if (page.user?.isModuleEnabled('PREVENTIVE_APPROVAL') && page.user.hasRole('TECHNICIAN'))
    return void (await inform({ message: t('PREVENTIVE.COMPLETE_FIRST', names) }))
  return ask<NcrAction[]>({
    title: t('NCR.RELATED_RECORD_WARNING.HEADER'),
    message: t('NCR.RELATED_RECORD_WARNING.PREVENTIVE', names),
    buttons: [
      { label: t('FORMS.NO'), value: [], style: 'danger' },
      { label: t('FORMS.YES'), value: open, style: 'primary' },
    ],
  })
}

/** Completes the actions in order, then the finding. The first refusal ends it. */
export async function completeNcr(ncr: Ncr, actions: readonly NcrAction[]): Promise<void> {
  for (const action of actions) {
    await completePreventive(action._id!)
    action.state = 'Completed'
  }
  await get(['non-conformity', ncr._id, 'complete'], { cacheable: false })
}
