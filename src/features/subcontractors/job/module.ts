/*
 * Registers the field kind `subcontractorJobSelect`: its input component is imported on demand,
 * `showReferences` displays it, and the type declaration gives it a `ChosenJob` as value plus an
 * optional company and base query.
 */
import type { EntityQuery, EntityReference } from '@/core/records/types'
import { defineModule } from '@/framework/declaration/defineModule'
import { showReferences } from '@/framework/fields/showReferences'
import type { ChosenJob } from './subcontractorJob'

declare module '@/framework/fields/fieldKinds' {
  interface FieldKinds {
    subcontractorJobSelect: FieldType<
      ChosenJob,
      { company?: EntityReference | null; baseQuery?: EntityQuery }
    >
  }
}

export default defineModule({
  fieldKinds: {
    subcontractorJobSelect: { input: () => import('./SubcontractorJobSelect.vue'), show: showReferences },
  },
})
