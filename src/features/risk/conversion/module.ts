/*
 * Offers the conversion to a risk among the actions of a filled form.
 */
import { defineModule, section } from '@/framework/declaration/defineModule'

export default defineModule({
  sections: [
    section('filledForm.actions', () => import('./ConvertToRisk.vue'), {
      module: 'RISK_MANAGEMENT',
      permission: 'RISK_CREATE',
    }),
  ],
})
