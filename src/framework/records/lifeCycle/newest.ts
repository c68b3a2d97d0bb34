import type { RecordAddress } from '@/catalog'
import { isRecord } from '@/core/http/calls'
import { offline } from '@/core/http/hooks'
import { RestFailure } from '@/core/http/myrest'
import { isUnreachable } from '@/core/http/repeatable'
import { changedFrom } from '@/core/records/changedFrom'
import { entityService } from '@/core/records/entityService'
import { type Merged, mergeRecord } from '@/core/records/mergeRecord'
import { get, NoRecord } from '@/core/records/requests'
import type { TulanRecord } from '@/core/records/types'
import { confirm, inform } from '@/ui/dialogs/dialogs'
import { myalert } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import { NotSaved } from '../entityDetail'
import { copyOf, isLost } from './draft'
import { baseOf } from './keptEdit'

export interface Reading<Kind> {
  read?(record: Kind): Promise<Kind | null | undefined>
  /** It was read like this before, so one that is missing now has been deleted. */
  wasRead?: boolean
}

export const readStored = <Kind extends TulanRecord>(address: RecordAddress, id?: string): Promise<Kind> =>
  get([address, id], { cacheable: false, showError: false })

/**
 * Undefined when there is nothing to read, or offline: what is saved is then handed on as it is.
 * Rejects, after a message, when no answer comes: the next request may get through and undo what others have saved.
 */
export async function readNewest<Kind extends TulanRecord>(
  address: RecordAddress,
  record: Kind,
  { read = ({ _id }) => readStored(address, _id), wasRead }: Reading<Kind> = {},
): Promise<Kind | undefined> {
  if (offline.isOffline()) return undefined
  try {
    const newest = await read(record)
    // Without a connection the device has answered, with what it last read.
    return newest && !offline.isOffline() && newest._id === record._id ? newest : undefined
  } catch (failure) {
    if (wasRead && failure instanceof RestFailure && failure.status === 404) {
      await inform({
        title: t('RECORD.DELETED_MEANWHILE.TITLE'),
        message: t('RECORD.DELETED_MEANWHILE.MESSAGE'),
      })
      throw new NotSaved('The record was deleted meanwhile')
    }
    if (failure instanceof NoRecord) return undefined
    if (!(failure instanceof RestFailure)) throw failure
    if (!isUnreachable(failure) || offline.isOffline()) return undefined
    myalert('pop-error', t('SERVICE_MESSAGES.GENERAL.STATUS_0'))
    throw failure
  }
}

/** Rejects when the user would rather not replace what somebody else has saved. */
export async function demandMerged<Kind>({ record, conflicts }: Merged<Kind>): Promise<Kind> {
  if (!conflicts.length) return record
  const isReplaced = await confirm({
    title: t('RECORD.CHANGED_MEANWHILE.TITLE'),
    message: t('RECORD.CHANGED_MEANWHILE.MESSAGE'),
    confirmLabel: t('RECORD.CHANGED_MEANWHILE.REPLACE'),
    confirmStyle: 'danger',
    cancelLabel: t('ACTIONS.CANCEL'),
  })
  if (!isReplaced) throw new NotSaved('Somebody else has changed the same')
  return record
}

const turns = new Map<string, Promise<unknown>>()
/** What was sent of records without an answer, since the last one. */
const unanswered = new Map<string, object[]>()

/** Lets everything that is stored of one record wait for each other. */
export function inTurn<Result>(
  address: RecordAddress,
  { _id }: TulanRecord,
  work: () => Promise<Result>,
): Promise<Result> {
  const key = `${address}/${_id}`
  const turn = (turns.get(key) ?? Promise.resolve()).then(work, work)
  turns.set(key, turn)
  const leave = () => void (turns.get(key) === turn && turns.delete(key))
  turn.then(leave, leave)
  turn.then(
    () => unanswered.delete(key),
    (failure: unknown) => {
      const data = isLost(failure) && (failure as RestFailure).call?.data
      if (isRecord(data)) unanswered.set(key, [...(unanswered.get(key) ?? []), copyOf(data)])
    },
  )
  return turn
}

/**
 * Stores what was changed of a record beside its form. What others have saved since it was read stays.
 *
 * @example Object.assign(record, await storeChanges('ncr', record, { ...record, state: 'Open' }))
 */
export function storeChanges<Kind extends TulanRecord>(
  address: RecordAddress,
  record: Kind,
  changed: Kind,
  /** For types that are stored elsewhere than they are read. */
  send = (merged: Kind): Promise<Kind> => entityService.update(address, merged),
  reading?: Reading<Kind>,
): Promise<Kind> {
  const [before, edited] = [copyOf(record), copyOf(changed)]
  return inTurn(address, before, async () => {
    const newest = await readNewest(address, before, reading)
    if (!newest) return changedFrom(before, () => send(edited))
    const sent = unanswered.get(`${address}/${before._id}`) as Kind[] | undefined
    const merged = await demandMerged(mergeRecord(baseOf(newest, { before, sent }), edited, newest))
    return changedFrom(newest, () => send(merged))
  })
}
