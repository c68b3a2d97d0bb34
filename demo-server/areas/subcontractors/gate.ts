/*
 * Decides who and what may pass the gate for a subcontractor's job, and shows the guard why.
 * `rowsOf` goes through the current jobs and joins each listed person or machine with documents,
 * training and bans, which `canEnter` turns into one answer. `documentDetail` explains the
 * document part of that answer for a single entity. Both bring the job through `asOfNow` first,
 * because expiry isn't stored but worked out from the clock. The seed arranges a running job so
 * that the gate has different cases to show.
 */
import {
  decideDocumentStateOfEntity,
  getDocumentStatesForEachEntity,
  getSubcontractorJobRequiredDocumentList,
  type RequiredDocumentCategory,
  type RequiredDocumentItem,
  type SubcontractorDocument,
  type SubcontractorDocumentState,
} from '../../../src/features/subcontractors/documents/requiredDocuments.ts'
import { isOver } from '../../../src/core/days.ts'
import type { EntityReference } from '../../../src/core/records/types.ts'
import { defineArea } from '../../areas.ts'
import type { Reference, User } from '../../context.ts'
import { type Records, typeOf } from '../../records/records.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { notFound, Refusal } from '../../refusal.ts'
import { sampleUserId, userRef } from '../../seed/accounts.ts'
import { day, daysAgo, minute } from '../../seed/random.ts'
import { issueToken } from '../../session/contentTokens.ts'
import { jobTrainingReport } from './workerTrainings.ts'

const hour = 60 * minute

interface Job extends StoredRecord {
  jobState: string
  subcontractorRef: Reference
  startDate: number
  dueDate: number
  relatedEmployeeRefs?: Reference[]
  relatedMachineryRefs?: Reference[]
  requiredDocumentCategories?: RequiredDocumentCategory[]
}

/**
 * The keys serve as record path, route segment and kind at once. `field` names the job's list of
 * such entities, and `shown` the extra fields copied into a row.
 */
const kinds = {
  'subcontractor-employee': {
    field: 'relatedEmployeeRefs',
    shown: ['cellPhone'],
  },
  'subcontractor-machinery': {
    field: 'relatedMachineryRefs',
    shown: ['machineryTypeRef', 'model', 'capacity', 'internalUniqueName', 'dateOfManufacture'],
  },
} as const
type Kind = keyof typeof kinds

/** A document counts to the end of its last day, whoever approved it. */
function withExpiry(document: SubcontractorDocument): SubcontractorDocument {
  // Without an end date a document keeps its state. The copy leaves the stored document untouched.
  const { validUntil } = document
  return validUntil && isOver(validUntil) ? { ...document, documentState: 'EXPIRED' } : document
}

/**
 * Must run before document states are decided, or an approved paper that has since run out would
 * still count as approved.
 */
const asOfNow = (job: Job): Job => ({
  ...job,
  requiredDocumentCategories: job.requiredDocumentCategories?.map((requirement) => ({
    ...requirement,
    documents: requirement.documents?.map(withExpiry),
  })),
})

interface Admission {
  job: Pick<Job, 'jobState' | 'startDate' | 'dueDate'>
  finalState: SubcontractorDocumentState
  /**
   * Absent means that no training is on record for the job, which doesn't bar entry; only an
   * explicit `false` does.
   */
  training?: { completed: boolean }
  /** Of the firm, and of the person or the machine. */
  prohibitionStates: unknown[]
}

/** Whoever has all papers and trainings enters while the job runs, unless somebody has banned them. */
export const canEnter = ({ job, finalState, training, prohibitionStates }: Admission): boolean =>
  job.jobState === 'IN_PROGRESS' &&
  job.startDate <= Date.now() &&
  job.dueDate >= Date.now() &&
  finalState === 'APPROVED' &&
  training?.completed !== false &&
  !prohibitionStates.includes('PROHIBITED')

/** Jobs that are over, or never begin, bring nobody to the gate. */
const closed = new Set(['COMPLETED', 'CANCELED', 'REJECTED'])

/**
 * Reaches 27 hours ahead, so a job that starts tomorrow morning is already listed, though
 * `canEnter` stays false until its start.
 */
