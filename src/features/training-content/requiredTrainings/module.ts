/*
 * Adds the lazily loaded training videos to the 'trainingSpec.videos' section, with `everybody` as
 * permission.
 */
import { defineModule, everybody } from '@/framework/declaration/defineModule'
import { section } from '@/framework/sections/sections'

export default defineModule({
  sections: [
    section('trainingSpec.videos', () => import('./TrainingSpecVideos.vue'), { permission: everybody }),
  ],
})
