import type { EntityReference } from '@/core/records/types'
import type { MachineryType } from '@/features/inspections'
import { clock } from '@/ui/clock'
import type { RequiredDocumentCategory, SubcontractorDocumentState } from '../documents/requiredDocuments'
import type { SubcontractorJobState } from '../job/subcontractorJob'
import { isProhibited } from '../prohibition/prohibition'

/** Somebody, or a machine, on one current job, as the gate sees them. */
export interface SubcontractorSecurityEntry {
  entity: EntityReference & {
    cellPhone?: string
    /** Gets messages by SMS. */
    phoneApplicable?: boolean
    machineryTypeRef?: MachineryType
    model?: string
    capacity?: string
    dateOfManufacture?: number
  }
  /** Of all documents that the job requires of them. */
  finalState: SubcontractorDocumentState
  /** The remote training for the job, if it has one. */
  training?: { completed?: boolean }
  subcontractorJobState: SubcontractorJobState
  subcontractorRef: EntityReference
  subcontractorJobRef: EntityReference
  subcontractorJobStartDate?: number
  subcontractorJobEndDate?: number
  /** What the server decided. */
  canEnter: boolean
}

/** Why the documents of an entry are in the state that they are in. */
export interface SubcontractorEntityDocumentStateDto {
  finalState: SubcontractorDocumentState
  approvalStatesMap?: Partial<Record<SubcontractorDocumentState, RequiredDocumentCategory[]>>
}

export type GateLevel = 'error' | 'info' | 'success'

/** Documents and training are in order. */
export const isSuccess = ({ finalState, training }: SubcontractorSecurityEntry): boolean =>
  finalState === 'APPROVED' && (!training || training.completed === true)

/** The job of the entry begins later. */
export const isUpcoming = ({ subcontractorJobStartDate: start }: SubcontractorSecurityEntry): boolean =>
  !!start && start > clock.now()

/** Keys of the texts that together say why somebody is kept out; none when only the server knows. */
export function refusalOf(
  entry: SubcontractorSecurityEntry,
  { state }: { state?: string },
  firm: { state?: string } = {},
): string[] {
  const { finalState, subcontractorJobState: jobState } = entry
  const banned = 'FORMS.PROHIBITION_STATE.STATES.PROHIBITED'
  if (isProhibited({ state })) return [banned]
  if (isProhibited(firm)) return ['SUBCONTRACTOR.NAME', banned]
  if (finalState !== 'APPROVED')
    return ['SUB_EMPLOYEE_DOCUMENT.STATE_OF', `SUBCONTRACTOR.DOCUMENT_APPROVAL_STATE.STATES.${finalState}`]
  if (!isSuccess(entry)) return ['VIDEORESOURCE.TRAINING_STATUS.MISSING']
  if (jobState !== 'IN_PROGRESS') return [`SUBCONTRACTOR.JOB_STATES.${jobState}`]
  return isUpcoming(entry) ? ['SUBCONTRACTOR_JOB.UPCOMING_JOB'] : []
}

const notBegun: SubcontractorJobState[] = ['AWAITING_APPROVAL', 'APPROVED']

/** How an entry stands out; who may enter is the server's `canEnter`. */
export function levelOf(entry: SubcontractorSecurityEntry): GateLevel {
  const { subcontractorJobState: state } = entry
  if (!isSuccess(entry) || state === 'AWAITING_FOR_JOB_DEFINITION') return 'error'
  return notBegun.includes(state) ? 'info' : 'success'
}
