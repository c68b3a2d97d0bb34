import { withoutHourOf } from '@/core/days'
import { createReference } from '@/core/records/references'
import { send } from '@/core/records/requests'
import type { EntityReference, TulanRecord } from '@/core/records/types'

/** A meeting of the OHS committee. Its agenda and its decisions are records of their own. */
export interface Meeting extends TulanRecord {
  /** The start. */
  dueDate?: number | null
  endDate?: number | null
  number?: string
  location?: string
  attendeeRefs?: EntityReference[]
  /** Always empty, but the server wants them. */
  agendaItems?: []
  decisions?: []
  meetingReminderEmailEnabled?: boolean
  /** When the committee has to meet again at the latest. */
  nextMandatoryDate?: number | null
  /** Key of a text. */
  nextMandatoryDateReason?: string
}

export const meetingRef = (meeting: Meeting): EntityReference => createReference(meeting, 'MEETING')

/** The home company stays the first, also when it is not among the chosen ones. */
export function attendingCompanies(
  home: readonly EntityReference[],
  chosen: readonly EntityReference[],
): EntityReference[] {
  const byId = new Map<string, EntityReference>()
  for (const company of [...home.slice(0, 1), ...chosen])
    if (!byId.has(company._id)) byId.set(company._id, company)
  return [...byId.values()]
}

/** By when the committee has to meet again after a meeting at this moment, and why. */
export async function readNextMandatoryDate(
  companyId: string | undefined,
  start: number | string,
): Promise<Pick<Meeting, 'nextMandatoryDate' | 'nextMandatoryDateReason'>> {
  const next = await send<{ nextMandatoryDate?: number; reason?: string } | null>({
    method: 'POST',
    root: 'tulan',
    segments: ['meeting', 'next-mandatory-date', companyId],
    // A bare text would be sent without its quotes.
    data: JSON.stringify(start),
    headers: { 'Content-Type': 'application/json' },
    cacheable: false,
  })
  const date = next?.nextMandatoryDate
  return {
    nextMandatoryDate: date && withoutHourOf(new Date(start).getTime(), date),
    nextMandatoryDateReason: next?.reason,
  }
}
