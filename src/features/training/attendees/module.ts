import { defineModule, section } from '@/framework/declaration/defineModule'

export default defineModule({
  sections: [
    section('training.attendees', () => import('./SessionAttendees.vue')),
    section('training.successfulAttendees', () => import('./SuccessfulAttendees.vue')),
  ],
})
