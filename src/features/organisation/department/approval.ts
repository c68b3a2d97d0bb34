import { type FoundAssignment, jobApprovalService, jobService } from '@/core/companies/jobService'
import { knownUser } from '@/core/page'
import { otherwise } from '@/core/records/requests'
import type { Params } from '@/framework/router/stateDef'

/** The user's first assignment to the page's department that is not accepted yet. */
export async function findAssignment({ params }: { params: Params }): Promise<FoundAssignment | undefined> {
  const { departmentId = '' } = params
  const jobs = await jobService.query({ jobOwningEntityIds: [departmentId] }).catch(otherwise([]))
  return jobApprovalService.getFirstUnapprovedAssignment(jobs, await knownUser())
}
