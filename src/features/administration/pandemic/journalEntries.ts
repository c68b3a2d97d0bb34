import { page } from '@/core/page'
import { copyOf } from '@/framework/records/lifeCycle/draft'
import { openRecord } from '@/framework/records/recordDialog'
import { t } from '@/ui/translate'
import { journalEntryClass, type PandemicJournalEntry } from './pandemic'

export const canCreateEntry = (): boolean => !!page.user?.hasPermission('PANDEMIC_JOURNAL_ENTRY_CREATE')

/** Shows the form of an entry in a dialog; resolves with what was saved, or with nothing. */
export function openEntry(entry: PandemicJournalEntry): Promise<PandemicJournalEntry | undefined> {
  const isNew = !entry._id
  const created = { _class: journalEntryClass, companyRefs: [], ownerId: page.user?.ownerIds?.[0] }
  return openRecord<PandemicJournalEntry>({
    title: t(isNew ? 'PANDEMIC.JOURNAL.NEW' : 'PANDEMIC.JOURNAL.ENTRY'),
    screen: () => import('./PandemicJournalEntryForm.vue'),
    props: { entry: isNew ? { ...created, ...entry } : copyOf(entry), isNew, beingEdited: true },
    size: 'medium',
    escape: true,
  })
}
