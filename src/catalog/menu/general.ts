/*
 * Declares the general branches of the side menu and, apart from them, the agenda branch, as plain
 * data. The main tree spreads the first list at its start and places the agenda further down, so
 * the order here is the order there. Conditions on modules and rights are only stated here, while
 * the small functions read the menu's context when they are called. Features add entries to these
 * trees by id or label, which makes both part of a contract.
 */
import type { MenuEntry } from './menuEntry'
import { companyPage } from './targets'

/**
 * Some labels occur twice, and an id defaults to its label, so the two "show agenda" entries carry
 * ids of their own to stay apart. The two team entries under the employees exclude each other:
 * with COMMITEE alone the one for the company's page applies, and with MULTICOMPANY as well the
 * one for "employee-groups" does. Change their module conditions together, or both or neither
 * could match.
 */
export const general: MenuEntry[] = [
  { label: 'MENU.COCKPIT', id: 'topmenu_kokpit', sref: 'home', icon: 'fa-gauge', offlineAllowed: true },
  {
    label: 'MENU.SCORECARD',
    sref: 'consolidated-summary-report',
    icon: 'fa-chart-simple',
    module: 'SCORECARD',
  },
  {
    label: 'MENU.PANDEMY.CORONA',
    icon: 'fa-virus-covid',
    module: 'PANDEMY_DASHBOARD',
    subItems: [
      {
        label: 'MENU.PANDEMY.DASHBOARD',
        sref: 'managing-entity.pandemy-dashboard.section.journal',
        icon: 'fa-chart-line',
      },
      { label: 'MENU.GENERAL.COMPANY.VEHICLES', sref: 'company-vehicles', icon: 'fa-car-side' },
      {
        label: 'MENU.GENERAL.EMPLOYEE.EMPLOYEE_CRITICALITY',
        sref: 'managing-entity.employee-criticality-specs',
        icon: 'fa-user-shield',
      },
    ],
  },
  {
    label: 'MENU.GENERAL.GENERAL',
    icon: 'fa-layer-group',
    subItems: [
      {
        label: 'MENU.GENERAL.AGENDA.SHOW_AGENDA',
        id: 'sidebaritem_agenda-general',
        event: 'agenda-show',
        icon: 'fa-calendar-days',
        permission: 'UI_VIEW_CALENDAR',
      },
      {
        label: 'MENU.GENERAL.PAYMENTS',
        sref: 'indentures',
        icon: 'fa-file-signature',
        permission: 'UI_LIST_PAYMENTS',
        // Only the first managing entity counts. An empty list or a missing class gives undefined,
        // which the double negation turns into false. The dot in the suffix demands a whole class
        // name: "a.ManagingOrganization" matches, "a.SubManagingOrganization" doesn't.
        visible: ({ user }) => !!user.managingEntities[0]?._class?.endsWith('.ManagingOrganization'),
      },
      { label: 'MENU.GENERAL.TASKS', sref: 'tasks', icon: 'fa-list-check', module: 'TASKMANAGEMENT' },
      {
        label: 'MENU.GENERAL.NEW_USER',
        sref: 'user-detail',
        // The parentheses are needed, as bare braces would be read as a function body and return
        // nothing.
        params: () => ({ userId: null }),
        icon: 'fa-user-plus',
        permission: 'USER_CREATE',
      },
    ],
  },
  {
    label: 'MENU.GENERAL.CLASSIFICATION',
    icon: 'fa-tags',
    module: { anyOf: ['TAG', 'OPERATION', 'EMPLOYEE_SET', 'ZONE', 'HIERARCHY', 'RCA_INSIGHT'] },
  },
  {
    label: 'COMPANY.MANAGEMENT',
    icon: 'fa-building',
    subItems: [
      {
        label: 'MENU.GENERAL.COMPANY.VEHICLES',
        sref: 'company-vehicles',
        icon: 'fa-car-side',
        module: 'PANDEMY_DASHBOARD',
      },
      {
        label: 'MENU.GENERAL.EMPLOYEE.COMPANY_TEAM',
        ...companyPage('company.stdGroup'),
        icon: 'fa-people-group',
        module: 'COMMITEE',
      },
    ],
  },
  {
    label: 'MENU.GENERAL.EMPLOYEE.EMPLOYEE',
    icon: 'fa-users',
    module: 'EMPLOYEE',
    permission: 'EMPLOYEE_READ',
    subItems: [
      {
        label: 'MENU.GENERAL.EMPLOYEE.EMPLOYEES',
        sref: 'employees',
        icon: 'fa-users',
        module: 'EMPLOYEE',
      },
      {
        label: 'MENU.GENERAL.EMPLOYEE.NEW',
        sref: 'company.employee-new',
        // The company is there only while one of its pages is open, so companyId can be undefined,
        // and the page then asks for a company. The word "new" stands where an employee's id
        // would. The testId below is plain text that nothing evaluates, so it stays the same for
        // every company.
        params: ({ company }) => ({ companyId: company?._id, employeeId: 'new' }),
        testId: "menu-item-company.employee-new({companyId: export.company._id, employeeId: 'new'})",
        icon: 'fa-user-plus',
        module: 'EMPLOYEE',
        permission: { allOf: ['UI_GENERAL_CREATE', 'EMPLOYEE_MODIFY_CREATEDBY_SELF'] },
      },
      {
        label: 'MENU.GENERAL.EMPLOYEE.TEAM',
        sref: 'employee-groups',
        icon: 'fa-people-group',
        module: { allOf: ['COMMITEE', 'MULTICOMPANY'] },
      },
      {
        label: 'MENU.GENERAL.EMPLOYEE.TRANSFER',
        sref: 'employees-transfer',
        icon: 'fa-right-left',
        permission: { allOf: ['UI_GENERAL_MODIFY', 'UI_IMPORT'] },
      },
      {
        label: 'MENU.GENERAL.EMPLOYEE.EMPLOYEE_CRITICALITY',
        sref: 'managing-entity.employee-criticality-specs',
        icon: 'fa-user-shield',
        module: 'PANDEMY_DASHBOARD',
      },
      {
        label: 'MENU.GENERAL.EMPLOYEE.TEAM',
        ...companyPage('company.stdGroup'),
        icon: 'fa-people-group',
        module: { allOf: ['COMMITEE', { not: 'MULTICOMPANY' }] },
      },
    ],
  },
  {
    label: 'MENU.GENERAL.DOCUMENT.DOCUMENT',
    icon: 'fa-folder-open',
    module: { anyOf: ['CHECKLIST', 'HEALTHCARE', 'SAFETY', 'BLUEPRINT', 'DOCUMENT_TRANSFER'] },
    subItems: [
      {
        label: 'MENU.GENERAL.DOCUMENT.DOCUMENTS',
        ...companyPage('company.resources'),
        icon: 'fa-folder-open',
      },
      {
        label: 'MENU.GENERAL.DOCUMENT.TEMPLATES',
        sref: 'templates',
        icon: 'fa-copy',
        module: { anyOf: ['HEALTHCARE', 'SAFETY'] },
      },
    ],
  },
]

/**
 * A single entry rather than a list, since the main tree puts it in as it is, without spreading.
 * Its appointments entry asks for APPOINTMENT_LIST alone, while the one in the health branch opens
 * the same page but asks for a right to health data as well.
 */
export const agenda: MenuEntry = {
  label: 'MENU.GENERAL.AGENDA.AGENDA',
  icon: 'fa-calendar-days',
  module: { anyOf: ['SAFETY', 'HEALTHCARE'] },
  subItems: [
    {
      label: 'MENU.GENERAL.AGENDA.SHOW_AGENDA',
      id: 'sidebaritem_agenda-agenda',
      event: 'agenda-show',
      icon: 'fa-calendar-days',
      permission: 'UI_VIEW_CALENDAR',
    },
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
    },
  ],
}
