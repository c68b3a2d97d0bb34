/*
 * Covers how the first assignment waiting for a user is found, how approvals are requested and
 * what a saved job looks like on its way to the server. The tests for requests share one test
 * server, whose list of seen requests grows until it is emptied.
 */
import { expect, it } from 'vitest'
import { testServer } from '@/core/http/testServer'
import type { Job, JobAssignment } from './job'
import { jobApprovalService, jobService } from './jobService'

const ada = { _id: 'ada' }
const job = (_id: string, ...jobAssignments: JobAssignment[]): Job => ({ _id, jobAssignments })
const open: JobAssignment = { userRef: ada }
const refused: JobAssignment = { userRef: ada, approvalInfo: { approved: false } }
const accepted: JobAssignment = { userRef: ada, approvalInfo: { approved: true } }
const ofAnother: JobAssignment = { userRef: { _id: 'can' } }

// In the first row job 1 is already accepted by Ada and job 2 begins with another user's
// assignment, so the refused one in job 2 is found before the open one in job 3. Jobs without
// assignments and a missing list give undefined.
it.each([
  [[job('1', accepted, ofAnother), job('2', ofAnother, refused), job('3', open)], '2', refused],
  [[job('1', open), job('2', refused)], '1', open],
  [[{ _id: '1' }, job('2', accepted, ofAnother)], undefined, undefined],
  [undefined, undefined, undefined],
])('of %j the first to accept is in job %s', (jobs, id, assignment) => {
  const found = jobApprovalService.getFirstUnapprovedAssignment(jobs, ada)
  expect([found?.job._id, found?.assignment]).toEqual([id, assignment])
})

const server = testServer(({ path }) => ({ body: { _id: path.split('/').at(-1) } }))

it('every approval reaches the server, and no device keeps it for later', async () => {
  const asked = { _id: 'a'.repeat(24) }
  // Two equal requests at once must not be merged into one, as cacheable reads may be.
  await Promise.all([
    jobApprovalService.approveJobAssignment(asked),
    jobApprovalService.approveJobAssignment(asked),
  ])
  expect(server.seen.map(({ path }) => path)).toEqual(
    Array(2).fill(`tulan/job/action/approve-assignment/${asked._id}`),
  )
  for (const { headers } of server.seen)
    expect([headers.has('X-Cache-Enabled'), headers.has('X-Offline-Enabled')]).toEqual([false, false])
})

it('sends a job without what only the page keeps in it', async () => {
  // Drops the approvals of the test before, so that the first entry is the save.
  server.seen.length = 0
  const own = job(
    'j',
    { userRef: ada, approvalInfo: { approved: false, approvedBy: '' } },
    { userRef: ada, approvalInfo: { approved: true, approvedBy: ada } },
  )
  // The job now contains itself, which JSON can't express; save has to leave relatedJob out.
  own.jobAssignments![0]!.relatedJob = own
  await jobService.save(own)
  expect(server.seen[0]).toMatchObject({ method: 'PUT', path: 'tulan/job' })
  // An empty approvedBy is dropped, while a filled one is sent along.
  expect(server.seen[0]!.body).toEqual({
    _id: 'j',
    jobAssignments: [
      { userRef: ada, approvalInfo: { approved: false } },
      { userRef: ada, approvalInfo: { approved: true, approvedBy: ada } },
    ],
  })
})
