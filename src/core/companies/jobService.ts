import { get, post, put, remove } from '@/core/records/requests'
import type { QueryAnswer } from '@/core/records/types'
import type { Job, JobAssignment, JobQuery } from './job'

/** An assignment that its user has not accepted yet. */
export interface FoundAssignment {
  job: Job
  assignment: JobAssignment
}

interface JobTarget {
  kind: 'company' | 'department' | 'zone'
  ownerId: string | undefined
  contractId: string | undefined
}

const waitsFor =
  (userId: string) =>
  ({ userRef, approvalInfo }: JobAssignment): boolean =>
    userRef?._id === userId && approvalInfo?.approved !== true

function sentAssignment({ relatedJob: _job, approvalInfo, ...assignment }: JobAssignment): JobAssignment {
  const { approvedBy, ...info } = approvalInfo ?? {}
  return { ...assignment, ...(approvalInfo && { approvalInfo: approvedBy ? approvalInfo : info }) }
}

/** Whether the server has made the job of what was sent, or added the assignees to it. */
const hasBecome = (sent: Job, { jobAssignments, durationScope, jobAccountabilityScope }: Job): boolean =>
  durationScope?.startDate === sent.durationScope?.startDate &&
  jobAccountabilityScope?.indentureRef?._id === sent.jobAccountabilityScope?.indentureRef?._id &&
  !!sent.jobAssignments?.every(({ userRef }) =>
    jobAssignments?.some((one) => one.userRef?._id === userRef?._id),
  )

export const jobService = {
  /** Rejects when they can't be read. */
  async query(data: JobQuery, showError?: boolean): Promise<Job[]> {
    const answer = await post<QueryAnswer<Job> | null>('job/query', { data, showError })
    return answer?.list ?? []
  },

  save: (job: Job): Promise<Job> =>
    put('job', { data: { ...job, jobAssignments: job.jobAssignments?.map(sentAssignment) } }),

  /** Makes a job of the owner under the contract; a job that exists gets the assignments that are sent. */
  initiate: ({ kind, ownerId, contractId }: JobTarget, data: Job): Promise<Job> =>
    post(['job', kind, ownerId, 'contract-init', contractId], {
      data,
      findOutcome: async () =>
        (await jobService.query({ jobOwningEntityIds: [ownerId!] }, false)).find(
          (job) => job.eventContractRef?._id === contractId && hasBecome(data, job),
        ),
    }),

  /** Asks first, and rejects when the user says no. */
  remove: ({ _id }: Job, confirmation?: string): Promise<unknown> => remove(['job', _id], { confirmation }),

  ofUser: async (userId: string): Promise<Job[]> => (await get<Job[] | null>(['job/of-user', userId])) ?? [],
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
