import { defineAsyncComponent } from 'vue'

export { useCompany } from './company/companyContext'

/** The fields that say where something happened, for the `area` slot of record pages. */
export const EntityRelatedAreaSelect = defineAsyncComponent(
  () => import('./area/EntityRelatedAreaSelect.vue'),
)
