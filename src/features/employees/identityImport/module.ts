/*
 * Adds the state for the screen that imports changed identity numbers for one company.
 */
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule } from '@/framework/declaration/defineModule'

export default defineModule({
  states: [
    {
      name: 'company.list.employees-uniquename',
      url: '/employee-uniquename',
      component: () => import('./IdentityNumberImport.vue'),
      data: {
        pageHeader: { title: 'IDENTITY_IMPORT.TITLE' },
        createPermission: { anyOf: ['EMPLOYEE_MODIFY_CREATEDBY_SELF', 'UI_IMPORT'] },
      },
      // The middle item names the state of the employee import, so this page appears beneath it in
      // the trail.
      onEnter: ({ company }) =>
        breadcrumbService
          .addCompanyList(company, 'BREADCRUMB.EMPLOYEE_IMPORT', 'company.employee-import')
          .addCustomItem('IDENTITY_IMPORT.TITLE'),
    },
  ],
})
