import { type EntityReference, inform, t } from '@/framework/recordScreen'
import { openDialog } from '@/ui/dialogs/dialogs'
import type { Incident } from '../incident'

export type PersonRole = 'witness' | 'teamMember'

export interface ChosenPerson {
  person: EntityReference
  testimony?: string
  isLead?: boolean
}

/** Asks for a witness or a team member; nothing when the user gives up, or names one of those `present`. */
export async function choosePerson(
  incident: Incident,
  mode: PersonRole,
  present: readonly (EntityReference | undefined)[],
): Promise<ChosenPerson | undefined> {
  const { default: dialog } = await import('./PersonDialog.vue')
  const chosen = await openDialog<ChosenPerson>(dialog, { incident, mode })
  if (!chosen || !present.some((one) => one?._id === chosen.person._id)) return chosen
  await inform({ message: t('BOOTBOX.ALERTS.DUPLICATE_EMPLOYEE') })
  return undefined
}
