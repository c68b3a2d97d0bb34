import { reactive } from 'vue'
import { post } from '@/core/records/requests'
import type { EntityReference } from '@/core/records/types'
import { openForm } from '@/ui/dialogs/dialogs'
import { myalert } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import { pathOf } from './reportFile'

export interface MailedReport {
  /** The report's address. */
  report: string
  /** Whom it concerns; gets it unless the user says otherwise. */
  relatedEmployee?: EntityReference | null
  healthData?: boolean
}

export interface Mail {
  toEmployee: boolean | null
  recipients: string[]
  message: string
}

/** Asks for the recipients of a report, and has the server send it to them. */
export async function sendReport({ report, relatedEmployee, healthData }: MailedReport): Promise<void> {
  const mail = reactive<Mail>({ toEmployee: !!relatedEmployee, recipients: [], message: '' })
  const { default: body } = await import('./MailFields.vue')
  const isSent = await openForm({
    title: t('ACTIONS.SEND_WITH_MAIL'),
    body,
    props: { mail, relatedEmployee, healthData },
    saveLabel: t('ACTIONS.SEND'),
    onSave: async () => {
      const { toEmployee, recipients, message } = mail
      const employeeRef = toEmployee ? relatedEmployee : undefined
      await post('report-mail', { data: { report: pathOf(report), employeeRef, recipients, message } })
    },
  })
  if (isSent) myalert('pop-success', t('REPORT_MAIL.SENT'))
}
