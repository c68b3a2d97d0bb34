import type { EntityReference, TulanRecord } from '@/core/records/types'
import { clock } from '@/ui/clock'

export interface DrillTarget {
  name?: string
  successful?: boolean | null
}

export interface Drill extends TulanRecord {
  /** Codes such as "FIRE". */
  drillTypes?: string[]
  description?: string
  scenario?: string
  location?: string
  dueDate?: number
  completionDate?: number
  /** When the next drill has to be held at the latest. */
  nextMandatoryDate?: number
  /** Why the server has proposed that date for a new drill. */
  nextMandatoryDateReason?: string
  evacuationDurationInSeconds?: number
  evacuationCountDurationInSeconds?: number
  individualCountAtLocation?: number
  individualCountAtEvacuationArea?: number
  targets?: DrillTarget[]
  result?: string
  completed?: boolean
  attendeeRefs?: EntityReference[]
  /** Those who have got the call to the drill. */
  drillCallSentAttendeeRefs?: EntityReference[]
  assigneeRefs?: EntityReference[]
}

export const standardTypes: readonly string[] = [
  'FIRE',
  'EVAC',
  'EARTHQUAKE',
  'EXPLOSION',
  'SABOTAGE',
  'POISONING',
  'CHEMICAL_EMISSION',
  'BIOLOGICALL_EMISSION',
  'RADIOACTIVE_EMISSION',
  'PANDEMIC',
  'OTHER',
]

export const furtherTypes: readonly string[] = [
  'SECURITY',
  'TERROR',
  'ACCIDENT',
  'ENVIRONMENT',
  'FLOOD',
  'LANDSLIDE',
  'AVALANCHE',
  'MEDICAL_EVAC',
  'SERIOUS_INJURY',
  'HEIGHT_RESCUE',
  'MAN_OVER_BOARD',
  'TSUNAMI',
  'OIL_SPILL',
  'SHORE_COMBINED',
  'BAD_WEATHER',
  'SHIP_EVAC',
  'CONFINED_SPACE',
]

export const hasFurtherType = ({ drillTypes }: Drill): boolean =>
  !!drillTypes?.some((type) => furtherTypes.includes(type))

/** The planned end of a drill becomes the moment of its end, which isn't still to come; and back again. */
export function endOf({ dueDate, completionDate }: Drill, completed: boolean): number | undefined {
  if (completed) return Math.min(completionDate ?? Infinity, clock.now())
  return completionDate && Math.max(completionDate, dueDate ?? 0)
}

/** The participants who have not got the call yet. */
export function uncalledAttendees({
  attendeeRefs = [],
  drillCallSentAttendeeRefs = [],
}: Drill): EntityReference[] {
  const called = new Set(drillCallSentAttendeeRefs.map(({ _id }) => _id))
  return attendeeRefs.filter(({ _id }) => !called.has(_id))
}
