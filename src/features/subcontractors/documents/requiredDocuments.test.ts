/*
 * Checks how a job's required documents become rows, states and warnings, and how documents are
 * matched and filed. The helpers build jobs from plain objects, with no server or mounted
 * component. Most tests go through the row list, because states and checks are derived from it: an
 * employee or machine outside the job yields no row, so its documents count for nothing. The
 * filing test differs in that its calls change one job in place, one after the other.
 */
import { expect, test } from 'vitest'
import { clock } from '@/ui/clock'
import { addDocumentToSubcontractorJob, sameSubcontractorDocumentIdentity } from './documentIdentity'
import {
  decideDocumentStateOfEntity,
  getDocumentStatesForEachEntity,
  getSubcontractorJobRequiredDocumentList,
  hasAnyMissingDocument,
  hasAnyNotApprovedDocument,
  hasAnyRejectedDocument,
  isSubcontractorJobEndDateBeforeToday,
  type JobWithDocuments,
  type SubcontractorDocument,
  type SubcontractorDocumentState,
} from './requiredDocuments'

const refs = (...ids: string[]) => ids.map((_id) => ({ _id, name: _id }))
/**
 * The id doubles as the name, so expectations can name people and machines directly.
 */
const [ada, bora, cem, crane] = refs('ada', 'bora', 'cem', 'crane') as [Ref, Ref, Ref, Ref]
type Ref = { _id: string; name: string }

/**
 * Without files, `relatedResources` is an empty list, not undefined; an omitted state stays
 * undefined, which counts as not approved.
 */
const document = (
  relatedEntityRef?: Ref,
  documentState?: SubcontractorDocumentState,
  ...files: string[]
): SubcontractorDocument => ({ relatedEntityRef, documentState, relatedResources: refs(...files) })

const insurance = { _id: 'insurance', name: 'Insurance' }
const fitness = { _id: 'fitness', name: 'Fitness' }

/**
 * `& {}` takes undefined out of the optional property's type, as a rest parameter needs an array.
 */
const jobWith = (...requiredDocumentCategories: JobWithDocuments['requiredDocumentCategories'] & {}) => ({
  relatedEmployeeRefs: [ada, bora, cem],
  relatedMachineryRefs: [crane],
  requiredDocumentCategories,
})

test('a requirement counts for the job, or for each employee or machine concerned', () => {
  const job = jobWith(
    { requiredDocumentScope: 'PER_JOB', category: insurance },
    {
      requiredDocumentScope: 'PER_EMPLOYEE',
      category: fitness,
      documents: [document(bora, 'APPROVED'), document(ada)],
    },
    { requiredDocumentScope: 'PER_EMPLOYEE', category: fitness, onlyRequiredForEntityRefs: [bora] },
    { requiredDocumentScope: 'PER_EMPLOYEE', category: fitness, onlyRequiredForEntityRefs: refs('left') },
    { requiredDocumentScope: 'PER_MACHINERY', category: fitness, documents: null as never },
  )
  // Rows follow the requirements, then the job's own list of employees, not the order of
  // documents: bora's document is listed first, yet ada's row precedes hers. The requirement
  // limited to "left" gives no row because nobody on the job has that id, and null documents count
  // as an empty list.
  const rows = getSubcontractorJobRequiredDocumentList(job).map(
    ({ relatedEntityRef, documents }) => `${relatedEntityRef?._id ?? 'job'} ${documents.length}`,
  )
  expect(rows).toEqual(['job 0', 'ada 1', 'bora 1', 'cem 0', 'bora 0', 'crane 0'])
  expect(getSubcontractorJobRequiredDocumentList({})).toEqual([])
})

// The ranking decides, not the position in the list: EXPIRED, UNDEFINED, AWAITING_APPROVAL,
// UNSPECIFIED, DENIED. REJECTED isn't ranked, so alone or beside APPROVED it falls back to
// UNDEFINED, as do an undefined state and an empty list.
test.each<[(SubcontractorDocumentState | undefined)[], SubcontractorDocumentState]>([
  [['APPROVED', 'UNDEFINED', 'EXPIRED'], 'EXPIRED'],
  [['APPROVED', 'UNDEFINED', 'AWAITING_APPROVAL'], 'UNDEFINED'],
  [['DENIED', 'UNSPECIFIED', 'AWAITING_APPROVAL'], 'AWAITING_APPROVAL'],
  [['DENIED', 'UNSPECIFIED'], 'UNSPECIFIED'],
  [['APPROVED', 'DENIED'], 'DENIED'],
  [['APPROVED', 'APPROVED'], 'APPROVED'],
  [['REJECTED'], 'UNDEFINED'],
  [['APPROVED', 'REJECTED'], 'UNDEFINED'],
  [['APPROVED', undefined], 'UNDEFINED'],
  [[], 'UNDEFINED'],
])('%j add up to %s', (states, expected) => {
  expect(decideDocumentStateOfEntity(states)).toBe(expected)
  // A single state is accepted in place of a list, and a result passed in again must stay the
  // same.
  expect(decideDocumentStateOfEntity(expected)).toBe(expected)
})

