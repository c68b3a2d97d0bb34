import { createReference } from '@/core/records/references'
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

/** Gives a record another company. Places and machines belong to one, so the old ones go. */
export function moveToCompany(record: AreaRecord, company: EntityReference | null | undefined): void {
  if (company?._id !== record.companyRef?._id)
    Object.assign(record, {
      departmentRef: undefined,
      zoneRefs: undefined,
      locationRef: undefined,
      relatedMachineryRefs: undefined,
    })
  record.companyRef = createReference(company, 'COMPANY') ?? undefined
  // The form of a new record has named the company here as well.
  if (record.companyRefs) record.companyRefs = record.companyRef && [record.companyRef]
}
