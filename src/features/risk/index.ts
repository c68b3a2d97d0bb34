import { lazyPart } from '@/core/lazyPart'

export { followOrigin } from './preventive/followOrigin'
export { type Preventive, preventiveClass, preventiveRef, preventiveTypes } from './preventive/preventive'
export {
  canPlanPreventive,
  completePreventive,
  planPreventive,
  queryPreventives,
  removePreventive,
  usePreventivesOf,
} from './preventive/preventiveService'
export { addStemming, removeStemming, stemmingOfType, uniqueRefs } from './preventive/stemming'
export { queryEmployeeRisks } from './risk/employeeRisks'
export type { Risk } from './risk/risk'
export { riskClass } from './risk/riskClass'
export { forgetFormTemplates } from './riskAssessment/formTemplates'
export { riskDefinitionFromRiskScoring } from './scoring/bands'
export {
  effectiveScore,
  isScored,
  type MethodChoice,
  methodOf,
  type RiskScoring,
  type ScoringMethod,
} from './scoring/riskScoring'
export { readLegends } from './scoring/scales'
export { riskBandColumn, riskScoreColumn } from './scoring/scoreColumns'
export { scoreImportFields, useImportMethod } from './scoring/scoreImport'

/**
 * The form of an action within another record's form: it is validated with its host and saved after it, and the
 * host's save waits for it. For a dialog there is `planPreventive`.
 *
 * @example
 * <preventive-form
 *   v-if="newPreventive"
 *   :preventive="newPreventive"
 *   :company-ref="record.companyRef"
 *   :stemmer-refs="() => [createReference(record, 'NCR')]"
 *   hide-score
 *   @saved="action = $event"
 * />
 */
export const PreventiveForm = lazyPart(() => import('./preventive/PreventivePage.vue'))

/** The field in which an import's scoring method is chosen; see `useImportMethod`. */
export const ImportMethodField = lazyPart(() => import('./scoring/ImportMethodField.vue'))

/** The same form with its own buttons, amid a page that is no record's; emits `close` with the saved action. */
export const PreventivePanel = lazyPart(() => import('./preventive/PreventivePanel.vue'))

/** Given actions with the buttons of their list; `<record-table>` shows them without. */
export const PreventiveTable = lazyPart(() => import('./preventive/PreventiveTable.vue'))

/** Given risks with the buttons of their list; `<record-table>` shows it for the record of its page. */
export const RiskTable = lazyPart(() => import('./risk/RiskTable.vue'))

export const RelatedRisks = lazyPart(() => import('./risk/RelatedRisks.vue'))
