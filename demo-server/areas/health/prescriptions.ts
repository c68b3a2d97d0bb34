/*
 * Lets prescriptions be sent to the insurer and deleted there, and guards those that the insurer
 * holds. Sending and deleting both go through `note`, which appends the action to the history in
 * `medulaInfo`, and the result is then stored. `isHeld` reads that state to decide whether a
 * prescription may still be changed, sent or removed. Prescriptions are also added to the answers
 * of examination queries, and the seeds give existing ones a varied history.
 */
import type { Context } from 'hono'
import { defineArea } from '../../areas.ts'
import type { Env, Reference } from '../../context.ts'
import type { Records } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'
import { notFound, Refusal } from '../../refusal.ts'
import { day, random } from '../../seed/random.ts'
import { prescriptionTemplates } from './medicine.ts'
import { demandCompletion, demandSignature } from './signing.ts'

const path = 'prescription'
const modifyRight = 'PRESCRIPTION_MODIFY_CREATEDBY_SELF'

/**
 * `lastActionDate` equals the `replyDate` of the newest transaction, because `note` writes both
 * together.
 */
interface Medula {
  medulaState?: string
  medulaPrescriptionId?: string
  goingToBeSent?: boolean
  lastActionDate?: number
  medulaTransactions?: { replyDate: number; transactionType: string }[]
}
interface Prescription extends StoredRecord {
  identifier?: string
  items?: { _class: string }[]
  prescriptionDiagnosis?: { diagnosisRef?: Reference }[]
  examinationRef?: Reference
  medulaInfo?: Medula
}

/**
 * The number alone doesn't tell, since it stays in the record after a deletion. `COULDNOT_DELETE`
 * still counts as held.
 */
const isHeld = ({ medulaInfo }: Prescription) =>
  !!medulaInfo?.medulaPrescriptionId && medulaInfo.medulaState !== 'DELETED'

/** Why the insurer takes no such prescription, in Turkish and English. */
function rejectionOf({ items = [], prescriptionDiagnosis = [] }: Prescription): [string, string] | undefined {
  // The reasons are tried in turn and the first one is reported. A missing diagnosis thus hides a
  // drug without a barcode.
  if (!prescriptionDiagnosis.some(({ diagnosisRef }) => diagnosisRef))
    return ['Reçetede tanı bulunmuyor.', 'The prescription has no diagnosis.']
  if (items.some(({ _class }) => _class !== '.PrescriptionItem'))
    return ['Barkodu olmayan ilaç var.', 'A drug has no barcode.']
  // Nine items pass, the tenth leads to refusal.
  return items.length > 9 ? ['En fazla dokuz ilaç yazılabilir.', 'Nine drugs at most.'] : undefined
}

/** Pharmacies have given out the drugs of older ones. */
const isDispensed = ({ medulaInfo }: Prescription) =>
  Number(medulaInfo?.lastActionDate ?? 0) < Date.now() - 4 * day

/**
 * Depends on the order of the pair: Turkish first, and English for any other language.
 */
const said = ({ user }: Records, text: [string, string]) =>
  text[user.languageId.toLowerCase() === 'tr' ? 0 : 1]

/**
 * Returns a changed copy and stores nothing, so the caller has to put it. The seeds pass
 * `replyDate` to place an action in the past.
 */
function note(
  prescription: Prescription,
  transactionType: string,
  changes: Medula,
  replyDate = Date.now(),
): Prescription {
  const { medulaInfo = {} } = prescription
  const medulaTransactions = [...(medulaInfo.medulaTransactions ?? []), { replyDate, transactionType }]
  // The order of the spreads counts: `changes` override the old state, and the history and date
  // written last override both.
  return {
    ...prescription,
    medulaInfo: { ...medulaInfo, ...changes, medulaTransactions, lastActionDate: replyDate },
  }
}

const otherRemark = { _id: '99', name: 'Diğer', _class: '.MedulaDescriptionType' }
/**
 * Ids and Turkish names repeat entries of the insurance lists and branches in `medicine.ts` and
 * should change with them.
 */
const usualInfo = {
  provisionType: { _id: '1', name: 'Normal', _class: '.MedulaProvisionType' },
  prescriptionType: { _id: '1', name: 'Normal', _class: '.MedulaPrescriptionType' },
  prescriptionSubType: { _id: '1', name: 'Ayaktan Reçetesi', _class: '.MedulaPrescriptionSubType' },
  branchCode: { _id: '1700', name: 'İş ve meslek hastalıkları' },
}

