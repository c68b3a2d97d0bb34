import { get } from '@/core/records/requests'
import { myalert } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'

/** Sends somebody the link to the trainings of their jobs, by text message. True when it was sent. */
export async function sendTrainingCall(employeeId: string | undefined): Promise<boolean> {
  const path = ['subcontractor-employee/send/job-training-sms', employeeId] as const
  const isSent = !!(await get(path, { cacheable: false }).catch(() => undefined))
  if (isSent) myalert('pop-info', t('SUBCONTRACTOR.SENT_EMPLOYEE_SMS_SUCCESS'))
  else myalert('pop-error', t('SUBCONTRACTOR.SENT_EMPLOYEE_SMS_FAIL'))
  return isSent
}
