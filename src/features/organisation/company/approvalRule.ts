import { companyService } from '@/core/companies/companyService'
import { page } from '@/core/page'
import type { Guard } from '@/framework/router/guards'

/** Where professionals accept their assignments before they work. */
export const mustApproveAssignments = (): boolean =>
  page.user!.isModuleEnabled({ anyOf: ['SAFETY', 'HEALTHCARE', 'SUBCONTRACTOR'] })

/** A user with an assignment to accept comes to that first, whichever page of the company was asked for. */
export const approvalGuards: Guard[] = [
  {
    entering: 'company',
    async afterResolve({ company }, { state, params }) {
      const asksItself = state === 'company.approve' || params.jobApprovalForJobId
      if (asksItself || !mustApproveAssignments()) return undefined
      const isOpen = await companyService.isUnapprovedJobsForCurrentUserPresentWithinCompany(company)
      return isOpen ? { state: 'company.approve', params: { companyId: company._id } } : undefined
    },
  },
  {
    entering: 'company.approve',
    afterResolve: ({ company, jobAndAssignment }) =>
      jobAndAssignment ? undefined : { state: 'company.main', params: { companyId: company._id } },
  },
]
