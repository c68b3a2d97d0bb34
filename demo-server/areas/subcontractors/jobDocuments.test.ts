// @vitest-environment node
import { beforeAll, expect, test } from 'vitest'
import type { StoredRecord } from '../../records/store.ts'
import { type Client, useServer } from '../../testing/testServer.ts'

const server = useServer()
const path = 'tulan/subcontractor-job'
const category = { _id: 'RC121', name: 'Alt işveren sözleşmesi' }

interface Job extends StoredRecord {
  jobState: string
  requiredDocumentCategories: { documents: { documentState: string; notes: object[] }[] }[]
}

/**
 * Filled in `beforeAll` and shared by the tests.
 */
let firm: Client
let safety: Client
let job: Job
const document = { relatedResources: [{ _id: 'file' }], notes: [] }
/**
 * Replaces all requirements of the job by a single one with one document. The default for `of` is
 * read at the time of the call, when `job` has been set.
 */
const withDocument = (more: object, of = job) => ({
  ...of,
  requiredDocumentCategories: [
    { requiredDocumentScope: 'PER_JOB', category, documents: [{ ...document, ...more }] },
  ],
})
const stateIn = (answer: unknown) =>
  (answer as Job).requiredDocumentCategories[0]!.documents[0]!.documentState

/**
 * Searches what this client may see, so the job found is one that the client can work with.
 */
const jobIn = async (client: Client, state: string) => {
  const { data } = await client.post(`${path}/query`, {})
  return (data as { list: Job[] }).list.find(({ jobState }) => jobState === state)!
}

beforeAll(async () => {
  firm = await server.signIn('subcontractor')
  safety = await server.signIn('safety')
  job = await jobIn(firm, 'IN_PROGRESS')
})

test('a document is approved by its own request, and only by those who may', async () => {
  // Saving the job doesn't accept a state from the sender: `APPROVED` comes back as `UNSPECIFIED`.
  const saved = await firm.put(path, withDocument({ documentState: 'APPROVED' }))
  expect(stateIn(saved.data)).toBe('UNSPECIFIED')

  // Carries the category of `withDocument`, so it addresses the document that was just saved.
  const change = `${path}/change-document-state/${job._id}?categoryId=RC121&subCategory=`
  const approved = { ...document, documentState: 'APPROVED', notes: [{ note: 'Tamam' }] }
  // The firm can't approve its own paper; the same request from `safety` succeeds next.
  expect((await firm.post(change, approved)).status).toBe(403)
  const { data } = await safety.post(change, approved)
  expect(stateIn(data)).toBe('APPROVED')
  // The server adds the date to the note, which was sent without one.
  expect((data as Job).requiredDocumentCategories[0]!.documents[0]!.notes).toMatchObject([
    { note: 'Tamam', creationDate: expect.any(Number) },
  ])
  // With other files than the saved document has, the request finds no document to change.
  expect((await safety.post(change, { ...approved, relatedResources: [] })).status).toBe(404)
  // `UNDEFINED` isn't a state that can be set by request.
  expect((await safety.post(change, { ...approved, documentState: 'UNDEFINED' })).status).toBe(400)
  // Later saves of the job keep it.
  expect(stateIn((await firm.put(path, data as Job)).data)).toBe('APPROVED')
})

test('what was filed waits for approval once the job is sent for it', async () => {
  // Takes a job in another state than the first test does, so the approval there has no influence
  // here.
  const filed = await safety.put(path, withDocument({}, await jobIn(safety, 'AWAITING_FOR_INITIAL_INPUT')))
  expect(stateIn(filed.data)).toBe('UNSPECIFIED')
  // Sends the saved job back with nothing but its own state changed; the document has to follow by
  // itself.
  const sent = await safety.put(path, { ...(filed.data as Job), jobState: 'AWAITING_APPROVAL' })
  expect(stateIn(sent.data)).toBe('AWAITING_APPROVAL')
})
