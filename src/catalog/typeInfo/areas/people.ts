import type { TypeInfoTable } from '../typeInfoEntry'

export const people: TypeInfoTable = {
  valueMap: {
    THIRD_PARTY_PERSON: { href: '#', icon: 'fa-user', clazz: 'text-primary' },
    '.OutsourceAssignee': { href: '#', icon: 'fa-user', clazz: 'text-primary' },
    'com.halvestor.tulan.model.OwnedMachineActor': { icon: 'fa-server', clazz: 'text-primary' },
    STD_GROUP: { icon: 'fa-users', clazz: 'text-primary' },
    EMPLOYEE: {
      href: 'employee',
      icon: 'fa-user',
      clazz: 'text-danger',
      name: 'LIST.GENERAL.EMPLOYEES',
      uniqueName: 'internal',
      address: 'employee',
      tellApart: ['internalUniqueName', 'companyRef', 'departmentRef'],
    },
    MANAGING_USER: { href: 'user', icon: 'fa-user', clazz: 'text-success', name: 'FORMS.USER' },
    'com.halvestor.tulan.model.EmployeeUser': { href: 'user', icon: 'fa-user', clazz: 'text-success' },
    'com.halvestor.tulan.model.SystemEntityCreatingActor': { icon: 'fa-server', clazz: 'text-danger' },
    'com.halvestor.tulan.model.employee.EmployeeCriticalitySpec': {
      icon: 'fa-user-shield',
      clazz: 'text-primary',
      name: 'MENU.GENERAL.EMPLOYEE.EMPLOYEE_CRITICALITY',
    },
    'com.halvestor.tulan.model.employee.group.PredefinedGroupMembership': {
      icon: 'fa-users',
      clazz: 'text-default',
      name: 'drct_predefined-group.PredefinedGroupMembershipClassName',
    },
  },
  keyMap: {
    'com.halvestor.tulan.model.OutsourceAssignee': '.OutsourceAssignee',
    'com.halvestor.tulan.model.employee.Employee': 'EMPLOYEE',
    'com.halvestor.tulan.model.employee.EmployeeEnrichedWithExtraInfo': 'EMPLOYEE',
    'com.halvestor.tulan.model.LimitedUser': 'MANAGING_USER',
    '.ManagingUser': 'MANAGING_USER',
    'com.halvestor.tulan.model.ManagingUser': 'MANAGING_USER',
    'com.halvestor.tulan.model.SubcontractorUser': 'MANAGING_USER',
    'com.halvestor.tulan.model.policy.hr.EmployeeGroupHRPolicy':
      'com.halvestor.tulan.model.policy.WorkplacePolicy',
  },
}
