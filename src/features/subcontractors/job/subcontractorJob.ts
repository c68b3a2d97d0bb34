import type { EntityReference } from '@/core/records/types'
import type { DetailRecord } from '@/framework/records/entityDetail'
import type { RequiredDocumentCategory } from '../documents/requiredDocuments'

export const subcontractorJobClass = 'com.halvestor.tulan.model.subcontractor.SubcontractorJob'

export type SubcontractorJobState =
  /** Nobody has said yet which documents are needed. */
  | 'AWAITING_FOR_JOB_DEFINITION'
  /** The firm is to hand them in. */
  | 'AWAITING_FOR_INITIAL_INPUT'
  | 'AWAITING_APPROVAL'
  | 'APPROVED'
  | 'REJECTED'
  | 'IN_PROGRESS'
  | 'COMPLETED'
  | 'CANCELED'
  | 'SUSPENDED'

/** A piece of work that a firm does at one of the tenant's companies. */
export interface SubcontractorJob extends DetailRecord {
  description?: string
  /** Given by the server with the first save. */
  jobState?: SubcontractorJobState
  subcontractorRef?: EntityReference
  startDate?: number
  dueDate?: number
  endDate?: number
  assigneeRefs?: EntityReference[]
  approvedByRef?: EntityReference
  tags?: EntityReference[]
  /** The remote training that its employees have to complete. */
  trainingSpecRef?: EntityReference | null
  relatedEmployeeRefs?: EntityReference[]
  relatedMachineryRefs?: EntityReference[]
  requiredDocumentCategories?: RequiredDocumentCategory[]
}

/** The whole job just after it was chosen; a stored record has only its reference. */
export interface ChosenJob extends Partial<EntityReference> {
  _class?: string
  subcontractorRef?: EntityReference
}

/** What decides which moves somebody may make. */
export interface JobRights {
  /** SUBCONTRACTOR_CREATE */
  creates: boolean
  /** SUBCONTRACTOR_DOCUMENT_APPROVEDENY */
  decides: boolean
}

export interface JobMove {
  toState: SubcontractorJobState
  buttonClass: 'btn-success' | 'btn-danger'
  isOpenTo(rights: JobRights): boolean
}

type Condition = JobMove['isOpenTo']
const creator: Condition = ({ creates }) => creates
const decider: Condition = ({ decides }) => decides
/** Everybody but those who only decide. */
const submitter: Condition = ({ creates, decides }) => creates || !decides
const creatorOnly: Condition = ({ creates, decides }) => creates && !decides

const forward = (toState: SubcontractorJobState, isOpenTo: Condition): JobMove => ({
  toState,
  buttonClass: 'btn-success',
  isOpenTo,
})
const stop = (toState: SubcontractorJobState, isOpenTo: Condition): JobMove => ({
  toState,
  buttonClass: 'btn-danger',
  isOpenTo,
})
const resume = [forward('IN_PROGRESS', creator), forward('AWAITING_APPROVAL', creatorOnly)]

/** The life of a job: where each state leads, and by whom. */
export const jobMoves: Readonly<Record<SubcontractorJobState, readonly JobMove[]>> = {
  AWAITING_FOR_JOB_DEFINITION: [forward('AWAITING_FOR_INITIAL_INPUT', creator)],
  AWAITING_FOR_INITIAL_INPUT: [forward('AWAITING_APPROVAL', submitter)],
  AWAITING_APPROVAL: [forward('APPROVED', decider), stop('REJECTED', decider)],
  APPROVED: [forward('IN_PROGRESS', creator)],
  REJECTED: [forward('AWAITING_APPROVAL', submitter)],
  IN_PROGRESS: [forward('COMPLETED', creator), stop('CANCELED', creator), stop('SUSPENDED', creator)],
  CANCELED: resume,
  SUSPENDED: resume,
  COMPLETED: [],
}

/** What somebody may do with a job in this state; the gate's staff only look. */
export const movesFrom = (
  state: SubcontractorJobState | undefined,
  rights: JobRights & { isSecurity: boolean },
): readonly JobMove[] =>
  state && !rights.isSecurity ? jobMoves[state].filter(({ isOpenTo }) => isOpenTo(rights)) : []
