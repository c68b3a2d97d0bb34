import { defineAsyncComponent } from 'vue'

/** What needs attention, for pages that show it at a glance. */
export const AlertSummaries = defineAsyncComponent(() => import('./AlertSummaries.vue'))
