import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, reactive } from 'vue'
import { page as client } from '@/core/page'
import { testServer } from '@/core/http/testServer'
import { SessionUser } from '@/core/session/sessionUser'
import { openDialogs } from '@/ui/dialogs/dialogs'
import type { JobPage } from '../job/jobPage'
import type { SubcontractorJob } from '../job/subcontractorJob'
import { applyEntry } from './editDocument'
import type { RequiredDocumentItem, SubcontractorDocument } from './requiredDocuments'
import { useDocumentActions } from './useDocumentActions'

const author = { _id: 'u1', name: 'Emre' }
const category = { _id: 'policy', name: 'Policy' }
const fileOf = (_id: string) => ({ _id, name: _id })
const documentWith = (...files: string[]): SubcontractorDocument => ({
  relatedResources: files.map(fileOf),
  documentState: 'AWAITING_APPROVAL',
  notes: [{ note: 'Old', createdByRef: author, creationDate: 1 }],
})

const scope = effectScope()
let server: ReturnType<typeof testServer>
/** As the server has it; each change gets a copy of its own. */
let stored: SubcontractorJob
const read = () => structuredClone(stored)
/** Whether a request arrives, and its answer. */
let line: 'works' | 'cut' | 'loses answers' = 'works'

/** The job's page as far as its documents need it. */
function openPage() {
  const job = reactive(read())
  let last: Promise<unknown> = Promise.resolve()
  const send: JobPage['send'] = (request) => {
    // Each request waits for the one before and reads the job only when its turn comes, so it sees
    // what the earlier ones stored.
    const turn = last.then(async () => {
      // With `cut` the request never runs. With `loses answers` it runs and may store something,
      // and the caller sees a failure all the same.
      const answer = line === 'cut' ? undefined : await request(read())
      if (line !== 'works') throw Object.assign(new Error('No answer'), { _ignorable: true })
      return answer!
    })
    // The caller gets the rejection through `turn`; the queue goes on, so one failure doesn't
    // block later requests.
    last = turn.catch(() => {})
    return turn
  }
  const change: JobPage['change'] = (apply) =>
    send(async (newest) => {
      // An `apply` that returns false leaves the stored job as it was.
      if ((await apply(newest)) !== false) stored = newest
      return newest
    })
  const renew: JobPage['renew'] = (newest) => void Object.assign(job, newest)
  // The scope gives the composable an owner for its effects, as there is no component here.
  return scope.run(() => useDocumentActions({ job, send, change, renew } as JobPage))!
}

const documentsNow = () => stored.requiredDocumentCategories![0]!.documents!
const filesNow = () =>
  documentsNow().map(({ relatedResources = [] }) => relatedResources.map(({ _id }) => _id))

beforeEach(() => {
  client.user = new SessionUser({ _id: 'u1', account: { _id: 'u1', name: 'Emre' } })
  stored = {
    _id: 'job',
    requiredDocumentCategories: [
      { requiredDocumentScope: 'PER_JOB', category, documents: [documentWith('a', 'b', 'c')] },
    ],
  }
  server = testServer(({ path, body }) => {
    if (!path.includes('change-document-state')) return { body: { list: [] } }
    // The posted document becomes the only one of the requirement, so a test sees exactly what was
    // sent.
    stored.requiredDocumentCategories![0]!.documents = [body as SubcontractorDocument]
    return { body: stored }
  })
})
afterEach(() => openDialogs.splice(0))

const decisions = () =>
  server.seen
    .filter(({ path }) => path.includes('change-document-state'))
    .map(({ body }) => (body as SubcontractorDocument).documentState)

const answer = async (value: unknown) => {
  await vi.waitFor(() => expect(openDialogs).toHaveLength(1))
  openDialogs[0]!.close(value)
}

test('decisions run one after the other, each on the document as the one before has left it', async () => {
  const documents = openPage()
  const [item] = documents.documentsList as [RequiredDocumentItem]
  const [document] = item.documents as [SubcontractorDocument]
  const all = [
    documents.changeDocumentState(document, item, 'APPROVED'),
    documents.changeDocumentState(document, item, 'APPROVED'),
    documents.changeDocumentState(document, item, 'AWAITING_APPROVAL'),
  ]
  // True before anything was awaited, as a decision counts as under way from the click on.
  expect(documents.disableStateChangeButtons).toBe(true)
  // Somebody else writes a note meanwhile.
  documentsNow()[0]!.notes!.push({ note: 'New', createdByRef: author, creationDate: 2 })
  await Promise.all(all)
  // The second click wants the same as the first, which is still under way, and is dropped. The
  // third wants another state and waits its turn.
  expect(decisions()).toEqual(['APPROVED', 'AWAITING_APPROVAL'])
  expect(documentsNow()[0]!.notes!.map(({ note }) => note)).toEqual(['Old', 'New'])
  expect(documents.disableStateChangeButtons).toBe(false)
})

