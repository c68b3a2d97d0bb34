import { lazyPart } from '@/core/lazyPart'

export type { AlertSummary, SummaryGroup } from './summary'
export { groupName } from './summaryCells'

/** What needs attention, for pages that show it at a glance. */
export const AlertSummaries = lazyPart(() => import('./AlertSummaries.vue'))
