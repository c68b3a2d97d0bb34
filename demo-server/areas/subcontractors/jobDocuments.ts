/*
 * Keeps the states of the documents in a subcontractor's job and answers questions about them. The
 * hooks after a create or update pass the saved job through settleDocuments and store the outcome,
 * while the decision route goes through changeState and writes to the store itself. Both rebuild
 * the job with withDocuments instead of changing it in place. The remaining routes change no
 * document: they work out completeness per worker or machine, tell people about a note, and
 * compare the names in PDF files with their owners.
 */
import { isOver } from '../../../src/core/days.ts'
import {
  findStoredDocument,
  isSameCategory,
  isStillDocument,
} from '../../../src/features/subcontractors/documents/documentIdentity.ts'
import type {
  RequiredDocumentCategory,
  RequiredDocumentScope,
  SubcontractorDocument,
  SubcontractorDocumentNote,
  SubcontractorDocumentState,
} from '../../../src/features/subcontractors/documents/requiredDocuments.ts'
import { defineArea } from '../../areas.ts'
import type { Reference, User } from '../../context.ts'
import { type Records, referenceTo, typeOf } from '../../records/records.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { notFound, Refusal } from '../../refusal.ts'
import { pdfText } from '../../seed/drawings.ts'
import { notify } from '../notifications/notifications.ts'

const path = 'subcontractor-job'
const filesPath = 'resource/managed-resource'
const decides = 'SUBCONTRACTOR_DOCUMENT_APPROVEDENY'

interface Job extends StoredRecord {
  jobState?: string
  subcontractorRef?: Reference
  assigneeRefs?: Reference[]
  requiredDocumentCategories?: RequiredDocumentCategory[]
}

interface File extends StoredRecord {
  ownerEntityRefs?: Reference[]
  resourceCategoryRef?: Reference
  subCategory?: string
  expiryDate?: number
  mimeType?: string
}

const documentsOf = ({ requiredDocumentCategories = [] }: Job) =>
  requiredDocumentCategories.flatMap(({ documents = [] }) => documents)

/**
 * Hands each original document object to `change`, which lets changeState find its target by
 * identity. Requirements without a list of documents keep none.
 */
const withDocuments = (
  job: Job,
  change: (document: SubcontractorDocument) => SubcontractorDocument,
): Job => ({
  ...job,
  requiredDocumentCategories: job.requiredDocumentCategories?.map((requirement) => ({
    ...requirement,
    documents: requirement.documents?.map(change),
  })),
})

const dated = (notes: SubcontractorDocumentNote[] = []) =>
  notes.map((note) => ({ ...note, creationDate: note.creationDate ?? Date.now() }))

/** What was filed and not sent yet now waits for its approval. */
export const sentForApproval = (job: Job): Job =>
  withDocuments(job, (document) =>
    document.documentState === 'UNSPECIFIED' ? { ...document, documentState: 'AWAITING_APPROVAL' } : document,
  )

/** Whoever saves a job only hands documents in; a state that was decided comes from `change-document-state`. */
function settleDocuments(job: Job, before?: Job): Job {
  // A new job has no earlier documents, so a decided state sent with it can't be confirmed and
  // falls back to UNSPECIFIED.
  const known = before ? documentsOf(before) : []
  const settled = withDocuments(job, (document) => {
    const { documentState: state = 'UNSPECIFIED' } = document
    const isOpen = state === 'UNSPECIFIED' || state === 'AWAITING_APPROVAL'
    // State and document must both match what was stored. If the stored one is APPROVED, sending
    // APPROVED keeps it, while sending DENIED finds no match and gives UNSPECIFIED.
    const wasDecided = known.some((one) => one.documentState === state && isStillDocument(one, document))
    return {
      ...document,
      notes: dated(document.notes),
      documentState: isOpen || wasDecided ? state : 'UNSPECIFIED',
    }
  })
  // Applies to the save that brings the job into AWAITING_APPROVAL. A document filed without a
  // state by a later save stays UNSPECIFIED until it is sent.
  const isSubmitted = job.jobState === 'AWAITING_APPROVAL' && before?.jobState !== job.jobState
  // Settling comes first because sentForApproval looks for a literal UNSPECIFIED and would pass
  // over a document that has no state yet.
  return isSubmitted ? sentForApproval(settled) : settled
}

