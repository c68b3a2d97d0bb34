import type { EntityReference, TulanRecord } from '@/core/records/types'

/** A reward or a punishment of an employee, or the fine of a subcontractor. */
export interface Incentive extends TulanRecord {
  incentiveType?: 'REWARD' | 'PUNISHMENT'
  /** What it is worth, in words. */
  result?: string
  description?: string
  occuranceDate?: number
  employeeRef?: Partial<EntityReference>
  departmentRef?: EntityReference
  /** A fine; it has a firm in place of company and employee. */
  subcontractorRelated?: boolean
  subcontractorRef?: EntityReference
  /** The job of the firm that the fine is about. */
  subcontractorJobRef?: EntityReference
}

export const incentiveClass = 'com.halvestor.tulan.model.incentive.Incentive'
