import { defineModule, section } from '@/framework/declaration/defineModule'

export default defineModule({
  sections: [
    section('health.summary', () => import('./SummarySection.vue'), {
      permission: { anyOf: ['EMPLOYEE_HEALTHRELATEDINFO_LIST', 'SENSITIVE_PERSONALINFO_LIST'] },
    }),
  ],
})
