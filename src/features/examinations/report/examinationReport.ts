import dayjs from 'dayjs'
import { dropHidden } from '@/core/records/dropHidden'
import { fillIn, filledInDay } from '@/core/records/fillIn'
import type { EntityReference, ReferenceItem } from '@/core/records/types'
import { examinationPackage, type HealthRecord } from '../healthRecord/healthRecord'
import { calendarDays } from '../healthRecord/healthRules'

export const examinationReportClass = `${examinationPackage}.report.ExaminationReport` as const

export interface ExaminationReport extends HealthRecord {
  type?: string
  /** First and last day of the leave. */
  beginDate?: number
  endDate?: number
  workStartDate?: number
  /** False: the days were typed, and give the last one. */
  autoCalculateInput?: boolean
  durationInDays?: number | null
  reportDays?: number | null
  /** The days of a leave that was given on a walk-in examination. */
  durationDay?: number
  decision?: string
  /** A walk-in examination writes "EXAM" for "STD_EXAMINATION". */
  examinationReportContext?: string
  relatedIncidentRef?: EntityReference | null
  /** The same, in a report that an assessment after an absence has led to. */
  relatedIncidentId?: string
  relatedOccupationalDiseaseRef?: EntityReference | null
  relatedAbstractExaminationRef?: EntityReference
  givenOrganizationInstitution?: ReferenceItem | null
  givenOrganization?: string | null
  doctorName?: string
  description?: string
  returnToWorkAssessmentRequired?: boolean
  reportType?: string
  external?: boolean
}

export const reportDecisions = ['MAYWORK', 'NEEDS_CHECKING']

/** The contexts to choose from; the ordinary one keeps the name that the report has for it. */
export const reportContexts = (
  { examinationReportContext }: ExaminationReport,
  gender?: string,
): string[] => [
  examinationReportContext === 'EXAM' ? 'EXAM' : 'STD_EXAMINATION',
  'INCIDENT',
  'OCC_DISEASE',
  ...(gender === 'FEMALE' || examinationReportContext === 'MATERNAL' ? ['MATERNAL'] : []),
]

/** What belongs to another cause isn't stored. */
export function dropOtherCauses(report: ExaminationReport, before: Readonly<ExaminationReport>): void {
  const isAfter =
    (context: string) =>
    ({ examinationReportContext }: ExaminationReport) =>
      examinationReportContext === context
  dropHidden(report, before, ['relatedIncidentRef', 'relatedIncidentId'], isAfter('INCIDENT'))
  dropHidden(report, before, ['relatedOccupationalDiseaseRef'], isAfter('OCC_DISEASE'))
}

const daysAfter = (date: number, days: number): number => dayjs(date).add(days, 'day').valueOf()
export const isTyped = ({ autoCalculateInput, reportDays }: ExaminationReport): boolean =>
  autoCalculateInput === undefined ? !!reportDays : !autoCalculateInput

export function daysOf(report: ExaminationReport): number | undefined {
  const { durationInDays, reportDays, durationDay } = report
  const days = isTyped(report) ? (reportDays ?? durationInDays) : (durationInDays ?? reportDays)
  return days ?? durationDay ?? undefined
}

/** Each count that the report has says the same, whichever page has written it. */
export function alignDays(report: ExaminationReport, days: number): void {
  for (const count of ['durationInDays', 'reportDays', 'durationDay'] as const)
    if (typeof report[count] === 'number') report[count] = days
}

function setDays(report: ExaminationReport, days: number): void {
  report[isTyped(report) ? 'reportDays' : 'durationInDays'] = days
  alignDays(report, days)
}

/** Counts the days anew, the first and the last included. */
export function countDays(report: ExaminationReport): void {
  const { beginDate, endDate } = report
  if (beginDate && endDate) setDays(report, Math.max(calendarDays(beginDate, endDate), 0))
}

/** Work begins on the day after the leave, unless somebody has said otherwise. */
export function endLeave(
  report: Pick<ExaminationReport, 'endDate' | 'workStartDate'>,
  endDate: number | null | undefined,
): void {
  const dayAfter = () => report.endDate && daysAfter(report.endDate, 1)
  const before = filledInDay(report.workStartDate, dayAfter())
  report.endDate = endDate ?? undefined
  fillIn(report, { workStartDate: dayAfter() }, { workStartDate: before })
}

export function moveEnd(report: ExaminationReport, endDate: number | null | undefined): void {
  endLeave(report, endDate)
  countDays(report)
}

/** Moves the end of the leave to where the typed days put it. */
export function reportDaysTyped(report: ExaminationReport): void {
  const { beginDate, reportDays } = report
  if (!beginDate || !reportDays || reportDays < 1) return
  moveEnd(report, daysAfter(beginDate, reportDays - 1))
}

export function beginDateChanged(report: ExaminationReport, isNew: boolean): void {
  if (isTyped(report) && report.reportDays) return reportDaysTyped(report)
  if (!isNew) return countDays(report)
  moveEnd(report, report.beginDate)
}

/** Only the count that holds is stored: the dates give it when none was typed. */
export function reportToSend(report: ExaminationReport): ExaminationReport {
  if (isTyped(report) && report.reportDays) return { ...report, durationInDays: null }
  const counted = { ...report, autoCalculateInput: true, reportDays: null }
  if (isTyped(report)) countDays(counted)
  return counted
}
