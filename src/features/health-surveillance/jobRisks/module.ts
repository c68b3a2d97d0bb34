import { defineModule, section } from '@/framework/declaration/defineModule'

export default defineModule({
  sections: [
    section('health.exposure', () => import('./JobRisksSection.vue'), {
      module: 'IBYS',
      permission: 'EMPLOYEE_OWNED_JOB_RISKS_READ',
    }),
  ],
})
