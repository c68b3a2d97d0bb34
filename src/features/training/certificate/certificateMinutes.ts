/*
 * Turns a certificate's duration into credited, required and missing minutes.
 */
import { milliToMinute } from '@/framework/formats'
import type { CustomCertificateSpec } from '../certificateSpec/certificateSpec'
import type { CertificateDetail, TrainingCertificate } from './trainingCertificate'

/** Renewals of the statutory family need fewer minutes than first certificates. */
export function certificateMinutes(
  { renewal, durationInMilliseconds }: TrainingCertificate,
  detail: CertificateDetail,
  spec: CustomCertificateSpec | undefined,
): { credited?: number; required?: number; missing?: number } {
  const credited = durationInMilliseconds ? milliToMinute(durationInMilliseconds) : undefined
  // May be false, undefined or 0 as well as a number; each of these falls through to the detail's
  // requirement.
  const ofRenewal = renewal && spec?.trainingType === 'ISG' && spec.renewalMinDurationInMinutes
  const required = ofRenewal || detail.requiredDurationInMinutes
  // Unknown minutes count as 0: 240 required and 180 credited leave 60, while a surplus is
  // returned as undefined.
  const missing = (required ?? 0) - (credited ?? 0)
  return { credited, required, missing: missing > 0 ? missing : undefined }
}
