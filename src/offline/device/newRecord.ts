import { isRecord } from '@/core/http/calls'
import { newRecordId } from '@/core/recordId'
import { stateBefore } from '@/core/records/changedFrom'
import { getCachedQueryResponse, listedRecord } from './answers'
import type { OfflineRequestRecord } from './database'
import { safeClone } from './keys'
import { changesOf } from './patching'
import type { Write } from './queue'
import { type DeviceRequest, type Fields, headerOf, recordRead, targetOf } from './requests'

export type NewRecord = Omit<OfflineRequestRecord, 'id'>

/** The records as the open page had them before the change that it is saving. */
export function statesOnPage(write: DeviceRequest): Record<string, Fields> {
  const states = changesOf(write).flatMap(({ id }) => {
    const state = safeClone(stateBefore(id))
    return state ? [[id, state]] : []
  })
  return Object.fromEntries(states)
}

/** The record that a write is filed under. */
export function entityIdOf(write: Write): string | undefined {
  const { headers, data } = write
  const id =
    headerOf(headers, 'X-Entity-Id') ?? (isRecord(data) ? data._id : undefined) ?? changesOf(write)[0]?.id
  return id ? String(id) : undefined
}

/** A write as the queue has it. The page may go on changing its own copy. */
export function newRecord(write: Write, account: string): NewRecord {
  const { method, url, headers, upload } = write
  const before = write.before ?? statesOnPage(write)
  const data = safeClone(write.data ?? {})
  if (data === null) throw new TypeError('The write has no JSON form')
  return {
    method,
    url,
    headers: { ...headers },
    data,
    entityId: entityIdOf({ ...write, data }) ?? newRecordId(),
    entityPath: targetOf(url)?.entityPath ?? null,
    timestamp: Date.now(),
    account,
    ...(Object.keys(before).length && { before: safeClone(before) ?? undefined }),
    ...(upload && { upload: { ...upload, fields: safeClone(upload.fields) ?? {} } }),
  }
}

/** Adds the states that the page didn't name, as the device has shown them. */
export async function withStatesBefore(record: NewRecord): Promise<NewRecord> {
  const { url, method, entityPath, account, before } = record
  const target = targetOf(url)
  if (!target || entityPath === 'resource' || method === 'DELETE') return record
  const states = changesOf(record).map(async ({ id }) => {
    if (before?.[id]) return []
    const known =
      (await getCachedQueryResponse(recordRead(target, id), account)) ??
      (await listedRecord(target, id, account))
    if (!isRecord(known)) return []
    const { _queued, _queuedAt, ...state } = known
    return [[id, state]]
  })
  const found = (await Promise.all(states)).flat()
  return found.length ? { ...record, before: { ...before, ...Object.fromEntries(found) } } : record
}
