/*
 * Puts TrainingPlan.vue into company.trainings for everybody, loaded on demand.
 */
import { defineModule, everybody, section } from '@/framework/declaration/defineModule'

export default defineModule({
  sections: [section('company.trainings', () => import('./TrainingPlan.vue'), { permission: everybody })],
})
