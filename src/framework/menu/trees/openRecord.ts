/*
 * Builds the additional tree, two sections for the user or the company whose page is open.
 * Conditions and targets are expressions over the state, its parameters and the records in the
 * page context, so the sections come and go with navigation. The outer entry of a section checks
 * that its record is there, and its children rely on that, because they are evaluated only after
 * it has passed.
 */
import type { MenuItem } from '../menuItem'

/**
 * The three events carry no data, so a listener has to take the record from elsewhere, such as the
 * page context.
 */
declare module '@/ui/events' {
  interface AppEvents {
    DeleteCompany: undefined
    ReactivateUser: undefined
    UserTasksReassign: undefined
  }
}

/**
 * Asks for the parameter as well as the record, so a user left in the context doesn't bring up the
 * section on another page. The two entries test `account.active` in opposite ways: an active
 * account offers to reassign tasks, an inactive one to activate it.
 */
const openUser: MenuItem = {
  label: 'export.selectedUser.name',
  class: 'section',
  icon: 'fa-user',
  visible: 'stateParams.userId && export.selectedUser',
  active: "state.includes('user.**')",
  subItems: [
    {
      label: 'MENU.USER.ASSIGN_TASKS_TO',
      event: 'UserTasksReassign',
      icon: 'fa-list-check',
      permission: 'USER_DELETE_CREATEDBY_SELF',
      visible: 'export.selectedUser.account.active',
    },
    {
      label: 'MENU.USER.ACTIVATE_ACCOUNT',
      event: 'ReactivateUser',
      icon: 'fa-user-check',
      permission: 'USER_DELETE_CREATEDBY_SELF',
      visible: '!export.selectedUser.account.active',
    },
  ],
}

/**
 * Has no condition on the state, so it also shows on company pages outside 'company.**'. Most
 * targets pass on the id of the open company; the transfer page takes none.
 */
const staff: MenuItem = {
  label: 'MENU.GENERAL.COMPANY.HR',
  icon: 'fa-users',
  module: 'employee',
  group: 'std',
  subItems: [
    {
      label: 'MENU.GENERAL.EMPLOYEE.COMPANY_EMPLOYEES',
      sref: 'company.list.employees({companyId: export.company._id})',
      icon: 'fa-users',
    },
    {
      label: 'MENU.GENERAL.EMPLOYEE.NEW',
      sref: "company.employee-new({companyId: export.company._id, employeeId: 'new'})",
      icon: 'fa-user-plus',
      permission: 'UI_GENERAL_CREATE && EMPLOYEE_MODIFY_CREATEDBY_SELF',
    },
    {
      label: 'MENU.IMPORT.EMPLOYEE',
      sref: 'company.employee-import({companyId: export.company._id})',
      icon: 'fa-file-import',
      permission: 'UI_GENERAL_MODIFY && UI_IMPORT',
    },
    {
      label: 'MENU.IMPORT.EMPLOYEE_TRANSFER',
      sref: 'employees-transfer',
      icon: 'fa-right-left',
      permission: 'UI_GENERAL_MODIFY && UI_IMPORT',
    },
    {
      label: 'MENU.GENERAL.EMPLOYEE.COMPANY_TEAM',
      sref: 'company.stdGroup({companyId: export.company._id})',
      icon: 'fa-people-group',
      module: 'commitee',
    },
  ],
}

/**
 * The suffix in the id keeps this branch apart from 'menu-safety-safety' in the main tree, which
 * has the same label. The module of the user isn't enough: the company needs a contract for this
 * scope too.
 */
const safety: MenuItem = {
  label: 'MENU.SAFETY.SAFETY',
  id: 'menu-safety-safety-company',
  icon: 'fa-shield-halved',
  module: 'safety',
  visible: "state.includes('company.**') && export.company.hasContractScope('OCCUPATIONALSAFETY')",
  subItems: [
    {
      label: 'MENU.GENERAL.EMPLOYEE.COMPANY_TEAM',
      sref: 'company.stdGroup({companyId: export.company._id})',
      icon: 'fa-people-group',
      module: 'commitee',
    },
  ],
}

/**
 * Works like the safety branch, but for the scope OCCUPATIONALHEALTH. The status report never
 * shows and marks the place that other entries are put behind.
 */
const health: MenuItem = {
  label: 'MENU.HEALTHCARE.HEALTHCARE',
  id: 'menu-healthcare-healthcare-company',
  icon: 'fa-heart-pulse',
  module: 'healthcare',
  visible: "state.includes('company.**') && export.company.hasContractScope('OCCUPATIONALHEALTH')",
  subItems: [
    // Others follow it.
    {
      label: 'MENU.HEALTHCARE.STATUS_REPORT_COMPANY',
      sref: 'company.medicalReport({companyId: export.company._id})',
      icon: 'fa-file-medical',
      visible: 'false',
    },
    {
      label: 'MENU.HEALTHCARE.APPOINTMENT.APPOINTMENTS_COMPANY',
      sref: 'company.appointment({companyId: export.company._id})',
      icon: 'fa-calendar-plus',
      module: 'appointment',
      permission: 'APPOINTMENT_LIST',
    },
  ],
}

