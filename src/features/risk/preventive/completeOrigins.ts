/*
 * Completes the records that an action was made from, once the user agrees. The server first names
 * those still open; after the confirmation, the handlers contributed for the types of origin run
 * one by one, and then the server is asked to complete the origins itself. A message at the end
 * names what stayed open.
 */
import { get, otherwise } from '@/core/records/requests'
import type { EntityReference, TulanRecord } from '@/core/records/types'
import { contributionsTo } from '@/framework/sections/contributions'
import { confirm } from '@/ui/dialogs/dialogs'
import { myalert } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import type { Preventive } from './preventive'

/**
 * These GET requests change records or need their present state, so a cached answer would not do.
 */
const act = { cacheable: false }

export async function completeFormRow({ _id, parentId }: EntityReference): Promise<void> {
  // A row can be addressed only through its form; without `parentId` this resolves without a
  // request.
  if (parentId) await get(['form', parentId, _id, 'complete'], act)
}

const nameLines = (records: readonly Pick<TulanRecord, 'name' | 'uniqueName'>[]) =>
  records.map(({ uniqueName, name = '' }) => (uniqueName ? `${uniqueName} : ${name}` : name)).join('\n')

/** Returns the origins that stay open. */
async function completeRegisteredOrigins(action: Preventive): Promise<EntityReference[]> {
  const failed: EntityReference[] = []
  // One after the other: rows of one form change the same record.
  for (const origin of action.stemmingEntityRefs ?? []) {
    // An origin whose type has no handler is passed over and does not count as failed.
    const complete = contributionsTo('preventiveOrigins').get(origin.type ?? '')
    // A failure is noted and the loop goes on with the next origin.
    await complete?.(origin).catch(() => failed.push(origin))
  }
  return failed
}

/** Offers to complete what an action, already stored as completed, was made from. True when that was tried. */
export async function askApprovalAndCompleteStemmingEntities(action: Preventive): Promise<boolean> {
  const open = await get<TulanRecord[] | null>(
    ['preventive', action._id, 'not-completed-stemming-entities'],
    act,
  ).catch(otherwise(null))
  // Nothing open and a failed query end alike, without a question.
  if (!open?.length) return false
  const isWanted = await confirm({
    title: t('PREVENTIVE.RELATED_RECORD_WARNING.HEADER'),
    message: t('PREVENTIVE.RELATED_RECORD_WARNING.COMPLETE_ALL', { entityNames: `\n${nameLines(open)}` }),
    confirmLabel: t('FORMS.YES'),
    cancelLabel: t('FORMS.NO'),
    cancelStyle: 'danger',
  })
  if (!isWanted) return false

  const failed = await completeRegisteredOrigins(action)
  const isDone = await get(['preventive', action._id, 'complete-stemming-entities'], act).then(
    () => true,
    otherwise(false),
  )
  // If the last request fails, the whole list from the start is reported, otherwise just the
  // origins whose handler failed.
  const left = isDone ? failed : open
  if (left.length)
    myalert('pop-warning', t('PREVENTIVE.RELATED_RECORD_WARNING.LEFT_OPEN', { entityNames: nameLines(left) }))
  else myalert('pop-info', t('PREVENTIVE.RELATED_RECORD_WARNING.ALL_COMPLETED'))
  return true
}
