/*
 * Keeps machines and their periodic checks in step. Creating a check writes its state and the next
 * due date to the machine, and a middleware recounts the days left before a machine route answers.
 * Imported rows get their references from text here and are then tied to a machine by the same
 * hook as posted checks. Day counts go through `dayOf` and due dates through `nextCheckDate`, so
 * both follow the calendar of Istanbul.
 */
import dayjs from 'dayjs'
import utc from 'dayjs/plugin/utc.js'
import type { Context } from 'hono'
import { encodeQR } from 'qr'
import { defineArea } from '../../areas.ts'
import type { Env, Reference } from '../../context.ts'
import { type Records, typeOf } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'
import { notFound, Refusal } from '../../refusal.ts'
import { day, minute } from '../../seed/random.ts'
import { refTo } from '../../seed/samples.ts'
import { itemsOf } from '../../seed/table.ts'
import { codeOf } from '../documents/qrLabels.ts'
import { machineryType, machineryTypes } from '../equipment/references.ts'
import { Fault } from '../general/imports.ts'

dayjs.extend(utc)

type Fields = Record<string, unknown>

const malformed = () => new Refusal(400, 'MALFORMED_REQUEST')
const idOf = (reference: unknown) => (reference as Reference | undefined)?._id
const plain = (text: unknown) => String(text ?? '').toLocaleLowerCase('tr')
/**
 * Lets through whole months from 1 upwards. `NaN` from unreadable text fails as well, so callers
 * may pass the result of `Number` straight in.
 */
const isCycle = (months: number) => Number.isInteger(months) && months > 0

/** The server counts in the days of Istanbul, wherever it runs. */
const istanbul = 3 * 60 * minute
/**
 * Gives the number of a calendar day, not a span of 24 hours. 20:59 UTC is 23:59 in Istanbul and
 * 21:00 UTC is already the next day, so `daysBetween` counts 1 between these two moments.
 */
const dayOf = (moment: unknown) => Math.floor((Number(moment) + istanbul) / day)
const daysBetween = (from: unknown, to: unknown) => dayOf(to) - dayOf(from)
/**
 * The months are added on Istanbul's calendar and the shift is taken back afterwards. A check at
 * 22:00 UTC on 31 January falls on 1 February there, so one month later is 1 March; without the
 * shift it would be counted from 31 January and end up in the last days of February.
 */
const nextCheckDate = (checkedAt: number, months: number) =>
  dayjs
    .utc(checkedAt + istanbul)
    .add(months, 'month')
    .valueOf() - istanbul

/**
 * The filter may arrive as one id or as a list; `flat` makes a list of both.
 */
const supervisedByUser = (ids: unknown, { createdByRef }: StoredRecord) =>
  [ids].flat().includes(idOf(createdByRef))

/**
 * A field counts as missing when it is falsy, so an empty string, 0 or `null` is refused like an
 * absent one.
 */
async function demandFields(c: Context<Env>, names: string[]): Promise<Fields> {
  const sent = await c.req.json<Fields>()
  if (!names.every((name) => sent[name])) throw malformed()
  return sent
}

/** Both the first and the last day count. */
function durationOf({ beginDate, endDate }: Fields): number | undefined {
  if (!beginDate || !endDate) return undefined
  // From the 3rd to the 5th the difference is 2 and the duration 3; a check that ends on the day
  // it began lasts 1. An end before the beginning is refused, while a missing date only leaves the
  // duration undefined.
  const days = daysBetween(beginDate, endDate)
  if (days < 0) throw malformed()
  return days + 1
}

/** In the rows of an import the user may have written another machine over the name. */
function machineOf(inspection: StoredRecord, records: Records): StoredRecord {
  // The name decides and the id only settles ties. Candidates are the machines of the inspection's
  // company whose name or code equals the referenced name, ignoring case by Turkish rules; among
  // them the one with the sent id wins, otherwise the first. So a reference with the id of one
  // machine and the name of another leads to the named one.
  const [reference] = (inspection.stemmingEntityRefs ?? []) as Reference[]
  const isMeant = ({ name, uniqueName }: StoredRecord) =>
    [name, uniqueName].map(plain).includes(plain(reference?.name))
  const named = records.query('machinery', { companyIds: [idOf(inspection.companyRef)] }).filter(isMeant)
  const machine = reference && (named.find(({ _id }) => _id === reference._id) ?? named[0])
  if (!machine) throw notFound()
  return machine
}

/** By its number, or its name in either language. */
export function readMachineryType(text: string, records: Records) {
  const found = ['tr', 'en']
    .flatMap((language) => itemsOf(machineryTypes, language))
    .find(({ _id, name }) => _id === text || plain(name) === plain(text))
  // The type is fetched again by its id, so the stored name is in the user's language even if the
  // text was written in the other one.
  if (found) return machineryType(found._id, records.user.languageId.toLowerCase())
  throw new Fault([`“${text}” diye bir ekipman türü yok.`, `There is no equipment type “${text}”.`])
}

function readOperators(text: string, { companyRef }: Fields, records: Records): Reference[] {
  const employees = records.query('employee', { companyIds: [idOf(companyRef)] })
  const names = text.split(',').map((name) => name.trim())
  // Blank pieces are skipped, so a trailing comma does no harm, but a single unknown name fails
  // the whole cell.
  return names.filter(Boolean).map((name) => {
    const found = employees.find((employee) => plain(employee.name) === plain(name))
    if (found) return refTo('employee', found)
    throw new Fault([`“${name}” adında bir çalışan yok.`, `There is no employee named “${name}”.`])
  })
}

function readCycle(text: string): number {
  if (isCycle(Number(text))) return Number(text)
  throw new Fault([`“${text}” bir ay sayısı değil.`, `“${text}” is no number of months.`])
}

