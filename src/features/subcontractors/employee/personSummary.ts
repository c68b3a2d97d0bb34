import type { EntityReference, TulanRecord } from '@/core/records/types'

/** What the card of a person shows, whether they work for a subcontractor or not. */
export interface PersonSummary extends TulanRecord {
  gender?: 'MALE' | 'FEMALE'
  occupation?: string
  occupationCode?: { _id?: string; name?: string }
  subcontractorRef?: EntityReference
  state?: string
  internalOrPassportNumber?: string
  photoExists?: boolean
  /** Address of the photo; never sent with the record. */
  imageSource?: string
}
