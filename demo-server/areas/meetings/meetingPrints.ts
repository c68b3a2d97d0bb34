/*
 * Prints a meeting as an A4 PDF in three forms: the call, the attendance list and the minutes.
 * Each route hands print a title key and a function that builds the body; print checks the right,
 * loads the meeting, picks the language, puts the common head on top and renders the whole. The
 * section builders return arrays of PDF content, which the minutes join in the order agenda,
 * decisions, signatures.
 */
import type { Context } from 'hono'
import { defineArea } from '../../areas.ts'
import type { Env } from '../../context.ts'
import type { Records } from '../../records/records.ts'
import { itemOf } from '../../seed/table.ts'
import { makePdf } from '../documents/makePdf.ts'
import { attendeesOf, contentOf, type Meeting } from './meetings.ts'

/**
 * The keys call, attendance and minutes are also the title argument of print, so they must exist
 * in both languages.
 */
const words = {
  tr: {
    locale: 'tr',
    call: 'İSG Kurulu Toplantı Çağrısı',
    attendance: 'Toplantı Katılımcı İmza Listesi',
    minutes: 'İSG Kurulu Toplantı Tutanağı',
    invited: 'Aşağıdaki gündemi görüşmek üzere toplantıya katılmanız rica olunur.',
    agenda: 'Gündem',
    decisions: 'Kararlar',
    attendees: 'Katılımcılar',
    name: 'Adı soyadı',
    occupation: 'Meslek',
    role: 'Kuruldaki görevi',
    signature: 'İmza',
    decision: 'Karar',
    responsible: 'Sorumlu',
    due: 'Termin',
    none: 'Yok',
  },
  en: {
    locale: 'en-GB',
    call: 'Call to the OHS committee meeting',
    attendance: 'Attendance list',
    minutes: 'Minutes of the OHS committee meeting',
    invited: 'You are invited to discuss the following agenda.',
    agenda: 'Agenda',
    decisions: 'Decisions',
    attendees: 'Attendees',
    name: 'Name',
    occupation: 'Occupation',
    role: 'Role in the committee',
    signature: 'Signature',
    decision: 'Decision',
    responsible: 'Responsible',
    due: 'Due',
    none: 'None',
  },
}
type Words = (typeof words)['tr']

/**
 * Columns are the stored role code, the Turkish and the English name; attendance picks the name by
 * the reader's language.
 */
const roles = `
  CHAIR | Başkan | Chair
  MEMBER | Üye | Member
  LEADER | Lider | Leader
  SECRETARY | Sekreter | Secretary
  REPRESENTATIVE | Çalışan temsilcisi | Employee representative
`
/**
 * Case does not matter, and every language but Turkish falls back to English.
 */
const languageOf = ({ user }: Records) => (user.languageId.toLowerCase() === 'tr' ? 'tr' : 'en')

/**
 * Fixes printed dates to one zone whatever the server's own is: 22:30 UTC prints as 01:30 on the
 * next day.
 */
const timeZone = 'Europe/Istanbul'
const heading = (text: string) => ({ text, bold: true, fontSize: 12, margin: [0, 14, 0, 6] })
/**
 * The heights function returns 0 for the header, row 0, so only the rows below it get rowHeight.
 * With 26 the header stays compact and each signer has room to write; without a rowHeight the
 * content sets the height.
 */
const table = (widths: (string | number)[], body: string[][], rowHeight?: number) => ({
  table: { headerRows: 1, widths, body, dontBreakRows: true, heights: (row: number) => row && rowHeight },
  layout: 'lightHorizontalLines',
})

/** Some decisions have no date. */
const dayOf = (date: number | undefined, { locale }: Words) =>
  date ? new Date(date).toLocaleDateString(locale, { timeZone }) : ''

/**
 * The filters drop absent parts together with their separators: without an endDate the line is
 * just the start, and with one the end adds only its time.
 */
