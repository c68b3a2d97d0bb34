/*
 * Adds the quick tests section, loaded on demand and tied to a module and a permission.
 */
import { defineModule, section } from '@/framework/declaration/defineModule'

export default defineModule({
  sections: [
    section('health.quickTests', () => import('./QuickTests.vue'), {
      module: 'FASTEXAMINATIONTEST',
      permission: 'USER_SAVED_INFO_TEMPLATE_CREATE',
    }),
  ],
})
