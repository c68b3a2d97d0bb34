import { defineAsyncComponent } from 'vue'

export type { AlertSummary, SummaryGroup } from './summary'
export { groupName } from './summaryCells'

/** What needs attention, for pages that show it at a glance. */
export const AlertSummaries = defineAsyncComponent(() => import('./AlertSummaries.vue'))
