import { queuedRecord } from '../device/patching'
import { unsent } from '../sync'

/** New records of some types that are still on this device, the last one first. */
export const unsentRecords = <Kind>(addresses: readonly string[]): Kind[] =>
  unsent.value
    .filter(({ method, entityPath }) => method === 'POST' && addresses.includes(entityPath ?? ''))
    .map((write) => queuedRecord(write) as Kind)
    .toReversed()
