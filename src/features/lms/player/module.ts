import { defineModule, section } from '@/framework/declaration/defineModule'

export default defineModule({
  sections: [section('velshare.course', () => import('./LmsCoursePlayer.vue'))],
})
