import type { EntityReference, TulanRecord } from '@/core/records/types'

/** How far the report of a record to the ministry has come; the server sets it. */
export type MinisterySendState =
  | 'NOT_SENT'
  | 'NOT_APPLICABLE'
  | 'COULD_NOT_REACH_MINISTERY_SERVER'
  | 'STEP1_INPROGRESS'
  | 'STEP1_SUCCESSFUL'
  | 'STEP1_PARTIAL'
  | 'STEP1_ERROR'
  | 'STEP2_INPROGRESS'
  | 'STEP2_SUCCESSFUL'
  | 'STEP2_PARTIAL'
  | 'STEP2_ERROR'
  | 'SENT_SUCCESSFUL'
  | 'SENT_ERROR'
  | 'SENT_PARTIALLY'

export interface ReportedRecord extends TulanRecord {
  type?: string
  ministerySendState?: string
}

export interface SubmissionError {
  message: string
  /** The submitted record that it is about. */
  rootEntityRef?: EntityReference
  relatedEntity?: EntityReference
}

/** One request to the ministry, and its answer. */
export interface RequestResponseBucket {
  state?: MinisterySendState
  step1Response?: { origin?: string; errors?: SubmissionError[] }
}

export interface SignedDocument {
  requestResponseBuckets?: RequestResponseBucket[]
}

/** One submission of one or more records. */
export interface IbysTransaction extends TulanRecord {
  transactionState?: MinisterySendState
  failed?: boolean
  lastErrorMessageIfFailed?: string
  relatedTrainingSessions?: EntityReference[]
  relatedEntities?: EntityReference[]
  signedDocumentAndBucketsList?: SignedDocument[]
}

export type SignatureType = 'VELSIGN' | 'TURKCELL' | 'DUMMY'
/** All but the first are for tests, with the signature DUMMY. */
export type SubmissionTarget =
  | 'ACTUAL'
  | 'APPROVAL_DUMMY'
  | 'WITHOUT_SIGNATURE'
  | 'REJECTION_DUMMY'
  | 'INPROGRESS_DUMMY'

const done: readonly string[] = ['SENT_SUCCESSFUL', 'STEP1_SUCCESSFUL', 'STEP2_SUCCESSFUL', 'NOT_APPLICABLE']
export const canBeReported = ({ ministerySendState = '' }: ReportedRecord): boolean =>
  !done.includes(ministerySendState)

const bucketsOf = ({ signedDocumentAndBucketsList = [] }: IbysTransaction) =>
  signedDocumentAndBucketsList.flatMap(({ requestResponseBuckets = [] }) => requestResponseBuckets)

export const errorsOf = (transaction: IbysTransaction): SubmissionError[] =>
  bucketsOf(transaction).flatMap(({ step1Response }) => step1Response?.errors ?? [])

const ownOrigins: readonly string[] = ['ClientPreliminary', 'ClientValidation']
/** Found before the ministry was asked: whoever sends can mend them. */
export const hasOwnErrors = (transaction: IbysTransaction): boolean =>
  !!transaction.failed &&
  bucketsOf(transaction).some(({ step1Response }) => ownOrigins.includes(step1Response?.origin ?? ''))

export const mustExplain = (transaction: IbysTransaction): boolean =>
  ['COULD_NOT_REACH_MINISTERY_SERVER', 'STEP1_ERROR', 'STEP1_PARTIAL'].includes(
    transaction.transactionState ?? '',
  ) && !!transaction.signedDocumentAndBucketsList?.length

declare module '@/ui/events' {
  interface AppEvents {
    /**
     * A submission to the ministry was answered: what is shown of its records may be old. Pages add the promise
     * that they have read theirs again.
     */
    ibysSendCompleted: Promise<unknown>[]
  }
}
