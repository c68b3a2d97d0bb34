/*
 * Imitates the reporting of health records and trainings to the ministry. A query or an id selects
 * records, `submit` checks them and stores one transaction with the outcome, and the records get a
 * matching `ministerySendState`. Submissions in progress are accepted later by a timer, which
 * reads the store afresh because records may have changed or gone by then. Another route sets the
 * occupation code, whose absence holds a submission back. The seeds add finished transactions for
 * examinations that were already reported.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { type Records, typeOf } from '../../records/records.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { notFound, Refusal } from '../../refusal.ts'
import { refTo } from '../../seed/samples.ts'
import { demandCompletion, demandSignature } from './signing.ts'

const path = 'ibys'
/** Where the records are that the ministry wants to know of. */
const reportable = ['examination', 'jobtransfer-examination', 'returntowork-assessment', 'training']
/**
 * Relies on the order of `reportable`: the first three are health records and the training comes
 * last. Trainings are thus never mixed with health records in one query.
 */
const queried = (relevantEntityClass: string) =>
  relevantEntityClass.endsWith('TrainingSession') ? ['training'] : reportable.slice(0, 3)

/**
 * `DUMMY` as signature type is refused unless the server state is `dev` or `test`, and `VELSIGN`
 * demands a signature.
 */
interface Submission {
  signatureType: string
  /**
   * A key of `stateByTarget`, which has no entry to fall back on. Without a target, `submit` takes
   * `ACTUAL`.
   */
  target?: string
}
interface ByQuery extends Submission {
  query: Record<string, unknown>
  relevantEntityClass: string
}
/**
 * The path stays with the record because the new state has to be written back under it. The object
 * itself is the key in the map of faults, so it must be passed on and not copied.
 */
interface Found {
  path: string
  record: StoredRecord
}

/**
 * Gives undefined for a missing reference, so callers can test the result directly.
 */
const idOf = (reference: unknown) => (reference as Reference | undefined)?._id

/** As a submission names its records. */
const submitted = (path: string, record: StoredRecord) => ({
  ...refTo(path, record),
  uniqueName: record.uniqueName,
})

/** Trainings are reported by people who may not see health records. */
const mayList = (records: Records) => (path: string) => records.holds(typeOf(path).rights.list!)

/**
 * Used both for showing the records and for sending them, so the same query selects by the same
 * rules in both.
 */
function findAll(records: Records, { query, relevantEntityClass }: ByQuery): Found[] {
  // `companyRef` is dropped so that it doesn't act as a condition. `stateIn` is kept apart because
  // it goes to the health records alone; trainings have to be completed instead.
  const { companyRef: _shown, stateIn, ...wanted } = query
  // Kinds of records that the user may not list are left out silently, so the result can be empty
  // without an error.
  const paths = queried(relevantEntityClass).filter(mayList(records))
  return paths.flatMap((path) =>
    records
      .query(path, { ...wanted, ...(path === 'training' ? { completed: true } : { stateIn }) })
      .filter(({ ministerySendState }) => ministerySendState !== 'NOT_APPLICABLE')
      .map((record) => ({ path, record })),
  )
}

interface Fault {
  message: string
  /** Found before anything was sent. */
  isOwn: boolean
}

/** What the ministry wants to know and the employee's record lacks. */
function faultOf(records: Records, { record, path }: Found, target: string): Fault | undefined {
  const isTurkish = records.user.languageId.toLowerCase() === 'tr'
  const say = (tr: string, en: string) => (isTurkish ? tr : en)
  // Comes before the other checks so that this target refuses trainings too, and records that lack
  // nothing.
  if (target === 'REJECTION_DUMMY')
    return { message: say('Bakanlık kaydı reddetti.', 'The ministry has refused the record.'), isOwn: false }
  // The checks below concern the one employee of a health record.
  if (path === 'training') return undefined
  const employee = records.find('employee', idOf(record.employeeRef) ?? '')
  const name = String(employee?.name ?? '')
  // An employee who isn't found ends here as well, with an empty name in the message. Being an own
  // fault, it holds back the whole submission.
  if (!idOf(employee?.occupationCode))
    return {
      message: say(`${name}: meslek kodu eksik.`, `${name}: the occupation code is missing.`),
      isOwn: true,
    }
  // An employee with a `uniqueName` passes. Without one the fault counts as the ministry's answer,
  // so the other records are still sent.
  if (employee?.uniqueName) return undefined
  const unknown = say(
    'kimlik numarası bakanlıkta bulunamadı.',
    'the ministry does not know the identity number.',
  )
  return { message: `${name}: ${unknown}`, isOwn: false }
}

/**
 * The state that sent records get, and the transaction too if nothing was refused.
 */
const stateByTarget: Record<string, string> = {
  ACTUAL: 'STEP1_INPROGRESS',
  WITHOUT_SIGNATURE: 'STEP1_INPROGRESS',
  APPROVAL_DUMMY: 'STEP2_SUCCESSFUL',
  REJECTION_DUMMY: 'STEP1_ERROR',
  INPROGRESS_DUMMY: 'STEP1_INPROGRESS',
}

