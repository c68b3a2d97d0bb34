/*
 * Manages the people of subcontractors: saving, transfer to another firm, training links, photos
 * and sheet import. Creating and updating share `checked`, which validates what was sent and
 * overrides the fields a client may not decide. A change of firm goes through `transfer` instead,
 * which writes the history, clears the old jobs and then stores the person. The import answers
 * with a comparison against the firm's present people and stores nothing itself. The seed reuses
 * noteTransfer to give one sample person an earlier firm.
 */
import type { Reference, User } from '../../context.ts'
import { defineArea } from '../../areas.ts'
import { noteState } from '../../records/history.ts'
import { newRecordId } from '../../records/recordIds.ts'
import { referenceTo, type Records } from '../../records/records.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { forbidden, notFound, Refusal } from '../../refusal.ts'
import { sampleUserId, userRef } from '../../seed/accounts.ts'
import { at, day } from '../../seed/random.ts'
import { refTo } from '../../seed/samples.ts'
import { issueToken, trainingLink } from '../../session/contentTokens.ts'
import { answerPhoto } from '../employees/employeeRecords.ts'
import { answerTrial, Fault } from '../general/imports.ts'
import { jobsOf, workerTrainingReport } from './workerTrainings.ts'

type Fields = Record<string, unknown>

const path = 'subcontractor-employee'
const idOf = (reference: unknown) => (reference as Reference | undefined)?._id
const isOfFirm = ({ user }: Records) => !!user.relatedContractorRefs
const malformed = () => new Refusal(400, 'MALFORMED_REQUEST')

/** What was sent, with what only the server may say of a person. */
function checked(records: Records, store: Store, sent: Fields, known?: StoredRecord): Fields {
  const { givenName, surname, uniqueName } = sent
  if (!givenName || !surname || !idOf(sent.subcontractorRef)) throw malformed()
  // The person being saved doesn't count as a holder of the number, and the same number may exist
  // under another ownerId.
  const isTaken = ({ _id, ...other }: StoredRecord) =>
    _id !== sent._id && other.uniqueName === uniqueName && other.ownerId === sent.ownerId
  // Saves with an empty or unchanged number skip the search through everybody.
  const isNewNumber = uniqueName && uniqueName !== known?.uniqueName
  if (isNewNumber && store.all(path).some(isTaken)) throw new Refusal(409, 'EMPLOYEE_UNIQUEID_TAKEN')
  // The sent state comes first, then the stored one. Somebody new without a state is
  // NOT_PROHIBITED.
  const state = sent.state ?? known?.state ?? 'NOT_PROHIBITED'
  // A firm neither bans its own people nor lets them in again.
  if (isOfFirm(records) && state !== (known?.state ?? 'NOT_PROHIBITED')) throw forbidden()
  // The spread has to come first, as the fields after it override what was sent. photoExists is
  // thus the stored value, and undefined for somebody new.
  return {
    ...sent,
    name: `${String(givenName)} ${String(surname)}`,
    state,
    photoExists: known?.photoExists,
    // Another firm gets somebody by a transfer only.
    subcontractorRef: known?.subcontractorRef ?? sent.subcontractorRef,
  }
}

function noteTransfer(
  store: Store,
  person: StoredRecord,
  to: Reference,
  by: Reference,
  creationDate: number,
) {
  // `fromValue` is read from the person, so callers pass the record as it was before the move. The
  // date is a parameter because the seed gives a moment of its own.
  store.put('entity-history', {
    _id: newRecordId(),
    _class:
      'com.halvestor.tulan.model.history.subcontractoremployee.SubcontractorEmployeeSubcontractorRefChangeHistory',
    ownerId: person.ownerId,
    entityRef: refTo(path, person),
    fromValue: person.subcontractorRef,
    toValue: to,
    creationDate,
    createdByRef: by,
  })
}

