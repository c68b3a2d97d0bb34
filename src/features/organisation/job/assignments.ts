/*
 * Turns jobs into table rows and back into changed jobs. Rows are copies that carry their job,
 * while changes start again from the job's own assignments, so `relatedJob` does not end up in
 * what is saved. The functions that change a job leave the given one as it was.
 */
import { type Job, type JobAssignment, selectAsDefaultAssignment } from '@/core/companies/job'
import { managingRoleNames } from '@/core/constants'
import { page } from '@/core/page'
import type { TenantUser } from '@/core/tenants/managingEntity'

export type AssignmentRow = JobAssignment & { relatedJob: Job }

export const rowsOf = (jobs: readonly Job[]): AssignmentRow[] =>
  jobs.flatMap((relatedJob) => (relatedJob.jobAssignments ?? []).map((one) => ({ ...one, relatedJob })))

const copiesOf = ({ jobAssignments = [] }: Job) => jobAssignments.map((one) => ({ ...one }))

/** A copy of the job in which only this assignee is the default one. */
export function withDefaultAssignee(job: Job, chosen: JobAssignment): Job {
  const jobAssignments = copiesOf(job)
  // Works on the array in place, hence the copies made before.
  selectAsDefaultAssignment(chosen, jobAssignments)
  return { ...job, jobAssignments }
}

/** A copy of the job without this assignee. If that was the default one, the first who is left takes over. */
export function withoutAssignee(job: Job, { userRef }: JobAssignment): Job {
  const jobAssignments = copiesOf(job)
  // Found by user, because a row is a copy and never the same object as the job's assignment.
  const index = jobAssignments.findIndex((one) => one.userRef?._id === userRef?._id)
  const [removed] = index < 0 ? [] : jobAssignments.splice(index, 1)
  const [first] = jobAssignments
  // The default stays if somebody else was removed or nobody was found. With nobody left the list
  // is empty, by which `removeAssignee` knows to delete the job.
  if (!removed?.defaultAssignment || !first) return { ...job, jobAssignments }
  first.defaultAssignment = true
  return { ...job, jobAssignments, defaultAssignment: first }
}

export const assignmentFor = (managingRole: string): JobAssignment => ({
  managingRole,
  managingRoleName: managingRoleNames[managingRole],
})

export const userReference = ({ _id, name }: Pick<TenantUser, '_id' | 'name'>) => ({
  _id,
  name,
  type: 'MANAGING_USER',
})

export const withoutAssigned = (users: TenantUser[], assignments: readonly JobAssignment[]): TenantUser[] =>
  users.filter(({ _id }) => !assignments.some(({ userRef }) => userRef?._id === _id))

export const usersInRoles = (tenantId: string | undefined, roles: string[]): TenantUser[] =>
  page.user?.getManagingEntity(tenantId ?? '')?.getUsersForRoles(roles) ?? []
