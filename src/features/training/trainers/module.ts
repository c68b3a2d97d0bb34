/*
 * Puts SessionTrainers.vue into training.trainers for everybody, loaded on demand.
 */
import { defineModule, everybody, section } from '@/framework/declaration/defineModule'

export default defineModule({
  sections: [section('training.trainers', () => import('./SessionTrainers.vue'), { permission: everybody })],
})