function transfer(records: Records, store: Store, sent: StoredRecord): StoredRecord {
  const person = records.get(path, sent._id)
  const firm = records.get('subcontractor', idOf(sent.subcontractorRef) ?? '')
  // A transfer to the present firm is refused too; it would leave a history entry without a change
  // and take the person out of the firm's jobs.
  if (firm.state === 'PROHIBITED' || firm._id === idOf(person.subcontractorRef)) throw malformed()
  const subcontractorRef = refTo('subcontractor', firm)
  noteTransfer(store, person, subcontractorRef, referenceTo(records.user), Date.now())
  // Nobody enters any longer for the firm that they have left.
  for (const job of jobsOf(store, person)) {
    const others = (job.relatedEmployeeRefs as Reference[]).filter(({ _id }) => _id !== person._id)
    store.put('subcontractor-job', { ...job, relatedEmployeeRefs: others })
  }
  // Builds on the stored person; of what was sent, just the two ids were used, so other changed
  // fields are ignored.
  return store.put(path, { ...person, subcontractorRef })
}

/** People whom a sheet names again are changed, and those it lacks are offered to be removed. */
function compared(records: Records, firm: StoredRecord, rows: Fields[]) {
  const people = records.query(path, { subcontractorIds: [firm._id] })
  const byNumber = new Map(people.map((person) => [person.uniqueName, person]))
  const subcontractorRef = refTo('subcontractor', firm)
  const named = rows.map((row) => ({
    ...row,
    name: `${String(row.givenName)} ${String(row.surname)}`,
    ownerId: firm.ownerId,
    subcontractorRef,
  }))
  const numbers = new Set(rows.map(({ uniqueName }) => uniqueName))
  // With people numbered 2 and 3 in the firm and rows numbered 1 and 2, 1 is new, 2 is updated and
  // 3 is offered for removal. An update keeps stored fields that the row lacks. People without a
  // number can't be compared with the sheet, so they aren't offered for removal.
  return {
    newEntities: named.filter((row: Fields) => !byNumber.has(row.uniqueName)),
    updatedEntities: named.flatMap((row: Fields) => {
      const known = byNumber.get(row.uniqueName)
      return known ? { ...known, ...row } : []
    }),
    removedEntities: people.filter(({ uniqueName }) => uniqueName && !numbers.has(uniqueName)),
  }
}

/** What sets some of the sample people apart. */
const samples: Record<string, Fields> = {
  'Piotr Lewan': {
    uniqueName: undefined,
    internalOrPassportNumber: 'EA 4417230',
    citizenshipRef: { _id: '616', name: 'Polonya', type: 'com.halvestor.tulan.model.reference.Country' },
  },
  'Andrei Pop': {
    uniqueName: undefined,
    internalOrPassportNumber: '058114392',
    citizenshipRef: { _id: '642', name: 'Romanya', type: 'com.halvestor.tulan.model.reference.Country' },
  },
  'Halil Sönmezer': { email: 'halil.sonmezer@zielonka.example', address: 'Kirazpınar Mah., Gebze, Kocaeli' },
  'Zeki Balkan': { cellPhone: undefined },
  'Ferhat Günaltay': {
    state: 'PROHIBITED',
    prohibitionInfo: {
      prohibitionReasonDescription: 'Emniyet kemeri takmadan yüksekte çalışma, iki kez uyarıldı',
      prohibitionStartDate: at(9),
      prohibitedByRef: userRef('safety'),
    },
  },
  'Adem Kirazlı': { archived: true },
}

