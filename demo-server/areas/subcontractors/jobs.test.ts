// @vitest-environment node
import { expect, test } from 'vitest'
import { useServer } from '../../testing/testServer.ts'
import type { Job } from './jobs.ts'

const server = useServer()
const path = 'tulan/subcontractor-job'

test('a firm sends the documents of its running job for approval, and the guard can only look at it', async () => {
  const firm = await server.signIn('subcontractor')
  const guard = await server.signIn('security')
  const { data } = await guard.post(`${path}/query`, {})
  // The first running job that the guard can list, which the firm must be able to change as well.
  const job = (data as { list: Job[] }).list.find(({ jobState }) => jobState === 'IN_PROGRESS')!
  const category = { _id: 'RC121', name: 'Alt işveren sözleşmesi' }
  // Carries no state, so the save settles it to UNSPECIFIED, which is what the later sending looks
  // for.
  const filed = { relatedResources: [{ _id: 'file' }] }
  // The job stays IN_PROGRESS, so this save alone doesn't send the document.
  await firm.put(path, {
    ...job,
    requiredDocumentCategories: [{ requiredDocumentScope: 'PER_JOB', category, documents: [filed] }],
  })

  const send = `${path}/send-pending-documents-for-approval/${job._id}`
  // The guard tries first, while the document is still waiting to be sent.
  expect((await guard.post(send, undefined)).status).toBe(403)
  const sent = (await firm.post(send, undefined)).data as Job
  expect(sent.requiredDocumentCategories![0]!.documents).toMatchObject([
    { documentState: 'AWAITING_APPROVAL' },
  ])
})
