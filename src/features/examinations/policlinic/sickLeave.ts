import dayjs from 'dayjs'
import { fillIn } from '@/core/records/fillIn'
import type { Examination } from '../examination/examination'
import { calendarDays } from '../healthRecord/healthRules'
import type { ExaminationReport } from '../report/examinationReport'

/** The short sick leave that a workplace physician may give on a walk-in examination. */
export interface SickLeave extends ExaminationReport {
  doctorId?: string
}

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

const contexts: Record<string, string> = {
  OCCUPATIONAL_ACCIDENT: 'INCIDENT',
  OCCUPATIONAL_DISEASE: 'OCC_DISEASE',
}
const reasonFrom = ({ examinationReason = '' }: Examination): SickLeave => ({
  examinationReportContext: contexts[examinationReason] ?? 'EXAM',
})

/** A sick leave has the reason of its examination until another is chosen on its own page. */
export const followReason = (report: SickLeave, examination: Examination, before?: Examination): void =>
  fillIn(report, reasonFrom(examination), before && reasonFrom(before))
