/*
 * Settings that lists of employees share: the record path, the date field and which filters show.
 */
import type { ListPageOptions } from '@/framework/lists/useListPage'
import type { Employee } from '../employee'

export const employeeListOptions = {
  entityPath: 'employee',
  dateQueryField: 'jobStartDate',
  hideDateFilter: true,
  hideUserFilter: true,
  showArchivementFilter: 'ACTIONS.ARCHIVED.EMPLOYEE_MESSAGE',
} satisfies ListPageOptions<Employee>
