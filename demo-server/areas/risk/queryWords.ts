/*
 * Names, by record type, the extra properties a query may carry, among them those read by this
 * area's form and print template routes.
 */
import { defineArea } from '../../areas.ts'

export default defineArea({
  queryWords: {
    'action-item': ['parentIds'],
    form: ['excludeData'],
    preventive: ['assigneeIds', 'includeAwaitingTaskCompletion'],
    risk: ['machineryTypeIds'],
    'risk-assessment-print-template': [
      'templateRiskDataScope',
      'riskScoringMethodClass',
      'reconstructTemplateBasedOnFormId',
    ],
  },
})
