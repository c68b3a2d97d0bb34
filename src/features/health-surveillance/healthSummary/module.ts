import { defineModule, everybody, section } from '@/framework/declaration/defineModule'

export default defineModule({
  sections: [section('health.summary', () => import('./SummarySection.vue'), { permission: everybody })],
})