export default defineArea({
  filters: {
    '*': {
      // `wanted` may be one state or a list; `flat` makes both a list.
      excludedProhibitionStates: (wanted, { state }) => ![wanted].flat().includes(state),
    },
  },
  imports: { [path]: { updates: true } },
  defaults: { [path]: () => ({ state: 'NOT_PROHIBITED' }) },
  routes(app, { store, outbox }) {
    app.post(`/tulan/${path}`, async (c) => {
      const { records } = c.var
      const sent = await c.req.json<Fields>()
      return c.json(records.create(path, checked(records, store, sent)))
    })
    app.put(`/tulan/${path}`, async (c) => {
      const { records } = c.var
      const sent = await c.req.json<StoredRecord>()
      const known = records.get(path, sent._id)
      const saved = records.update(path, checked(records, store, sent, known))
      // Takes the state that was saved, as `checked` may have filled it in when none was sent.
      noteState(store, records, known, saved.state)
      return c.json(saved)
    })

    app.post(`/tulan/${path}/transfer-employees`, async (c) => {
      const { records } = c.var
      if (!records.user.managingRoles.includes('SUBCONTRACTING_MANAGER')) throw forbidden()
      const people = await c.req.json<StoredRecord[]>()
      if (!Array.isArray(people)) throw malformed()
      return c.json(records.together(() => people.map((person) => transfer(records, store, person))))
    })

    app.get(`/tulan/${path}/send/job-training-sms/:id/:phone?`, (c) => {
      const person = c.var.records.get(path, c.req.param('id'))
      // A number in the address goes before the stored one; without either the answer is null and
      // no link is made.
      const to = c.req.param('phone') ?? (person.cellPhone as string | undefined)
      if (!to) return c.json(null)
      const text = 'Saha eğitimleriniz sizi bekliyor.'
      outbox.send({ kind: 'sms', to, text, secret: trainingLink(c, store, person) })
      return c.json({ sent: true })
    })
    app.get(`/tulan/${path}/remote-training-report/:id`, (c) =>
      c.json(workerTrainingReport(store, c.var.records.get(path, c.req.param('id')))),
    )
    // The photo is looked up by the id of the fetched record, so records.get decides first whether
    // the user reaches the person.
    app.get(`/tulan/${path}/img/:id`, (c) =>
      answerPhoto(c, store, c.var.records.get(path, c.req.param('id'))._id),
    )

    app.post('/tulan/content-token', async (c) => {
      const { type, entityRef } = await c.req.json<{ type: string; entityRef?: Reference }>()
      if (type !== 'SUBCONTRACTOR_EMPLOYEE_INFO') throw notFound()
      const person = c.var.records.get(path, idOf(entityRef) ?? '')
      // Milliseconds, like Date.now(). The same moment goes into the token and into the answer.
      const expires = Date.now() + 30 * day
      const token = issueToken(store, { type, person, expires })
      // The token stands after the #, a part of the address that browsers don't send to the server
      // when they open it.
      return c.json({
        url: `${new URL(c.req.url).origin}/tokened#/subcontractor-employee-info/${token}`,
        expires,
      })
    })

    app.post(`/tulan/${path}/import/upload/:firmId`, async (c) => {
      const { records } = c.var
      records.demand('SUBCONTRACTOR_EMPLOYEE_CREATE')
      const firm = records.get('subcontractor', c.req.param('firmId'))
      const { newEntities, errors } = await answerTrial(c, path, undefined, {
        // Numbers held by the firm itself pass, since `compared` turns those rows into updates. A
        // number that belongs to another firm's person throws a Fault instead.
        uniqueName(number) {
          const owner = store.all(path).find(({ uniqueName }) => uniqueName === number)
          if (!owner || idOf(owner.subcontractorRef) === firm._id) return number
          throw new Fault([
            `“${number}” başka bir alt işverenin çalışanına ait.`,
            `“${number}” belongs to somebody of another subcontractor.`,
          ])
        },
      })
      return c.json({ ...compared(records, firm, newEntities), errors })
    })
  },
  seeds: {
    subcontractorPeople: {
      after: ['subcontractors'],
      fill({ store }) {
        const { relatedContractorRefs } = store.get<User>('user', sampleUserId('subcontractor'))!
        const [firm] = (relatedContractorRefs ?? []) as Reference[]
        for (const person of store.all(path)) {
          // The representative has entered the firm's people.
          const isOwn = idOf(person.subcontractorRef) === firm?._id
          const createdByRef = isOwn ? userRef('subcontractor') : person.createdByRef
          // The sample's own fields come last and win, and an explicit undefined there clears a
          // field. Names without an entry in `samples` add nothing.
          store.put(path, { ...person, createdByRef, ...samples[String(person.name)] })
        }
        const moved = store.all(path).find(({ name }) => name === 'Halil Sönmezer')!
        const former = store.all('subcontractor').find(({ name }) => name === 'Aksu İskele')!
        const now = moved.subcontractorRef as Reference
        // A copy with the former firm, made for the history entry alone; the stored person keeps
        // the present firm.
        const before = { ...moved, subcontractorRef: refTo('subcontractor', former) }
        noteTransfer(store, before, now, userRef('admin'), at(96))
      },
    },
  },
})
