/*
 * Deletes the record of an entity screen, asking first where that is needed. The checking method
 * settles the question and then hands over to the screen's own deletion, which sends the request,
 * waits for the page's follow-up once the record is gone, and drops the note. Both resolve to
 * whether the record was removed; a user who declines gets false, and nothing is sent.
 */
import { requestKey } from '@/core/http/calls'
import { page } from '@/core/page'
import { getServiceDef } from '@/core/patterns/serviceDefs'
import { approvals } from '@/core/records/approvals'
import { segmentsOf } from '@/core/records/requests'
import { serviceMessages } from '@/core/serviceMessages'
import { confirm } from '@/ui/dialogs/dialogs'
import { t } from '@/ui/translate'
import type { DetailRecord, EntityDetail, RecordActions } from '../entityDetail'

/** Some types of records have a question of their own, which the request layer asks. */
function isAskedAnyway(address: string, id: string): boolean {
  const segments = segmentsOf([address, id])
  const row = getServiceDef(requestKey({ method: 'DELETE', root: 'tulan', segments }))
  return !!row && !!serviceMessages.find(`${row.name}.confirmation`)
}

async function isWanted({ address, record }: EntityDetail<DetailRecord>, isDescribed: boolean) {
  const { createdByRef, _id = '' } = record
  // A record without a creator, or with one of another type, counts as the user's own.
  const isOfAnother = createdByRef?.type === 'MANAGING_USER' && createdByRef._id !== page.user?._id
  // A given note or a question from the request layer spares the user this dialog, but never for
  // another user's record.
  if (!isOfAnother && (isDescribed || isAskedAnyway(address, _id))) return true
  return confirm({
    title: t('ACTIONS.DELETE_APPROVE'),
    message: t(
      isOfAnother ? 'ACTIONS.DELETE_CREATED_BY_ANOTHER_USER_ENTITY_APPROVE' : 'ACTIONS.DELETE_OWN_APPROVE',
    ),
    confirmLabel: t(isOfAnother ? 'ACTIONS.GENERAL.OK' : 'ACTIONS.DELETE'),
    confirmStyle: isOfAnother ? 'success' : 'danger',
    cancelLabel: t('ACTIONS.GENERAL.CANCEL'),
    cancelStyle: isOfAnother ? 'danger' : 'default',
    destructive: true,
  })
}

interface Dependencies {
  /** What the user said about the deletion. */
  note: { isGiven(): boolean; forget(): void; store(record: DetailRecord): Promise<void> }
  onDeleted(): Promise<void>
}

export const deletionOf = <Kind extends DetailRecord>(
  screen: EntityDetail<Kind>,
  { note, onDeleted }: Dependencies,
): Pick<RecordActions<Kind>, 'deleteEntity' | 'checkCreatedByRefAndDeleteEntity'> => ({
  async deleteEntity() {
    const result = await approvals.deleteEntity(screen.address, screen.record, {
      // No note can be made about a record that is gone.
      beforeSending: () =>
        note.store(screen.record).then(
          () => true,
          () => false,
        ),
    })
    const isGone = !!result && !!result.removed
    if (isGone) await onDeleted()
    // Also when the record is still there, so that the next attempt asks again. A rejection above
    // skips this, and a note not yet stored still holds.
    note.forget()
    return isGone
  },
  async checkCreatedByRefAndDeleteEntity() {
    if (await isWanted(screen, note.isGiven())) return screen.deleteEntity()
    note.forget()
    return false
  },
})
