import type { RecordAddress } from '@/catalog'
import { entityService } from '@/core/records/entityService'
import { get } from '@/core/records/requests'
import { allRevisionsOf, replacementOf, type Revision } from '@/core/records/revisions'
import { confirm } from '@/ui/dialogs/dialogs'
import type { Moment } from '@/ui/dialogs/pause'
import { t } from '@/ui/translate'
import { readNewest, type Reading } from './newest'

/** The record as the server has it now, or the revision that has replaced it since it was read. */
export async function readLatest<Kind extends Revision>(
  address: RecordAddress,
  record: Kind,
  reading?: Reading<Kind>,
): Promise<Kind | undefined> {
  const newest = await readNewest(address, record, reading)
  if (!newest?.archived) return newest
  const revisions = await entityService.queryList<Kind>(address, allRevisionsOf(newest))
  const later = replacementOf(newest, revisions)
  return later ? get([address, later._id], { cacheable: false }) : newest
}

/** Before the page leads to a revision that somebody else has made. */
export const confirmOpeningRevision = ({ revisionNumber: number }: Revision): Promise<boolean> =>
  confirm({
    title: t('REVISABLE_ENTITY.REPLACED.TITLE', { number }),
    message: t('REVISABLE_ENTITY.REPLACED.MESSAGE'),
    confirmLabel: t('REVISABLE_ENTITY.GO_TO_LATEST_REVISION'),
    cancelLabel: t('ACTIONS.CANCEL'),
  })

/** Before what was typed in a replaced revision is saved in that one. */
export const confirmSavingInRevision = (
  { revisionNumber: number }: Revision,
  when?: Moment,
): Promise<boolean> =>
  confirm({
    when,
    title: t('REVISABLE_ENTITY.REPLACED.TITLE', { number }),
    message: t('REVISABLE_ENTITY.REPLACED.SAVE_MESSAGE', { number }),
    confirmLabel: t('REVISABLE_ENTITY.REPLACED.SAVE', { number }),
    cancelLabel: t('ACTIONS.CANCEL'),
  })