/**
 * The type admits undefined so that `includes` accepts an optional state; undefined isn't in the
 * list, so a document sent without a state is refused with 400.
 */
const decisions: (SubcontractorDocumentState | undefined)[] = [
  'APPROVED',
  'DENIED',
  'REJECTED',
  'AWAITING_APPROVAL',
]

function changeState(
  records: Records,
  job: Job,
  sent: SubcontractorDocument,
  asked: Record<string, string>,
): Job {
  if (!decisions.includes(sent.documentState)) throw new Refusal(400, 'MALFORMED_REQUEST')
  const wanted = { category: { _id: asked.categoryId ?? '', name: '' }, subCategory: asked.subCategory }
  // Several requirements may match the category; the first in which the document is found decides,
  // and none at all ends in 404.
  const stored = (job.requiredDocumentCategories ?? [])
    .filter((requirement) => isSameCategory(requirement, wanted))
    .map((requirement) => findStoredDocument(job, sent, requirement))
    .find(Boolean)
  if (!stored) throw notFound()
  // What was sent replaces the stored document as a whole; who decided and when are set last,
  // which overrides such values in the request.
  const decided = {
    ...sent,
    notes: dated(sent.notes),
    stateChangedBy: referenceTo(records.user),
    stateChangedDate: Date.now(),
  }
  // Compares by identity, so findStoredDocument has to return the object held by this job. A copy
  // would equal nothing and the job would come back unchanged.
  return withDocuments(job, (document) => (document === stored ? decided : document))
}

const scopes: Record<string, RequiredDocumentScope> = { employee: 'PER_EMPLOYEE', machinery: 'PER_MACHINERY' }

/** Whom each requirement concerns has a document of the job, or a file of that kind that still counts. */
function completeness(records: Records, store: Store, kind: 'employee' | 'machinery', job: Job) {
  const requirements = (job.requiredDocumentCategories ?? []).filter(
    ({ requiredDocumentScope }) => requiredDocumentScope === scopes[kind],
  )
  // A file without an expiry date counts for good.
  const files = store.all<File>(filesPath).filter(({ expiryDate }) => !expiryDate || !isOver(expiryDate))
  const holds = (id: string, { category, subCategory, documents = [] }: RequiredDocumentCategory) =>
    documents.some(({ relatedEntityRef }) => relatedEntityRef?._id === id) ||
    files.some(
      (file) =>
        file.ownerEntityRefs?.some(({ _id }) => _id === id) &&
        file.resourceCategoryRef?._id === category._id &&
        (file.subCategory || '') === (subCategory || ''),
    )
  // An empty list of entities means that the requirement concerns everybody.
  const concerns = (id: string, { onlyRequiredForEntityRefs: only = [] }: RequiredDocumentCategory) =>
    !only.length || only.some(({ _id }) => _id === id)
  // Covers the firm's people or machines whether or not the job names them. A requirement that
  // doesn't concern somebody counts as met: with two requirements, one meant for others and one
  // held, the answer is true. It is also true when there are no requirements.
  return Object.fromEntries(
    records
      .all(`subcontractor-${kind}`)
      .filter(({ subcontractorRef }) => (subcontractorRef as Reference)._id === job.subcontractorRef?._id)
      .map(({ _id }) => [_id, requirements.every((one) => !concerns(_id, one) || holds(_id, one))]),
  )
}

interface AnalysisQuery {
  entityIds?: string[]
  onlyNotExpired?: boolean
}

