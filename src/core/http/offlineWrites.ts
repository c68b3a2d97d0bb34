import { newRecordId } from '@/core/recordId'
import { events } from '@/ui/events'
import { dismissMessage, myalert } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import { isQueueable, isRecord, pathText } from './calls'
import { offline } from './hooks'
import type { RestCall } from './types'

type Fields = Record<string, unknown>

const hasNoConnection = () => offline.isOffline() || !navigator.onLine

function entityId(record: Fields | undefined, isList: boolean): unknown {
  const owners = record?.ownerEntityRefs
  const owner: unknown = !isList && Array.isArray(owners) ? owners[0]?._id : undefined
  return record?._id || record?.ownerId || owner
}

/** Such as the boxes that leave the stock: no record, and an id of its own would be one entry more. */
const isKeyedById = (body: Fields) => Object.keys(body).some((key) => /^[\da-f]{24}$/.test(key))

/** A server that stored `_queued` would answer every later save as if it had been queued. */
function withoutFlag(data: unknown): unknown {
  if (Array.isArray(data)) return data.map(withoutFlag)
  if (!isRecord(data) || !('_offlineEnabled' in data || '_queued' in data)) return data
  const { _offlineEnabled, _queued, _queuedAt, ...sent } = data
  return sent
}

let isTold = false
events.on('tulan-network-status', () => (isTold = false))

/** Said once a spell without a connection: the frame counts what waits. */
export function tellQueued(): void {
  if (isTold) return
  isTold = true
  dismissMessage(t('OFFLINE.NOW_OFFLINE'))
  myalert('pop-info', t('OFFLINE.OFFLINE_MESSAGE'))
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
  const isMarked = records[0]?._offlineEnabled === true
  if (isMarked || (hasNoConnection() && isQueueable(method, pathText(call), data))) {
    if (method === 'POST')
      for (const record of records) if (!isKeyedById(record)) record._id ||= newRecordId()
    headers['X-Offline-Enabled'] = 'true'
    const id = entityId(records[0], isList)
    if (id) headers['X-Entity-Id'] = String(id)
  }
  return { ...call, headers, data: withoutFlag(data) }
}
