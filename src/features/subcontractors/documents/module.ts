/*
 * Adds a documents section for subcontractor jobs, whose component loads through a dynamic import.
 */
import { defineModule, everybody } from '@/framework/declaration/defineModule'
import { section } from '@/framework/sections/sections'

export default defineModule({
  sections: [
    section('subcontractorJob.documents', () => import('./JobDocuments.vue'), { permission: everybody }),
  ],
})
