/*
 * Declares the import branch of the side menu, whose entries lead to import pages or hold a place
 * for those that features add. Entries that share a label with a branch elsewhere, such as health
 * care and subcontractors, have ids starting with "menu-import-", since the default id comes from
 * the label and would be the same for both.
 */
import type { MenuEntry } from './menuEntry'
import { importPage } from './targets'

/**
 * Any one of the listed modules is enough, but a right is needed too. There are two ways to meet
 * that: UI_GENERAL_CREATE together with UI_IMPORT, or INTEGRATION_TRANSACTION_LIST by itself.
 * Somebody with UI_IMPORT alone fails both. The entries below add narrower conditions, such as
 * UI_GENERAL_MODIFY for the import of employees.
 */
export const imports: MenuEntry = {
  label: 'MENU.IMPORT.IMPORT',
  icon: 'fa-file-import',
  module: {
    anyOf: [
      'PREVENTIVE',
      'PHARMA',
      'EMPLOYEE',
      'MACHINERY',
      'RISK_ASSESSMENT',
      'MANDATORY_EXAM',
      'TRAINING',
      'SUBCONTRACTOR_EMPLOYEE',
      'SUBCONTRACTOR_MACHINERY',
      'INTEGRATION_HR',
    ],
  },
  permission: { anyOf: [{ allOf: ['UI_GENERAL_CREATE', 'UI_IMPORT'] }, 'INTEGRATION_TRANSACTION_LIST'] },
  subItems: [
    {
      label: 'MENU.IMPORT.EMPLOYEE',
      ...importPage('employee'),
      icon: 'fa-users',
      module: 'EMPLOYEE',
      permission: { allOf: ['UI_GENERAL_MODIFY', 'UI_GENERAL_CREATE', 'EMPLOYEE_MODIFY_CREATEDBY_SELF'] },
    },
    {
      label: 'MENU.SAFETY.SAFETY',
      id: 'menu-import-safety',
      icon: 'fa-shield-halved',
      module: 'SAFETY',
      permission: 'UI_GENERAL_MODIFY',
    },
    {
      label: 'MENU.HEALTHCARE.HEALTHCARE',
      id: 'menu-import-healthcare',
      icon: 'fa-heart-pulse',
      module: 'HEALTHCARE',
    },
    { label: 'MACHINERY.NAME_WORK_EQ', icon: 'fa-screwdriver-wrench', module: 'MACHINERY' },
    {
      label: 'SUBCONTRACTOR.MANAGEMENT',
      id: 'menu-import-subcontractor-subcontractor',
      icon: 'fa-helmet-safety',
      module: 'SUBCONTRACTOR',
      // Both ask for the firm first.
      permission: 'SUBCONTRACTOR_LIST',
      subItems: [
        {
          label: 'SUBCONTRACTOR_EMPLOYEE.IMPORT',
          id: 'menu-import-subcontractor_employee',
          sref: 'subcontractor.subcontractor-employee-import',
          icon: 'fa-users',
          module: 'SUBCONTRACTOR_EMPLOYEE',
          permission: 'UI_GENERAL_MODIFY',
        },
        {
          label: 'SUBCONTRACTOR_MACHINERY.IMPORT',
          id: 'menu-import-subcontractor_machinery',
          sref: 'subcontractor.subcontractor-machinery-import',
          icon: 'fa-screwdriver-wrench',
          module: 'SUBCONTRACTOR_MACHINERY',
          permission: 'UI_GENERAL_MODIFY',
        },
      ],
    },
    { label: 'RISK.MANAGEMENT', icon: 'fa-bolt', module: { allOf: ['SAFETY', 'RISK_MANAGEMENT'] } },
    {
      label: 'MENU.IMPORT.DRUGS',
      sref: 'drug-import',
      icon: 'fa-capsules',
      module: 'PHARMA',
      permission: 'DRUG_CREATE',
    },
    {
      label: 'COMMAND.IMPORT.HEADER',
      sref: 'managing-entity.bulk-import-rollback',
      icon: 'fa-rotate-left',
      module: 'SAFETY',
    },
  ],
}
