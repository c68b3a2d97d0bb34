import type { EntityReference, TulanRecord } from '@/core/records/types'

export interface CommandRequest extends TulanRecord {
  /** "PENDING" until it is decided. */
  approvalState?: string
  requestReason?: string
  /** The record that it is about; requests filed by this client hold the whole record here. */
  contextEntityRef?: EntityReference & { _class?: string }
  approvalStrategy?: { _class?: string; approverRefs?: (EntityReference | null)[] }
  allowedActions?: ('MODIFY' | 'DELETE')[]
  /** What the approver has to supply. */
  completionSatisfactionRequirementStrategy?: { _class?: string }
  completionRequirementStrategy?: { _class?: string }
  photoRef?: EntityReference
  decisionDescription?: string
  /** Set by `injectAuthorizations`, and never sent. */
  canApprove?: boolean

  toValue?: EntityReference
  template?: TulanRecord & { description?: string }
  toManagingEntityRef?: EntityReference
  employeeRef?: EntityReference
  examDateToPreserve?: number
  fromCompanyRef?: EntityReference
  toCompanyRef?: EntityReference
}

/** What the names of all request classes begin with. */
export const commandPackage = 'com.halvestor.tulan.model.command.'

export const isRollback = ({ _class }: CommandRequest): boolean => !!_class?.includes('rollback')
export const isDecided = ({ approvalState }: CommandRequest): boolean =>
  !!approvalState && approvalState !== 'PENDING'
