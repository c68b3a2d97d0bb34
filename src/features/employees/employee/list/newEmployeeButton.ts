import { go } from '@/framework/router/router'
import { createButton, type HeaderButton } from '@/framework/table/headerButtons'

/** Without a company the user is asked for one. */
export const newEmployeeButton = (companyId?: string): HeaderButton =>
  createButton({
    label: 'ACTIONS.NEW.EMPLOYEE',
    permission: { allOf: ['UI_GENERAL_CREATE', 'EMPLOYEE_MODIFY_CREATEDBY_SELF'] },
    click: () => go('company.employee-new', { companyId }),
  })
