import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { SubcontractorDocument } from '../documents/requiredDocuments'

/** A document of a job, with whose it is. */
export interface SubcontractorDocumentDTO
  extends TulanRecord, Omit<SubcontractorDocument, '_class' | 'creationDate'> {
  subcontractorRef?: EntityReference
  categoryId?: string
  subCategory?: string
}
