import type { EntityReference, TulanRecord } from '@/core/records/types'

export const certificateClass = 'com.halvestor.tulan.model.training.certificate.TrainingCertificate'

/** What the server issues to an employee who was trained. */
export interface TrainingCertificate extends TulanRecord {
  employeeRef?: EntityReference
  certificateSpecRef?: EntityReference
  /** The trainings that it covers. */
  specRefs?: EntityReference[]
  certificationDate?: number
  /** After 2050 for a certificate that stays valid. */
  expiryDate?: number
  durationInMilliseconds?: number
  renewal?: boolean
  trainingLogRefs?: EntityReference[]
  /** Nothing is missing, neither minutes nor subjects. */
  completed?: boolean
}

/** What the server says of a certificate's requirements. */
export interface CertificateDetail {
  requiredDurationInMinutes?: number
  specDurationDetails?: {
    specRef: EntityReference
    /** The training that counted in its place. */
    satisfyingSpecRef?: EntityReference
    completed?: boolean
    missingDurationInMinutes?: number
  }[]
}

export const certificateName = ({
  certificateSpecRef,
  specRefs = [],
}: TrainingCertificate): string | undefined =>
  certificateSpecRef?.name || specRefs.map(({ name }) => name).join(', ') || undefined
