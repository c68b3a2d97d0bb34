import type { Job } from '@/core/companies/job'
import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { PlannedItem } from '@/framework/planning/planningTableService'

export const monitorableClass = 'com.halvestor.tulan.model.monitoring.Monitorable'
export const planItemClass = 'com.halvestor.tulan.model.monitoring.MonitoringPlanItem'

export const monitoringKinds = ['COMMITEE', 'FIELDINSPECTION', 'MEASUREMENT', 'MAINTENANCE'] as const

/** One date of a recurring check. */
export interface MonitoringPlanItem extends PlannedItem {
  _id?: string
  _class?: string
  /** What was found, once it is completed. */
  description?: string
}

/** A check that comes again and again; the server makes its dates from the schedule and the period. */
export interface Monitorable extends TulanRecord {
  description?: string
  relatedConcept?: string
  /** The job whose plan holds it. */
  jobId?: string
  relatedJob?: Job
  /** A user or a department; the first one counts. */
  assigneeRefs?: EntityReference[]
  userRef?: EntityReference
  cronExpression?: string
  fromDate?: number | null
  untilDate?: number | null
  monitoringPlanItems?: MonitoringPlanItem[]
}
