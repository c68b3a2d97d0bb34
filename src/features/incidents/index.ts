import { lazyPart } from '@/core/lazyPart'

export const RootCauseAnalysis = lazyPart(() => import('./rootCause/RootCauseAnalysis.vue'))
export const RootCauseNotification = lazyPart(() => import('./rootCause/RootCauseNotification.vue'))

/** The section with the course of events of a stored record. */
export const TimelineItemList = lazyPart(() => import('./timeline/TimelineItemList.vue'))

/** @public Scheduled records along a line, and by day. */
export const Timeline = lazyPart(() => import('./timeline/ScheduledTimeline.vue'))
export const CustomTimeline = lazyPart(() => import('./timeline/CustomTimeline.vue'))

export type { Ncr } from './ncr/ncr'
export { ncrClass } from './ncr/ncrClass'
/** Findings on another record's page, with buttons that make more. */
export const NcrTable = lazyPart(() => import('./ncr/NcrTable.vue'))

export { incidentChoiceName } from './incident/choiceName'
export { type Incident, incidentClass } from './incident/incident'
