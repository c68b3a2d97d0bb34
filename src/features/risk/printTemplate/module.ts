/*
 * Registers one lazily loaded component as a section of `filledForm.print`, tied to a module and a
 * permission.
 */
import { defineModule, section } from '@/framework/declaration/defineModule'

export default defineModule({
  sections: [
    section('filledForm.print', () => import('./FormPrintTemplates.vue'), {
      module: 'RISKASSESS_PRINT_TEMPLATE',
      permission: 'RISK_ASSESSMENT_PRINT_TEMPLATE_LIST',
    }),
  ],
})
