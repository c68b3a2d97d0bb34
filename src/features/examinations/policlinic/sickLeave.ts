import dayjs from 'dayjs'
import type { EntityReference } from '@/core/records/types'
import type { Examination } from '../examination/examination'
import { examinationPackage, type HealthRecord } from '../healthRecord/healthRecord'
import { calendarDays } from '../healthRecord/healthRules'

export const sickLeaveClass = `${examinationPackage}.report.ExaminationReport`

/** The short sick leave that a workplace physician may give on a walk-in examination. */
export interface SickLeave extends HealthRecord {
  type?: string
  beginDate?: number
  endDate?: number
  workStartDate?: number
  durationDay?: number
  durationInDays?: number
  decision?: string
  examinationReportContext?: string
  relatedAbstractExaminationRef?: EntityReference
  givenOrganization?: string
  doctorName?: string
  doctorId?: string
  external?: boolean
}

export const sickLeaveDecisions = ['MAYWORK', 'NEEDS_CHECKING']

/** The day of the examination and the next one. */
const longest = 2

/** Undefined while there is nothing to judge. */
export function sickLeaveFault({ beginDate, endDate }: SickLeave): 'INVALID' | 'ILLEGAL' | undefined {
  if (!beginDate || !endDate) return undefined
  const days = calendarDays(beginDate, endDate)
  if (days < 1) return 'INVALID'
  return days > longest ? 'ILLEGAL' : undefined
}

export const firstDayOf = ({ startTime }: Pick<Examination, 'startTime'>): number =>
  dayjs(startTime).startOf('day').valueOf()
export const dayAfter = (date: number): number => dayjs(date).add(1, 'day').valueOf()

const contexts: Record<string, string> = {
  OCCUPATIONAL_ACCIDENT: 'INCIDENT',
  OCCUPATIONAL_DISEASE: 'OCC_DISEASE',
}
export const contextOf = ({ examinationReason = '' }: Examination): string =>
  contexts[examinationReason] ?? 'EXAM'

/** Reports that were made on a page of their own keep the number in a field of their own. */
export function countDays(report: SickLeave): void {
  const { beginDate, endDate } = report
  if (!beginDate || !endDate) return
  report.durationDay = calendarDays(beginDate, endDate)
  if (report.durationInDays !== undefined) report.durationInDays = report.durationDay
}

export const daysOf = ({ durationInDays, durationDay }: SickLeave): number =>
  durationInDays ?? durationDay ?? 0
