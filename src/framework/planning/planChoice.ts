import type { Job } from '@/core/companies/job'
import { clock } from '@/ui/clock'

declare module '@/framework/router/stateDef' {
  interface StateValues {
    /** The jobs of the company whose plan is shown. */
    relatedJobs: Job[]
    /** The one that the plan belongs to. */
    selectedJob: Job | undefined
  }
}

export const thisYear = (): string => String(new Date(clock.now()).getFullYear())

/** The job that is named by its id or by that of its process; without a name the user's first one, else the first. */
export function jobOfPlan(
  jobs: readonly Job[],
  { jobId, userId }: { jobId?: string; userId: string },
): Job | undefined {
  if (jobId) return jobs.find(({ _id, properties }) => [_id, properties?.processInstanceId].includes(jobId))
  const isAssigned = ({ jobAssignments }: Job) =>
    jobAssignments?.some(({ userRef }) => userRef?._id === userId)
  return jobs.find(isAssigned) ?? jobs[0]
}

/** Whose plans can be shown. */
export const offeredYears = (): string[] =>
  [-2, -1, 0, 1].map((distance) => String(Number(thisYear()) + distance))
