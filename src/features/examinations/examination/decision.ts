import type { Employee } from '@/features/employees'
import { codeText, t } from '@/ui/translate'
import type { AssessmentResult, PermitDecision } from '../healthRecord/healthRules'

const blank = '.'.repeat(33)

function roleOf({ title, occupation, occupationCode }: Employee): string {
  const role = title || occupation || occupationCode?.name
  return role ? `'${role}' ${t('FORMS.EXAMINATION.IN_ROLE')}` : `${blank} '${t('FORMS.EXAMINATION.IN_JOB')}'`
}

/** The conclusion that follows from a result, as the form prints it. */
export const decisionFor = (result: AssessmentResult, employee: Employee): string =>
  `1. ${codeText(`FORMS.EXAMINATION.RESULT.${result}`, { title: roleOf(employee) })}`

/** Which kinds of work the employee may do and may not; empty while nothing is decided. */
export function decisionConditionFor(permits: readonly PermitDecision[]): string {
  const decided = permits.flatMap(({ name, approvalStatus }) => {
    if (approvalStatus === 'APPROVED') return `${name}: ${t('employee-examination.49bazfhmq4jv5qkayt')}`
    return approvalStatus === 'DENIED' ? `${name}: ${t('employee-examination.49bazfhmq4jv5qkayu')}` : []
  })
  return decided.length ? `2. ${decided.join(', ')}` : ''
}

/** How the concluding text of a new examination begins. */
export const thoughtsTemplate = `${'.'.repeat(78)} şartıyla çalışmaya elverişlidir. Mevcut işini yapmasında sakınca yoktur. İş değişikliği durumunda muayenesinin tekrarlanması gereklidir.`
