import { get, post, put } from '@/core/records/requests'
import type { QueryAnswer } from '@/core/records/types'
import type { Job, JobAssignment, JobQuery } from './job'

/** An assignment that its user has not accepted yet. */
export interface FoundAssignment {
  job: Job
  assignment: JobAssignment
}

const waitsFor =
  (userId: string) =>
  ({ userRef, approvalInfo }: JobAssignment): boolean =>
    userRef?._id === userId && approvalInfo?.approved !== true

function sentAssignment({ relatedJob: _job, approvalInfo, ...assignment }: JobAssignment): JobAssignment {
  const { approvedBy, ...info } = approvalInfo ?? {}
  return { ...assignment, ...(approvalInfo && { approvalInfo: approvedBy ? approvalInfo : info }) }
}

export const jobService = {
  /** Rejects when they can't be read. */
  async query(data: JobQuery): Promise<Job[]> {
    const answer = await post<QueryAnswer<Job> | null>('job/query', { data })
    return answer?.list ?? []
  },

  save: (job: Job): Promise<Job> =>
    put('job', { data: { ...job, jobAssignments: job.jobAssignments?.map(sentAssignment) } }),
}

/** A professional has to accept an assignment before the work under it begins. */
export const jobApprovalService = {
  getFirstUnapprovedAssignment(jobs: Job[] = [], { _id }: { _id: string }): FoundAssignment | undefined {
    for (const job of jobs) {
      const assignment = job.jobAssignments?.find(waitsFor(_id))
      if (assignment) return { job, assignment }
    }
    return undefined
  },

  /** Accepts the signed-in user's own assignment in the job; answers with the job as it is then. */
  approveJobAssignment: ({ _id }: Job): Promise<Job> =>
    get(['job/action/approve-assignment', _id], { cacheable: false }),
}
