import type { EntityReference, TulanRecord } from '@/core/records/types'

/** One step in the course of an incident, a near miss or a drill. */
export interface TimelineItem extends TulanRecord {
  relatedEntityRef?: EntityReference
  description?: string
  eventDate?: number
}

export const timelineItemClass = 'com.halvestor.tulan.model.timeline.TimelineItem'
