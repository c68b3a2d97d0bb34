/*
 * Gives tables of training logs their own list component, loaded on demand.
 */
import { defineModule } from '@/framework/declaration/defineModule'

export default defineModule({
  tables: { 'com.halvestor.tulan.model.training.log.TrainingLog': () => import('./TrainingLogList.vue') },
})