test('a decision on a document that has changed meanwhile fails, and shows what it is now', async () => {
  const documents = openPage()
  const [item] = documents.documentsList as [RequiredDocumentItem]
  // The document is found again by its set of files, so with d added the one on screen no longer
  // matches the stored one.
  documentsNow()[0]!.relatedResources!.push(fileOf('d'))
  server.answer = () => ({ status: 404 })
  await documents.changeDocumentState(item.documents[0]!, item, 'APPROVED')
  // The decision failed, but the page had taken over the newest job before posting, hence a, b, c
  // and d.
  expect(documents.documentsList[0]!.documents[0]!.relatedResources).toHaveLength(4)
})

test('an uploaded file is offered until it is filed, and filed once', async () => {
  const documents = openPage()
  const [item] = documents.documentsList as [RequiredDocumentItem]
  // Starts without documents, so that whatever is filed can only come from this upload.
  stored.requiredDocumentCategories![0]!.documents = []
  line = 'cut'
  const upload = documents.uploadDocument(item)
  await answer({ ...fileOf('d'), name: 'Insurance' })
  await upload
  expect(filesNow()).toEqual([])
  // Closing the question leaves the file for later.
  await answer(undefined)
  // This time the file does get stored, but the user is told of a failure and is asked again.
  line = 'loses answers'
  const again = documents.uploadDocument(item)
  await answer('file')
  await again
  line = 'works'
  await answer('file')
  await vi.waitFor(() => expect(openDialogs).toEqual([]))
  // Filing d a second time must not add it twice.
  expect(filesNow()).toEqual([['d']])
})

test('nothing is denied without a reason, which is offered again when that fails', async () => {
  const documents = openPage()
  const [item] = documents.documentsList as [RequiredDocumentItem]
  const deny = () => documents.changeDocumentState(item.documents[0]!, item, 'DENIED')
  const givenUp = deny()
  await answer(false)
  await givenUp
  expect(decisions()).toEqual([])

  const offered: unknown[] = []
  // The loop assigns the shared `line` itself: the first denial never arrives, the second does,
  // and `works` is what remains.
  for (line of ['cut', 'works'] as const) {
    const denied = deny()
    await vi.waitFor(() => expect(openDialogs).toHaveLength(1))
    const { entry } = openDialogs[0]!.props!.props as { entry: { text?: string } }
    offered.push(entry.text)
    // Types a reason only where none is offered, so the second round passes only with the text
    // kept from the first.
    entry.text ??= 'Expired'
    openDialogs[0]!.close(true)
    await denied
  }
  expect(offered).toEqual([undefined, 'Expired'])
  expect(documentsNow()[0]!.notes!.map(({ note }) => note)).toEqual(['Old', 'Expired'])
  // Only the denial that was stored sends a notification.
  expect(server.seen.filter(({ path }) => path.includes('send-notification'))).toHaveLength(1)
})

test.each([
  { failing: [], left: [] },
  { failing: ['b'], left: [['b']] },
  { failing: ['a', 'b', 'c'], left: [['a', 'b', 'c']] },
])('a document goes once its files are deleted; $failing stay', async ({ failing, left }) => {
  server.answer = ({ method, path }) => {
    if (method !== 'DELETE') return { body: { list: [] } }
    // The server answers without an error also for a file that it keeps; only `removed` tells the
    // difference.
    return { body: { removed: !failing.some((id) => path.endsWith(`/${id}`)) } }
  }
  const documents = openPage()
  const [item] = documents.documentsList as [RequiredDocumentItem]
  const removal = documents.deleteOrRemoveDocument(item.documents[0]!, item)
  // Two questions follow each other: what to do with the document, then whether to go ahead.
  await answer('delete')
  await answer(true)
  await removal
  expect(filesNow()).toEqual(left)
})

test('an edited document takes the dates, also where its first file was taken out', () => {
  const item: RequiredDocumentItem = { requiredDocumentScope: 'PER_JOB', category, documents: [] }
  const entry = { name: 'Policy 2026', documentDate: 5, expiryDate: 9, files: [fileOf('b')] }
  const job = read()
  applyEntry(job, documentWith('a', 'b', 'c'), item, entry)
  // The new name went to a, the first file, which is then taken out as it isn't among the chosen
  // ones. So b keeps its own name, while the dates belong to the document and stay.
  expect(job.requiredDocumentCategories![0]!.documents).toMatchObject([
    { relatedResources: [{ _id: 'b', name: 'b' }], documentDate: 5, validUntil: 9 },
  ])
})
