import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import type { Records } from '../../records/records.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { notFound, Refusal } from '../../refusal.ts'
import { refTo } from '../../seed/samples.ts'
import { demandCompletion, demandSignature } from './signing.ts'

const path = 'ibys'
/** Where the records are that the ministry wants to know of. */
const reportable = ['examination', 'jobtransfer-examination', 'returntowork-assessment', 'training']
const queried = (relevantEntityClass: string) =>
  relevantEntityClass.endsWith('TrainingSession') ? ['training'] : reportable.slice(0, 3)

interface Submission {
  signatureType: string
  target?: string
}
interface ByQuery extends Submission {
  query: Record<string, unknown>
  relevantEntityClass: string
}
interface Found {
  path: string
  record: StoredRecord
}

const idOf = (reference: unknown) => (reference as Reference | undefined)?._id

function findAll(records: Records, { query, relevantEntityClass }: ByQuery): Found[] {
  const { companyRef: _shown, ...wanted } = query
  return queried(relevantEntityClass).flatMap((path) =>
    records.query(path, wanted).map((record) => ({ path, record })),
  )
}

/** What the ministry wants to know and the employee's record lacks. */
function faultOf(records: Records, { record, path }: Found): string | undefined {
  if (path === 'training') return undefined
  const employee = records.find('employee', idOf(record.employeeRef) ?? '')
  const isTurkish = records.user.languageId.toLowerCase() === 'tr'
  const name = String(employee?.name ?? '')
  if (!idOf(employee?.occupationCode))
    return isTurkish ? `${name}: meslek kodu eksik.` : `${name}: the occupation code is missing.`
  if (!employee?.uniqueName)
    return isTurkish ? `${name}: kimlik numarası eksik.` : `${name}: the identity number is missing.`
  return undefined
}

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
      entityIds: (wanted, { relatedEntities = [], relatedTrainingSessions = [] }) =>
        [relatedEntities, relatedTrainingSessions]
          .flat()
          .some((reference) => [wanted].flat().includes(idOf(reference))),
    },
  },
  routes(app, { store, info }) {
    function submit(records: Records, { signatureType, target = 'ACTUAL' }: Submission, all: Found[]) {
      records.demand('IBYS_MODIFY_CREATEDBY_SELF')
      const isTest = signatureType === 'DUMMY'
      if (isTest && !['dev', 'test'].includes(info.serverState)) throw new Refusal(400, 'MALFORMED_REQUEST')
      if (signatureType === 'VELSIGN') demandSignature(records)
      for (const { path, record } of all) if (path !== 'training') demandCompletion(record)

      const rejected = 'Bakanlık kaydı reddetti.'
      const errors = all.flatMap((found) => {
        const message = target === 'REJECTION_DUMMY' ? rejected : faultOf(records, found)
        return message ? [{ message, rootEntityRef: refTo(found.path, found.record) }] : []
      })
      const state = errors.length ? 'STEP1_ERROR' : stateByTarget[target]!
      const origin = target === 'REJECTION_DUMMY' ? 'Ministry' : 'ClientValidation'
      const references = all.map(({ path, record }) => ({
        ...refTo(path, record),
        uniqueName: record.uniqueName,
      }))
      const isTraining = all[0]?.path === 'training'
      const transaction = records.create(path, {
        name: `İBYS ${new Date().toLocaleDateString('tr')}`,
        transactionState: state,
        failed: errors.length > 0,
        lastErrorMessageIfFailed: errors.map(({ message }) => message).join('\n') || undefined,
        companyRefs: uniqueById(all.flatMap(({ record }) => (record.companyRef as Reference) ?? [])),
        ...(isTraining ? { relatedTrainingSessions: references } : { relatedEntities: references }),
        signedDocumentAndBucketsList: [
          { requestResponseBuckets: [{ state, step1Response: { origin, errors } }] },
        ],
      })
      setStates(store, all, state)
      if (state === 'STEP1_INPROGRESS' && target !== 'INPROGRESS_DUMMY')
        setTimeout(() => accept(store, all, transaction._id), decisionTime).unref()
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
      const found = reportable.flatMap((path): Found[] => {
        const record = records.find(path, order.id)
        return record ? [{ path, record }] : []
      })
      if (!found.length) throw notFound()
      return c.json(submit(records, order, found.slice(0, 1)))
    })

    app.put('/tulan/employee/update-duty/:id', async (c) => {
      const { records } = c.var
      records.demand('IBYS_MODIFY_CREATEDBY_SELF')
      const employee = records.get('employee', c.req.param('id'))
      const { _id, name } = await c.req.json<Reference>()
      if (!_id) throw new Refusal(400, 'MALFORMED_REQUEST')
      return c.json(store.put('employee', { ...employee, occupationCode: { _id, name } }))
    })
  },
  seeds: {
    ministry: {
      after: ['health', 'jobTransfers'],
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
              relatedEntities: [refTo(type, examination)],
              signedDocumentAndBucketsList: [{ requestResponseBuckets: [{ state: 'STEP2_SUCCESSFUL' }] }],
            })
          }
        }
      },
    },
  },
})

const uniqueById = (references: Reference[]) => [
  ...new Map(references.map((reference) => [reference._id, reference])).values(),
]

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
  store.put(path, { ...transaction, transactionState: 'STEP1_SUCCESSFUL' })
  setStates(store, all, 'STEP1_SUCCESSFUL')
}
