import type { RecordClass } from '@/catalog'

type Kinds = Partial<Record<RecordClass, string>>

/** Records that carry a risk score, with the keys of their names. */
export const scoredKinds: Kinds = {
  'com.halvestor.tulan.model.ncr.NonConformity': 'NCR.MULTIPLE_NAME',
  'com.halvestor.tulan.model.nearmiss.NearMiss': 'corporate-settings.KINDS.NEAR_MISS',
  'com.halvestor.tulan.model.workstop.WorkStop': 'corporate-settings.KINDS.WORK_STOP',
  'com.halvestor.tulan.model.preventive.PreventiveAction': 'corporate-settings.KINDS.PREVENTIVE',
  'com.halvestor.tulan.model.risk.Risk': 'RISK.MULTIPLE_NAME',
  'com.halvestor.tulan.model.form.filled.FilledForm': 'corporate-settings.KINDS.RISK_ASSESSMENT',
}

/** Records that are printed as forms. */
export const printedKinds: Kinds = {
  'com.halvestor.tulan.model.incident.Incident': 'INCIDENT.MULTIPLE_NAME',
  ...scoredKinds,
}
