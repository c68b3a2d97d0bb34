import { entityService } from '@/core/records/entityService'
import { createReference } from '@/core/records/references'
import { get, ifRefused } from '@/core/records/requests'
import type { EntityReference, TulanRecord } from '@/core/records/types'

/** Somebody who is invited to a meeting. */
export interface MeetingAttendeeRow {
  entityRef: EntityReference
  companyRef?: EntityReference
  occupation?: string
  /** In the committee. */
  role?: string
  /** Signs the printed minutes. */
  signatureRequired?: boolean
}

interface Seat extends TulanRecord {
  groupableRef: EntityReference
  role?: string
}

/** The server names nobody where a person was deleted. */
const isSomebody = ({ entityRef }: Partial<MeetingAttendeeRow>) => !!entityRef

/** The server's list of a stored meeting's attendees. */
export async function readAttendees(meetingId: string): Promise<MeetingAttendeeRow[]> {
  const rows = await get<Record<string, MeetingAttendeeRow> | null>(
    ['meeting/meeting-attendees', meetingId],
    { cacheable: false },
  )
  return Object.values(rows ?? {})
    .filter(isSomebody)
    .map((row) => ({ ...row, signatureRequired: true }))
}

/** The members of the companies' committees. */
export async function readCommittee(companyIds: string[]): Promise<MeetingAttendeeRow[]> {
  const seats = await entityService.queryList<Seat>('predefined-employee-group-membership', {
    groupIds: ['ISG'],
    companyIds,
  })
  const rows = seats.map(({ groupableRef, role, companyRefs }) => ({
    entityRef: groupableRef,
    companyRef: companyRefs?.[0],
    role,
    signatureRequired: true,
  }))
  return rows.filter(isSomebody)
}

/** Each person once. */
export function uniquePeople(rows: readonly MeetingAttendeeRow[]): MeetingAttendeeRow[] {
  const byId = new Map<string, MeetingAttendeeRow>()
  for (const row of rows) if (!byId.has(row.entityRef._id)) byId.set(row.entityRef._id, row)
  return [...byId.values()]
}

/** Somebody chosen by hand. Only employees have a company and an occupation here, for whoever may read them. */
export async function attendeeFor(person: EntityReference): Promise<MeetingAttendeeRow> {
  const row = { entityRef: createReference(person), signatureRequired: true }
  if (person.type !== 'EMPLOYEE') return row
  const employee = await get<TulanRecord & { occupation?: string }>(['employee', person._id]).catch(
    ifRefused(undefined),
  )
  return { ...row, companyRef: employee?.companyRef, occupation: employee?.occupation }
}
