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
