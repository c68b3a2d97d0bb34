import { lazyPart } from '@/core/lazyPart'

export type { MachineryType } from './machinery/machinery'
/** @public Machines that the host has read; with `show-select` the user chooses among them. */
export const MachineryTable = lazyPart(() => import('./machinery/MachineryTable.vue'))
/** For the `references` slot of an import of machines: how types and operators are written. */
export const MachineryImportReferences = lazyPart(() => import('./machinery/MachineryImportReferences.vue'))

/**
 * The inspections of the record on a page, with the button that starts one more.
 *
 * @example <inspections-of-record v-if="screen.isViewed" :title="$t('INSPECTION.RELATED')" />
 */
export const InspectionsOfRecord = lazyPart(() => import('./inspection/InspectionsOfRecord.vue'))
