import { companyPage } from '@/catalog/menu/targets'
import type { TulanRecord } from '@/core/records/types'
import { defineModule, lazy } from '@/framework/declaration/defineModule'
import { type Employee, employeeClass, type SensitiveEmployeeData } from './employee'
import { employeeStates } from './employeeStates'
import { selfServiceGuard } from './selfServiceGuard'

declare module '@/framework/sections/sections' {
  interface SectionPlaces {
    /** In the full form, below the health data: what is entered with the person, such as vital signs. */
    'employee.form': { employee: Employee; hideVital?: boolean; vaccinatedImmunities?: TulanRecord[] }
    /** Beside the name, above every page about the employee. */
    'employee.header': { employee: Employee }
    /** On the employee's page while it is viewed: the person's records of other types. */
    'employee.sections': { employee: Employee; sensitiveEmployeeData?: SensitiveEmployeeData }
  }
}

const table = () => import('./list/EmployeeList.vue')

export default defineModule({
  states: employeeStates,
  guards: [selfServiceGuard],
  tables: { [employeeClass]: table, [`${employeeClass}EnrichedWithExtraInfo`]: table, EMPLOYEE: table },
  dialogs: {
    [employeeClass]: {
      open: lazy(() => import('./form/newEmployeeDialog'), 'openNewEmployee'),
      permission: 'EMPLOYEE_CREATE',
    },
  },
  menuItems: [
    {
      label: 'RISK_GROUP.MULTIPLE_NAME',
      id: 'risk_group-multiple_name',
      sref: 'riskGroups',
      icon: 'fa-diagnoses',
      class: 'title',
      parent: 'menu-healthcare-healthcare',
      after: 'menu-healthcare-appointment-appointments',
    },
    {
      label: 'RISK_GROUP.COMPANY',
      id: 'risk_group-company',
      ...companyPage('company.riskGroup'),
      icon: 'fa-users',
      class: 'title',
      parent: 'export-company-name/menu-healthcare-healthcare',
      after: 'menu-healthcare-status_report_company',
    },
  ],
})
