import { myrest, RestFailure } from '@/core/http/myrest'
import type { RestCall } from '@/core/http/types'
import { inform } from '@/ui/dialogs/dialogs'
import { t } from '@/ui/translate'
import { resolveDownloadFileType, type ReceivedFile } from './fileTypes'
import { saveDownloadedFile } from './saveDownloadedFile'

export const tellNothingFound = (): Promise<void> =>
  inform({ message: t('SERVICE_MESSAGES.SERVER.NO_DATA_FOUND') })

export interface ServerFailure {
  stackTrace?: string
  localizedMessage?: string
}

/** The server may answer "200" and say what went wrong. Tells that, if it is so. */
export function tellFailure({ stackTrace, localizedMessage }: ServerFailure): boolean {
  if (!stackTrace || !localizedMessage) return false
  void inform({ message: localizedMessage })
  return true
}

interface WantedFile
  extends Pick<RestCall, 'method' | 'segments' | 'params' | 'data'>, Omit<ReceivedFile, 'bytes' | 'header'> {
  /** Opens it where that is possible. */
  view?: boolean
}

/** Asks the server for a file, and saves or opens it. Rejects when the request fails. */
export async function fetchFile({ view, format, fileName, defaultName, ...call }: WantedFile): Promise<void> {
  const acceptsHtml = !format || /^html?$/i.test(format)
  const wanted: RestCall = { root: 'tulan', responseType: 'arraybuffer', acceptsHtml, ...call }
  const result = await myrest<ArrayBuffer | null>(wanted)
  if (!result.ok) throw new RestFailure(result.data, result.status, wanted)
  if (!result.data?.byteLength) return tellNothingFound()
  const bytes = new Uint8Array(result.data)
  const isObject = bytes[0] === '{'.charCodeAt(0)
  const failure: ServerFailure = isObject ? await new Response(bytes).json().catch(() => ({})) : {}
  if (tellFailure(failure)) throw new RestFailure(failure, 500, wanted)
  const { headers: header } = result.response ?? {}
  const file = resolveDownloadFileType({ format, fileName, defaultName, header, bytes })
  saveDownloadedFile({ ...file, bytes, view })
}
