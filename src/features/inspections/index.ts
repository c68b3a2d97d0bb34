import { defineAsyncComponent } from 'vue'

export { type Machinery, machineryClass, type MachineryType } from './machinery/machinery'
/** Machines that the host has read; with `show-select` the user chooses among them. */
export const MachineryTable = defineAsyncComponent(() => import('./machinery/MachineryTable.vue'))
/** For the `references` slot of an import of machines: how types and operators are written. */
export const MachineryImportReferences = defineAsyncComponent(
  () => import('./machinery/MachineryImportReferences.vue'),
)

export type { Inspection } from './inspection/inspection'
/**
 * The inspections of another record, with the button that starts one more.
 *
 * @example <inspection-table :rows :inspection-template="{ inspectedEntityRef, companyRef }" hide-inspected-entity />
 */
export const InspectionTable = defineAsyncComponent(() => import('./inspection/InspectionTable.vue'))
/**
 * The same as a section of a record's page, which reads the inspections of that record itself.
 *
 * @example <inspections-of-record v-if="screen.isViewed" :title="$t('INSPECTION.RELATED')" />
 */
export const InspectionsOfRecord = defineAsyncComponent(() => import('./inspection/InspectionsOfRecord.vue'))
