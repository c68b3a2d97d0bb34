import { seal, sealBytes, unseal, unsealBytes } from '@/core/crypto/deviceSeal'
import { isAboutHealth, isRecord } from '@/core/http/calls'
import type { OfflineRequestRecord, Upload } from './database'
import type { Fields } from './requests'

const name = 'sealedHealthData'

const sealedJson = async (data: unknown): Promise<Fields> => ({ [name]: await seal(JSON.stringify(data)) })

/** What the device keeps of a call's data: sealed, when they are about somebody's health. */
export const sealedData = async (url: string, data: unknown): Promise<unknown> =>
  isAboutHealth(url) && data !== undefined ? sealedJson(data) : data

/** Rejects for data that this device can no longer read. */
export const openedData = async (data: unknown): Promise<unknown> =>
  isRecord(data) && typeof data[name] === 'string' ? JSON.parse(await unseal(data[name])) : data

const sealFile = async (file: Blob): Promise<Blob> =>
  new Blob([await sealBytes(await file.arrayBuffer())], { type: file.type })

const sealedFiles = new WeakMap<Blob, Promise<Blob>>()

/** No address tells what a photo or file shows, so all of them are sealed: once, and best before they are needed. */
export function sealedFile(file: Blob): Promise<Blob> {
  const sealed = sealedFiles.get(file) ?? sealFile(file)
  sealedFiles.set(file, sealed)
  sealed.catch(() => sealedFiles.delete(file))
  return sealed
}

/** Rejects for a file that this device didn't seal. */
export const unsealedFile = async (file: Blob): Promise<Blob> =>
  new Blob([await unsealBytes(new Uint8Array(await file.arrayBuffer()))], { type: file.type })

type Kept = Pick<OfflineRequestRecord, 'url' | 'data' | 'before' | 'upload'>

/** A write as the queue keeps it. */
export async function sealedWrite<Write extends Kept>(write: Write): Promise<Write> {
  const { url, data, before, upload } = write
  if (!upload)
    return {
      ...write,
      data: await sealedData(url, data),
      ...(before && { before: await sealedData(url, before) }),
    }
  const { fields, fileName, file } = upload
  return {
    ...write,
    data: await sealedJson(data),
    upload: {
      ...upload,
      fileName: '',
      fields: await sealedJson({ fields, fileName }),
      file: await sealedFile(file),
      size: file.size,
    },
  }
}

/** The file itself stays sealed until somebody wants it. */
export async function openedWrite<Write extends Kept>(write: Write): Promise<Write> {
  const { data, before, upload } = write
  const isSealed = upload?.size !== undefined
  return {
    ...write,
    data: await openedData(data),
    ...(before && { before: await openedData(before) }),
    ...(isSealed && { upload: { ...upload, ...((await openedData(upload.fields)) as Fields) } }),
  }
}

/** Files that were queued by an earlier release are not sealed. */
export const openedFile = async ({ file, size }: Upload): Promise<Blob> =>
  size === undefined ? file : unsealedFile(file)
