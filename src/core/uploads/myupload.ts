import { clientConfig } from '@/core/config'
import { addressPath, isRecord, requestKey } from '@/core/http/calls'
import { myhttpErrorHandler, tellSessionEnded } from '@/core/http/errorHandler'
import { clearCache } from '@/core/http/myrest'
import { offline, session, type UploadRequest } from '@/core/http/hooks'
import { tellQueued } from '@/core/http/offlineWrites'
import { repeats } from '@/core/http/repeats'
import type { RequestConfig, RestCall, RestResult, ServiceDef } from '@/core/http/types'
import { getServiceDef } from '@/core/patterns/serviceDefs'
import { serviceMessages } from '@/core/serviceMessages'
import { myalert } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import { beginWaiting } from '@/ui/waiting/waiting'
import { entityIdOf } from './entityId'
import { sendFile, type Sending } from './sendFile'

/** In bytes. */
export const largestFile = 15_728_640

export interface UploadCall extends Sending, Pick<RestCall, 'segments' | 'headers'> {
  root?: string
  file: Blob
  /** Name of the form's field that carries the file. */
  fieldName: string
  /** The server makes a record of the file; sent twice, it would make two. */
  makesRecord?: boolean
  /** Travels beside the file, each of its fields as one of the form's. */
  data?: object
  /** The record that the file was chosen for, and goes with. */
  recordId?: string
}

type Fields = Record<string, unknown>

const notSent = { ok: false, data: null, status: -1 } as const

/** The client's own flag is not for the server. */
function withoutFlag<Value>(record: Value): Value {
  if (!isRecord(record)) return record
  const { _offlineEnabled, ...sent } = record
  return sent as Value
}

function formOf({ file, fieldName }: UploadCall, data: Fields): FormData {
  const form = new FormData()
  for (const [name, value] of Object.entries(data))
    if (value !== undefined) form.append(name, JSON.stringify(value))
  form.append(fieldName, file)
  return form
}

/** The browser sends no file that was changed or moved after it was chosen, as if there were no connection. */
function isReadable(file: Blob): Promise<boolean> {
  const start = file.slice(0, 1).arrayBuffer()
  return start.then(Boolean, () => false)
}

/** A spreadsheet is sent for the list of what is wrong with it, which only the server can give. */
const isSpreadsheet = (data: Fields) => 'conf' in data

function headersOf({ data, headers: given }: UploadCall): Record<string, string> {
  const headers = { ...given }
  if (!isRecord(data)) return headers
  const described = isRecord(data.data) ? data.data : data
  const id = entityIdOf(described, data)
  if (id) headers['X-Entity-Id'] = id
  const isMarked = described._offlineEnabled === true || data._offlineEnabled === true
  if ((isMarked || offline.isOffline()) && !isSpreadsheet(data)) headers['X-Offline-Enabled'] = 'true'
  return headers
}

const pathOf = ({ root = 'tulan', segments }: UploadCall): RestCall => ({
  method: 'POST',
  root,
  segments: segments?.map((segment) => segment || '_'),
})

/** What the device needs in order to send the file later. */
export function uploadRequest(call: UploadCall): UploadRequest {
  const { file, fieldName, data = {} } = call
  const sent = withoutFlag(data) as Fields
  return {
    url: clientConfig.restBaseUrl + addressPath(pathOf(call)),
    headers: headersOf(call),
    data: { ...sent, ...('data' in sent && { data: withoutFlag(sent.data) }) },
    file,
    fileFormDataName: fieldName,
    recordId: call.recordId,
  }
}

function succeed(
  { data, status }: { data: unknown; status: number },
  row: ServiceDef | null,
  tellKept: () => unknown = tellQueued,
) {
  clearCache()
  const message = row && serviceMessages.find(`${row.name}.success`)
  if (message) myalert(row.pop ? 'pop-success' : 'success', message)
  if (isRecord(data) && data._queued) tellKept()
  return { ok: true, data, status } as const
}

async function run(
  call: UploadCall,
  sent: UploadRequest,
  config: RequestConfig,
  row: ServiceDef | null,
): Promise<RestResult<unknown>> {
  const request = isSpreadsheet(sent.data as Fields) ? null : sent
  if (request && offline.holdBackUpload) {
    const held = await offline.holdBackUpload(request).catch(() => undefined)
    if (held) return succeed(held, row)
    if (held === undefined || call.signal?.aborted) return notSent
  }
  if (call.makesRecord && !(await repeats.confirm(config))) return notSent
  const answer = await sendFile(config, formOf(call, config.data as Fields), call)
  if (answer.status >= 200 && answer.status < 300) {
    repeats.noteSuccess(config)
    return succeed(answer, row)
  }
  if (call.signal?.aborted) return notSent
  if (!answer.status && !(await isReadable(call.file))) {
    myalert('pop-error', t('UPLOAD.CHANGED'), { title: (call.file as File).name })
    return notSent
  }
  const kept = request && (await offline.handleOfflineUploadFallback(request, row, answer).catch(() => null))
  if (kept) {
    const isSessionOver = answer.status === 401
    return succeed(kept, row, isSessionOver ? () => tellSessionEnded('FILES_WAIT') : undefined)
  }
  if (call.makesRecord) repeats.noteFailure(row, answer)
  // Any other file has an id of its own, and the trial run of a spreadsheet stores nothing.
  myhttpErrorHandler(row, answer, !call.makesRecord)
  return { ok: false, data: answer.data, status: answer.status }
}

/** Sends one file. Never rejects; what the user has to know of a failure has been shown. */
export async function myupload<Body>(call: UploadCall): Promise<RestResult<Body>> {
  if (call.file.size > largestFile) {
    myalert('pop-error', t('POPUP.FILE_SIZE_EXCEED'))
    return notSent
  }
  if (!session.isCurrent()) return notSent
  const request = uploadRequest(call)
  const { url, headers, data } = request
  const config: RequestConfig = {
    method: 'POST',
    url,
    withCredentials: true,
    cache: false,
    showError: true,
    data,
    headers,
    recordId: call.recordId,
    ...(!navigator.onLine && { sentOffline: true }),
  }
  const row = getServiceDef(requestKey(pathOf(call)))
  const endWaiting = row?.dataWaiting ? beginWaiting(row.name) : () => {}
  try {
    return (await run(call, request, config, row)) as RestResult<Body>
  } finally {
    endWaiting()
  }
}
