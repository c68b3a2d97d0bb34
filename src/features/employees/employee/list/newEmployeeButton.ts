/*
 * Makes the header button that opens the page for a new employee, for users holding both rights it
 * names.
 */
import { openNewRecord } from '@/framework/router/pageRecords'
import { createButton, type HeaderButton } from '@/framework/table/headerButtons'

export const newEmployeeButton = (companyId?: string): HeaderButton =>
  createButton({
    label: 'ACTIONS.NEW.EMPLOYEE',
    permission: { allOf: ['UI_GENERAL_CREATE', 'EMPLOYEE_MODIFY_CREATEDBY_SELF'] },
    click: () => openNewRecord('company.employee-new', { companyId }),
  })
