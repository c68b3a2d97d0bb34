/*
 * Declares two attendee sections with the permission `everybody`; a component is imported only
 * when its loader is called.
 */
import { defineModule, everybody, section } from '@/framework/declaration/defineModule'

export default defineModule({
  sections: [
    section('training.attendees', () => import('./SessionAttendees.vue'), { permission: everybody }),
    section('training.successfulAttendees', () => import('./SuccessfulAttendees.vue'), {
      permission: everybody,
    }),
  ],
})
