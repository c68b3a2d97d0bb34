import { post } from '@/core/records/requests'
import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { PendingValues } from '@/framework/router/stateDef'
import type { EmployeeRequirementStrategy } from '../trainingSpec/trainingSpec'

export const certificateSpecClass = 'com.halvestor.tulan.model.training.certificate.CustomCertificateSpec'

/** What employees have to be trained in to get a certificate. */
export interface CustomCertificateSpec extends TulanRecord {
  description?: string
  /** Printed on the certificates. */
  certificateDescription?: string
  minDurationInMinutesCalculator?: { _class?: string; fixedValueInMinutes?: number }
  validityPeriodCalculator?: { _class?: string; fixedValueInMonths?: number }
  necessityStrategy?: { _class?: string }
  requirementStrategy?: EmployeeRequirementStrategy
  requiredTrainingSpecRefs?: EntityReference[]

  // Set by the server, chiefly for certificates that are defined by regulation.
  /** "ISG": the statutory family, whose renewals take less time. */
  trainingType?: string
  renewalMinDurationInMinutes?: number
  /** Sessions print this certificate's description in place of their own. */
  shouldOverrideCertDesc?: boolean
  attendeeScopeDescription?: string
  remoteApplicable?: boolean
  title?: string
}

/** Those of the tenant and of the system. */
export const readCertificateSpecs = async (): Promise<CustomCertificateSpec[]> =>
  (await post<CustomCertificateSpec[] | null>('custom-certificate-spec/all-included-default')) ?? []

export const emptyCertificateSpec = (): CustomCertificateSpec => ({
  _class: '.CustomCertificateSpec',
  requirementStrategy: {},
  necessityStrategy: {},
  validityPeriodCalculator: { _class: '.FixedValueValidityPeriodCalculator' },
  minDurationInMinutesCalculator: { _class: '.FixedValueMinDurationCalculator' },
})

/** For the page of a new one, which may have been opened from an employee group. */
export async function newCertificateSpec({ preSelectedGroup }: PendingValues): Promise<object> {
  const { requirementStrategy, ...fields } = emptyCertificateSpec()
  const isForGroup = !!(await preSelectedGroup)
  return {
    ...fields,
    type: undefined,
    createdByRef: undefined,
    ...(!isForGroup && { requirementStrategy }),
  }
}
