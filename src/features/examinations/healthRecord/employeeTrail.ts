import type { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import type { RelatedRecord } from '@/framework/states/recordValues'

/** Leads on to the employee whom a page is about. */
export const addEmployeeTrail = (trail: typeof breadcrumbService, employee: RelatedRecord | null) =>
  trail.addCustomCompanyRefItem(employee, {
    list: { label: 'BREADCRUMB.EMPLOYEES', state: 'company.list.employees' },
    state: 'employee.main',
    params: { employeeId: employee?._id },
  })