/** Dangers of the sample risks, and the types of machine that they come from. */
const typesOfDangers: [RegExp, string][] = [
  [/taşlama|grind/i, '403'],
  [/kaynak/i, '404'],
  [/forklift/i, '202'],
  [/\bpres/i, '401'],
]

export default defineArea({
  filters: { machinery: { supervisedByUser }, equipmentMaintenance: { supervisedByUser } },
  afterCreate: {
    equipmentMaintenance(inspection, records, { store }) {
      // Runs after the check is stored, and writes twice: first the completed check, then, if it
      // is recent enough, the machine.
      const machine = machineOf(inspection, records)
      const [sent, ...others] = inspection.stemmingEntityRefs as Reference[]
      // A reference that turned out to mean another machine is replaced, and the ones behind it
      // stay. The duration is worked out here as well, because a check that did not come through
      // the route below would have none.
      store.put('equipmentMaintenance', {
        ...inspection,
        name: inspection.name ?? `${String(machine.name)} periyodik kontrolü`,
        stemmingEntityRefs: [sent?._id === machine._id ? sent : refTo('machinery', machine), ...others],
        durationInDays: durationOf(inspection),
      })
      // One that is entered late or planned ahead says nothing of how the machine is now.
      const checkedAt = Number(inspection.endDate ?? inspection.beginDate ?? inspection.creationDate)
      // The machine is left alone if the check lies before its last one or after today. A second
      // check on the same day still counts, as only a negative difference returns. A machine that
      // was never checked starts from 0, so any past check is later.
      if (daysBetween(machine.checkedAt ?? 0, checkedAt) < 0 || daysBetween(checkedAt, Date.now()) < 0) return
      // A machine without a cycle of its own is due again after 12 months.
      const toBeCheckedAt = nextCheckDate(checkedAt, Number(machine.periodicCheckUnitSize ?? 12))
      store.put('machinery', { ...machine, state: inspection.state, checkedAt, toBeCheckedAt })
    },
  },
  imports: {
    machinery: {
      readers: (records) => ({
        model: String,
        capacity: String,
        periodicCheckUnitSize: readCycle,
        machineryType: (text) => readMachineryType(text, records),
        operatorName: (text, row) => readOperators(text, row, records),
      }),
      // `operable` stands before the row, so a value in the row overrides it. `operatorName` is
      // taken out because its references are kept as `employeeRefs`.
      finish: ({ operatorName, ...row }) => ({
        operable: true,
        ...row,
        machineryTypeRef: row.machineryType,
        employeeRefs: operatorName,
      }),
    },
    equipmentMaintenance: {
      readers: () => ({ ekipnetRegisterNumber: String }),
      // The machine becomes the first stemming reference, the place where `machineOf` looks for
      // it.
      finish: ({ machineryRef, ...row }) => ({ ...row, stemmingEntityRefs: [machineryRef] }),
    },
  },
  routes(app, { store }) {
    // The days left are those of the day on which they are read.
    app.use('/tulan/machinery/*', (_c, next) => {
      // `durationInDays` is derived but stored, so it goes stale at midnight. It turns negative
      // once the check is overdue and is undefined without a due date. Only machines whose number
      // has changed are written again. This has to stay registered ahead of the routes that read
      // machines.
      for (const machine of store.all('machinery')) {
        const durationInDays = machine.toBeCheckedAt
          ? daysBetween(Date.now(), machine.toBeCheckedAt)
          : undefined
        if (durationInDays !== machine.durationInDays) store.put('machinery', { ...machine, durationInDays })
      }
      return next()
    })
    // Only checks the body and then passes the request on. Hono keeps the parsed body, so the next
    // handler can read it again.
    app.on(['POST', 'PUT'], '/tulan/machinery', async (c, next) => {
      await demandFields(c, ['name', 'companyRef'])
      await next()
    })
    app.post('/tulan/machinery/getNextMachineryCheckDate/:months', async (c) => {
      c.var.records.demand(typeOf('machinery').rights.read)
      const [months, checkedAt] = [Number(c.req.param('months')), await c.req.json<unknown>()]
      if (!isCycle(months) || typeof checkedAt !== 'number') throw malformed()
      return c.json(nextCheckDate(checkedAt, months))
    })
    app.get('/tulan/machinery/:id/qr-code', (c) => {
      const { records } = c.var
      records.demand(typeOf('machinery').rights.read)
      const code = codeOf(new URL(c.req.url).origin, records.get('machinery', c.req.param('id')))
      return c.body(encodeQR(code, 'svg'), 200, { 'Content-Type': 'image/svg+xml' })
    })

    app.on(['POST', 'PUT'], '/tulan/equipmentMaintenance', async (c) => {
      const { records } = c.var
      const sent = await demandFields(c, ['givenOrganization', 'assessmentWorkerName', 'state'])
      // The server's count comes last and so replaces any duration that the client sent. Reversed
      // dates are refused here, before a record is created or updated.
      const fields = { ...sent, durationInDays: durationOf(sent) }
      const action = c.req.method === 'POST' ? 'create' : 'update'
      return c.json(records.together(() => records[action]('equipmentMaintenance', fields)))
    })
  },
  seeds: {
    risksOfMachineTypes: {
      after: ['incidents'],
      fill({ store }) {
        for (const risk of store.all('risk')) {
          // The first matching pattern wins, so their order matters for a name that fits two. A
          // risk that fits none gets the empty list, hence no `typeId`, and stays as it is.
          const [, typeId] = typesOfDangers.find(([danger]) => danger.test(String(risk.name))) ?? []
          if (typeId) store.put('risk', { ...risk, machineryTypeRefs: [machineryType(typeId)] })
        }
      },
    },
  },
})
