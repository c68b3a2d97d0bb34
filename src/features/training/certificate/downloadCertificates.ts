import { reactive } from 'vue'
import type { EntityReference } from '@/core/records/types'
import { sendReport } from '@/framework/documents/print/reportMail'
import { attempt, openForm, page, t } from '@/framework/recordScreen'
import { type CertificateFormInfo, trainingService } from '../training/trainingService'

/** For tenants that have no form of their own: what the user enters is kept as long as the page, too. */
const ownForm: CertificateFormInfo = {}

interface MailOptions {
  /** Whose certificate it is; gets the mail unless the user says otherwise. */
  employee?: EntityReference
  /** Can't be sent by e-mail. */
  onlyDownload?: boolean
}

/**
 * Asks what the certificates are to show, and saves them or sends them by e-mail. What was entered is there
 * again the next time.
 *
 * @example await downloadCertificates((form) => trainingService.getCertificateDownloadLink(form, sessionId))
 */
export async function downloadCertificates(
  linkFor: (form: CertificateFormInfo) => string,
  { employee, onlyDownload }: MailOptions = {},
): Promise<void> {
  const [stored, { default: body }] = await Promise.all([
    trainingService.getDefaultCertificateFormInfo(),
    import('./CertificateFormFields.vue'),
  ])
  const form = reactive(stored ?? ownForm)
  const sends = !onlyDownload && page.user?.isModuleEnabled('SEND_WITH_MAIL')
  await openForm({
    title: t('FORMS.TRAINING.CERTIFICATE'),
    body,
    props: { form },
    isQuestion: true,
    size: 'large',
    saveLabel: t('include_download-training-certificate-modal.DOWNLOAD_CERTIFICATE'),
    closeLabel: t('ACTIONS.CLOSE'),
    onSave: () => trainingService.downloadCertificateFromUrl(linkFor(form)),
    ...(sends && {
      aside: {
        label: t('ACTIONS.SEND_WITH_MAIL'),
        // The mail has a dialog of its own, which this one makes room for.
        act: () => void attempt(() => sendReport({ report: linkFor(form), relatedEmployee: employee })),
      },
    }),
  })
}
