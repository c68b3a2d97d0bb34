import { defineModule, section } from '@/framework/declaration/defineModule'

export default defineModule({
  sections: [
    section('training.duration', () => import('./SessionDuration.vue')),
    section('training.specDuration', () => import('./SpecDuration.vue')),
  ],
})
