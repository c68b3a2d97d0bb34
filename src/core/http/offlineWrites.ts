import { newRecordId } from '@/core/recordId'
import { myalert, toasts } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import { isRecord, isRecordWrite, pathText, sendsPassword } from './calls'
import { offline } from './hooks'
import type { RestCall } from './types'

type Fields = Record<string, unknown>

/** What the device may keep until the connection returns: records, and never a password. */
function isQueueable(call: RestCall): boolean {
  const path = pathText(call)
  return isRecordWrite(call.method, path) && !sendsPassword(path, call.data)
}

const hasNoConnection = () => offline.isOffline() || !navigator.onLine

function entityId(record: Fields | undefined, isList: boolean): unknown {
  const owners = record?.ownerEntityRefs
  const owner: unknown = !isList && Array.isArray(owners) ? owners[0]?._id : undefined
  return record?._id || record?.ownerId || owner
}

/** A server that stored `_queued` would answer every later save as if it had been queued. */
function withoutFlag(data: unknown): unknown {
  if (Array.isArray(data)) return data.map(withoutFlag)
  if (!isRecord(data) || !('_offlineEnabled' in data || '_queued' in data)) return data
  const { _offlineEnabled, _queued, _queuedAt, ...sent } = data
  return sent
}

/** One save may be dozens of writes. */
export function tellQueued(): void {
  const text = t('OFFLINE.OFFLINE_MESSAGE')
  if (!toasts.some(({ message }) => message === text)) myalert('pop-info', text)
}

/**
 * Marks a write that may be queued on the device, gives new records their id (the caller's records
 * get it too) and leaves the client's own flag out of what is sent.
 */
export function prepareBody(call: RestCall): RestCall {
  const { method, data } = call
  if (!data || (method !== 'POST' && method !== 'PUT')) return call
  const isList = Array.isArray(data)
  const records: Fields[] = (isList ? data : [data]).filter(isRecord)
  const headers = { ...call.headers }
  if (records[0]?._offlineEnabled === true || (hasNoConnection() && isQueueable(call))) {
    if (method === 'POST') for (const record of records) record._id ||= newRecordId()
    headers['X-Offline-Enabled'] = 'true'
    const id = entityId(records[0], isList)
    if (id) headers['X-Entity-Id'] = String(id)
  }
  return { ...call, headers, data: withoutFlag(data) }
}
