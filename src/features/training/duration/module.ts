/*
 * Declares the two duration sections, open to everybody, each with its component behind a dynamic
 * import.
 */
import { defineModule, everybody, section } from '@/framework/declaration/defineModule'

export default defineModule({
  sections: [
    section('training.duration', () => import('./SessionDuration.vue'), { permission: everybody }),
    section('training.specDuration', () => import('./SpecDuration.vue'), { permission: everybody }),
  ],
})
