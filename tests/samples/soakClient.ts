import { page } from '@/core/page'
import { entityService } from '@/core/records/entityService'
import type { TulanRecord } from '@/core/records/types'
import { uploads } from '@/core/uploads/uploads'
import { fileToSend } from '@/framework/documents/newDocument'
import { storeChanges } from '@/framework/records/lifeCycle/newest'
import { discardWrites } from '@/offline/device/discard'
import { sendable } from '@/offline/device/queue'
import { startedOfflineService } from '@/offline/start'
import { unsent } from '@/offline/sync'

export interface SoakWrite {
  kind: 'create' | 'update' | 'photo'
  record: { _id: string; name: string; description: string; companyRef: { _id: string; type: string } }
  photo?: { findingId: string; bytes: number[] }
}

const address = 'non-conformity'
const read = (id: string) => entityService.findById(address, id, { showError: false }).catch(() => null)

/** The findings whose pages stay open in this tab, as these show them. */
const shown = new Map<string, TulanRecord>()
const otherTab = new BroadcastChannel('soak')
otherTab.addEventListener('message', ({ data }) => shown.delete(data as string))

export const isOpen = (id: string): boolean => shown.has(id)

/** What the device doesn't hold can't be opened without a connection. */
export const canOpen = async (id: string): Promise<boolean> => isOpen(id) || !!(await read(id))

async function saveFinding(kind: 'create' | 'update', record: SoakWrite['record']): Promise<boolean> {
  const before = kind === 'update' ? (shown.get(record._id) ?? (await read(record._id))) : undefined
  if (before === null) return false
  const edited = { ...record, ...before, description: record.description }
  // Forms mark what they send, also where it was laid over a newer copy.
  const send = (sent: TulanRecord) => entityService[kind](address, { ...sent, _offlineEnabled: true })
  const saving = before ? storeChanges(address, before, edited, send) : send(edited)
  const saved = await saving.catch(() => undefined)
  if (!saved) return false
  shown.set(record._id, { ...edited, ...saved })
  // eslint-disable-next-line unicorn/require-post-message-target-origin
  otherTab.postMessage(record._id)
  return true
}

/** Saves as a form does; false when the user is told that it failed. */
export async function save({ kind, record, photo }: SoakWrite): Promise<boolean> {
  if (kind !== 'photo') return saveFinding(kind, record)
  const { companyRef, ...details } = record
  const file = new File([new Uint8Array(photo!.bytes)], `${record.name}.png`, { type: 'image/png' })
  const place = { entityRefs: [{ _id: photo!.findingId, type: 'NCR' }], companyRef, _offlineEnabled: true }
  const [upload] = await uploads.start([fileToSend(file, details, place)])
  uploads.cancel(upload!)
  return upload!.state === 'stored'
}

export const userId = (): string | undefined => page.user?._id

export const countUnsent = async () => (await startedOfflineService())!.countUnsent()

/** For whoever gives up waiting. */
export const describeUnsent = (): string[] =>
  unsent.value.map(({ method, url, problem, mayBeStored, triedAt, unclearSince, heldBy }) =>
    JSON.stringify({ method, url, problem, mayBeStored, triedAt, unclearSince, heldBy }),
  )

/** Starts the runs of worker and page at once, without the waits between a return and its confirmation. */
export async function hurry(): Promise<void> {
  navigator.serviceWorker.controller?.postMessage({ type: 'TRIGGER_SYNC' }, [])
  void (await startedOfflineService())!.replayOfflineQueue()
}

/** The ids of what could not be sent and waits for the user, who discards it; undefined while more is to be sent. */
export async function discardSetAside(): Promise<string[] | undefined> {
  await (await startedOfflineService())!.replayOfflineQueue()
  if (sendable(unsent.value).length) return undefined
  const setAside = unsent.value.filter(({ problem }) => problem)
  if (setAside.length) await discardWrites(setAside)
  return setAside.map(({ data, entityId }) => (data as { _id?: string })._id ?? entityId)
}
