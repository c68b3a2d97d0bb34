import type { EntityReference } from '@/core/records/types'
import type { RiskScoring } from '@/features/risk'
import type { ChosenJob } from '@/features/subcontractors'
import type { LifeCycle } from '@/framework/records/buttons/stateMachine'
import type { DetailRecord } from '@/framework/records/entityDetail'
import type { PlacedEvent } from '../eventPlace'
import { removeSubcontractorJob } from '../people/affectedPerson'

export const sourceContexts = ['MOBILE_SWA', 'INCIDENT', 'NONCONFORMITY', 'NEAR_MISS'] as const

/** "MOBILE_SWA" is a stop that was declared in the field, without another record behind it. */
export type SourceContext = (typeof sourceContexts)[number]

export interface WorkStop extends DetailRecord, PlacedEvent {
  description?: string
  sourceContext?: SourceContext
  triggeringEntityRef?: EntityReference
  immediateDanger?: boolean
  restartCondition?: string
  stopDate?: number
  /** The resume date is given in advance. */
  resumeDateSet?: boolean
  resumeDate?: number
  relatedToSubcontractor?: boolean
  relatedSubcontractorJob?: ChosenJob | null
  subcontractorRef?: EntityReference
  riskScoring?: RiskScoring
}

export const workStopCycle: LifeCycle = {
  next: { STOPPED: ['RESUMED'], RESUMED: ['STOPPED'] },
  actions: { RESUMED: 'WORK_STOP.ACTIONS.RESUME', STOPPED: 'WORK_STOP.ACTIONS.STOP_AGAIN' },
}

const triggers = [
  { source: 'INCIDENT', searched: 'INCIDENT', types: /(^|\.)incident$/i },
  { source: 'NONCONFORMITY', searched: 'NCR', types: /^ncr$|\.nonconformity$/i },
  { source: 'NEAR_MISS', searched: 'com.halvestor.tulan.model.nearmiss.NearMiss', types: /near_?miss$/i },
] as const

/** Where the triggering record is searched; nowhere for a source without one. */
export const triggerClasses = (context?: SourceContext): string[] =>
  triggers.filter(({ source }) => source === context).map(({ searched }) => searched)

/** The source of an order that is made from an incident, a finding or a near miss. */
export function sourceOf({ stemmingEntityRefs = [] }: WorkStop): Partial<WorkStop> | undefined {
  for (const origin of stemmingEntityRefs) {
    const trigger = triggers.find(({ types }) => types.test(origin.type ?? ''))
    if (trigger) return { sourceContext: trigger.source, triggeringEntityRef: origin }
  }
  return undefined
}

export function changeJob(order: WorkStop, job?: ChosenJob | null): void {
  const former = order.relatedSubcontractorJob?._id
  order.relatedSubcontractorJob = job
  if (former && former !== job?._id) removeSubcontractorJob(order, former)
}
