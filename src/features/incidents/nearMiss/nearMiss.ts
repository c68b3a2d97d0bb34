import type { EntityReference } from '@/core/records/types'
import type { RiskScoring } from '@/features/risk'
import type { ChosenJob } from '@/features/subcontractors'
import type { DetailRecord } from '@/framework/records/entityDetail'
import type { PlacedEvent } from '../eventPlace'
import type { RootCauseOwner } from '../rootCause/rootCause'

/** An event that could have hurt somebody, and didn't. */
export interface NearMiss extends DetailRecord, PlacedEvent, RootCauseOwner {
  type?: string
  description?: string
  date?: number
  departmentRef?: EntityReference | null
  affectedPersonType?: string
  predefinedPerson?: EntityReference | null
  relatedSubcontractorJob?: ChosenJob | null
  /** A firm that is named without a job. */
  subcontractorRef?: EntityReference
  riskScoring?: RiskScoring
  channel?: string
  _offlineEnabled?: boolean
}

export const nearMissClass = 'com.halvestor.tulan.model.nearmiss.NearMiss'
