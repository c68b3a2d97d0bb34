import type { EntityReference, TulanRecord } from '@/core/records/types'

/** What a record may say of the places and things that it is about. */
export interface AreaRecord extends TulanRecord {
  departmentRef?: EntityReference | null
  zoneRefs?: EntityReference[]
  locationRef?: EntityReference | null
  relatedMachineryRefs?: EntityReference[]
  chemicalProductRefs?: EntityReference[]
  operationReferences?: { operationRef?: EntityReference; operationStepRef?: EntityReference }[]
  relatedStandardRefs?: EntityReference[]
}
