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
