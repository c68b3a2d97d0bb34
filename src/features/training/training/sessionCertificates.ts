import { inform, t } from '@/framework/recordScreen'
import { downloadCertificates } from '../certificate/downloadCertificates'
import { trainingService } from './trainingService'

/** Lets the user say what the certificates of a session show, and saves them. */
export async function downloadSessionCertificates(sessionId: string): Promise<void> {
  if (!(await trainingService.existCertificates(sessionId)))
    return inform({ message: t('BOOTBOX.ALERTS.NO_CERTIFICATES_FOUND') })
  await downloadCertificates((form) => trainingService.getCertificateDownloadLink(form, sessionId))
}
