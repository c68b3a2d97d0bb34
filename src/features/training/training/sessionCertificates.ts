import { otherwise } from '@/core/records/requests'
import { inform, t } from '@/framework/recordScreen'
import { downloadCertificates } from '../certificate/downloadCertificates'
import { trainingService } from './trainingService'

/** What to say of a session that has just been completed: not every training leads to certificates. */
export async function completionText(sessionId: string): Promise<string> {
  const hasCertificates = await trainingService.existCertificates(sessionId, false).catch(otherwise(true))
  return t(
    hasCertificates
      ? 'training-v2.TRAINING_COMPLETED_AND_CERTIFICATES_MADE'
      : 'FORMS.TRAINING.COMPLETED_WITHOUT_CERTIFICATES',
  )
}

/** Lets the user say what the certificates of a session show, and saves them. */
export async function downloadSessionCertificates(sessionId: string): Promise<void> {
  if (!(await trainingService.existCertificates(sessionId)))
    return inform({ message: t('BOOTBOX.ALERTS.NO_CERTIFICATES_FOUND') })
  await downloadCertificates((form) => trainingService.getCertificateDownloadLink(form, sessionId))
}
