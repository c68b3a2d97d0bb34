/*
 * Hangs a component, imported on demand, among the training actions under the SYNC_TRAINING
 * module.
 */
import { defineModule, everybody, section } from '@/framework/declaration/defineModule'

export default defineModule({
  sections: [
    section('training.actions', () => import('./SessionCall.vue'), {
      module: 'SYNC_TRAINING',
      permission: everybody,
    }),
  ],
})