/**
 * Adverse reactions need three things: 'pharma' from the branch, 'pharmacovigilance' from the user
 * and the concept in the company's contract. The products need the first alone.
 */
const pharmacology: MenuItem = {
  label: 'MENU.PHARMACOLOGY.PHARMACOLOGY',
  icon: 'fa-capsules',
  module: 'pharma',
  subItems: [
    { label: 'MENU.PHARMACOVIGILANCE.PRODUCTS', sref: 'drugs', icon: 'fa-capsules' },
    {
      label: 'MENU.PHARMACOVIGILANCE.ADVERSES',
      sref: 'company.list.adverseReactions',
      icon: 'fa-triangle-exclamation',
      module: 'pharmacovigilance',
      visible: "export.company.hasConceptContracted('ADVERSEREACTION')",
    },
  ],
}

/**
 * Without a module, right or condition of its own, this branch passes wherever the company section
 * does.
 */
const documents: MenuItem = {
  label: 'COMPANY.DOCUMENT',
  icon: 'fa-folder-open',
  group: 'std',
  subItems: [
    {
      label: 'COMPANY.DOCUMENT',
      sref: 'company.resources({companyId: export.company._id})',
      icon: 'fa-folder-open',
    },
    {
      label: 'COMPANY.FORMS',
      sref: 'company.list.forms({companyId: export.company._id})',
      icon: 'fa-file-lines',
    },
  ],
}

/**
 * A company with jobs but without the scope OCCUPATIONALHEALTH can still get the activity plan
 * here, given 'taskmanagement', but no appointments.
 */
const agenda: MenuItem = {
  label: 'MENU.GENERAL.AGENDA.AGENDA',
  icon: 'fa-calendar-days',
  visible: "state.includes('company.**') && export.company.hasJobs()",
  subItems: [
    {
      label: 'MENU.GENERAL.AGENDA.ACTIVITY_PLAN_COMPANY',
      id: 'sidebaritem_activityplan',
      sref: 'company.activityplan({companyId: export.company._id})',
      icon: 'fa-calendar-check',
      module: 'taskmanagement',
    },
    {
      label: 'MENU.GENERAL.AGENDA.APPOINTMENTS_COMPANY',
      sref: 'company.appointment({companyId: export.company._id})',
      icon: 'fa-calendar-plus',
      module: 'appointment',
      permission: 'APPOINTMENT_LIST',
      visible: "export.company.hasContractScope('OCCUPATIONALHEALTH')",
    },
  ],
}

/**
 * Testing `export.company` here is what lets the children call `hasJobs()` or `hasContractScope()`
 * without a test of their own; moved out of this section they would need one. On a page with a
 * `companyId` outside 'company.**', such as 'company-detail', the update entry can remain while
 * delete, audit, safety, health and agenda drop out.
 */
const openCompany: MenuItem = {
  label: 'export.company.name',
  class: 'section',
  icon: 'fa-building',
  visible: "stateParams.companyId && export.company && !state.includes('company.approve')",
  active: "state.includes('company.**')",
  subItems: [
    {
      label: 'ACTIONS.UPDATE',
      sref: 'company-detail({companyId: export.company._id})',
      icon: 'fa-pen',
      permission: 'UI_GENERAL_MODIFY',
    },
    {
      label: 'ACTIONS.DELETE_ARCHIVE',
      id: 'sidebaritem_delete',
      event: 'DeleteCompany',
      icon: 'fa-trash-can',
      permission: 'UI_GENERAL_DELETE && COMPANY_DELETE_CREATEDBY_SELF',
      visible: "state.includes('company.**')",
    },
    {
      label: 'COMPANY.AUDIT',
      id: 'sidebaritem_audit',
      sref: 'company.audit({companyId: export.company._id})',
      icon: 'fa-magnifying-glass-chart',
      module: 'audit',
      visible: "export.company.hasJobs() && state.includes('company.**')",
    },
    {
      label: 'COMPANY.ABOUT',
      icon: 'fa-circle-info',
      group: 'std',
      subItems: [
        {
          label: 'DEPARTMENT.COMPANY',
          sref: 'company.list.departments({companyId: export.company._id})',
          icon: 'fa-sitemap',
          module: 'safety || healthcare',
        },
      ],
    },
    staff,
    safety,
    health,
    pharmacology,
    documents,
    agenda,
  ],
}

/** For the user or the company whose page is open. */
export const openRecord: MenuItem[] = [openUser, openCompany]
