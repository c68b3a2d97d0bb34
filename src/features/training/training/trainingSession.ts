import type { CompanyRecord } from '@/core/companies/company'
import { createReference } from '@/core/records/references'
import type { EntityReference, TulanRecord } from '@/core/records/types'

/** A topic with minutes of its own; the ministry is told of these. */
export interface TrainingCategory {
  /** "<code of the spec>.<n>"; a number when a user has added it to a session. */
  _id: string | number
  _class?: string
  name?: string
  defaultDurationMins?: number
}

export interface CategoryDuration {
  categoryRef: TrainingCategory
  /** Minutes, as all durations below. */
  duration: number
}

/** How long one training of a session takes, and who gives it. */
export interface SpecDuration {
  duration: number
  categoryDurations: CategoryDuration[]
  durationChangedManually?: boolean
  nonmatchedDuration?: boolean
  assigneeRef?: EntityReference
  externalAssigneeInfo?: Record<string, OutsourcedInfo>
}

/** Of an outsourced trainer. */
export interface OutsourcedInfo {
  occupation?: string
  organizer?: string
}

/** What a session has to know of a training that is given in it. */
export interface SessionSpec extends TulanRecord {
  code?: string
  description?: string
  certificateDescription?: string
  attendeeScopeDescription?: string
  defaultTrainingCategories?: TrainingCategory[]
  minDurationInMinutesCalculator?: { _class?: string; fixedValueInMinutes?: number }
  remoteApplicable?: boolean
  /** It is no longer given after this moment. */
  obsoleteAfterDate?: number
  satisfyingTrainingSpecRef?: EntityReference
  relatedVideoResources?: EntityReference[]
}

/** One occurrence of training for employees of one or more companies. */
export interface TrainingSession extends TulanRecord {
  title?: string
  /** The subjects that are printed for it. */
  description?: string
  specRefs?: EntityReference[]
  /** By the id of the spec. */
  specDurations?: Record<string, SpecDuration>

  /** Start, end, and the date on the certificates. */
  dueDate?: number
  endDate?: number
  certificationDate?: number
  durationInMilliseconds?: number
  durationInMinutes?: number
  /** The end follows from start and duration. */
  autoCalculateTrainingDuration?: boolean

  trainingLocation?: string
  /** Away from the company's address. */
  offsite?: boolean
  /** "synchronous": live. */
  remoteTrainingInfo?: { remoteTraining?: boolean; synchronous?: boolean }
  /** Not the first training of those who attend. */
  forceRenewal?: boolean
  certificateDescription?: string
  attendeeScopeDescription?: string

  attendeeRefs?: EntityReference[]
  totalAttendee?: number
  result?: { successfulEmployeeRefs?: EntityReference[]; failedEmployeeRefs?: EntityReference[] }

  /** The trainers: users, employees or people from outside. */
  assigneeRefs?: EntityReference[]
  /** By the identity number of the trainer. */
  externalAssigneeInfo?: Record<string, OutsourcedInfo>
  supervisingUserRef?: EntityReference
  organizer?: string

  completed?: boolean
  ministerySendState?: string
}

const minute = 60_000

/** The least minutes that a training takes, if it says so. Long values are milliseconds. */
export function fixedMinutesOf({ minDurationInMinutesCalculator }: SessionSpec): number | undefined {
  const value = minDurationInMinutesCalculator?.fixedValueInMinutes
  if (!value) return undefined
  return value >= minute ? value / minute : value
}

/** Trainings that are defined by regulation have to be reported. */
export const sendStateFor = (specs: readonly SessionSpec[]): string =>
  specs.some(({ defaultTrainingCategories }) => defaultTrainingCategories?.length)
    ? 'NOT_SENT'
    : 'NOT_APPLICABLE'

export const specRefsOf = (specs: readonly SessionSpec[]): EntityReference[] =>
  specs.map((spec) => createReference(spec, 'TRAINING_SPEC'))

/** Also true when nobody has said yet when it ends. */
export const isEndDateInPast = ({ endDate }: TrainingSession, now: number): boolean =>
  !endDate || endDate < now

/** The place that a session at the company's own address has. */
export const locationAt = ({ name, address }: CompanyRecord): string | undefined =>
  address?.addressText && `${name} ${address.addressText}`

/** Some servers write dates as texts, the day first. */
export function timeOf(date: number | string | undefined): number | undefined {
  if (typeof date === 'number') return date
  const [, day, month, year] = /^(\d\d?)\/(\d\d?)\/(\d{4})$/.exec(date ?? '') ?? []
  const time = year ? new Date(+year, +month! - 1, +day!).getTime() : Date.parse(date ?? '')
  return Number.isNaN(time) ? undefined : time
}

export const isOnLaterDay = (date: number | undefined, now: number): boolean =>
  !!date && date > new Date(now).setHours(23, 59, 59, 999)
