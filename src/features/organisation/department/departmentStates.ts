/*
 * Leads users whose assignments need approval to an approval page before a department's own page.
 * One guard redirects from `department` to `department-approve` while an unapproved assignment is
 * found, and the other redirects back when there is none. Both pass `departmentId` on, so the user
 * stays with the same department.
 */
import { type FoundAssignment, jobApprovalService, jobService } from '@/core/companies/jobService'
import { knownUser } from '@/core/page'
import { entityService } from '@/core/records/entityService'
import { otherwise } from '@/core/records/requests'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { useRouter } from '@/framework/router/router'
import type { StateDef } from '@/framework/router/stateDef'
import { valuesOf } from '@/framework/router/views'
import type { RelatedRecord } from '@/framework/states/recordValues'
import { mustApproveAssignments } from '../company/approvalRule'

async function findAssignment(departmentId = ''): Promise<FoundAssignment | undefined> {
  const jobs = await jobService.query({ jobOwningEntityIds: [departmentId] }).catch(otherwise([]))
  return jobApprovalService.getFirstUnapprovedAssignment(jobs, await knownUser())
}

export const departmentStates: StateDef[] = [
  {
    name: 'department-approve',
    parent: 'root',
    url: '/department/:departmentId/approve',
    component: () => import('./DepartmentApproval.vue'),
    resolve: {
      record: ({ params }) => entityService.queryById<RelatedRecord>('department', params.departmentId),
      jobAndAssignment: ({ params }) => findAssignment(params.departmentId),
    },
    data: { pageHeader: { title: 'DEPARTMENT.NAME', titleSmall: 'DEPARTMENT.DESCRIPTION' } },
    onEnter: ({ record }) =>
      breadcrumbService
        .addCompanies()
        .addCompany(record.companyRef)
        .addEntityName(record, 'department', { departmentId: record._id }),
  },
]

/**
 * Runs as the module loads, so importing it is what registers the two guards below.
 */
const { stateService, transitionService } = useRouter()

/** Professionals accept their assignment to a department before they see it. */
transitionService.onEnter({ entering: 'department' }, async (transition) => {
  const { departmentId } = transition.params()
  // The rule is asked first, which spares users who needn't approve the query for jobs. Returning
  // nothing lets the transition go on.
  if (mustApproveAssignments() && (await findAssignment(departmentId)))
    return stateService.target('department-approve', { departmentId })
})

transitionService.onEnter({ entering: 'department-approve' }, (transition) => {
  const { departmentId } = transition.params()
  // Uses the value that the state's `resolve` found instead of searching again. Both guards rest
  // on `findAssignment`; with different searches they could send the user back and forth.
  if (!valuesOf(transition.treeChanges('to')).jobAndAssignment)
    return stateService.target('department', { departmentId })
})
