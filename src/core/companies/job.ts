import type { EntityReference, JobContractScope, ReferenceItem, TulanRecord } from '@/core/records/types'

/** A professional in a job. */
export interface JobAssignment {
  userRef?: EntityReference
  /** The role in which the user serves the job, such as "SAFETY_SPECIALIST". */
  managingRole?: string
  managingRoleName?: string
  /** Missing or not approved until the user has accepted the assignment. */
  approvalInfo?: { approved?: boolean; approvalDate?: number; approvedBy?: EntityReference | '' }
  /** Whom to turn to first. */
  defaultAssignment?: boolean
  jobOwningEntityRef?: EntityReference
  /** The job itself, where a table lists assignments. */
  relatedJob?: Job
}

/** What is done for companies, and how; an element of the reference list of the same name. */
export interface JobContract extends Partial<ReferenceItem> {
  contractScopeRef?: { _id: JobContractScope['_id'] }
  _class?: string
  order?: number
  /** Is no longer offered. */
  obsolete?: boolean
  primary?: boolean
  /** The workflow that it follows. */
  processDefinitionId?: string
}

/** What professionals do for a company, a department or a zone under a service contract. */
export interface Job extends TulanRecord {
  jobOwningEntity?: EntityReference
  eventContractRef?: EntityReference
  jobContract?: JobContract
  /** In the server's order: the first one takes over when the default assignment goes. */
  jobAssignments?: JobAssignment[]
  defaultAssignment?: JobAssignment
  durationScope?: { _class: '.TimeFramed' | '.NonTimeFramed'; startDate: number; endDate?: number }
  jobAccountabilityScope?: {
    _class?: string
    contractAmount?: { amount?: number }
    indentureRef?: EntityReference
  }
  /** By role id. */
  requiredVisits?: Record<string, { role: string; monthlyRequiredMinutes: number }>
  properties?: { visitOverrideInMins?: number | string; processInstanceId?: string }
}

/** Whose jobs are wanted. */
export interface JobQuery {
  jobOwningEntityIds: string[]
  includeChildDepartmentsForCompany?: boolean
  includeChildZonesForCompany?: boolean
  includeChildDepartmentsForHierarchicalEntity?: boolean
  includeChildZonesForHierarchicalEntity?: boolean
}

/** Exactly the user of one assignment is the default one. */
export function selectAsDefaultAssignment(chosen: JobAssignment, assignments: JobAssignment[]): void {
  for (const assignment of assignments)
    assignment.defaultAssignment = assignment.userRef?._id === chosen.userRef?._id
}
