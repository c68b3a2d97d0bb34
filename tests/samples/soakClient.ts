import { page } from '@/core/page'
import { entityService } from '@/core/records/entityService'
import { myupload } from '@/core/uploads/myupload'
import { fileToSend } from '@/framework/documents/newDocument'
import { startedOfflineService } from '@/offline/start'

export interface SoakWrite {
  kind: 'create' | 'update' | 'photo'
  record: { _id: string; name: string; description: string; companyRef: { _id: string; type: string } }
  photo?: { findingId: string; bytes: number[] }
}

const address = 'non-conformity'
const read = (id: string) => entityService.findById(address, id, { showError: false }).catch(() => null)

/** What the device doesn't hold can't be opened without a connection. */
export const canOpen = async (id: string): Promise<boolean> => !!(await read(id))

async function saveFinding(kind: 'create' | 'update', record: SoakWrite['record']): Promise<boolean> {
  const newest = kind === 'update' && (await read(record._id))
  if (kind === 'update' && !newest) return false
  const edited = newest ? { ...newest, description: record.description } : record
  return entityService[kind](address, { ...edited, _offlineEnabled: true }).then(Boolean, () => false)
}

/** Saves as a form does; false when the user is told that it failed. */
export async function save({ kind, record, photo }: SoakWrite): Promise<boolean> {
  if (kind !== 'photo') return saveFinding(kind, record)
  const { companyRef, ...details } = record
  const file = new File([new Uint8Array(photo!.bytes)], `${record.name}.png`, { type: 'image/png' })
  const place = { entityRefs: [{ _id: photo!.findingId, type: 'NCR' }], companyRef, _offlineEnabled: true }
  return (await myupload(fileToSend(file, details, place))).ok
}

export const userId = (): string | undefined => page.user?._id

export const countUnsent = async () => (await startedOfflineService())!.countUnsent()

/** Starts the runs of worker and page at once, without the waits between a return and its confirmation. */
export async function hurry(): Promise<void> {
  navigator.serviceWorker.controller?.postMessage({ type: 'TRIGGER_SYNC' }, [])
  void (await startedOfflineService())!.replayOfflineQueue()
}
