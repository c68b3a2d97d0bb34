/*
 * Describes `mergeJob` by example. It takes the job as the form got it, as the form left it, and
 * as the server has it now, and puts the form's changes into the server's copy. Requirements and
 * their documents are merged one by one, so that an approval given while the form was open isn't
 * lost.
 */
import { expect, test } from 'vitest'
import type { RequiredDocumentCategory, SubcontractorDocumentState } from '../documents/requiredDocuments'
import { mergeJob } from './mergeJob'

/**
 * The same default id makes `permit` and `approved` hold the same file, once before and once after
 * its approval.
 */
const file = (documentState: SubcontractorDocumentState, _id = 'f1') => ({
  documentState,
  relatedResources: [{ _id }],
})
const requirement = (
  category: string,
  documents: RequiredDocumentCategory['documents'] = [],
): RequiredDocumentCategory => ({
  requiredDocumentScope: 'PER_JOB',
  category: { _id: category, name: category },
  documents,
})
const permit = requirement('permit', [file('AWAITING_APPROVAL')])
const approved = requirement('permit', [file('APPROVED')])
const plan = requirement('plan')
const policy = requirement('policy')
/**
 * A requirement may come with null for its documents; merging has to bear that and leave it so.
 */
const awaited = { ...policy, documents: null as never }

test('what the form changed is laid over the newest copy, and nothing else', () => {
  // The form left `dueDate` at 1, so the 2 from the server stays. It changed the name, and it
  // cleared the description, which must not come back as "old".
  const before = { name: 'Roof', description: 'old', dueDate: 1, requiredDocumentCategories: [permit] }
  const newest = { ...before, dueDate: 2, requiredDocumentCategories: [approved] }
  const edited = { ...before, name: 'Roof A', description: undefined }
  expect(mergeJob(before, edited, newest).record).toEqual({
    ...newest,
    name: 'Roof A',
    description: undefined,
  })
})

// The columns are the case, the form's requirements, the server's and the expected ones; the form
// began with `permit` alone. In the third row the form moved the file to `plan`: it keeps its
// approval under the new category, and the requirement that somebody else added follows it.
test.each([
  ['one is added', [permit, plan], [approved], [approved, plan]],
  ['one is removed', [], [approved], []],
  [
    'one gets another category',
    [{ ...permit, category: plan.category }],
    [awaited, approved],
    [{ ...approved, category: plan.category }, awaited],
  ],
  ['somebody else adds one', [permit, plan], [approved, policy], [approved, plan, policy]],
  ['both add the same', [permit, plan], [approved, plan], [approved, plan]],
])('documents keep their approval when among the requirements %s', (_, edited, newest, merged) => {
  const job = (requiredDocumentCategories: RequiredDocumentCategory[]) => ({ requiredDocumentCategories })
  expect(mergeJob(job([permit]), job(edited), job(newest)).record).toEqual(job(merged))
})

test('what was handed in goes with its requirement, also when the same is required again', () => {
  // The form dropped the requirement with file `f1` and added an empty one of the same category.
  // So `f1` goes, although it was approved, but `f2` stays: it came after the form was opened, and
  // the user can't have meant to remove it.
  const job = (requiredDocumentCategories: RequiredDocumentCategory[]) => ({ requiredDocumentCategories })
  const cameMeanwhile = file('AWAITING_APPROVAL', 'f2')
  const newest = job([{ ...approved, documents: [...approved.documents!, cameMeanwhile] }])
  const merged = mergeJob(job([permit]), job([requirement('permit')]), newest)
  expect(merged.record).toEqual(job([{ ...permit, documents: [cameMeanwhile] }]))
})

test('one file may stand for the documents of several people', () => {
  // Four documents share the file `f1`: two people under two requirements. The file's id alone
  // doesn't tell them apart, and none may be dropped as a duplicate when `policy` is added.
  const shared = ['Ada', 'Can'].map((_id) => ({ ...file('APPROVED'), relatedEntityRef: { _id, name: _id } }))
  const job = { requiredDocumentCategories: [requirement('permit', shared), requirement('plan', shared)] }
  const edited = { requiredDocumentCategories: [...job.requiredDocumentCategories, policy] }
  expect(mergeJob(job, edited, job).record).toEqual(edited)
})