/**
 * Writes the drawn number in base 36: 100,000 becomes `255S`, is padded to `K255S` and ends as
 * `2K255S`. The whole range has four digits in base 36, so the result has six characters.
 */
const numberOf = (chance: { number(from: number, to: number): number }) =>
  `2${chance.number(100_000, 999_999).toString(36).toUpperCase().padStart(5, 'K')}`

export default defineArea({
  defaults: { [path]: ({ creationDate = Date.now() }) => ({ occuranceDate: creationDate }) },
  reports: {
    PRESCRIPTION: ({ list }) => ({
      statValues: [{ name: 'HSE_PRESCRIPTION.MULTIPLE_NAME', value: list.length }],
    }),
  },
  filters: {
    'user-saved-info-template': {
      // A template matches if one of its diagnoses is among the wanted ids, which may be a single
      // id or a list.
      diagnosisIds: (wanted, { diagnosis = [] }) =>
        (diagnosis as { diagnosisRef?: Reference }[]).some(({ diagnosisRef }) =>
          [wanted].flat().includes(diagnosisRef?._id),
        ),
    },
  },
  routes(app, { store }) {
    app.get(`/tulan/${path}/generate-identifier-tasmolinde`, (c) =>
      c.json(`P${String(400_000 + store.next('prescription numbers'))}`),
    )

    // Nothing changes or deletes here what the insurer still has.
    app.on(['POST', 'PUT'], `/tulan/${path}`, async (c, next) => {
      // Hono keeps the body once it is read, so the handler that follows can read it again.
      const { _id } = await c.req.json<Prescription>()
      // Looks at the stored prescription and not at the one sent, whose state may differ. A new
      // one has no id and goes through.
      const known = c.var.records.find<Prescription>(path, _id ?? '')
      if (known && isHeld(known)) throw new Refusal(409, 'PRESCRIPTION_AT_INSURER')
      return next()
    })
    app.delete(`/tulan/${path}/:id`, (c, next) => {
      const known = c.var.records.find<Prescription>(path, c.req.param('id'))
      if (known && isHeld(known)) throw new Refusal(409, 'PRESCRIPTION_AT_INSURER')
      return next()
    })

    // Templates for everybody are nobody's to delete.
    app.delete('/tulan/user-saved-info-template/:id', async (c, next) => {
      // A shared template is answered with a result that says it was not removed, not with an
      // error status. Other ids go on to the usual deletion.
      const isShared = prescriptionTemplates.some(({ _id }) => _id === c.req.param('id'))
      return isShared ? c.json({ removed: false, resolution: 'Forbidden' }) : next()
    })

    // Makes the handler for sending with or without a signature. Right, signature or completion,
    // and the state at the insurer are checked first, and those failures throw. A rejection by the
    // insurer doesn't: it is stored as `SENT_ERROR` and answered with a message.
    const send = (isSigned: boolean) => (c: Context<Env, `/${string}/:id`>) => {
      const { records } = c.var
      records.demand(modifyRight)
      const prescription = records.get<Prescription>(path, c.req.param('id'))
      if (isSigned) demandSignature(records, prescription)
      else demandCompletion(prescription)
      if (isHeld(prescription)) throw new Refusal(409, 'PRESCRIPTION_AT_INSURER')
      const rejection = rejectionOf(prescription)
      // The last six characters of the id, read as hexadecimal, feed the number: an id that ends
      // in `00001f` gives 31. No number is added on rejection, so a prescription that never had
      // one can be corrected and sent again.
      const changes = rejection
        ? { medulaState: 'SENT_ERROR' }
        : {
            medulaState: 'SENT_SUCCESSFUL',
            medulaPrescriptionId: numberOf(random(Number.parseInt(prescription._id.slice(-6), 16))),
          }
      store.put(path, note(prescription, 'SendPrescription', changes))
      return c.json(rejection ? { message: said(records, rejection) } : { success: true })
    }
    // Deletes at the insurer only; the record itself stays, with the attempt in its history. What
    // the insurer doesn't hold is answered as not found.
    const remove = (isSigned: boolean) => (c: Context<Env, `/${string}/:id`>) => {
      const { records } = c.var
      const prescription = records.get<Prescription>(path, c.req.param('id'))
      if (isSigned) demandSignature(records, prescription)
      if (!isHeld(prescription)) throw notFound()
      const isTooLate = isDispensed(prescription)
      // `DELETED` frees the prescription for changes, while `COULDNOT_DELETE` leaves it held. The
      // limit is four days after the last action.
      const medulaState = isTooLate ? 'COULDNOT_DELETE' : 'DELETED'
      store.put(path, note(prescription, 'DeletePrescription', { medulaState }))
      return c.json(
        isTooLate
          ? {
              message: said(records, ['İlaçlar eczaneden alınmış.', 'The pharmacy has given out the drugs.']),
            }
          : { success: true },
      )
    }
    app.get(`/tulan/${path}/sign/perform/:id`, send(true))
    app.get(`/tulan/${path}/send-without-sign/perform/:id`, send(false))
    app.get(`/tulan/${path}/sign/delete/:id`, remove(true))
    app.get(`/tulan/${path}/delete-without-sign/:id`, remove(false))

    /** Examinations bring the prescription that was written in them. */
    app.post('/tulan/examination/query', async (c, next) => {
      // The usual query has to run first, since its answer is what gets extended.
      await next()
      const { records } = c.var
      const { employeeIds, fields } = await c.req.json<{ employeeIds?: string[]; fields?: string[] }>()
      // The answer stays as it is if the query failed, named no employees or asked for certain
      // fields, or if the user may not list prescriptions.
      if (!c.res.ok || !employeeIds?.length || fields?.length || !records.holds('PRESCRIPTION_LIST')) return
      // If several prescriptions belong to one examination, the last one in the result wins.
      const written = new Map(
        records
          .query<Prescription>(path, { employeeIds })
          .map((prescription) => [prescription.examinationRef?._id, prescription]),
      )
      // Reading the answer uses up its body, so a new response has to be set below even if no
      // prescription was added.
      const answer = (await c.res.json()) as { list: StoredRecord[] }
      for (const examination of answer.list) {
        const prescription = written.get(examination._id)
        if (prescription) examination.prescription = prescription
      }
      c.res = c.json(answer)
    })
  },
  seeds: {
    prescriptions: {
      after: ['health'],
      // Creates no prescriptions but completes those in the store, which is why the health seeds
      // must come first.
      fill({ store, sites: [{ chance }] }) {
        const all = store.all<Prescription>(path)
        for (const prescription of all) {
          const { creationDate, companyRef } = prescription
          const company = (companyRef as Reference | undefined)?.name ?? ''
          const medulaInfo = {
            ...prescription.medulaInfo,
            ...usualInfo,
            descriptions: [{ description: `Çalıştığı firma: ${company}`, descriptionType: otherRemark }],
          }
          // 300,000 ms, or five minutes, after the prescription was written.
          const sentAt = Number(creationDate) + 300_000
          // 1 leaves the prescription unsent, 2 has it rejected, and all other numbers have it
          // sent.
          const outcome = chance.number(1, 12)
          // The number is drawn before the outcome is looked at, so each prescription takes the
          // same count of draws and a changed outcome doesn't shift the later ones.
          const sent = { medulaState: 'SENT_SUCCESSFUL', medulaPrescriptionId: numberOf(chance) }
          const unsent = { ...prescription, medulaInfo: { ...medulaInfo, medulaState: 'NOTSENT' } }
          if (outcome === 1) store.put(path, unsent)
          else if (outcome === 2)
            store.put(path, note(unsent, 'SendPrescription', { medulaState: 'SENT_ERROR' }, sentAt))
          else store.put(path, note(unsent, 'SendPrescription', sent, sentAt))
        }
      },
    },
  },
  printLines: {
    // A prescription that has no number from the insurer shows a dash.
    [path]: ({ employeeRef, identifier, items = [], medulaInfo }) => [
      `Çalışan: ${(employeeRef as Reference | undefined)?.name ?? ''}`,
      `Protokol no: ${String(identifier ?? '')}`,
      `E-reçete no: ${(medulaInfo as Medula | undefined)?.medulaPrescriptionId ?? '-'}`,
      ...(items as { name?: string; amount?: number }[]).map(({ name, amount }) => `${name}: ${amount} kutu`),
    ],
  },
})
