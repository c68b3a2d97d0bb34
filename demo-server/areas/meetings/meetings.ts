/*
 * Serves the meeting routes and the shared readers behind them: agenda items and decisions live in
 * one collection, are told apart by class and are tied to meetings by references. contentOf and
 * attendeesOf gather what belongs to a meeting, for the routes here and for the printed forms. The
 * filters answer list queries over the same references. The writing routes either pass a change to
 * records.update or, for a holder of the meeting right, store only an item's ties and state
 * directly.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { monthsLater } from '../../dates.ts'
import type { Records } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'
import { Refusal } from '../../refusal.ts'
import { allCompanies, companyRef } from '../../seed/companies.ts'
import { hazardOf } from '../../seed/employees.ts'

type Fields = Record<string, unknown>

export interface Meeting extends StoredRecord {
  name: string
  number?: string
  location?: string
  dueDate: number
  endDate?: number
  companyRefs: Reference[]
  attendeeRefs?: Reference[]
}

/**
 * One shape for agenda items and decisions. relatedMeetingRefs lists the meetings an item is on,
 * and contentOf goes by it; stemmingEntityRefs is kept apart from that.
 */
export interface ContentItem extends StoredRecord {
  name: string
  description?: string
  state?: string
  stemmingEntityRefs?: Reference[]
  relatedMeetingRefs?: Reference[]
  agendaRef?: Reference
  dueDate?: number
  responsible?: string
}

const content = 'meeting-content-item'
/**
 * Takes null, a single reference or a list and always returns a list of ids, so callers need not
 * know how a field is stored.
 */
const idsOf = (references: unknown) => [references ?? []].flat().map((one) => (one as Reference)._id)
/**
 * True when the two sides share at least one id; wanted may be one id or several. An empty side
 * gives false.
 */
const hasAny = (references: unknown, wanted: unknown) =>
  idsOf(references).some((id) => [wanted].flat().includes(id))

/** Clients write short names of classes and ask for full ones. */
const shortClass = (name: unknown) => String(name).split('.').at(-1)

export const contentOf = (
  records: Records,
  meeting: Meeting,
  kind: 'MeetingAgendaItem' | 'MeetingDecision',
) =>
  records
    .all<ContentItem>(content)
    .filter(
      ({ _class, relatedMeetingRefs }) =>
        shortClass(_class) === kind && hasAny(relatedMeetingRefs, meeting._id),
    )

/** Months between two meetings, by hazard class. */
const interval = { HIGH: 1, NORMAL: 2, LOW: 3 }

/**
 * A company that is not among the sample companies counts as LOW. A start on 10 January thus leads
 * to April for LOW, March for NORMAL and February for HIGH.
 */
function nextMandatoryDate(companyId: string, start: number) {
  const company = allCompanies.find((one) => companyRef(one)._id === companyId)
  const hazard = company ? hazardOf(company) : 'LOW'
  return {
    nextMandatoryDate: monthsLater(start, interval[hazard]),
    reason: `MEETING.NEXT_DATE_REASONS.${hazard}`,
  }
}

/** Who attends, with what the committee and the personnel files say of them. */
export function attendeesOf(records: Records, meeting: Meeting) {
  const companyIds = idsOf(meeting.companyRefs)
  // Only seats in the 'ISG' group of one of the meeting's companies count, so a role held in
  // another group is not shown.
  const seats = records
    .all('predefined-employee-group-membership')
    .filter(({ groupId, companyRefs }) => groupId === 'ISG' && hasAny(companyRefs, companyIds))
  // Keeps the order of attendeeRefs and drops nobody: without an employee record or a seat, those
  // fields are simply absent from the row. Of several seats the first one found gives the role.
  return (meeting.attendeeRefs ?? []).map((entityRef) => {
    const employee = records.find('employee', entityRef._id)
    const seat = seats.find(({ groupableRef }) => hasAny(groupableRef, entityRef._id))
    return {
      entityRef,
      ...(employee && {
        companyRef: employee.companyRef as Reference,
        occupation: employee.occupation as string | undefined,
      }),
      ...(seat && { role: seat.role as string }),
    }
  })
}

/** What a meeting may change of an item that somebody else has put on its agenda. */
const ties = ['state', 'stemmingEntityRefs', 'relatedMeetingRefs'] as const
/**
 * The fields that make up the item itself. A change in one of these sends the whole request to
 * records.update.
 */
const own = ['name', 'description', 'dueDate', 'responsible', 'agendaRef'] as const
/**
 * Missing, null and '' count as equal, so a form that sends an empty string for an absent field
 * changes nothing. Objects are compared as JSON text, where the order of keys matters.
 */
const isSame = (one: Fields, other: Fields, fields: readonly string[]) =>
  fields.every((field) => JSON.stringify(one[field] ?? '') === JSON.stringify(other[field] ?? ''))

