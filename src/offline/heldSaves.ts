import { clientConfig } from '@/core/config'
import { addressPath } from '@/core/http/calls'
import type { UploadRequest } from '@/core/http/hooks'
import { prepareBody } from '@/core/http/offlineWrites'
import { type FollowUp, type RunningSave, savesOf } from '@/core/records/followUps'
import { uploadRequest } from '@/core/uploads/myupload'
import { holdForSave } from './device/enqueue'
import { changesOf } from './device/patching'
import { isOfflineEnabled, type Write } from './device/queue'
import { type Fields, parsed, readKind, targetOf } from './device/requests'

export function uploadOf({ url, headers, data, file, fileFormDataName }: UploadRequest): Write {
  const fields = (data ?? {}) as Fields
  const fileName = file instanceof File ? file.name : 'blob'
  const upload = { fields, fileField: fileFormDataName, fileName, file }
  return { method: 'POST', url, headers, data: parsed(fields.data ?? fields), upload }
}

function writeOf(call: FollowUp): Write {
  if ('file' in call) return uploadOf(uploadRequest(call))
  const record = call.data as Fields
  const { method, headers = {}, data } = prepareBody({ ...call, data: { ...record, _offlineEnabled: true } })
  const before = call.before && { [String(record._id)]: call.before as Fields }
  return { method, url: clientConfig.restBaseUrl + addressPath(call), headers, data, before }
}

const held = new WeakSet<RunningSave>()

/**
 * Keeps the whole save that this request belongs to, with its first one: a phone may close the page at any moment, and
 * the record would arrive without what follows it.
 */
export async function holdSave(request: Write, account: string): Promise<void> {
  const isRead = readKind(request) === 'record'
  if (!isRead && !isOfflineEnabled(request)) return
  const ids = isRead ? targetOf(request.url)!.rest : changesOf(request).map(({ id }) => id)
  const saves = ids.flatMap(savesOf).filter((save) => !held.has(save))
  const own = isRead ? saves.flatMap((save) => save.change?.() ?? []).map(writeOf) : [request]
  if (!saves.length || !own.length) return
  for (const save of saves) held.add(save)
  const followUps = saves.flatMap((save) => save.followUps()).map(writeOf)
  await holdForSave([...own, ...followUps], account, Promise.all(saves.map((save) => save.ended)))
}
