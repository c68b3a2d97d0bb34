/*
 * Supplies the general part of the main tree as plain data: the entries that open the menu, and an
 * agenda branch exported on its own so that `builtInTrees` can place it further down. Nothing is
 * decided here. The menu service checks `module`, `visible` and `permission` of an entry whenever
 * it works out the tree, and looks at the children only once their branch has passed. Features add
 * their entries to these branches by id or label, so renaming either can cut such a link.
 */
import type { MenuItem } from '../menuItem'

/**
 * Merges the event into the application's event map, so that its name is known to the type
 * checker. It carries no data, and both agenda entries below refer to it.
 */
declare module '@/ui/events' {
  interface AppEvents {
    'agenda-show': undefined
  }
}

/**
 * The order here is the order in the menu. All conditions of an entry must hold together with
 * those of its branch: 'employees-transfer' asks for two rights of its own, but without the module
 * 'employee' and the right EMPLOYEE_READ its branch is gone and the entry with it. The two TEAM
 * entries share a label and exclude each other: with 'commitee' and 'multicompany' the user gets
 * 'employee-groups', with 'commitee' alone the groups of the company at hand. Change their
 * conditions as a pair, or both or neither may appear.
 */
export const general: MenuItem[] = [
  { label: 'MENU.COCKPIT', id: 'topmenu_kokpit', sref: 'home', icon: 'fa-gauge', offlineAllowed: true },
  {
    label: 'MENU.SCORECARD',
    sref: 'consolidated-summary-report',
    icon: 'fa-chart-simple',
    module: 'scorecard',
  },
  {
    label: 'MENU.PANDEMY.CORONA',
    icon: 'fa-virus-covid',
    module: 'pandemy_dashboard',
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
        visible: "user.managingEntities[0]._class=='.ManagingOrganization'",
      },
      { label: 'MENU.GENERAL.TASKS', sref: 'tasks', icon: 'fa-list-check', module: 'taskmanagement' },
      {
        label: 'MENU.GENERAL.NEW_USER',
        sref: 'user-detail',
        icon: 'fa-user-plus',
        permission: 'USER_CREATE',
      },
    ],
  },
  {
    label: 'MENU.GENERAL.CLASSIFICATION',
    icon: 'fa-tags',
    module: 'tag || operation || employee_set || zone || hierarchy || RCA_INSIGHT',
  },
  {
    label: 'COMPANY.MANAGEMENT',
    labelAsScript: true,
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
        sref: 'company.stdGroup({companyId: export.company._id})',
        icon: 'fa-people-group',
        module: 'commitee',
      },
    ],
  },
  {
    label: 'MENU.GENERAL.EMPLOYEE.EMPLOYEE',
    icon: 'fa-users',
    module: 'employee',
    permission: 'EMPLOYEE_READ',
    subItems: [
      {
        label: 'MENU.GENERAL.EMPLOYEE.EMPLOYEES',
        sref: 'employees',
        icon: 'fa-users',
        module: 'employee',
      },
      {
        label: 'MENU.GENERAL.EMPLOYEE.NEW',
        sref: "company.employee-new({companyId: export.company._id, employeeId: 'new'})",
        icon: 'fa-user-plus',
        module: 'employee',
        permission: 'UI_GENERAL_CREATE && EMPLOYEE_MODIFY_CREATEDBY_SELF',
      },
      {
        label: 'MENU.GENERAL.EMPLOYEE.TEAM',
        sref: 'employee-groups',
        icon: 'fa-people-group',
        module: 'commitee && multicompany',
      },
      {
        label: 'MENU.GENERAL.EMPLOYEE.TRANSFER',
        sref: 'employees-transfer',
        icon: 'fa-right-left',
        permission: 'UI_GENERAL_MODIFY && UI_IMPORT',
      },
      {
        label: 'MENU.GENERAL.EMPLOYEE.EMPLOYEE_CRITICALITY',
        sref: 'managing-entity.employee-criticality-specs',
        icon: 'fa-user-shield',
        module: 'PANDEMY_DASHBOARD',
      },
      {
        label: 'MENU.GENERAL.EMPLOYEE.TEAM',
        sref: 'company.stdGroup({companyId: export.company._id})',
        icon: 'fa-people-group',
        module: 'commitee && !multicompany',
      },
    ],
  },
  {
    label: 'MENU.GENERAL.DOCUMENT.DOCUMENT',
    icon: 'fa-folder-open',
    module: 'checklist || healthcare || safety || blueprint || document_transfer',
    subItems: [
      {
        label: 'MENU.GENERAL.DOCUMENT.DOCUMENTS',
        sref: 'company.resources({companyId: export.company._id})',
        icon: 'fa-folder-open',
      },
      {
        label: 'MENU.GENERAL.DOCUMENT.TEMPLATES',
        sref: 'templates',
        icon: 'fa-copy',
        module: 'healthcare || safety',
      },
    ],
  },
]

/**
 * The calendar entry has the same label, event and right as the one in the general branch. Both
 * therefore carry an explicit id, since ids made from the label would be equal. Either 'safety' or
 * 'healthcare' is enough for the branch, while the entries add their own demands: a user with
 * 'safety' and UI_VIEW_CALENDAR but no 'taskmanagement' sees the calendar and not the activity
 * plan.
 */
export const agenda: MenuItem = {
  label: 'MENU.GENERAL.AGENDA.AGENDA',
  icon: 'fa-calendar-days',
  module: 'safety || healthcare',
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
      sref: 'company.activityplan({companyId: export.company._id})',
      icon: 'fa-calendar-check',
      module: 'taskmanagement',
    },
    {
      label: 'MENU.GENERAL.AGENDA.APPOINTMENTS_COMPANY',
      sref: 'company.appointment({companyId: export.company._id})',
      icon: 'fa-calendar-plus',
      module: 'APPOINTMENT',
      permission: 'APPOINTMENT_LIST',
    },
  ],
}
