import { myalert, t } from '@/framework/recordScreen'
import type { Health } from './health'
import { type PermitDecision, resultWithPermits } from './healthRules'

/** Restricts the result of a new record when a permit is denied, and tells the user. */
export function decideByPermits(health: Health, permits: readonly PermitDecision[]): void {
  const { record, screen } = health
  const result = screen.isNew ? resultWithPermits(record.result, permits) : undefined
  if (!result || result === record.result) return
  myalert('pop-info', t('FORMS.EXAMINATION_RESULT_CHANGE_ALERT'))
  health.decide(result)
}
