import type { ReferenceItem } from '@/core/records/types'
import { examinationPackage, fullClass, type HealthRecord } from '../healthRecord/healthRecord'

export const adHocExaminationClass = `${examinationPackage}.AdHocExamination`
export const periodicExaminationClass = `${examinationPackage}.PeriodicExamination`
export const admittanceExaminationClass = `${examinationPackage}.AdmittanceExamination`

export type DependencyState = 'NO' | 'YES' | 'QUIT'
export type Period = 'MONTH' | 'YEAR'

export interface DependencyDetails {
  state?: DependencyState
  duration?: number | null
  period?: Period | null
  quitDuration?: number | null
  quitPeriod?: Period | null
  usagePeriod?: 'DAILY' | 'WEEKLY' | 'MONTHLY' | 'YEARLY' | null
}

/** An answer of the questionnaire; which fields it has depends on its class. */
export interface Observation {
  _class?: string
  /** Key of the question. */
  name?: string
  key?: string
  stringKey?: string
  value?: boolean | string | null
  unit?: string
  description?: string
  /** Key of the description's placeholder. */
  descriptionName?: string
  /** A description is asked for only after a yes. */
  descriptionOnYes?: boolean
  items?: Observation[]
  dependencyDetails?: DependencyDetails
  /** Cigarettes a day. */
  amountConsumed?: number | null
}

export interface ObservationGroup {
  _id: 'ANAMNESIS' | 'PHYSOBS' | 'LABOBS' | 'DUTIES'
  name?: string
  items?: Observation[]
}

/** A walk-in, a periodic or an admittance examination: the class tells which. */
export interface Examination extends HealthRecord {
  /** A placeholder, whose questionnaire nobody has answered. */
  dummy?: boolean
  withinPreEmploymentStage?: boolean
  tests?: unknown[]

  // Periodic and admittance examinations
  observations?: ObservationGroup[]
  thoughts?: string
  decision?: string
  decisionCondition?: string
  nextMandatoryExaminationDate?: number | null

  // Walk-in examinations
  examinationReason?: string
  complaint?: string
  codedComplaints?: ReferenceItem[]
  story?: string
  clinicalFindingList?: ReferenceItem[]
  workRelated?: boolean
}

/** The groups of the questionnaire that hold an item of a class, such as ".ObservationQuestionnaireGroup". */
export const observationsOf = ({ observations }: Examination, itemClass: string): Observation[] =>
  (Array.isArray(observations) ? observations : [])
    .flatMap(({ items = [] }) => items)
    .filter(({ _class }) => _class === itemClass)

export type ExaminationKind = 'walkIn' | 'periodic' | 'admittance'

/** The states of their pages. */
export const pages = {
  walkIn: 'employee.examination.policlinic',
  periodic: 'employee.examination.mandatory.periodic',
  admittance: 'employee.examination.mandatory.admittance',
} as const
export const titles = {
  walkIn: 'EXAMINATION_POLICLINIC.NAME',
  periodic: 'EXAMINATION_MANDATORY.PERIODIC',
  admittance: 'EXAMINATION_MANDATORY.ADMITTANCE',
} as const

const kinds: Record<string, ExaminationKind> = {
  [adHocExaminationClass]: 'walkIn',
  [periodicExaminationClass]: 'periodic',
  [admittanceExaminationClass]: 'admittance',
  // What the server calls an examination whose kind it doesn't tell.
  [`${examinationPackage}.AbstractExamination`]: 'admittance',
}

export const kindOf = ({ _class }: { _class?: string }): ExaminationKind | undefined =>
  kinds[fullClass(_class) ?? '']
