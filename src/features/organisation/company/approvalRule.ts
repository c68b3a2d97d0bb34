import type { Transition } from '@uirouter/core'
import { companyService } from '@/core/companies/companyService'
import { page } from '@/core/page'
import { useRouter } from '@/framework/router/router'
import type { StateValues } from '@/framework/router/stateDef'
import { valuesOf } from '@/framework/router/views'

/** Where professionals accept their assignments before they work. */
export const mustApproveAssignments = (): boolean =>
  page.user!.isModuleEnabled('SAFETY || HEALTHCARE || SUBCONTRACTOR')

const { stateService, transitionService } = useRouter()
const valuesFor = (transition: Transition) => valuesOf(transition.treeChanges('to')) as Partial<StateValues>

/** A user with an assignment to accept comes to that first, whichever page of the company was asked for. */
transitionService.onEnter({ entering: 'company' }, async (transition) => {
  const asksItself = transition.to().name === 'company.approve' || transition.params().jobApprovalForJobId
  if (asksItself || !mustApproveAssignments()) return
  const company = valuesFor(transition).company!
  if (await companyService.isUnapprovedJobsForCurrentUserPresentWithinCompany(company))
    return stateService.target('company.approve', { companyId: company._id })
})

transitionService.onEnter({ entering: 'company.approve' }, (transition) => {
  const { company, jobAndAssignment } = valuesFor(transition)
  if (!jobAndAssignment) return stateService.target('company.main', { companyId: company!._id })
})
