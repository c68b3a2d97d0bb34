import { defineModule, section } from '@/framework/declaration/defineModule'

const treats = { anyOf: ['EMPLOYEE_HEALTHRELATEDINFO_LIST', 'SENSITIVE_PERSONALINFO_LIST'] } as const

export default defineModule({
  sections: [
    section('health.summary', () => import('./SummarySection.vue'), { permission: treats }),
    section('health.summaryButton', () => import('./SummaryButton.vue'), { permission: treats }),
    section('employee.header', () => import('./HistoryButton.vue'), { permission: treats }),
    section('employee.sections', () => import('./EmployeeHistory.vue'), { order: -9, permission: treats }),
  ],
})
