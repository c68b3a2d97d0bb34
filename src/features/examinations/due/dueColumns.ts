/*
 * Supplies the due date column and the examine button for lists of employees. The button leads to
 * the periodic or the admittance page, depending on whether the admittance examination is done.
 */
import { isOver } from '@/core/days'
import type { Employee } from '@/features/employees'
import { type Column, column, go } from '@/framework/listScreen'
import { cellText, status } from '@/framework/renderers/markup'
import { rendererService } from '@/framework/renderers/rendererService'
import { rowAction } from '@/framework/table/columns'

/** The first mandatory examination of a person is the one before the job begins. */
const examine = ({ _id, admittanceExaminationDone }: Employee) =>
  go(`employee.examination.mandatory.${admittanceExaminationDone ? 'periodic' : 'admittance'}`, {
    employeeId: _id,
  })

const day = rendererService.Renderer('SORTDAY')

/** The server also names those who are due soon. */
export const isOverdue = ({ nextMandatoryExaminationDate: date }: Employee): boolean => !!date && isOver(date)

/**
 * Sorted by the earliest date first, so those who have waited longest come on top.
 */
export const dueDate = column<Employee, number | undefined>(
  'LIST.GENERAL.EMPLOYEE_EXAMINATION_DUE_DATE_SHORT',
  'nextMandatoryExaminationDate',
  (date, use, employee) => {
    // The error mark is added for display only; other uses get the renderer's plain result, free
    // of markup. Without a date nobody counts as overdue.
    const shown = day(date, use)
    return use === 'display' && isOverdue(employee) ? status('error', cellText(shown)) : shown
  },
  { card: 'end', order: 'asc', keptInSight: true },
)
export const examineButton: Column<Employee> = rowAction(
  'EMPLOYEE_EXAMINATION_MANDATORY.EXAMINE',
  (row) => void examine(row),
  { permission: 'MANDATORY_EXAMINATION_CREATE', module: 'MANDATORY_EXAM' },
)
