import type { ModuleDefinition } from '@/framework/modules/definition'
import type { HierarchicalRecord } from '../hierarchy/hierarchyTree'

export interface Department extends HierarchicalRecord {
  description?: string
}

export const departmentClass = 'com.halvestor.tulan.model.company.Department'

export const departmentDefinition: ModuleDefinition = {
  moduleName: 'department',
  primaryEntity: { class: departmentClass, stateParent: 'company' },
  ui: {
    icon: 'fa-users',
    translations: { new: 'DEPARTMENT.ACTIONS.NEW' },
    overrides: { isCompanyRelated: true, isSingleCompanyRelated: true },
    list: {
      dateIntervalEnabled: false,
      hideReport: true,
      hideUserFilter: true,
      showArchivementFilter: false,
    },
    menu: {
      list: { parent: 'company-management', after: 'company-multiple', icon: 'fa-industry' },
      new: { icon: 'fa-industry' },
      shouldAddNewAsHiddenMenu: true,
    },
  },
}
