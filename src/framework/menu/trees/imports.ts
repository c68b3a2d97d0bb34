/*
 * Holds the import branch of the main tree, as data that the menu service filters for the current
 * user. Passing the branch's broad condition doesn't grant the single imports, which ask for their
 * own modules and rights on top.
 */
import type { MenuItem } from '../menuItem'

/**
 * Any one of the modules is enough, together with either the two general rights or
 * INTEGRATION_TRANSACTION_LIST. With 'pharma' and that last right the branch passes, yet the drug
 * import still needs DRUG_CREATE. The safety and healthcare entries reuse the labels of whole main
 * branches, so their explicit ids keep additions meant for the one from matching the other.
 */
export const imports: MenuItem = {
  label: 'MENU.IMPORT.IMPORT',
  icon: 'fa-file-import',
  module:
    'preventive || pharma || employee || machinery || risk_assessment || mandatory_exam || training || ' +
    'subcontractor_employee || subcontractor_machinery || INTEGRATION_HR',
  permission: '(UI_GENERAL_CREATE && UI_IMPORT) || INTEGRATION_TRANSACTION_LIST',
  subItems: [
    {
      label: 'MENU.IMPORT.EMPLOYEE',
      sref: "redirect.import({redirectEntityPath:'employee'})",
      icon: 'fa-users',
      module: 'employee',
      permission: 'UI_GENERAL_MODIFY && UI_GENERAL_CREATE && EMPLOYEE_MODIFY_CREATEDBY_SELF',
    },
    {
      label: 'MENU.SAFETY.SAFETY',
      id: 'menu-import-safety',
      icon: 'fa-shield-halved',
      module: 'safety',
      permission: 'UI_GENERAL_MODIFY',
    },
    {
      label: 'MENU.HEALTHCARE.HEALTHCARE',
      id: 'menu-import-healthcare',
      icon: 'fa-heart-pulse',
      module: 'healthcare',
    },
    { label: 'MACHINERY.NAME_WORK_EQ', icon: 'fa-screwdriver-wrench', module: 'machinery' },
    {
      label: 'SUBCONTRACTOR.MANAGEMENT',
      id: 'menu-import-subcontractor-subcontractor',
      icon: 'fa-helmet-safety',
      module: 'subcontractor',
      subItems: [
        {
          label: 'SUBCONTRACTOR_EMPLOYEE.IMPORT',
          id: 'menu-import-subcontractor_employee',
          sref: 'subcontractor.subcontractor-employee-import',
          icon: 'fa-users',
          module: 'subcontractor_employee',
          permission: 'UI_GENERAL_MODIFY',
        },
        {
          label: 'SUBCONTRACTOR_MACHINERY.IMPORT',
          id: 'menu-import-subcontractor_machinery',
          sref: 'subcontractor.subcontractor-machinery-import',
          icon: 'fa-screwdriver-wrench',
          module: 'subcontractor_machinery',
          permission: 'UI_GENERAL_MODIFY',
        },
      ],
    },
    { label: 'RISK.MANAGEMENT', icon: 'fa-bolt', module: 'safety && RISK_MANAGEMENT' },
    {
      label: 'MENU.IMPORT.DRUGS',
      sref: 'drug-import',
      icon: 'fa-capsules',
      module: 'pharma',
      permission: 'DRUG_CREATE',
    },
    {
      label: 'COMMAND.IMPORT.HEADER',
      sref: 'managing-entity.bulk-import-rollback',
      icon: 'fa-rotate-left',
      module: 'safety',
    },
  ],
}
