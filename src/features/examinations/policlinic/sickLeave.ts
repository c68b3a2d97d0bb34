import dayjs from 'dayjs'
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
const contextOf = ({ examinationReason = '' }: Examination): string => contexts[examinationReason] ?? 'EXAM'

/**
 * Gives a sick leave the reason of its examination before each save, unless another one was chosen on its own page. An
 * earlier try may have stored one of the two alone. `before` is the examination as the server had it until then.
 */
export function reasonFollower(opened: Examination) {
  /** What the examination has said as far as this page knows. */
  const said = new Set([contextOf(opened)])
  const given = new Set([undefined, ...said])
  return (report: SickLeave, examination: Examination, before?: Examination): void => {
    // A colleague has changed the examination too, and the sick leave with it.
    if (before && !said.has(contextOf(before))) given.add(contextOf(before))
    said.add(contextOf(examination))
    if (!given.has(report.examinationReportContext)) return
    report.examinationReportContext = contextOf(examination)
    given.add(report.examinationReportContext)
  }
}