function head(texts: Words, title: string, { name, companyRefs, location, dueDate, endDate }: Meeting) {
  const moment = (date: number, format: object) =>
    new Date(date).toLocaleString(texts.locale, { timeZone, ...format })
  const start = moment(dueDate, { dateStyle: 'long', timeStyle: 'short' })
  return [
    { text: title, fontSize: 16, bold: true },
    { text: companyRefs.map((company) => company.name).join(', '), margin: [0, 4, 0, 0] },
    [start, endDate && moment(endDate, { timeStyle: 'short' })].filter(Boolean).join(' – '),
    [location, name].filter(Boolean).join(' · '),
  ]
}

function agenda(texts: Words, records: Records, meeting: Meeting) {
  const items = contentOf(records, meeting, 'MeetingAgendaItem')
  // A description that merely repeats the name is left out, so the same text is not printed twice.
  const list = items.map(({ name, description }) =>
    description && description !== name ? `${name}\n${description}` : name,
  )
  return [heading(texts.agenda), list.length ? { ol: list } : texts.none]
}

/**
 * Without signers everyone attending is listed. An empty list of signers leaves nobody, and then
 * the heading goes too. Ids that match no attendee are dropped, and an id given twice yields two
 * rows.
 */
function attendance(texts: Words, records: Records, meeting: Meeting, signers?: string[]) {
  const attendees = attendeesOf(records, meeting)
  // The signers in the order in which they were chosen.
  const shown = signers
    ? signers.flatMap((id) => attendees.find(({ entityRef }) => entityRef._id === id) ?? [])
    : attendees
  if (!shown.length) return []
  // The empty last cell is the space for the signature.
  const rows = shown.map(({ entityRef, occupation = '', role }) => [
    entityRef.name ?? '',
    occupation,
    role ? itemOf(roles, languageOf(records), role).name : '',
    '',
  ])
  return [
    heading(texts.attendees),
    table(['*', '*', 90, 130], [[texts.name, texts.occupation, texts.role, texts.signature], ...rows], 26),
  ]
}

/**
 * Fills the table's three columns in the order of its header: decision, responsible, due date. A
 * missing person or date leaves an empty cell, and no decisions at all print the word for none.
 */
function decisions(texts: Words, records: Records, meeting: Meeting) {
  const rows = contentOf(records, meeting, 'MeetingDecision').map(
    ({ name, description, responsible = '', dueDate }) => [
      description && description !== name ? `${name}\n${description}` : name,
      responsible,
      dayOf(dueDate, texts),
    ],
  )
  return [
    heading(texts.decisions),
    rows.length
      ? table(['*', 110, 70], [[texts.decision, texts.responsible, texts.due], ...rows])
      : texts.none,
  ]
}

/**
 * The right is demanded before the meeting is looked up.
 */
async function print(
  c: Context<Env>,
  title: 'call' | 'attendance' | 'minutes',
  content: (texts: Words, records: Records, meeting: Meeting) => unknown[],
): Promise<Response> {
  const { records } = c.var
  records.demand('MEETING_READ')
  const meeting = records.get<Meeting>('meeting', c.req.param('id')!)
  const texts = words[languageOf(records)]
  const pdf = await makePdf({
    pageSize: 'A4',
    defaultStyle: { fontSize: 10 },
    content: [...head(texts, texts[title], meeting), ...content(texts, records, meeting)],
  })
  return c.body(new Uint8Array(pdf), 200, { 'Content-Type': 'application/pdf' })
}

export default defineArea({
  routes(app) {
    app.get('/tulan/meeting/agenda-call/:id', (c) =>
      print(c, 'call', (texts, ...of) => [
        { text: texts.invited, margin: [0, 14, 0, 0] },
        ...agenda(texts, ...of),
      ]),
    )
    // print passes three arguments, so signers stays undefined and the list shows all attendees.
    app.get('/tulan/meeting/attendee/:id', (c) => print(c, 'attendance', attendance))
    app.get('/tulan/meeting/decision/:id', (c) => {
      // A missing parameter gives undefined and so the full list. An empty one gives [''],
      // filtered to [], and so no list. "b,a" gives b, then a.
      const signers = c.req.query('signatureFieldsInfo')?.split(',').filter(Boolean)
      return print(c, 'minutes', (texts, ...of) => [
        ...agenda(texts, ...of),
        ...decisions(texts, ...of),
        ...attendance(texts, ...of, signers),
      ])
    })
  },
})
