/*
 * Puts four components into named slots of other pages, each loaded by its own dynamic import and
 * guarded by a permission. The two health slots ask for either of two list permissions. The two
 * employee slots ask for the same and, besides, for at least one of six record lists.
 */
import { defineModule, section } from '@/framework/declaration/defineModule'

/**
 * Nested in the rule for the history too, so a change here moves both.
 */
const treats = { anyOf: ['EMPLOYEE_HEALTHRELATEDINFO_LIST', 'SENSITIVE_PERSONALINFO_LIST'] } as const
/** Also one of the kinds of records that the history has. */
const seesHistory = {
  allOf: [
    treats,
    {
      anyOf: [
        'MANDATORY_EXAMINATION_LIST',
        'EXAMINATION_POLICLINIC_LIST',
        'EXAMINATION_REPORT_LIST',
        'PRESCRIPTION_LIST',
        'VACCINATION_LIST',
        'INCIDENT_LIST',
      ],
    },
  ],
} as const

export default defineModule({
  sections: [
    section('health.summary', () => import('./SummarySection.vue'), { permission: treats }),
    section('health.summaryButton', () => import('./SummaryButton.vue'), { permission: treats }),
    section('employee.header', () => import('./HistoryButton.vue'), { permission: seesHistory }),
    section('employee.sections', () => import('./EmployeeHistory.vue'), {
      order: -9,
      permission: seesHistory,
    }),
  ],
})
