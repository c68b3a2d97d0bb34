import { openRecord } from '@/framework/records/recordDialog'
import { t } from '@/ui/translate'
import type { Employee, SensitiveEmployeeData } from '../employee'

/**
 * Opens the employee's form in a dialog, which stores what is changed; the given records then change too.
 *
 * @example await editEmployee(employee, sensitiveEmployeeData)
 */
export async function editEmployee(
  employee: Employee,
  sensitiveEmployeeData?: SensitiveEmployeeData,
): Promise<void> {
  await openRecord<Employee>({
    title: t('EMPLOYEE.NAME'),
    screen: () => import('./EmployeeForm.vue'),
    props: { employee, sensitiveEmployeeData, hideVital: true, uniqueIdReadOnly: true, beingEdited: true },
  })
}
