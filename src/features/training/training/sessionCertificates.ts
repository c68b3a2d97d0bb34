import { inform, t } from '@/framework/recordScreen'
import { trainingService } from './trainingService'

/** Saves the certificates of a session, in the form that the tenant has chosen for them. */
export async function downloadSessionCertificates(sessionId: string): Promise<void> {
  if (!(await trainingService.existCertificates(sessionId)))
    return inform({ message: t('BOOTBOX.ALERTS.NO_CERTIFICATES_FOUND') })
  const form = await trainingService.getDefaultCertificateFormInfo()
  trainingService.downloadCertificateFromUrl(trainingService.getCertificateDownloadLink(form, sessionId))
}