/** So long the ministry looks at a submission. */
const decisionTime = 6000

export default defineArea({
  filters: {
    [path]: {
      // Finds transactions by the records in them. `flat` lets the condition be a single id or a
      // list, and one match in either kind of reference is enough.
      entityIds: (wanted, { relatedEntities = [], relatedTrainingSessions = [] }) =>
        [relatedEntities, relatedTrainingSessions]
          .flat()
          .some((reference) => [wanted].flat().includes(idOf(reference))),
    },
  },
  routes(app, { store, info }) {
    // The checks for right, server state, signature and completion throw before anything is
    // stored. After them faults no longer throw but become part of the transaction.
    function submit(records: Records, { signatureType, target = 'ACTUAL' }: Submission, all: Found[]) {
      records.demand('IBYS_MODIFY_CREATEDBY_SELF')
      const isTest = signatureType === 'DUMMY'
      if (isTest && !['dev', 'test'].includes(info.serverState)) throw new Refusal(400, 'MALFORMED_REQUEST')
      if (signatureType === 'VELSIGN') demandSignature(records)
      for (const { path, record } of all) if (path !== 'training') demandCompletion(record)

      // Keyed by the identity of the `Found` objects, which is why everything below filters `all`
      // and builds no new ones.
      const faults = new Map<Found, Fault>()
      for (const found of all) {
        const fault = faultOf(records, found, target)
        if (fault) faults.set(found, fault)
      }
      // Nothing is sent while somebody here can mend an error.
      const isHeldBack = [...faults.values()].some(({ isOwn }) => isOwn)
      // If held back, only the own faults are listed, since the ministry can't have answered yet.
      // Of three records, one without an occupation code and one without a `uniqueName`, the first
      // is refused and none is sent. Were the occupation code there, one would be refused and two
      // sent.
      const refused = isHeldBack ? all.filter((found) => faults.get(found)?.isOwn) : [...faults.keys()]
      const sent = isHeldBack ? [] : all.filter((found) => !faults.has(found))
      // No refusal gives the state of the target, one refused and two sent give `STEP1_PARTIAL`,
      // and refusals with nothing sent give `STEP1_ERROR`.
      const state = !refused.length ? stateByTarget[target]! : sent.length ? 'STEP1_PARTIAL' : 'STEP1_ERROR'
      const errorOf = (found: Found) => ({
        message: faults.get(found)!.message,
        rootEntityRef: refTo(found.path, found.record),
      })
      const references = all.map(({ path, record }) => submitted(path, record))
      // The first record can speak for all, because a selection holds either trainings or health
      // records.
      const isTraining = all[0]?.path === 'training'
      const transaction = records.create(path, {
        name: `İBYS ${new Date().toLocaleDateString('tr')}`,
        transactionState: state,
        failed: refused.length > 0,
        lastErrorMessageIfFailed: refused.map((found) => errorOf(found).message).join('\n') || undefined,
        companyRefs: uniqueById(
          all.flatMap(({ record }) => (record.companyRef ?? record.companyRefs ?? []) as Reference[]),
        ),
        ...(isTraining ? { relatedTrainingSessions: references } : { relatedEntities: references }),
        signedDocumentAndBucketsList: partsOf(all).map((part) => {
          // Errors are sorted into the document that their record belongs to, so one document can
          // fail while the next one goes through.
          const errors = part.filter((found) => refused.includes(found)).map(errorOf)
          const step1Response = { origin: isHeldBack ? 'ClientValidation' : 'Ministry', errors }
          const isAccepted = errors.length < part.length && !isHeldBack
          const wholeState = isHeldBack ? 'NOT_SENT' : stateByTarget[target]
          // In a document of 50, two errors give `STEP1_PARTIAL` and 50 give `STEP1_ERROR`. One
          // without errors is `NOT_SENT` if the submission is held back and has the state of the
          // target otherwise.
          const bucketState = errors.length ? (isAccepted ? 'STEP1_PARTIAL' : 'STEP1_ERROR') : wholeState
          return { requestResponseBuckets: [{ state: bucketState, step1Response }] }
        }),
      })
      // In a submission that is held back, records without an own fault are in neither list and
      // keep the state they had.
      setStates(store, refused, 'STEP1_ERROR')
      setStates(store, sent, stateByTarget[target]!)
      // `INPROGRESS_DUMMY` is excluded so that its submission stays in progress. `unref` keeps the
      // waiting timer from holding the process open.
      if (sent.length && stateByTarget[target] === 'STEP1_INPROGRESS' && target !== 'INPROGRESS_DUMMY')
        setTimeout(() => accept(store, sent, transaction._id), decisionTime).unref()
      return transaction
    }

    app.post(`/tulan/${path}/query/entities`, async (c) => {
      const { records } = c.var
      records.demand('IBYS_LIST')
      return c.json(
        findAll(records, await c.req.json<ByQuery>()).map(({ record }) => ({
          ...record,
          type: record._class,
        })),
      )
    })
    app.post(`/tulan/${path}/action/send-ibys`, async (c) => {
      const order = await c.req.json<ByQuery>()
      return c.json(submit(c.var.records, order, findAll(c.var.records, order)))
    })
    app.post(`/tulan/${path}/action/send-ibys/by-id`, async (c) => {
      const { records } = c.var
      const order = await c.req.json<Submission & { id: string }>()
      // The id comes without its kind, so it is looked up in each kind that the user may list, and
      // the first match is sent.
      const found = reportable.filter(mayList(records)).flatMap((path): Found[] => {
        const record = records.find(path, order.id)
        return record ? [{ path, record }] : []
      })
      if (!found.length) throw notFound()
      return c.json(submit(records, order, found.slice(0, 1)))
    })

    // Supplies what `faultOf` misses as an own fault, after which a held back submission can be
    // sent again.
    app.put('/tulan/employee/update-duty/:id', async (c) => {
      const { records } = c.var
      records.demand('IBYS_MODIFY_CREATEDBY_SELF')
      const employee = records.get('employee', c.req.param('id'))
      const { _id, name } = await c.req.json<Reference>()
      if (!_id) throw new Refusal(400, 'MALFORMED_REQUEST')
      // Only id and name of the code are taken from the request; the rest of the employee stays as
      // stored.
      return c.json(store.put('employee', { ...employee, occupationCode: { _id, name } }))
    })
  },
  seeds: {
    ministry: {
      after: ['health', 'jobTransfers'],
      // Runs after the seeds that it names and reads the examinations of each site from the
      // samples. Each one that the ministry has accepted gets its own transaction, dated 3,600,000
      // ms, or one hour, after the examination began.
      fill({ samples, sites }) {
        for (const site of sites) {
          const examinations = ['examination', 'jobtransfer-examination'].flatMap((type) =>
            samples.ofSite(type, site).map((examination) => ({ type, examination })),
          )
          for (const { type, examination } of examinations) {
            if (examination.ministerySendState !== 'STEP2_SUCCESSFUL') continue
            samples.of(path, site, {
              name: `İBYS ${new Date(Number(examination.startTime)).toLocaleDateString('tr')}`,
              companyRefs: [site.companyRef],
              createdByRef: site.doctor,
              creationDate: Number(examination.startTime) + 3_600_000,
              transactionState: 'STEP2_SUCCESSFUL',
              failed: false,
              relatedEntities: [submitted(type, examination)],
              signedDocumentAndBucketsList: [{ requestResponseBuckets: [{ state: 'STEP2_SUCCESSFUL' }] }],
            })
          }
        }
      },
    },
  },
})