const currentJobs = (records: Records): Job[] =>
  records
    .query<Job>('subcontractor-job', { startDateTo: Date.now() + 27 * hour, dueDateStartDate: Date.now() })
    .filter(({ jobState }) => !closed.has(jobState))

function rowsOf(records: Records, store: Store, kind: Kind) {
  const { field, shown } = kinds[kind]
  // One row per job and entity: a person on two current jobs gets two rows, which may differ in
  // `canEnter`.
  return currentJobs(records).flatMap((stored) => {
    const job = asOfNow(stored)
    const states = getDocumentStatesForEachEntity(job)
    // `find` and not `get`, since one missing firm shouldn't fail the whole list. Its state is
    // then undefined, which doesn't count as a ban.
    const firm = records.find('subcontractor', job.subcontractorRef._id)
    const trainings = jobTrainingReport(store, job)
    return (job[field] ?? []).flatMap(({ _id }) => {
      const entity = records.find(kind, _id)
      // The job may still refer to an entity that can't be found; it gets no row.
      if (!entity) return []
      // Where nothing is required of somebody, nothing is missing.
      const finalState = states[_id] ?? 'APPROVED'
      const { name, uniqueName, internalOrPassportNumber, state } = entity
      const trained = trainings.find(({ relatedActor }) => relatedActor._id === _id)
      // Stays undefined when the report has no entry for the entity, so that "no training" and
      // "not completed" remain apart.
      const training = trained && { completed: !!trained.completed }
      return {
        entity: {
          _id,
          type: typeOf(kind).className,
          name,
          uniqueName: uniqueName ?? internalOrPassportNumber,
          ...Object.fromEntries(shown.map((field) => [field, entity[field]])),
          ...(kind === 'subcontractor-employee' && { phoneApplicable: !!entity.cellPhone }),
        },
        finalState,
        ...(training && { training }),
        subcontractorJobState: job.jobState,
        subcontractorRef: job.subcontractorRef,
        subcontractorJobRef: { type: typeOf('subcontractor-job').className, _id: job._id, name: job.name },
        subcontractorJobStartDate: job.startDate,
        subcontractorJobEndDate: job.dueDate,
        canEnter: canEnter({ job, finalState, training, prohibitionStates: [firm?.state, state] }),
      }
    })
  })
}

/**
 * A requirement without any document has nothing to decide on and counts as `UNDEFINED`.
 */
const stateOf = ({ documents }: RequiredDocumentItem) =>
  documents.length ? decideDocumentStateOfEntity(documents.map((one) => one.documentState)) : 'UNDEFINED'

/** What keeps somebody out comes first. */
const order = ['EXPIRED', 'DENIED', 'REJECTED', 'UNDEFINED', 'UNSPECIFIED', 'AWAITING_APPROVAL', 'APPROVED']

function documentDetail(records: Records, kind: Kind, { entityId, jobId }: Record<string, unknown>) {
  const entity = records.get(kind, String(entityId))
  const job = asOfNow(records.get<Job>('subcontractor-job', String(jobId)))
  // Keeps the requirements of this one entity; those of the job as a whole or of its other people
  // play no part.
  const items = getSubcontractorJobRequiredDocumentList(job).filter(
    ({ relatedEntityRef }) => relatedEntityRef?._id === entity._id,
  )
  // Walking `order` fixes the sequence of the keys in the answer: with one approved and one
  // expired item, `EXPIRED` comes first. States without items are dropped below.
  const groups = order.map((state) => [state, items.filter((item) => stateOf(item) === state)] as const)
  return {
    finalState: getDocumentStatesForEachEntity(job)[entity._id] ?? 'APPROVED',
    approvalStatesMap: Object.fromEntries(groups.filter(([, found]) => found.length)),
  }
}

