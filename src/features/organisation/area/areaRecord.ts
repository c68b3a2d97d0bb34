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

/** Gives a record that companies share others. Its zones are those of the first; a location may be anybody's. */
export function shareWith(
  record: Pick<AreaRecord, 'companyRefs' | 'zoneRefs' | 'locationRef'> & { zoneRef?: EntityReference | null },
  companies: readonly EntityReference[] | null | undefined,
): void {
  const hasLeft = ({ _id }: EntityReference) => !companies?.some((company) => company._id === _id)
  const { companyRefs: before = [] } = record
  if (before.slice(0, 1).some(hasLeft)) Object.assign(record, { zoneRef: undefined, zoneRefs: undefined })
  if (before.some(hasLeft)) record.locationRef = undefined
  record.companyRefs = [...(companies ?? [])]
}
