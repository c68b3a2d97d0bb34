import type { ConfigStrategy } from '@/core/tenants/managingEntityService'

/** How the server makes certificates for a tenant. */
export interface TrainingPolicy extends ConfigStrategy {
  /** Certificates need their minutes and subjects to be complete. */
  durationCheckEnabled: boolean
  /** The certificates that trainings of the statutory family lead to. */
  isgCertificateDisplayOption: string
  /** The training whose date is the certificate's. */
  certificateValidityDateAnchor: string
}

/** Only a stored "no" turns the check off. */
export const withDefaults = (stored: Partial<TrainingPolicy>): TrainingPolicy => ({
  ...stored,
  _class: 'com.halvestor.tulan.model.managingentity.config.TrainingPolicyConfigStrategy',
  durationCheckEnabled: stored.durationCheckEnabled !== false,
  isgCertificateDisplayOption: stored.isgCertificateDisplayOption || 'ISG',
  certificateValidityDateAnchor: stored.certificateValidityDateAnchor || 'FIRST_TRAINING',
})
