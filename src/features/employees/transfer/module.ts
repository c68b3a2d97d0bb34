/*
 * Declares the page for transferring employees as a root state, with its own address and
 * breadcrumb. The companies are resolved with names and ids only, and `allOf` asks for both
 * rights, so having just one isn't enough.
 */
import { companyService } from '@/core/companies/companyService'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule } from '@/framework/declaration/defineModule'

export default defineModule({
  states: [
    {
      name: 'employees-transfer',
      parent: 'root',
      url: '/employees-transfer',
      component: () => import('./EmployeesTransfer.vue'),
      resolve: { companies: () => companyService.getAuthorizedCompanies({ onlyNameAndId: true }) },
      data: {
        pageHeader: { title: 'PAGE_HEADER.EMPLOYEE_TRANSFER.TITLE' },
        createPermission: { allOf: ['UI_GENERAL_MODIFY', 'UI_IMPORT'] },
      },
      onEnter: () => breadcrumbService.addRootItem('BREADCRUMB.EMPLOYEE_TRANSFER', 'employees-transfer'),
    },
  ],
})
