import { dayOf } from '@/core/days'
import type { SessionSpec, TrainingSession } from '../training/trainingSession'
import { calendarService, type WorkingHours } from './calendarService'
import {
  allocateSessionTotal,
  allocateSpecTotal,
  ensureSpecDuration,
  minutesFromMilliseconds,
  sumCategoriesIntoSpec,
  sumSpecDurationsMinutes,
  writeSessionDurationFromMinutes,
} from './durations'

/** The day without its hour: a late evening could be read as the next day. */
export function certifiedOn({ endDate, dueDate }: TrainingSession): number | undefined {
  const end = endDate ?? dueDate
  return end && dayOf(end)
}

/** What the user has changed; everything else follows it. */
export type RecalculateTrigger =
  | 'SESSION_TOTAL'
  | 'SESSION_PRESET'
  | 'SPEC_DURATION'
  | 'CATEGORY_DURATION'
  | 'CUSTOM_CATEGORY'
  | 'END_DATE'
  | 'DUE_DATE'
  | 'AUTO_CALC_TOGGLED'
  /** Trainings and minutes came from another session. */
  | 'TEMPLATE_APPLY'

export interface DurationForm {
  readonly session: TrainingSession
  readonly specs: readonly SessionSpec[]
  readonly isNew: boolean
  /** Those of this form: an early start moves them. */
  readonly workingHours: WorkingHours
}

export interface Change {
  /** The chosen total. */
  minutes?: number
  spec?: SessionSpec
}

/** Shorter sessions end when their users say. */
const shortest = 60

function refreshMinutes(session: TrainingSession): number {
  return (session.durationInMinutes = minutesFromMilliseconds(session.durationInMilliseconds))
}

function deriveEndFromDueAndDuration({ session, workingHours }: DurationForm): void {
  if (!session.autoCalculateTrainingDuration || !session.dueDate) return
  const minutes = refreshMinutes(session)
  if (minutes < shortest) return
  session.endDate =
    calendarService.calculateEndDateWithWorkingHours(session.dueDate, minutes, workingHours) ??
    session.endDate
}

/** The working time between start and end is the new total. */
function deriveDurationFromDueAndEnd({ session, specs, workingHours }: DurationForm): void {
  const { dueDate, endDate, durationInMinutes } = session
  const minutes = calendarService.calculateWorkingMinutesBetweenDates(dueDate, endDate, workingHours)
  if (!minutes || minutes === durationInMinutes) return
  if (minutes < shortest)
    session.endDate = calendarService.calculateEndDateWithWorkingHours(dueDate, shortest, workingHours)
  writeSessionDurationFromMinutes(session, Math.max(shortest, minutes))
  allocateSessionTotal(session, specs)
}

function followStart(form: DurationForm): void {
  const { session, workingHours, isNew } = form
  const { dueDate } = session
  if (!dueDate) return
  calendarService.adjustWorkingHoursWindowForEarlyStart(workingHours, dueDate)
  if (!session.autoCalculateTrainingDuration) {
    if (isNew) session.endDate ??= dueDate
    return
  }
  deriveEndFromDueAndDuration(form)
  // The end of a short session doesn't follow its start, but it can't be before it either.
  if (session.endDate && session.endDate <= dueDate)
    session.endDate = calendarService.getMinEndDateTimestamp(dueDate, shortest, workingHours)
}

/** The parts of the session say how long it takes. */
function sumSpecsIntoSession(session: TrainingSession): number | undefined {
  const sum = sumSpecDurationsMinutes(session)
  const hasChanged = sum !== session.durationInMinutes
  writeSessionDurationFromMinutes(session, sum)
  return hasChanged ? sum : undefined
}

/**
 * Brings a session's total, the minutes of its trainings and topics, and its dates in line with what the user
 * has just changed. Answers with the new total if the user should be told of it.
 *
 * @example const total = recalculate(form, 'SPEC_DURATION', { spec })
 */
export function recalculate(
  form: DurationForm,
  trigger: RecalculateTrigger,
  { minutes, spec }: Change = {},
): number | undefined {
  const { session } = form
  const entry = spec && ensureSpecDuration(session, spec._id!)
  let newTotal: number | undefined

  switch (trigger) {
    case 'SESSION_TOTAL':
    case 'SESSION_PRESET':
      writeSessionDurationFromMinutes(session, minutes ?? session.durationInMinutes)
      allocateSessionTotal(session, form.specs)
      break
    case 'SPEC_DURATION':
      if (spec) allocateSpecTotal(session, spec, entry?.duration ?? 0)
      newTotal = sumSpecsIntoSession(session)
      break
    case 'CUSTOM_CATEGORY':
      if (spec) allocateSpecTotal(session, spec, entry?.duration ?? 0)
      sumSpecsIntoSession(session)
      break
    case 'CATEGORY_DURATION':
      if (entry) {
        entry.durationChangedManually = true
        sumCategoriesIntoSpec(entry)
      }
      newTotal = sumSpecsIntoSession(session)
      break
    case 'END_DATE':
      deriveDurationFromDueAndEnd(form)
      break
    case 'DUE_DATE':
      followStart(form)
      break
    case 'AUTO_CALC_TOGGLED':
      if (!session.autoCalculateTrainingDuration) return undefined
      break
    case 'TEMPLATE_APPLY':
      refreshMinutes(session)
  }
  if (trigger !== 'END_DATE' && trigger !== 'DUE_DATE') deriveEndFromDueAndDuration(form)
  session.certificationDate = certifiedOn(session)
  return newTotal
}
