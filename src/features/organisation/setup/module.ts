/*
 * Adds the wizard for a new contract as a state under a company, with its menu entry and a step
 * for tasks of the kind CONTRACTCR. The address may carry the owning entity and a contract, which
 * the resolves hand to the wizard under the names owner and jobContractId.
 */
import { companyPage } from '@/catalog/menu/targets'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule } from '@/framework/declaration/defineModule'

export default defineModule({
  states: [
    {
      name: 'company.new-contract-wizard',
      url: '/wiz/new-contract?jobOwningEntityRef&jobContractId',
      component: () => import('./NewContractWizard.vue'),
      resolve: {
        // Renames a value that isn't resolved in this state, so it has to come from outside it.
        owner: ({ jobOwningEntity }) => jobOwningEntity,
        jobContractId: ({ params }) => params.jobContractId,
      },
      data: {
        sidebar: { disabled: true },
        createPermission: 'JOB_CREATE',
        pageHeader: {
          title: 'MANAGING_ENTITY.CONTRACT.NEW_TITLE',
          titleSmall: 'MANAGING_ENTITY.CONTRACT.NEW_DESCRIPTION',
        },
      },
      // The chain sets the order of the breadcrumbs: the company list, this company, then the
      // wizard's title.
      onEnter: ({ company }) =>
        breadcrumbService
          .addCompanies()
          .addCompany(company)
          .addCustomItem('MANAGING_ENTITY.CONTRACT.NEW_TITLE'),
    },
  ],
  contributions: { taskSteps: { CONTRACTCR: () => import('./ContractTaskStep.vue') } },
  menuItems: [
    {
      label: 'MENU.GENERAL.COMPANY.NEW_CONTRACT',
      icon: 'fa-file-signature',
      permission: { allOf: ['CONTRACT_CREATE', 'JOB_CREATE', 'UI_GENERAL_CREATE'] },
      ...companyPage('company.new-contract-wizard'),
      parent: 'company-management',
      after: 'menu-general-employee-company_team',
    },
  ],
})
