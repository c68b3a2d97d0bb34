import type { TulanRecord } from '@/core/records/types'
import type { RequiredDocumentCategory } from '../requiredDocuments'

/** A requirement before anybody has handed in anything for it. */
export type TemplateEntry = Pick<RequiredDocumentCategory, 'requiredDocumentScope'> &
  Partial<Pick<RequiredDocumentCategory, 'category' | 'subCategory' | 'description'>>

/** The documents that jobs of one kind usually require. */
export interface CustomSubcontractorJobDocumentsTemplate extends TulanRecord {
  requiredDocumentCategories?: TemplateEntry[]
}

export const newEntry = (): TemplateEntry => ({ requiredDocumentScope: 'PER_JOB' })
