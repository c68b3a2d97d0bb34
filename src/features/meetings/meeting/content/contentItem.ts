import type { EntityReference, TulanRecord } from '@/core/records/types'

const model = 'com.halvestor.tulan.model.meeting'

export const contentClass = `${model}.MeetingContentItem`
export const agendaItemClass = `${model}.MeetingAgendaItem`
export const decisionClass = `${model}.MeetingDecision`
export const contentAddress = 'meeting-content-item'

/** A longer name could not be saved in the forms. */
export const longestName = 400

/** Until its meeting is saved an item is CREATED; a postponed one is UNDEFINED until a meeting takes it up. */
export type AgendaItemState = 'CREATED' | 'UNDEFINED' | 'TODISCUSS' | 'STANDING' | 'DECIDED' | 'CONCLUDED'

/** What meetings deal with: agenda items and decisions. */
export interface ContentItem extends TulanRecord {
  description?: string
  /** The meetings that it is on. */
  relatedMeetingRefs?: EntityReference[]
}

export interface AgendaItem extends ContentItem {
  state?: AgendaItemState
  /** There is a copy of it for a next meeting. */
  repeatedOnNextMeeting?: boolean
}

export interface Decision extends ContentItem {
  /** The agenda item that is decided. */
  agendaRef?: Partial<EntityReference> | '' | null
  dueDate?: number | null
  responsible?: string
  assigneeRefs?: EntityReference[]
}

/** The references with one to this meeting, under the meeting's current name. */
export function withMeeting(references: EntityReference[] = [], meeting: EntityReference): EntityReference[] {
  return references.some(({ _id }) => _id === meeting._id)
    ? references.map((one) => (one._id === meeting._id ? { ...one, name: meeting.name } : one))
    : [...references, meeting]
}

/** The references without the first one to this meeting. */
export function withoutMeeting(references: EntityReference[] = [], meetingId?: string): EntityReference[] {
  const index = references.findIndex(({ _id }) => _id === meetingId)
  return index < 0 ? references : references.toSpliced(index, 1)
}

const awaitsDiscussion: readonly unknown[] = ['CREATED', 'UNDEFINED', 'TODISCUSS']

/** The state of an item once its meeting is stored. Only a new meeting takes up what was decided before. */
export const stateInMeeting = (state: AgendaItem['state'], isNewMeeting: boolean): AgendaItem['state'] =>
  awaitsDiscussion.includes(state) || (isNewMeeting && state === 'DECIDED') ? 'TODISCUSS' : state

/** An agenda item as its meeting has to store it. */
export const itemOfMeeting = (
  item: AgendaItem,
  meeting: EntityReference,
  isNewMeeting: boolean,
): AgendaItem => ({
  ...item,
  stemmingEntityRefs: withMeeting(item.stemmingEntityRefs, meeting),
  relatedMeetingRefs: withMeeting(item.relatedMeetingRefs, meeting),
  state: stateInMeeting(item.state, isNewMeeting),
})

/** A decision as its meeting has to store it. */
export function decisionOfMeeting({ agendaRef, ...decision }: Decision, meeting: EntityReference): Decision {
  return {
    ...decision,
    ...(agendaRef && { agendaRef }),
    relatedMeetingRefs: withMeeting(decision.relatedMeetingRefs, meeting),
  }
}
