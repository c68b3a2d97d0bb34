import { openDialog } from '@/ui/dialogs/dialogs'
import type { IssueChoices } from './issues'
import type { PersonalProtectiveEquipmentItem } from './ppeItem'

/** Hands equipment to several employees at once; resolves with the stored issues, or with nothing. */
export async function openIssueDialog(
  choices: IssueChoices,
): Promise<PersonalProtectiveEquipmentItem[] | undefined> {
  const { default: IssueBulkPpe } = await import('./IssueBulkPpe.vue')
  return openDialog(IssueBulkPpe, { ...choices })
}
