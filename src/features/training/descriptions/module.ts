/*
 * Adds the session descriptions, imported on demand and open to everybody.
 */
import { defineModule, everybody, section } from '@/framework/declaration/defineModule'

export default defineModule({
  sections: [
    section('training.descriptions', () => import('./SessionDescriptions.vue'), { permission: everybody }),
  ],
})
