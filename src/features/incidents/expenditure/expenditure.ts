import type { EntityReference, ReferenceItem, TulanRecord } from '@/core/records/types'

/** What an incident or a near miss has cost. */
export interface Expenditure extends TulanRecord {
  date?: number
  categoryRef?: ReferenceItem
  amount?: number
  /** Sent as the whole record, and answered as a reference. */
  relatedEntityRef?: EntityReference | TulanRecord
  zoneRef?: EntityReference | null
  zoneRefs?: EntityReference[]
  locationRef?: EntityReference | null
}

export const expenditureClass = 'com.halvestor.tulan.model.expenditure.Expenditure'
