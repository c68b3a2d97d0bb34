import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { StoredDocument } from '@/framework/documents/documents'

/** Something that was secured while an event was investigated. */
export interface Evidence extends TulanRecord {
  description?: string
  date?: number
  /** Sent as the whole record, and answered as a reference. */
  evidenceOwnerRef?: EntityReference | TulanRecord
  zoneRef?: EntityReference | null
  locationRef?: EntityReference | null
  /** Only on the page. */
  resources?: StoredDocument[]
}

export const evidenceClass = 'com.halvestor.tulan.model.incident.Evidence'
