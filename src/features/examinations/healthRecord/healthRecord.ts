import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { AssessmentResult } from './healthRules'

export const examinationPackage = 'com.halvestor.tulan.model.health.examination'

/** Missing until the first save. Only a completed record is printed, sent by e-mail or reported. */
export type HealthDataState = 'AWAITING_COMPLETION' | 'COMPLETED'

export interface Diagnosis {
  diagnosisRef?: EntityReference
  diagnosisSource?: string
}

/** What the records of the health unit have in common. */
export interface HealthRecord extends TulanRecord {
  state?: HealthDataState
  employeeRef?: EntityReference
  /** The responsible physician is the first. */
  assigneeRefs?: EntityReference[]
  /** Admission and discharge. */
  startTime?: number
  endTime?: number
  diagnosisList?: Diagnosis[]
  notes?: string
  /** Of an examination or an assessment: whether the employee may work. */
  result?: AssessmentResult
  /** What the ministry's system has said of it. */
  ministerySendState?: string
}

/** As records refer to it: by its own class, which the server may have shortened to ".PeriodicExamination". */
export function fullClass(name: string | undefined): string | undefined {
  return name?.startsWith('.') ? examinationPackage + name : name
}

/** The record's origins with one more, each named once. */
export const withOrigin = (
  { stemmingEntityRefs = [] }: Pick<TulanRecord, 'stemmingEntityRefs'>,
  origin: EntityReference,
): EntityReference[] =>
  stemmingEntityRefs.some(({ _id }) => _id === origin._id)
    ? stemmingEntityRefs
    : [...stemmingEntityRefs, origin]
