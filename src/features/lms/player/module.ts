/*
 * Declares the player as a section open to everybody, loaded through a dynamic import.
 */
import { defineModule, everybody, section } from '@/framework/declaration/defineModule'

export default defineModule({
  sections: [section('velshare.course', () => import('./LmsCoursePlayer.vue'), { permission: everybody })],
})
