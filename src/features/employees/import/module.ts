/*
 * Offers the employee import under two states that share one page: a root state with the companies
 * the user is authorized for, and one below a company that gives only that company.
 */
import { companyService } from '@/core/companies/companyService'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule } from '@/framework/declaration/defineModule'
import type { StateDef } from '@/framework/router/stateDef'

/**
 * Each state adds its own name and companies, which the page gets as a list in both cases.
 */
const importPage: Partial<StateDef> = {
  url: '/employee-bulk',
  component: () => import('./EmployeeImport.vue'),
  data: {
    pageHeader: {
      title: 'PAGE_HEADER.EMPLOYEESBULK.TITLE',
      titleSmall: 'PAGE_HEADER.EMPLOYEESBULK.DESCRIPTION',
    },
    createPermission: { anyOf: ['EMPLOYEE_MODIFY_CREATEDBY_SELF', 'UI_IMPORT'] },
  },
}

export default defineModule({
  states: [
    {
      name: 'employee-import',
      parent: 'root',
      ...importPage,
      resolve: { companies: () => companyService.getAuthorizedCompanies({ onlyNameAndId: true }) },
      onEnter: () => breadcrumbService.addRootItem('BREADCRUMB.EMPLOYEE_IMPORT', 'employee-import'),
    },
    {
      name: 'company.employee-import',
      ...importPage,
      resolve: { companies: async ({ company }) => [await company] },
      // Repeats this state's own name, so the two must change together; the breadcrumb of the
      // identity import names it too.
      onEnter: ({ company }) =>
        breadcrumbService.addCompanyList(company, 'BREADCRUMB.EMPLOYEE_IMPORT', 'company.employee-import'),
    },
  ],
})
