/*
 * Adds to the drills what goes beyond plain records: the date of the next mandatory drill, the
 * call that invites participants, and the printed report. Both routes demand their right before
 * they look up a record. The date is worked out from the drills in the records and changes
 * nothing, whereas the call sends mails and then stores on the drill who has been called, which a
 * later call reads to tell new participants from the rest. The report is built from the parts in
 * `printing.ts`.
 */
import texts from '../../../src/features/emergency/drill/texts/tr.json' with { type: 'json' }
import { defineArea, type PrintRequest } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { monthsLater } from '../../dates.ts'
import { Refusal } from '../../refusal.ts'
import type { Records } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'
import {
  day,
  dayInWords,
  facts,
  heading,
  moment,
  namesOf,
  printDocument,
  signatures,
  table,
} from './printing.ts'

interface Drill extends StoredRecord {
  companyRefs: Reference[]
  attendeeRefs?: Reference[]
  /**
   * Those who have already been sent a call. The list only grows here: someone who is later taken
   * off the drill stays in it.
   */
  drillCallSentAttendeeRefs?: Reference[]
  targets?: { name: string; successful?: boolean }[]
}

/** As the client calls them. */
const typeNames: Record<string, string> = texts.DRILL.FORMS.TYPES

/**
 * 125 seconds become "2 dk 5 sn". Zero and anything that is not a number give a dash.
 */
const duration = (seconds: unknown) => {
  const count = Number(seconds)
  return count ? `${Math.floor(count / 60)} dk ${count % 60} sn` : '-'
}

/** A numbered list in three columns. */
function inColumns(names: string[]) {
  // Seven names make columns of 3, 3 and 1. Four names make two columns of 2, because the third
  // would start at 4, beyond the last name, and is filtered out. Without names there are no
  // columns. `start + 1` lets the numbering run on from one column to the next.
  const length = Math.ceil(names.length / 3)
  const starts = [0, length, 2 * length].filter((start) => start < names.length)
  return { columns: starts.map((start) => ({ ol: names.slice(start, start + length), start: start + 1 })) }
}

/**
 * Prints the first of the found records. A drill type without a translation is printed as its raw
 * key, and a target counts as failed unless `successful` is set.
 */
function printDrill({ found: [record], params }: PrintRequest): Promise<Buffer> {
  const drill = record as Drill
  const { attendeeRefs = [], targets = [] } = drill
  return printDocument('Tatbikat raporu', [drill.uniqueName, drill.name].filter(Boolean).join(' · '), [
    facts({
      'Tatbikat türü': ((drill.drillTypes ?? []) as string[])
        .map((type) => typeNames[type] ?? type)
        .join(', '),
      'Katılan işyerleri': namesOf(drill.companyRefs),
      'Planlanan tarih': moment(drill.dueDate),
      'Gerçekleşme tarihi': moment(drill.completionDate),
      'Sonraki tatbikat': day(drill.nextMandatoryDate),
      Yer: drill.location,
      Açıklama: drill.description,
      Senaryo: drill.scenario,
      'Tahliye süresi': duration(drill.evacuationDurationInSeconds),
      'Sayım süresi': duration(drill.evacuationCountDurationInSeconds),
      'Tatbikat yerindeki kişi': drill.individualCountAtLocation,
      'Toplanma yerinde sayılan kişi': drill.individualCountAtEvacuationArea,
    }),
    heading('Hedefler'),
    table(
      ['Hedef', 'Durum'],
      targets.map(({ name, successful }) => [name, successful ? 'Başarılı' : 'Başarısız']),
      ['*', 90],
    ),
    heading('Sonuç'),
    String(drill.result ?? '-'),
    heading(`Katılımcılar (${attendeeRefs.length})`),
    inColumns(attendeeRefs.map(({ name }) => String(name))),
    ...signatures(params.signatureFieldsInfo),
  ])
}

/** A year after the last drill that was held; at once where there was none. */
function nextDate(records: Records, companyId: string, from: number) {
  const isTurkish = records.user.languageId.toUpperCase() === 'TR'
  // Counts drills that are marked completed, took place no later than `from` and had the company
  // among their participants, newest first. A drill without a completion date drops out, since a
  // comparison with NaN is false.
  const held = records
    .all<Drill>('drill')
    .filter(
      ({ companyRefs, completed, completionDate }) =>
        completed && Number(completionDate) <= from && companyRefs.some(({ _id }) => _id === companyId),
    )
    .toSorted((one, other) => Number(other.completionDate) - Number(one.completionDate))
  const date = Number(held[0]?.completionDate ?? from)
  const last = dayInWords(date, isTurkish ? 'tr' : 'en-GB')
  const reason = held.length
    ? isTurkish
      ? `Son tatbikat ${last} tarihinde yapıldı. Yılda en az bir tatbikat gerekir.`
      : `The last drill was on ${last}. At least one is needed every year.`
    : isTurkish
      ? 'İşyerinde henüz tatbikat yapılmadı. Yılda en az bir tatbikat gerekir.'
      : 'No drill has been held here yet. At least one is needed every year.'
  return { nextMandatoryDate: monthsLater(date, 12), reason }
}

export default defineArea({
  routes(app, { outbox, store }) {
    app.post('/tulan/drill/next-mandatory-date/:companyId', async (c) => {
      const { records } = c.var
      records.demand('DRILL_CREATE')
      const { _id } = records.get('company', c.req.param('companyId'))
      // The body is a bare JSON value, either milliseconds or a date as text. A text that is no
      // date gives NaN, which is refused before it can reach the calculation.
      const from = new Date(await c.req.json<number | string>()).getTime()
      if (Number.isNaN(from)) throw new Refusal(400, 'MALFORMED_REQUEST')
      return c.json(nextDate(records, _id, from))
    })

    app.get('/tulan/drill/send-drill-call/:id', (c) => {
      const { records } = c.var
      records.demand('DRILL_SEND_DRILL_CALL')
      const drill = records.get<Drill>('drill', c.req.param('id'))
      const { attendeeRefs = [], drillCallSentAttendeeRefs: called = [] } = drill
      // Compared by id, because the references are separate objects even when they mean the same
      // person.
      const known = new Set(called.map(({ _id }) => _id))
      const isNew = ({ _id }: Reference) => !known.has(_id)
      // Only the literal text "true" limits the call; a missing parameter sends it to all
      // attendees, including those called before.
      const onlyNew = c.req.query('isSendOnlyUnsentAttendees') === 'true'
      // The mail goes to the employee's address, or to the name in the reference where no address
      // is found.
      for (const { _id, name } of onlyNew ? attendeeRefs.filter(isNew) : attendeeRefs)
        outbox.send({
          kind: 'mail',
          to: String(records.find('employee', _id)?.email ?? name),
          text: `${moment(drill.dueDate)} tarihindeki "${drill.name}" tatbikatına katılmanız bekleniyor.`,
          secret: '',
        })
      // Only new attendees are appended, whichever way the call was sent, so calling everyone
      // again adds nobody twice. With A called before and A and B attending, the list becomes A,
      // B.
      const drillCallSentAttendeeRefs = [...called, ...attendeeRefs.filter(isNew)]
      // The record is stored whole, so the other fields have to be copied along with the changed
      // one.
      store.put('drill', { ...drill, drillCallSentAttendeeRefs })
      return c.json(drillCallSentAttendeeRefs)
    })
  },
  recordPrints: { drill: printDrill },
})