interface SignedPart {
  requestResponseBuckets: { state: string }[]
}

/** So many records go into one signed document. */
const mostInDocument = 50
/**
 * Cuts the records into runs in their given order: 120 become documents of 50, 50 and 20, and no
 * records give no document.
 */
const partsOf = (all: Found[]): Found[][] =>
  Array.from({ length: Math.ceil(all.length / mostInDocument) }, (_, index) =>
    all.slice(index * mostInDocument, (index + 1) * mostInDocument),
  )

/**
 * Of references with the same id the last one is kept, at the place of the first.
 */
const uniqueById = (references: Reference[]) => [
  ...new Map(references.map((reference) => [reference._id, reference])).values(),
]

/**
 * Reads each record again before writing, so that changes made since the selection survive.
 * Records deleted meanwhile are skipped and not created anew.
 */
function setStates(store: Store, all: Found[], ministerySendState: string): void {
  for (const { path, record } of all) {
    const now = store.get(path, record._id)
    if (now) store.put(path, { ...now, ministerySendState })
  }
}

/** The ministry's answer, which comes later. */
function accept(store: Store, all: Found[], transactionId: string): void {
  const transaction = store.get(path, transactionId)
  // The data may have been reset meanwhile.
  if (!transaction) return
  // Only what is in progress moves on. In a transaction with one partial and one pending document,
  // the pending one becomes successful, while the partial one and the transaction keep their
  // state.
  const accepted = (state: unknown) => (state === 'STEP1_INPROGRESS' ? 'STEP1_SUCCESSFUL' : state)
  const parts = transaction.signedDocumentAndBucketsList as SignedPart[]
  store.put(path, {
    ...transaction,
    transactionState: accepted(transaction.transactionState),
    signedDocumentAndBucketsList: parts.map(({ requestResponseBuckets }) => ({
      requestResponseBuckets: requestResponseBuckets.map((bucket) => ({
        ...bucket,
        state: accepted(bucket.state),
      })),
    })),
  })
  // Gets just the records that were sent, so refused ones keep their error.
  setStates(store, all, 'STEP1_SUCCESSFUL')
}
