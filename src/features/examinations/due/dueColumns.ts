import type { Employee } from '@/features/employees'
import { type Column, column, go } from '@/framework/listScreen'
import { rowAction } from '@/framework/table/columns'

/** The first mandatory examination of a person is the one before the job begins. */
const examine = ({ _id, admittanceExaminationDone }: Employee) =>
  go(`employee.examination.mandatory.${admittanceExaminationDone ? 'periodic' : 'admittance'}`, {
    employeeId: _id,
  })

export const dueDate: Column<Employee> = column(
  'LIST.GENERAL.EMPLOYEE_EXAMINATION_DUE_DATE_SHORT',
  'nextMandatoryExaminationDate',
  'SORTDAY',
  { card: 'end', order: 'asc', keptInSight: true },
)
export const examineButton: Column<Employee> = rowAction(
  'EMPLOYEE_EXAMINATION_MANDATORY.EXAMINE',
  (row) => void examine(row),
  { permission: 'MANDATORY_EXAMINATION_CREATE', module: 'MANDATORY_EXAM' },
)
