import dayjs from 'dayjs'
import { dayHere } from '@/core/days'

export type AssessmentResult = 'MAYWORK' | 'RESTRICTED' | 'CHANGE_OF_DUTY' | 'CANNOTWORK'

export const assessmentResultTypes: AssessmentResult[] = [
  'MAYWORK',
  'RESTRICTED',
  'CHANGE_OF_DUTY',
  'CANNOTWORK',
]

/** A permit for one kind of work, as far as it bears on the result. */
export interface PermitDecision {
  dutyId?: string
  /** In the language of whoever gave it. */
  name?: string
  approvalStatus?: string
}

export const isAnyDenied = (permits: readonly PermitDecision[]): boolean =>
  permits.some(({ approvalStatus }) => approvalStatus === 'DENIED')

/** Who may not do some kind of work is not simply fit; a stricter result stays. */
export function resultWithPermits(
  result: AssessmentResult | undefined,
  permits: readonly PermitDecision[],
): AssessmentResult | undefined {
  const isMild = !result || result === 'MAYWORK'
  return isMild && isAnyDenied(permits) ? 'RESTRICTED' : result
}

/** What a visit lasts unless the user says otherwise. */
export const usualVisit = 10 * 60_000
/** Nobody stays in the health unit longer. */
const longestVisit = 24 * 60 * 60_000

/** Calendar days from the first to the last, both counted; 0 or less when the last comes first. */
export const calendarDays = (first: number, last: number): number =>
  // Noon is never an hour that a clock change skips or repeats.
  Math.round(
    dayjs(dayHere(last))
      .hour(12)
      .diff(dayjs(dayHere(first)).hour(12), 'day', true),
  ) + 1

interface Visit {
  startTime?: number
  endTime?: number
}

export const isDischargeBeforeAdmission = ({ startTime, endTime }: Visit): boolean =>
  !!startTime && !!endTime && endTime < startTime

/** As the form shows it: a visit that begins now has seconds, too. */
const minuteOf = (time: number | null | undefined) => Math.floor(Number(time) / 60_000) * 60_000

/** The discharge moves along: a visit that is entered later took no days. */
export function moveAdmission(visit: Visit, startTime: number | null | undefined): void {
  const length = minuteOf(visit.endTime) - minuteOf(visit.startTime ?? startTime)
  visit.startTime = startTime ?? undefined
  if (startTime) visit.endTime = startTime + (length > 0 && length < longestVisit ? length : usualVisit)
}
