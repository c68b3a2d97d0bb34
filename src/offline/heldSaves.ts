/*
 * Turns requests, uploads and a save's follow-ups into one form of write and holds them on the
 * device while the save runs. The first request that belongs to a save brings the follow-ups
 * along, and a shared set of saves keeps later requests from holding them twice. Whoever sends a
 * request must call the returned function when it has ended.
 */
import { clientConfig } from '@/core/config'
import { addressPath } from '@/core/http/calls'
import type { UploadRequest } from '@/core/http/hooks'
import { prepareBody } from '@/core/http/offlineWrites'
import { type FollowUp, type RunningSave, savesOf } from '@/core/records/followUps'
import { uploadRequest } from '@/core/uploads/myupload'
import { endRequest, endSave, hold, holdOf } from './device/holds'
import { entityIdOf, newRecord } from './device/newRecord'
import { changesOf } from './device/patching'
import { isOfflineEnabled, type Write } from './device/queue'
import { type Fields, parsed, readKind, targetOf } from './device/requests'
import { triggerSync } from './sync'

export function uploadOf({ url, headers, data, file, fileFormDataName, recordId }: UploadRequest): Write {
  const fields = (data ?? {}) as Fields
  const fileName = file instanceof File ? file.name : 'blob'
  const upload = { fields, fileField: fileFormDataName, fileName, file, recordId }
  // The body is the inner `data` field where the form has one, otherwise all of the fields.
  return { method: 'POST', url, headers, data: parsed(fields.data ?? fields), upload }
}

function writeOf(call: FollowUp): Write {
  if ('file' in call) return uploadOf(uploadRequest(call))
  const record = call.data as Fields
  const { method, headers = {}, data } = prepareBody({ ...call, data: { ...record, _offlineEnabled: true } })
  const before = call.before && { [String(record._id)]: call.before as Fields }
  return { method, url: clientConfig.restBaseUrl + addressPath(call), headers, data, before }
}

/**
 * Nothing is taken out again: an entry goes when its save is garbage collected.
 */
const held = new WeakSet<RunningSave>()

/**
 * Keeps a request until it has ended, and with its first one the whole save that it belongs to: a phone may close the
 * page at any moment. What is returned ends the request.
 */
export function holdRequest(request: Write, account: string): (isDone: boolean) => void {
  const isRead = readKind(request) === 'record'
  const ids = isRead ? targetOf(request.url)!.rest : changesOf(request).map(({ id }) => id)
  if (!ids.length || request.method === 'DELETE') return () => {}
  // A follow-up held earlier is now being sent itself: its hold is used again, not doubled. One
  // already marked as sent belongs to another request, so this one gets its own.
  const known = isRead ? undefined : holdOf({ ...request, entityId: entityIdOf(request) })
  const planned = known?.isSent ? undefined : known
  if (!isRead && !planned && !request.upload && !isOfflineEnabled(request)) return () => {}

  const saves = ids.flatMap(savesOf).filter((save) => !held.has(save))
  // A change is sent only once the newest state has been read.
  const own = isRead ? saves.flatMap((save) => save.change?.() ?? []).map(writeOf) : planned ? [] : [request]
  // Returning before the saves are marked leaves them free for a later request to hold.
  if (isRead && !own.length) return () => {}
  for (const save of saves) {
    const end = () => endSave(save)
    held.add(save)
    // A failed save has to end its hold too.
    save.ended.then(end, end)
  }
  const followUps = saves.flatMap((save) => save.followUps()).map(writeOf)
  const [first] = hold(
    [...own, ...followUps].map((write) => newRecord(write, account)),
    saves,
    () => void triggerSync({ inBackground: true }).catch(() => {}),
  )
  // The end of a read says nothing about the change held with it, so that stays unsent until its
  // own request finds it as `planned`.
  const sent = isRead ? undefined : (planned ?? first)
  if (!sent) return () => {}
  sent.isSent = true
  return (isDone) => endRequest(sent, isDone)
}
