import { inject, type InjectionKey, provide } from 'vue'
import type { Read } from '@/core/read/useRead'
import type { EntityReference } from '@/core/records/types'
import type { Preventive } from '@/features/risk'
import type { EntityDetail } from '@/framework/records/entityDetail'
import type { MeetingAttendees } from './attendees/useAttendees'
import type { AgendaItem, Decision } from './content/contentItem'
import type { Meeting } from './meeting'

/** A meeting on its page, as all sections of that page see it. */
export interface MeetingForm {
  readonly screen: EntityDetail<Meeting>
  /** Fields are bound to it. */
  readonly meeting: Meeting
  /** For what is made in the meeting. */
  readonly companyRefs: EntityReference[]
  readonly attendees: MeetingAttendees

  readonly agenda: Read<AgendaItem[]>
  readonly decided: Read<Decision[]>
  /** The corrective actions that came from the meeting. */
  readonly preventives: Read<Preventive[]>
  /** As far as they have been read. */
  readonly agendaItems: readonly AgendaItem[]
  readonly decisions: readonly Decision[]

  /** Shows a stored item in place of the one with its id, or as a new row. */
  putItem(saved: AgendaItem): void
  dropItem(id: string | undefined): void
  putDecision(saved: Decision): void
  dropDecision(id: string | undefined): void
  /** Reads the agenda again, after a change that the server made to it. */
  refreshAgendaItems(): Promise<void>
}

const key: InjectionKey<MeetingForm> = Symbol('meeting')

export const provideMeeting = (form: MeetingForm): void => provide(key, form)

/**
 * The meeting on whose page the calling component stands.
 *
 * @example
 * const { meeting, agendaItems } = useMeeting()
 */
export function useMeeting(): MeetingForm {
  const form = inject(key)
  if (!form) throw new Error('This component belongs on the page of a meeting')
  return form
}