/** Looks in the text of each PDF for the name of whom it belongs to. */
function analyse(records: Records, store: Store, { entityIds = [], onlyNotExpired }: AnalysisQuery) {
  const isTurkish = records.user.languageId.toUpperCase() === 'TR'
  return records.all<File>(filesPath).flatMap((file) => {
    const owner = file.ownerEntityRefs?.find(({ _id }) => entityIds.includes(_id))
    const hasExpired = !!file.expiryDate && isOver(file.expiryDate)
    if (!owner?.name || file.mimeType !== 'application/pdf' || (onlyNotExpired && hasExpired)) return []
    // latin1 turns each byte into one character, so the bytes of the PDF can be searched as text.
    // A file without stored content is decoded from the word undefined, which holds no text
    // operator, and is skipped below.
    const text = Buffer.from(String(store.get('#files', file._id)?.data), 'base64').toString('latin1')
    // A compressed text can't be read.
    if (!text.includes(') Tj')) return []
    const suitable = text.includes(pdfText(owner.name))
    const [english, turkish] = suitable
      ? ['The name matches', 'İsim uyuşuyor']
      : ['Another name in the document', 'Dokümanda başka bir isim var']
    return {
      _id: `analysis-${file._id}`,
      managedResourceRef: { _id: file._id, name: file.name },
      suitable,
      description: isTurkish ? turkish : english,
      creationDate: file.creationDate,
      expirationDate: file.expiryDate,
    }
  })
}

export default defineArea({
  treatsAsOwn: {
    // The firm hands in its documents by saving the job, and so do specialists their notes.
    [path]: (_job, records) => !!records.user.relatedContractorRefs || records.holds(decides),
  },
  afterCreate: { [path]: (job, _records, { store }) => void store.put(path, settleDocuments(job)) },
  afterUpdate: {
    [path]: (job, before, _records, { store }) => void store.put(path, settleDocuments(job, before)),
  },
  routes(app, services) {
    const { store } = services

    app.post(`/tulan/${path}/change-document-state/:id`, async (c) => {
      const { records } = c.var
      records.demand(decides)
      const job = records.get<Job>(path, c.req.param('id'))
      // Stored without settleDocuments, which would compare the new decision with the earlier
      // state, find no match and put it back to UNSPECIFIED.
      return c.json(store.put(path, changeState(records, job, await c.req.json(), c.req.query())))
    })

    app.get(`/tulan/${path}/has-all-document-category/:kind{employee|machinery}/:id`, (c) => {
      const { records } = c.var
      records.demand(typeOf(path).rights.read)
      const job = records.get<Job>(path, c.req.param('id'))
      return c.json(completeness(records, store, c.req.param('kind') as 'employee' | 'machinery', job))
    })

    app.post(`/tulan/${path}/send-notification-when-document-note-added`, async (c) => {
      const { records, user } = c.var
      const { subcontractorJob, note, category } = await c.req.json<{
        subcontractorJob: Job
        note: string
        category: RequiredDocumentCategory
      }>()
      // Name, firm and assignees come from the stored job; of the sent job just the id is used.
      const job = records.get<Job>(path, subcontractorJob._id)
      const ofFirm = store
        .all<User>('user')
        .filter(({ relatedContractorRefs = [] }) =>
          (relatedContractorRefs as Reference[]).some(({ _id }) => _id === job.subcontractorRef?._id),
        )
      const told = [...ofFirm, ...(job.assigneeRefs ?? [])].map(({ _id }) => _id)
      const text = `${job.name}, ${category.category.name}: ${note}`
      // Somebody who is both of the firm and an assignee is told once, and whoever wrote the note
      // isn't told.
      notify(
        services,
        [...new Set(told)].filter((id) => id !== user._id),
        {
          subject: ['Note on a document', 'Dokümana not eklendi'],
          content: [text, text],
          ownerId: String(job.ownerId),
          otherEntityRefs: [{ _id: job._id, type: typeOf(path).className }],
        },
      )
      return c.json({})
    })

    app.post('/tulan/document-analysis-result/with-resource-query/query', async (c) => {
      const { records } = c.var
      records.demand('DOCUMENT_ANALYSIS_SUBCONTRACTOR_LIST')
      return c.json({ list: analyse(records, store, await c.req.json<AnalysisQuery>()) })
    })
  },
})
