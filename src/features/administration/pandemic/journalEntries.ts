import { companyService } from '@/core/companies/companyService'
import { page } from '@/core/page'
import { createReference } from '@/core/records/references'
import { copyOf } from '@/framework/records/lifeCycle/draft'
import { openRecord } from '@/framework/records/recordDialog'
import { t } from '@/ui/translate'
import { journalEntryClass, type PandemicJournalEntry } from './pandemic'

export const canCreateEntry = (): boolean => !!page.user?.hasPermission('PANDEMIC_JOURNAL_ENTRY_CREATE')

/** Shows the form of an entry in a dialog; resolves with what was saved, or with nothing. */
export async function openEntry(entry: PandemicJournalEntry): Promise<PandemicJournalEntry | undefined> {
  const isNew = !entry._id
  const companies = await companyService.getAuthorizedCompanies({ onlyNameAndId: true })
  // Nobody has to choose the only one there is.
  const companyRefs = companies.length === 1 ? [createReference(companies[0]!, 'COMPANY')] : []
  const created = { _class: journalEntryClass, companyRefs, ownerId: page.user?.ownerIds?.[0] }
  return openRecord<PandemicJournalEntry>({
    title: t(isNew ? 'PANDEMIC.JOURNAL.NEW' : 'PANDEMIC.JOURNAL.ENTRY'),
    screen: () => import('./PandemicJournalEntryForm.vue'),
    props: { entry: isNew ? { ...created, ...entry } : copyOf(entry), companies, isNew, beingEdited: true },
    size: 'medium',
    escape: true,
  })
}
