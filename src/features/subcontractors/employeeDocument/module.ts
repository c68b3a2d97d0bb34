/*
 * Declares the list of employees' documents as a page of its own, with the menu item that leads to
 * it.
 */
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule } from '@/framework/declaration/defineModule'

/**
 * Serves as the state's name, its URL and the target of the breadcrumb. The menu item's `sref`
 * repeats it as a literal, so both have to change together.
 */
const name = 'subcontractor-employee-documents'

export default defineModule({
  states: [
    {
      name,
      parent: 'list',
      url: `/${name}`,
      // The dynamic import keeps the list out of the code loaded at the start.
      component: () => import('./EmployeeDocumentList.vue'),
      data: {
        pageHeader: {
          title: 'SUB_EMPLOYEE_DOCUMENT.MULTIPLE_NAME',
          titleSmall: 'SUB_EMPLOYEE_DOCUMENT.DESCRIPTION',
        },
      },
      onEnter: () => void breadcrumbService.addRootItem('SUB_EMPLOYEE_DOCUMENT.ALL', name),
    },
  ],
  menuItems: [
    {
      label: 'SUB_EMPLOYEE_DOCUMENT.MULTIPLE_NAME',
      id: 'menu-subcontractor-subcontractor_employee_documents',
      module: 'SUBCONTRACTOR_EMPLOYEE',
      permission: 'SUBCONTRACTOR_EMPLOYEE_DOCUMENTS_LIST',
      sref: 'subcontractor-employee-documents',
      icon: 'fa-user-hard-hat',
      class: 'title',
      parent: 'menu-subcontractor-subcontractor',
      after: 'subcontractor_employee-multiple_name',
    },
  ],
})
