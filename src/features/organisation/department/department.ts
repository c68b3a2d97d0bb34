import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { ModuleDefinition } from '@/framework/modules/definition'

export interface Department extends TulanRecord {
  description?: string
  parentRef?: EntityReference
}

export const departmentDefinition: ModuleDefinition = {
  moduleName: 'department',
  primaryEntity: { class: 'com.halvestor.tulan.model.company.Department', stateParent: 'company' },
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
