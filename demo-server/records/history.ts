import { newRecordId } from './recordIds.ts'
import { type Records, referenceTo } from './records.ts'
import type { Store, StoredRecord } from './store.ts'

/** Enters a new state in a record's history; the state that it had already is no change. */
export function noteState(store: Store, records: Records, before: StoredRecord, state: unknown): void {
  if (before.state === state) return
  store.put('entity-history', {
    _id: newRecordId(),
    _class: 'com.halvestor.tulan.model.history.StateHistory',
    ownerId: before.ownerId,
    entityRef: { type: before._class, _id: before._id, name: before.name },
    fromValue: before.state,
    toValue: state,
    creationDate: Date.now(),
    createdByRef: referenceTo(records.user),
  })
}
