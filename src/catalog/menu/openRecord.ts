/*
 * Builds the two menu sections that follow the record on screen, one for the selected user and one
 * for the open company. Names, visibility and route parameters are functions of the menu context,
 * so they are worked out from whatever record is open when they are called. The area entries, such
 * as staff and agenda, are separate constants that openCompany nests among its own subItems. Links
 * to pages of the company mostly spread companyPage, which supplies sref, params and testId as a
 * matching set; the keys written beside the spread do not overlap with those three.
 */
import type { MenuEntry } from './menuEntry'
import { companyPage } from './targets'

const openUser: MenuEntry = {
  id: 'export-selecteduser-name',
  label: ({ selectedUser }) => selectedUser?.name,
  class: 'section',
  icon: 'fa-user',
  // Needs both the route parameter and the record: with userId 'u1' in the route but no
  // selectedUser this is false, so the section is not offered with an undefined label.
  visible: ({ state, selectedUser }) => !!state.params.userId && !!selectedUser,
  active: ({ state }) => state.includes('user.**'),
  subItems: [
    {
      label: 'MENU.USER.ASSIGN_TASKS_TO',
      event: 'UserTasksReassign',
      icon: 'fa-list-check',
      permission: 'USER_DELETE_CREATEDBY_SELF',
      visible: ({ selectedUser }) => selectedUser?.account?.active,
    },
    {
      label: 'MENU.USER.ACTIVATE_ACCOUNT',
      event: 'ReactivateUser',
      icon: 'fa-user-check',
      permission: 'USER_DELETE_CREATEDBY_SELF',
      // The exact negation of the condition on reassigning tasks, so one of the two entries passes
      // and the other does not. A missing account counts as inactive here, since !undefined is
      // true.
      visible: ({ selectedUser }) => !selectedUser?.account?.active,
    },
  ],
}

const staff: MenuEntry = {
  label: 'MENU.GENERAL.COMPANY.HR',
  icon: 'fa-users',
  module: 'EMPLOYEE',
  group: 'std',
  subItems: [
    {
      label: 'MENU.GENERAL.EMPLOYEE.COMPANY_EMPLOYEES',
      ...companyPage('company.list.employees'),
      icon: 'fa-users',
    },
    {
      label: 'MENU.GENERAL.EMPLOYEE.NEW',
      sref: 'company.employee-new',
      // Written out because companyPage passes companyId alone. For a company with _id 'c1' this
      // gives { companyId: 'c1', employeeId: 'new' }, and the testId has to name both parameters
      // too.
      params: ({ company }) => ({ companyId: company?._id, employeeId: 'new' }),
      testId: "menu-item-company.employee-new({companyId: export.company._id, employeeId: 'new'})",
      icon: 'fa-user-plus',
      permission: { allOf: ['UI_GENERAL_CREATE', 'EMPLOYEE_MODIFY_CREATEDBY_SELF'] },
    },
    {
      label: 'MENU.IMPORT.EMPLOYEE',
      ...companyPage('company.employee-import'),
      icon: 'fa-file-import',
      permission: { allOf: ['UI_GENERAL_MODIFY', 'UI_IMPORT'] },
    },
    {
      label: 'MENU.IMPORT.EMPLOYEE_TRANSFER',
      sref: 'employees-transfer',
      icon: 'fa-right-left',
      permission: { allOf: ['UI_GENERAL_MODIFY', 'UI_IMPORT'] },
    },
    {
      label: 'MENU.GENERAL.EMPLOYEE.COMPANY_TEAM',
      ...companyPage('company.stdGroup'),
      icon: 'fa-people-group',
      module: 'COMMITEE',
    },
  ],
}

const safety: MenuEntry = {
  label: 'MENU.SAFETY.SAFETY',
  id: 'menu-safety-safety-company',
  icon: 'fa-shield-halved',
  module: 'SAFETY',
  // The state is tested first, then the contract. With no company the result is undefined rather
  // than false, so read it as truthy or falsy.
  visible: ({ state, company }) =>
    state.includes('company.**') && company?.hasContractScope('OCCUPATIONALSAFETY'),
  subItems: [
    {
      label: 'MENU.GENERAL.EMPLOYEE.COMPANY_TEAM',
      ...companyPage('company.stdGroup'),
      icon: 'fa-people-group',
      module: 'COMMITEE',
    },
  ],
}

const health: MenuEntry = {
  label: 'MENU.HEALTHCARE.HEALTHCARE',
  id: 'menu-healthcare-healthcare-company',
  icon: 'fa-heart-pulse',
  module: 'HEALTHCARE',
  visible: ({ state, company }) =>
    state.includes('company.**') && company?.hasContractScope('OCCUPATIONALHEALTH'),
  subItems: [
    // Never shown: features place their entries after it.
    { label: 'MENU.HEALTHCARE.STATUS_REPORT_COMPANY', visible: () => false },
    {
      label: 'MENU.HEALTHCARE.APPOINTMENT.APPOINTMENTS_COMPANY',
      ...companyPage('company.appointment'),
      icon: 'fa-calendar-plus',
      module: 'APPOINTMENT',
      permission: 'APPOINTMENT_LIST',
    },
  ],
}

