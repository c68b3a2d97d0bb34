import { dateFormat } from '@/framework/formats'
import type { SubcontractorDocument } from './requiredDocuments'

/** The day on which a document was last decided on; the server has it as a text. */
export const decisionDate = ({ stateChangedDate }: Pick<SubcontractorDocument, 'stateChangedDate'>): string =>
  stateChangedDate ? dateFormat(new Date(stateChangedDate).getTime()) : ''
