import type { OfflineRequestRecord } from './database'
import { withDatabase } from './database'
import { sealedWrite } from './healthSeal'
import { replaceHold } from './holds'
import { newRecord, withStatesBefore } from './newRecord'
import { queuedRecord } from './patching'
import { announce, type Write } from './queue'
import type { Fields } from './requests'

/** Keeps a write for later and answers in the server's place. Rejects unless the device has stored it. */
export async function enqueueOfflineRequest(
  write: Write,
  account: string,
  { mayBeStored }: { mayBeStored: boolean },
): Promise<Fields> {
  const made = newRecord(write, account)
  const record = { ...(await withStatesBefore(made)), mayBeStored } as OfflineRequestRecord
  // Sealing copies a chosen file, which only points to one on the disk that the camera may remove.
  const kept = await sealedWrite(record)
  await replaceHold(record, (id) =>
    withDatabase(async (database) => {
      const { store, done } = database.transaction('requests', 'readwrite', { durability: 'strict' })
      await Promise.all([id === undefined ? store.add(kept) : store.put({ ...kept, id }), done])
    }),
  )
  announce()
  return { ...queuedRecord(record), ...(write.method === 'DELETE' && { removed: true }) }
}
