import type { Employee } from '@/features/employees'
import { nameIn } from '@/framework/renderers/lookups'
import { codeText, t } from '@/ui/translate'
import {
  type AssessmentResult,
  assessmentResultTypes,
  type PermitDecision,
} from '../healthRecord/healthRules'

const blank = '.'.repeat(33)

function roleOf({ title, occupation, occupationCode }: Employee): string {
  const role = title || occupation || occupationCode?.name
  return role ? `'${role}' ${t('FORMS.EXAMINATION.IN_ROLE')}` : `${blank} '${t('FORMS.EXAMINATION.IN_JOB')}'`
}

/** The conclusion that follows from a result, as the form prints it. */
export const decisionFor = (result: AssessmentResult, employee: Employee): string =>
  `1. ${codeText(`FORMS.EXAMINATION.RESULT.${result}`, { title: roleOf(employee) })}`

/** The form's own sentence about a result in a conclusion, whatever job it names. */
function sentenceIn(text: string, result: AssessmentResult): string | undefined {
  const withoutJob = decisionFor(result, {} as Employee)
  if (text.includes(withoutJob)) return withoutJob
  const [head = '', tail = ''] = decisionFor(result, { title: '@' } as Employee).split('@')
  const begin = text.indexOf(head)
  const end = text.indexOf(tail, begin + head.length)
  return begin < 0 || end < 0 ? undefined : text.slice(begin, end + tail.length)
}

/** The conclusion with another result; what the user has written beside the form's own sentence stays. */
export function withResult(
  conclusion: string | undefined,
  result: AssessmentResult | undefined,
  employee: Employee,
): string | undefined {
  const text = conclusion?.trim() ?? ''
  const sentence = result ? decisionFor(result, employee) : ''
  const before = assessmentResultTypes.flatMap((one) => sentenceIn(text, one) ?? [])[0]
  const changed = before ? text.replace(before, () => sentence) : `${sentence}\n${text}`
  return changed.trim() || undefined
}

/** Which kinds of work the employee may do and may not; empty while nothing is decided. */
export function decisionConditionFor(permits: readonly PermitDecision[]): string {
  const decided = permits.flatMap(({ dutyId, name: givenName, approvalStatus }) => {
    const name = nameIn('activityPermissionsMap', { _id: dutyId, name: givenName })
    if (approvalStatus === 'APPROVED') return `${name}: ${t('employee-examination.FIT')}`
    return approvalStatus === 'DENIED' ? `${name}: ${t('employee-examination.UNFIT')}` : []
  })
  return decided.length ? `2. ${decided.join(', ')}` : ''
}

/** How the concluding text of a new examination begins. */
export const thoughtsTemplate = `${'.'.repeat(78)} şartıyla çalışmaya elverişlidir. Mevcut işini yapmasında sakınca yoktur. İş değişikliği durumunda muayenesinin tekrarlanması gereklidir.`