const pharmacology: MenuEntry = {
  label: 'MENU.PHARMACOLOGY.PHARMACOLOGY',
  icon: 'fa-capsules',
  module: 'PHARMA',
  subItems: [
    { label: 'MENU.PHARMACOVIGILANCE.PRODUCTS', sref: 'drugs', icon: 'fa-capsules' },
    {
      label: 'MENU.PHARMACOVIGILANCE.ADVERSES',
      sref: 'company.list.adverseReactions',
      icon: 'fa-triangle-exclamation',
      module: 'PHARMACOVIGILANCE',
      visible: ({ company }) => company?.hasConceptContracted('ADVERSEREACTION'),
    },
  ],
}

/**
 * The parent has no sref of its own. Its first child repeats the label and icon and is what leads
 * to company.resources.
 */
const documents: MenuEntry = {
  label: 'COMPANY.DOCUMENT',
  icon: 'fa-folder-open',
  group: 'std',
  subItems: [
    {
      label: 'COMPANY.DOCUMENT',
      ...companyPage('company.resources'),
      icon: 'fa-folder-open',
    },
    {
      label: 'COMPANY.FORMS',
      ...companyPage('company.list.forms'),
      icon: 'fa-file-lines',
    },
  ],
}

const agenda: MenuEntry = {
  label: 'MENU.GENERAL.AGENDA.AGENDA',
  icon: 'fa-calendar-days',
  // Asks for jobs of whatever scope, unlike safety and health, which each ask for one contract
  // scope.
  visible: ({ state, company }) => state.includes('company.**') && company?.hasJobs(),
  subItems: [
    {
      label: 'MENU.GENERAL.AGENDA.ACTIVITY_PLAN_COMPANY',
      id: 'sidebaritem_activityplan',
      ...companyPage('company.activityplan'),
      icon: 'fa-calendar-check',
      module: 'TASKMANAGEMENT',
    },
    {
      label: 'MENU.GENERAL.AGENDA.APPOINTMENTS_COMPANY',
      ...companyPage('company.appointment'),
      icon: 'fa-calendar-plus',
      module: 'APPOINTMENT',
      permission: 'APPOINTMENT_LIST',
      // The same page is listed under health, where the parent already checks this scope. The
      // agenda also opens for companies without it, so the entry has to check for itself.
      visible: ({ company }) => company?.hasContractScope('OCCUPATIONALHEALTH'),
    },
  ],
}

const openCompany: MenuEntry = {
  id: 'export-company-name',
  label: ({ company }) => company?.name,
  class: 'section',
  icon: 'fa-building',
  // company.approve also matches 'company.**', so it is ruled out by name; otherwise the section
  // would show there as soon as companyId and the company are present.
  visible: ({ state, company }) =>
    !!state.params.companyId && !!company && !state.includes('company.approve'),
  active: ({ state }) => state.includes('company.**'),
  subItems: [
    {
      label: 'ACTIONS.UPDATE',
      ...companyPage('company-detail'),
      icon: 'fa-pen',
      permission: { allOf: ['UI_GENERAL_MODIFY', 'COMPANY_MODIFY_CREATEDBY_SELF'] },
    },
    {
      label: 'ACTIONS.DELETE_ARCHIVE',
      id: 'sidebaritem_delete',
      event: 'DeleteCompany',
      icon: 'fa-trash-can',
      permission: { allOf: ['UI_GENERAL_DELETE', 'COMPANY_DELETE_CREATEDBY_SELF'] },
      // The section can be visible outside the company pages, because it depends on the companyId
      // parameter and not on the state. On emergencyPlans with a companyId, for example, the
      // section may show while deleting is not offered.
      visible: ({ state }) => state.includes('company.**'),
    },
    {
      label: 'COMPANY.AUDIT',
      id: 'sidebaritem_audit',
      ...companyPage('company.audit'),
      icon: 'fa-magnifying-glass-chart',
      module: 'AUDIT',
      visible: ({ state, company }) => company?.hasJobs() && state.includes('company.**'),
    },
    {
      label: 'COMPANY.ABOUT',
      icon: 'fa-circle-info',
      group: 'std',
      subItems: [
        {
          label: 'DEPARTMENT.COMPANY',
          ...companyPage('company.list.departments'),
          icon: 'fa-sitemap',
          module: { anyOf: ['SAFETY', 'HEALTHCARE'] },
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
export const openRecord: MenuEntry[] = [openUser, openCompany]
