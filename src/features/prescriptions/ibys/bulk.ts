import dayjs from 'dayjs'
import type { SessionUser } from '@/core/session/sessionUser'
import type { TenantUser } from '@/core/tenants/managingEntity'
import type { EntityQuery, EntityReference } from '@/core/records/types'
import { clock } from '@/ui/clock'
import type { MinisterySendState } from './ibys'
import type { SubmissionContext } from './ibysService'

/** Which records are reported together. */
export interface BulkQuery extends EntityQuery {
  ministerySendStates?: string[]
  companyIds: string[]
  companyRef?: EntityReference | null
  /** Of health records. */
  classes?: string[]
  stateIn: string[]
  creationDateFrom?: number
  creationDateTo?: number
  assigneeIds: string[]
}

export const entityClasses: Record<SubmissionContext, string> = {
  EXAMINATION: 'com.halvestor.tulan.model.integration.IbysExaminationRelatedEntity',
  TRAINING: 'com.halvestor.tulan.model.training.TrainingSession',
}

export const reportableClasses = [
  'AdmittanceExamination',
  'PeriodicExamination',
  'ReturnToWorkAssessment',
  'JobTransferExamination',
].map((name) => `com.halvestor.tulan.model.health.examination.${name}`)

/** In which a record can be sent, or sent again. */
export const sendableStates: MinisterySendState[] = [
  'COULD_NOT_REACH_MINISTERY_SERVER',
  'STEP1_ERROR',
  'NOT_SENT',
]

/** What the user has completed in the last months and not reported. */
export const newBulkQuery = ({ _id }: Pick<SessionUser, '_id'>): BulkQuery => ({
  ministerySendStates: ['NOT_SENT'],
  companyIds: [],
  classes: [],
  stateIn: ['COMPLETED'],
  creationDateFrom: dayjs(clock.now()).subtract(6, 'month').valueOf(),
  creationDateTo: dayjs(clock.now()).add(1, 'day').valueOf(),
  assigneeIds: _id ? [_id] : [],
})

type Seeker = Pick<SessionUser, '_id' | 'managingEntities'>

/** Who may have made the records: physicians, or whoever holds trainings; and the user, whose records come first. */
export const peopleFor = (context: SubmissionContext, user: Seeker): TenantUser[] =>
  (user.managingEntities[0]?.allUsers ?? []).filter(
    ({ _id, managingRoles = [] }) =>
      context === 'TRAINING' ||
      _id === user._id ||
      managingRoles.some((role) => role.toLowerCase().includes('doctor')),
  )
