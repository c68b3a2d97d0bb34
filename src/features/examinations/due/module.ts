/*
 * Declares the list of employees with mandatory examinations and the menu item that opens it. The
 * module and permission are set on the menu item, not on the state.
 */
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule } from '@/framework/declaration/defineModule'

const title = 'EMPLOYEE_EXAMINATION_MANDATORY.MULTIPLE_NAME'
/**
 * Names the state, the breadcrumb's target and the menu's `sref`, which must agree for the links
 * to work.
 */
const state = 'employee-examinations-mandatory'

export default defineModule({
  states: [
    {
      name: state,
      parent: 'list',
      url: '/employee-examinations-mandatory',
      component: () => import('./DueEmployees.vue'),
      data: {
        pageHeader: { title, titleSmall: 'EMPLOYEE_EXAMINATION_MANDATORY.DESCRIPTION' },
        dateIntervalEnabled: true,
      },
      onEnter: () => void breadcrumbService.addRootItem(title, state),
    },
  ],
  menuItems: [
    {
      label: title,
      id: 'employee_examination_mandatory-multiple_name',
      sref: state,
      icon: 'fa-stethoscope',
      class: 'title',
      index: 0,
      module: 'MANDATORY_EXAM',
      permission: 'MANDATORY_EXAMINATION_LIST',
      parent: 'menu-healthcare-healthcare/menu-healthcare-examination-examination',
    },
  ],
})