export default defineArea({
  filters: {
    [content]: {
      classes: (wanted, { _class }) => [wanted].flat().map(shortClass).includes(shortClass(_class)),
      relatedMeetingIds: (wanted, { relatedMeetingRefs }) => hasAny(relatedMeetingRefs, wanted),
      // Items without any meeting pass too, since hasAny is false for them.
      relatedMeetingRefIdsNotIn: (wanted, { relatedMeetingRefs }) => !hasAny(relatedMeetingRefs, wanted),
      stemmingEntityRefIds: (wanted, { stemmingEntityRefs }) => hasAny(stemmingEntityRefs, wanted),
      agendaItemStates: (wanted, { state }) => [wanted].flat().includes(state),
      agendaRefIds: (wanted, { agendaRef }) => hasAny(agendaRef, wanted),
    },
  },
  routes(app, { store, outbox }) {
    app.post('/tulan/meeting/next-mandatory-date/:companyId', async (c) => {
      const { _id } = c.var.records.get('company', c.req.param('companyId'))
      // Accepts a timestamp or a date string; text that is no date becomes NaN and is refused.
      const start = new Date(await c.req.json<number | string>()).getTime()
      if (Number.isNaN(start)) throw new Refusal(400, 'MALFORMED_REQUEST')
      return c.json(nextMandatoryDate(_id, start))
    })

    app.get('/tulan/meeting/meeting-attendees/:id', (c) => {
      const { records } = c.var
      records.demand('MEETING_READ')
      const rows = attendeesOf(records, records.get<Meeting>('meeting', c.req.param('id')))
      // The answer is an object with keys 'attendee 1', 'attendee 2' and so on, in the order of
      // attendance, and not an array.
      return c.json(Object.fromEntries(rows.map((row, index) => [`attendee ${index + 1}`, row])))
    })

    app.get('/tulan/meeting/send-meeting-call/:id', (c) => {
      const { records } = c.var
      records.demand('MEETING_READ')
      const meeting = records.get<Meeting>('meeting', c.req.param('id'))
      // One recorded decision is enough to treat the meeting as held. The mail then links to the
      // minutes, otherwise to the call.
      const isHeld = contentOf(records, meeting, 'MeetingDecision').length > 0
      for (const { name = '' } of meeting.attendeeRefs ?? [])
        outbox.send({
          kind: 'mail',
          to: name,
          text: `${meeting.name}: ${isHeld ? 'toplantı raporu' : 'toplantı çağrısı'}`,
          secret: `tulan/meeting/${isHeld ? 'decision' : 'agenda-call'}/${meeting._id}`,
        })
      return c.json({ value: true })
    })

    app.put(`/tulan/${content}`, async (c) => {
      const { records } = c.var
      const sent = await c.req.json<Fields>()
      const known = records.get(content, String(sent._id))
      // A request that leaves out a filled field such as the name counts as a change too, so the
      // tie-only path below needs the item sent with its own fields intact.
      if (!isSame(sent, known, own)) return c.json(records.update(content, sent))
      // Whoever holds a meeting deals with what others have put on its agenda.
      records.demand('MEETING_MODIFY_CREATEDBY_SELF')
      // Only these four fields are taken from the request and laid over the stored item; other
      // differences in what was sent are dropped.
      const tied = Object.fromEntries([...ties, 'repeatedOnNextMeeting'].map((field) => [field, sent[field]]))
      return c.json(store.put(content, { ...known, ...tied }))
    })

    // The meeting need not be stored yet: items are postponed and concluded while it is being called.
    app.get(`/tulan/${content}/action/unattend/:meetingId/:id`, (c) => {
      const { records } = c.var
      records.demand('MEETING_MODIFY_CREATEDBY_SELF')
      const item = records.get<ContentItem>(content, c.req.param('id'))
      // Removes this one meeting and keeps the others. The item returns to 'UNDEFINED' and can be
      // put on another agenda.
      const relatedMeetingRefs = item.relatedMeetingRefs?.filter(
        ({ _id }) => _id !== c.req.param('meetingId'),
      )
      return c.json(store.put(content, { ...item, relatedMeetingRefs, state: 'UNDEFINED' }))
    })

    // The pattern in the path admits only the two final states, so no other value can be written.
    app.get(`/tulan/${content}/action/conclude/:id/:state{CONCLUDED|DECIDED}/:meetingId`, (c) => {
      const { records } = c.var
      records.demand('MEETING_MODIFY_CREATEDBY_SELF')
      const item = records.get<ContentItem>(content, c.req.param('id'))
      // 'STANDING' is itself the state, so concluding such an item would erase the mark that makes
      // it recur.
      if (item.state === 'STANDING') throw new Refusal(409, 'STANDING_AGENDA_ITEM')
      return c.json(store.put(content, { ...item, state: c.req.param('state') }))
    })
  },
})
