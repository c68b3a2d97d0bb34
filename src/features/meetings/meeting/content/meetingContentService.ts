import { entityService } from '@/core/records/entityService'
import { outcomeOf } from '@/core/records/findCreated'
import { createReference } from '@/core/records/references'
import { get, send } from '@/core/records/requests'
import type { EntityQuery, TulanRecord } from '@/core/records/types'
import type { Meeting } from '../meeting'
import {
  type AgendaItem,
  agendaItemClass,
  type AgendaItemState,
  contentAddress,
  type ContentItem,
  type Decision,
  decisionClass,
  longestName,
} from './contentItem'

const queryItems = (query: EntityQuery) =>
  entityService.queryList<AgendaItem>(contentAddress, { classes: [agendaItemClass], ...query })
const queryDecisions = (query: EntityQuery) =>
  entityService.queryList<Decision>(contentAddress, { classes: [decisionClass], ...query })

const notConcluded: AgendaItemState[] = ['CREATED', 'TODISCUSS', 'UNDEFINED', 'STANDING', 'DECIDED']

/** The agenda item that puts a record on a coming meeting. */
export function agendaItemFor(record: TulanRecord & { description?: string }, typeCode?: string): AgendaItem {
  const { uniqueName, name, description, companyRef, companyRefs, stemmingEntityRefs = [] } = record
  const companies = companyRefs?.length ? companyRefs : companyRef && [companyRef]
  return {
    _class: '.MeetingAgendaItem',
    state: 'TODISCUSS',
    // A finding may have no short description.
    name: [uniqueName, name || description].filter(Boolean).join(':').slice(0, longestName),
    ...(companies && { companyRefs: companies }),
    ...(description && { description }),
    stemmingEntityRefs: [...stemmingEntityRefs, createReference(record, typeCode)],
  }
}

/** These act on the server, so none is answered from the cache. */
const act = (...segments: (string | undefined)[]) =>
  get([`${contentAddress}/action`, ...segments], { cacheable: false })

const conclude = ({ _id }: Meeting, itemId: string | undefined, state: AgendaItemState) =>
  act('conclude', itemId, state, _id)
const decidedItem = ({ agendaRef }: Decision) => (agendaRef ? agendaRef._id : undefined)

/** Agenda items and decisions, by the questions that meetings ask. Every operation rejects when it fails. */
export const meetingContentService = {
  /** What a new meeting of these companies could deal with. */
  getAvailableAgendaItems: (companyIds: string[]): Promise<AgendaItem[]> =>
    queryItems({ companyIds, agendaItemStates: notConcluded }),

  /** The agenda of a meeting. */
  getRelatedAgendaItems: (meetingId: string): Promise<AgendaItem[]> =>
    queryItems({ relatedMeetingIds: [meetingId] }),

  /** What was postponed from a meeting and has not been taken up since. */
  getUnattendedAgendaItems: (meetingId: string): Promise<AgendaItem[]> =>
    queryItems({
      relatedMeetingRefIdsNotIn: [meetingId],
      stemmingEntityRefIds: [meetingId],
      agendaItemStates: ['UNDEFINED'],
    }),

  getAgendaItemsByIds: async (ids: string[]): Promise<AgendaItem[]> =>
    ids.length ? queryItems({ ids }) : [],

  getDecisions: ({ _id }: Meeting): Promise<Decision[]> => queryDecisions({ stemmingEntityRefIds: [_id] }),

  getDecisionsBasedOnAgendaItem: (itemId: string): Promise<Decision[]> =>
    queryDecisions({ agendaRefIds: [itemId] }),

  /** Whether an agenda item was made from the record. */
  isAddedAsMeetingAgenda: async ({ _id }: TulanRecord): Promise<boolean> =>
    (await entityService.countByQuery(contentAddress, { stemmingEntityRefIds: [_id] })) > 0,

  /**
   * Puts a record on the agenda of a coming meeting.
   *
   * @example await meetingContentService.saveMeetingContentItem(finding, 'NCR')
   */
  saveMeetingContentItem: (record: TulanRecord, typeCode?: string): Promise<AgendaItem> =>
    entityService.create(contentAddress, agendaItemFor(record, typeCode)),

  /** The same, and notes the item in the record's `stemmingEntityRefs`; whoever calls it saves the record. */
  async createMeetingContentItemAndAddStemmingEntityToSource(
    record: TulanRecord,
    done: () => unknown,
  ): Promise<void> {
    const { _id, name } = await entityService.create(contentAddress, agendaItemFor(record))
    record.stemmingEntityRefs = [
      ...(record.stemmingEntityRefs ?? []),
      { _id: _id!, name, type: agendaItemClass },
    ]
    await done()
  },

  /** For what belongs to the meeting at hand: the message of a new item speaks of a coming one. */
  create: <Kind extends ContentItem>(item: Kind): Promise<Kind> =>
    send({
      method: 'POST',
      root: 'tulan',
      segments: [contentAddress],
      data: item,
      headers: { 'Skip-Success-Message': 'true' },
      findOutcome: outcomeOf(contentAddress, item),
    }),

  /** Postpones an item: it leaves the meeting and waits for a later one. */
  unattendAgendaItem: (meeting: Meeting, item: AgendaItem): Promise<unknown> =>
    act('unattend', meeting._id, item._id),

  setAgendaItemStateConcluded: (meeting: Meeting, itemId: string | undefined): Promise<unknown> =>
    conclude(meeting, itemId, 'CONCLUDED'),
  setAgendaItemStateDecided: (meeting: Meeting, decision: Decision): Promise<unknown> =>
    conclude(meeting, decidedItem(decision), 'DECIDED'),
  concludeAgendaItem: (meeting: Meeting, decision: Decision): Promise<unknown> =>
    conclude(meeting, decidedItem(decision), 'CONCLUDED'),
}