test('everybody has one state for all requirements, and so has the job', () => {
  const job = jobWith(
    { requiredDocumentScope: 'PER_JOB', category: insurance, documents: [document(undefined, 'APPROVED')] },
    { requiredDocumentScope: 'PER_JOB', category: fitness },
    {
      requiredDocumentScope: 'PER_EMPLOYEE',
      category: fitness,
      documents: [
        document(ada, 'APPROVED'),
        document(bora, 'APPROVED'),
        document(bora),
        document(cem, 'DENIED'),
      ],
    },
  )
  // The job has an approved insurance document but none for fitness; the gap adds UNDEFINED, which
  // outranks APPROVED. Bora's second document has no state and pulls her down likewise. The crane
  // gets no key, since no requirement concerns machines.
  expect(getDocumentStatesForEachEntity(job)).toEqual({
    PER_JOB: 'UNDEFINED',
    ada: 'APPROVED',
    bora: 'UNDEFINED',
    cem: 'DENIED',
  })
})

test('what keeps a job from going on', () => {
  // The employee list must come after the spread, or the three employees of `jobWith` would
  // replace ada alone.
  const perEmployee = (...documents: SubcontractorDocument[]) => ({
    ...jobWith({ requiredDocumentScope: 'PER_EMPLOYEE', category: fitness, documents }),
    relatedEmployeeRefs: [ada],
  })
  // The three answers stand for missing, rejected and not approved, in that order.
  const found = (job: JobWithDocuments) =>
    [hasAnyMissingDocument, hasAnyRejectedDocument, hasAnyNotApprovedDocument].map((has) => has(job))
  // Without a document only the first check reports; the other two look at documents that exist.
  expect(found(perEmployee())).toEqual([true, false, false])
  expect(found(perEmployee(document(ada)))).toEqual([false, false, true])
  expect(found(perEmployee(document(ada, 'REJECTED')))).toEqual([false, true, true])
  // Bora isn't on this job, so her denied document reaches none of the checks.
  expect(found(perEmployee(document(ada, 'APPROVED'), document(bora, 'DENIED')))).toEqual([
    false,
    false,
    false,
  ])
  // No employees means no rows, so even the missing document isn't reported.
  expect(found({ ...perEmployee(), relatedEmployeeRefs: undefined })).toEqual([false, false, false])
})

test('a new file joins the document that its owner already has for the requirement', () => {
  const job = jobWith(
    { requiredDocumentScope: 'PER_JOB', category: insurance, subCategory: 'fire' },
    { requiredDocumentScope: 'PER_JOB', category: insurance, subCategory: '' },
    {
      requiredDocumentScope: 'PER_EMPLOYEE',
      category: fitness,
      documents: [document(ada, 'APPROVED', 'old')],
    },
  )
  const forJob = { requiredDocumentScope: 'PER_JOB', category: insurance } as const
  const forEmployee = { requiredDocumentScope: 'PER_EMPLOYEE', category: fitness } as const
  // The order of these calls matters: "policy" creates the job's document without a state, and
  // "annex" then joins it without bringing its own AWAITING_APPROVAL. Likewise "new" joins ada's
  // document, which stays APPROVED, while bora has none yet and gets one with the state handed in.
  addDocumentToSubcontractorJob(document(undefined, undefined, 'policy'), job, forJob)
  addDocumentToSubcontractorJob(document(undefined, 'AWAITING_APPROVAL', 'annex'), job, forJob)
  addDocumentToSubcontractorJob(document(ada, 'AWAITING_APPROVAL', 'new'), job, forEmployee)
  addDocumentToSubcontractorJob(document(bora, 'AWAITING_APPROVAL', 'first'), job, forEmployee)

  const filed = job.requiredDocumentCategories.map(({ documents }) =>
    documents?.map(({ documentState, relatedResources }) => [
      documentState,
      ...relatedResources!.map(({ _id }) => _id),
    ]),
  )
  // The "fire" requirement keeps its undefined documents: `forJob` names no sub-category, so
  // sharing the insurance category isn't enough to match it.
  expect(filed).toEqual([
    undefined,
    [[undefined, 'policy', 'annex']],
    [
      ['APPROVED', 'old', 'new'],
      ['AWAITING_APPROVAL', 'first'],
    ],
  ])
})

test('a document is known by its owner and its files, in any order', () => {
  const one = document(ada, 'APPROVED', 'a', 'b')
  const isSame = (other: SubcontractorDocument) => sameSubcontractorDocumentIdentity(one, other)
  // The state differs here as well as the file order; neither is part of the identity.
  expect(isSame(document(ada, 'DENIED', 'b', 'a'))).toBe(true)
  expect(isSame(document(bora, 'APPROVED', 'a', 'b'))).toBe(false)
  expect(isSame(document(ada, 'APPROVED', 'a'))).toBe(false)
  // A missing list of files equals an empty one, and two missing owners are equal too.
  expect(sameSubcontractorDocumentIdentity({}, document())).toBe(true)
})

test('a job is over at its minute, not at the end of the day', () => {
  // The offsets are one minute in milliseconds, so both dates usually fall on the same day and a
  // comparison by day would fail.
  expect(isSubcontractorJobEndDateBeforeToday({ dueDate: clock.now() - 60_000 })).toBe(true)
  expect(isSubcontractorJobEndDateBeforeToday({ dueDate: clock.now() + 60_000 })).toBe(false)
  expect(isSubcontractorJobEndDateBeforeToday({})).toBe(false)
})
