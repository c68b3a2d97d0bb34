import dayjs from 'dayjs'
import type { ReferenceItem } from '@/core/records/types'
import { examinationPackage, type HealthRecord } from '../healthRecord/healthRecord'

export const examinationReferralClass = `${examinationPackage}.ExaminationReferral` as const

/** Sends an employee to a hospital, and notes the return to work. */
export interface ExaminationReferral extends HealthRecord {
  referralDate?: number
  policlinic?: ReferenceItem | null
  /** The institution: an entry of the list, or a name. */
  referredToInstitution?: ReferenceItem | null
  referredTo?: string | null
  examinationReferralReason?: ReferenceItem | null
  examinationReferralVehicle?: ReferenceItem | null
  admissionDate?: number
  description?: string
  readmittanceDone?: boolean
  readmittanceDate?: number
  readmittanceDescription?: string
}

/** Whether one of the others goes to the same clinic at the same minute. */
export const isReferredAlready = (
  { _id, policlinic, referralDate }: ExaminationReferral,
  others: readonly ExaminationReferral[],
): boolean =>
  !!policlinic?._id &&
  !!referralDate &&
  others.some(
    (other) =>
      other._id !== _id &&
      other.policlinic?._id === policlinic._id &&
      !!other.referralDate &&
      dayjs(other.referralDate).isSame(referralDate, 'minute'),
  )
