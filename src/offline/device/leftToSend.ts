import { isRecord } from '@/core/http/calls'
import { isUnreachable } from '@/core/http/repeatable'
import { isSameContent, mergeRecord, replacesOther } from '@/core/records/mergeRecord'
import { allRevisionsOf, replacementOf, type Revision } from '@/core/records/revisions'
import { wholeList } from './answers'
import type { OfflineRequestRecord as Queued } from './database'
import { type Answer, checkTime, sendDirectly } from './direct'
import { type Change, changesOf, queuedRecord, rowsOf } from './patching'
import { type DeviceRequest, type Fields, recordRead, type Target, targetOf } from './requests'

type Part =
  | { data?: unknown }
  /** Nothing: the server has it already, or can't be asked. */
  | { answer: Answer }
/** "conflict": it would replace what somebody else has entered since. */
type Left = Part | 'conflict'

/**
 * A server that fails when it is asked for a record may have it, and is asked again later. Who may make records without
 * seeing them is always refused: those are sent again.
 */
async function ask(request: DeviceRequest): Promise<Answer> {
  const answer = await sendDirectly(request, checkTime)
  return answer.ok || answer.status === 404 || answer.status === 403 ? answer : { ...answer, status: 0 }
}

/** A file goes with the record that it was chosen for. */
async function isOwnerDeleted({ data, upload }: Queued, { baseUrl }: Target): Promise<boolean> {
  const { ownerEntityRefs = [] } = data as {
    ownerEntityRefs?: { _id: string; type?: string; _class?: string }[]
  }
  const owner = ownerEntityRefs.find(({ _id }) => _id === upload?.recordId)
  const type = owner && (owner.type || owner._class)
  if (!type) return false
  const url = `${baseUrl}/tulan/entity/any-entity/${type}/${owner._id}`
  return (await ask({ method: 'GET', url })).status === 404
}

async function findDocument(write: Queued, { baseUrl }: Target): Promise<Part> {
  const id = queuedRecord(write)._id
  const query = { ...wholeList({ baseUrl, address: 'resource/managed-resource' }), data: { ids: [id] } }
  const answer = await ask(query)
  if (isUnreachable(answer)) return { answer }
  const found = (answer.data as { list?: Fields[] } | null)?.list?.find(({ _id }) => _id === id)
  return found ? { answer: { ...answer, data: found } } : write
}

/** The revision that has replaced the record since it was changed on the device. */
async function readLatest(target: Target, record: Revision): Promise<Answer> {
  const query = { ...wholeList(target), data: allRevisionsOf(record) }
  const answer = await ask(query)
  const { _id } = replacementOf(record, rowsOf(answer.data)) ?? record
  return answer.ok ? ask(recordRead(target, _id!)) : answer
}

/** Lays what was changed on the device over the newest record, where others may have changed the rest. */
async function layOverNewest(write: Queued, target: Target, { id, kind, record }: Change): Promise<Left> {
  const before = write.before?.[id]
  const isNew = kind === 'create' && !before
  if (isNew && !write.mayBeStored) return { data: record }
  let answer = await ask(recordRead(target, id))
  if (isUnreachable(answer)) return { answer }
  const { archived, revisionNumber } = (answer.data ?? {}) as Revision
  if (archived && revisionNumber && !before?.archived && !record.archived) {
    // Somebody else has made a new revision, where the user may want the change.
    if (!write.mayReplace) return 'conflict'
    answer = await readLatest(target, answer.data as Revision)
    if (isUnreachable(answer)) return { answer }
  }
  const isMissing = !answer.ok || !isRecord(answer.data)
  if (isNew || (kind === 'create' && isMissing)) return isMissing ? { data: record } : { answer }
  if (isMissing) return { answer: { ...answer, ok: false } }

  const newest = answer.data as Fields
  // Without the state before nobody can tell which fields were changed here.
  const options = before ? {} : { whole: Object.keys(record) }
  const merged = mergeRecord(before ?? {}, record, newest, options)
  if (isSameContent(merged.record, newest)) return { answer }
  // After a try without an answer, another value may be older than the own one, or newer.
  const isUnclear =
    merged.conflicts.length > 0 || (write.mayBeStored && replacesOther(before ?? {}, record, newest, merged))
  return isUnclear && !write.mayReplace ? 'conflict' : { data: { ...merged.record, _id: newest._id } }
}

/** What of a queued write the server has to be sent, as it is now. "discarded": nothing, as its record was deleted. */
export async function leftToSend(write: Queued): Promise<Left | 'discarded'> {
  const target = targetOf(write.url)
  if (!target || write.method === 'DELETE') return write
  if (target.entityPath === 'resource') {
    const left = write.mayBeStored && write.method === 'POST' ? await findDocument(write, target) : write
    return !('answer' in left) && (await isOwnerDeleted(write, target)) ? 'discarded' : left
  }
  const changes = changesOf(write)
  if (!changes.length || changes.length < [write.data].flat().length) return write

  const all = await Promise.all(changes.map((change) => layOverNewest(write, target, change)))
  if (all.includes('conflict')) return 'conflict'
  const answers = all.flatMap((one) => (one !== 'conflict' && 'answer' in one ? one.answer : []))
  const failure = answers.find(({ ok }) => !ok)
  if (failure) return { answer: failure }
  const left = all.flatMap((one) => (one !== 'conflict' && 'data' in one ? [one.data] : []))
  if (!Array.isArray(write.data)) return left.length ? { data: left[0] } : { answer: answers[0]! }
  return left.length ? { data: left } : { answer: { ...answers[0]!, data: answers.map(({ data }) => data) } }
}
