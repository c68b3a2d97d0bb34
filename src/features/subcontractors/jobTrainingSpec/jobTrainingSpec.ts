import type { EntityReference } from '@/core/records/types'
import type { QuizOwner } from '@/features/training-content'
import type { DetailRecord } from '@/framework/records/entityDetail'

/** What a subcontractor's employees have to watch, and the quiz to pass, before they start on a job. */
export interface SubcontractorJobTrainingSpec extends DetailRecord, QuizOwner {
  ownerId?: string
  relatedVideoResources?: EntityReference[]
}
