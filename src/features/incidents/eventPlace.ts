import type { EntityReference, TulanRecord } from '@/core/records/types'

/** An incident, a near miss or a stop-work order. */
export interface PlacedEvent extends TulanRecord {
  zoneRef?: EntityReference | null
  zoneRefs?: EntityReference[]
  locationRef?: EntityReference | null
}

/** What a cost or a piece of evidence takes over from its event. */
export const placeOf = ({ ownerId, companyRef, zoneRef, zoneRefs, locationRef }: PlacedEvent) => ({
  ownerId,
  companyRef,
  zoneRef: zoneRef ?? zoneRefs?.[0],
  locationRef,
})

/** The form chooses several zones, of which the server also keeps the first as `zoneRef`. */
export function prepareZones(event: PlacedEvent): void {
  if (event.zoneRef && !event.zoneRefs?.length) event.zoneRefs = [event.zoneRef]
}

/** Before a save: `zoneRef` follows the chosen zones. */
export function tidyZones(event: PlacedEvent): void {
  if (event.zoneRefs) event.zoneRef = event.zoneRefs[0]
}
