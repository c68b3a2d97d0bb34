import type { EntityReference, TulanRecord } from '@/core/records/types'

/** Who needs a training, in one company or in several together. */
export interface TrainingReportItem {
  specRef: EntityReference
  requiredEmployeeCount?: number
  trainedEmployeeCount?: number
  missingEmployeeCount?: number
  plannedSessionCount?: number
  completedSessionCount?: number
}

/** The server works it out in the background: without items it isn't ready yet. */
export interface CompanyTrainingReport extends TulanRecord {
  reportItems?: TrainingReportItem[]
}