/** Of the first three people of a job, one may enter, one has a refused document, and one lacks a document. */
function setUpGate(store: Store, job: Job): void {
  // The job has to have at least three employees, since documents are built for these three below.
  const [approved, refused, incomplete] = job.relatedEmployeeRefs as EntityReference[]
  const specialist = userRef('safety') as EntityReference
  // Dated 40 days ago and valid for another 320, so it is approved and not expired unless fields
  // are overridden.
  const documentOf = (relatedEntityRef: EntityReference): SubcontractorDocument => ({
    _class: 'com.halvestor.tulan.model.subcontractor.SubcontractorDocument',
    relatedEntityRef,
    relatedResources: [],
    documentDate: daysAgo(40),
    validUntil: daysAgo(-320),
    creationDate: daysAgo(38),
    documentState: 'APPROVED',
    stateChangedBy: specialist,
    notes: [],
  })
  const note = 'Sağlık raporunda yüksekte çalışma onayı yok.'
  const refusal: Partial<SubcontractorDocument> = {
    documentState: 'DENIED',
    notes: [{ note, createdByRef: specialist, creationDate: daysAgo(2) }],
  }
  // Existing documents of the three are taken out by these ids, so that none is left beside the
  // new ones.
  const set = new Set([approved, refused, incomplete].map((one) => one?._id))
  const requiredDocumentCategories = job.requiredDocumentCategories!.map((requirement) => {
    const { requiredDocumentScope, category, documents = [] } = requirement
    // Requirements of another scope pass through unchanged.
    if (requiredDocumentScope !== 'PER_EMPLOYEE') return requirement
    // The refusal overrides state and notes in category `RC103` alone, and the third person goes
    // without a document in `RC102` alone. In the other categories all three are approved.
    return {
      ...requirement,
      documents: [
        ...documents.filter(({ relatedEntityRef }) => !set.has(relatedEntityRef?._id)),
        documentOf(approved!),
        { ...documentOf(refused!), ...(category._id === 'RC103' && refusal) },
        ...(category._id === 'RC102' ? [] : [documentOf(incomplete!)]),
      ],
    }
  })
  store.put('subcontractor-job', { ...job, requiredDocumentCategories })
}

export default defineArea({
  routes(app, { store, outbox }) {
    // Both kinds share the same two handlers, and each demands the right to list its own kind.
    for (const kind of Object.keys(kinds) as Kind[]) {
      app.post(`/tulan/${kind}/query/relevant`, (c) => {
        const { records } = c.var
        records.demand(typeOf(kind).rights.list)
        return c.json(rowsOf(records, store, kind))
      })
      app.post(`/tulan/${kind}/query/document-state-detail`, async (c) => {
        const { records } = c.var
        records.demand(typeOf(kind).rights.list)
        return c.json(documentDetail(records, kind, await c.req.json()))
      })
    }

    app.get('/tulan/subcontractor-employee/send/job-start-sms/:id/:phone', (c) => {
      const { records } = c.var
      records.demand(typeOf('subcontractor-employee').rights.read)
      const person = records.get('subcontractor-employee', c.req.param('id'))
      // Spaces, brackets and hyphens are removed before the check, which then wants 10 to 15
      // digits with an optional plus in front.
      const phone = c.req.param('phone').replace(/[\s()-]/g, '')
      if (!/^\+?\d{10,15}$/.test(phone)) throw new Refusal(400, 'MALFORMED_REQUEST')
      const token = issueToken(store, { type: 'SUBCONTRACTOR_EMPLOYEE_INFO', person })
      // The token stands behind the `#`, a part of the address that browsers don't send to the
      // server when they load the page.
      const secret = `${new URL(c.req.url).origin}/tokened#/subcontractor-employee-info/${token}`
      outbox.send({ kind: 'sms', to: phone, text: 'Your code for the gate is at', secret })
      return c.json({ value: true })
    })
  },
  seeds: {
    gate: {
      after: ['subcontractors'],
      fill({ store }) {
        // Started more than a day ago, so the start date can't be what keeps anybody out.
        const job = store
          .all<Job>('subcontractor-job')
          .find(({ jobState, startDate }) => jobState === 'IN_PROGRESS' && startDate < Date.now() - day)
        if (!job) throw notFound()
        setUpGate(store, job)
        // The guard stands at the gate of that company.
        const guard = store.get<User>('user', sampleUserId('security'))!
        // Replaces the guard's companies rather than adding to them.
        store.put('user', { ...guard, companyRefs: [job.companyRef] })
      },
    },
  },
})
