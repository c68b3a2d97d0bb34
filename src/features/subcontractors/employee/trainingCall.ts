import { RestFailure } from '@/core/http/myrest'
import { get } from '@/core/records/requests'
import { myalert } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'

/** Sends a text message and tells how it went, unless nobody can know. True when it was sent. */
export async function sendAndTell(send: () => Promise<unknown>): Promise<boolean> {
  let isSent = false
  try {
    isSent = !!(await send())
  } catch (failure) {
    if (failure instanceof RestFailure && !failure.isRefusal) return false
  }
  if (isSent) myalert('pop-info', t('SUBCONTRACTOR.SENT_EMPLOYEE_SMS_SUCCESS'))
  else myalert('pop-error', t('SUBCONTRACTOR.SENT_EMPLOYEE_SMS_FAIL'))
  return isSent
}

/** Sends somebody the link to the trainings of their jobs, by text message. */
export const sendTrainingCall = (employeeId: string | undefined): Promise<boolean> =>
  sendAndTell(() => get(['subcontractor-employee/send/job-training-sms', employeeId], { cacheable: false }))
