import type { EntityReference } from '@/core/records/types'
import type { HealthRecord } from '@/features/examinations'
import type { StateParams } from '@/framework/router/router'
import { codeText, t } from '@/ui/translate'

/** A record of the health unit as the register lists it; its kind is in the name of its class. */
export interface AdmissionRecord extends HealthRecord {
  /** When it happened; the server spells it so. */
  occuranceDate?: number
  employeeRef?: EntityReference
  /** The vaccine was given. */
  approve?: boolean
  ministerySendState?: string
}

const dayOf = ({ occuranceDate }: AdmissionRecord) => new Date(occuranceDate ?? 0).setHours(0, 0, 0, 0)

/** Records of one day keep the server's order. */
export const newestDayFirst = (one: AdmissionRecord, other: AdmissionRecord): number =>
  dayOf(other) - dayOf(one)

/** What came of it. */
export function outcomeOf({ _class = '', result, approve }: AdmissionRecord): string {
  if (/Examination|ReturnToWorkAssessment/.test(_class) && result)
    return codeText(`RETURN_TO_WORK.ASSESSMENT_RESULT.${result}`)
  if (!_class.includes('Vaccination')) return ''
  return t(approve ? 'FORMS.VACCINATION.ADMINISTERED' : 'FORMS.VACCINATION.NOT_ADMINISTERED')
}

/** The page of a record that is reported to the ministry; it opens at the submissions once there are some. */
export function reportedPage({
  _id,
  _class = '',
  ministerySendState,
}: AdmissionRecord): { state: string; params: StateParams } | undefined {
  if (!ministerySendState) return undefined
  const scroll = ministerySendState === 'NOT_SENT' ? {} : { scrollToSendLog: 'true' }
  if (/PeriodicExamination|Admittance|AdHocExamination/.test(_class))
    return { state: 'examination-proxy-state', params: { examinationId: _id, ...scroll } }
  if (_class.includes('Return'))
    return { state: 'returntowork-assessment', params: { returnToWorkAssessmentId: _id, ...scroll } }
  return undefined
}
