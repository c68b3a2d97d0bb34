import type { NamedEntry } from '@/framework/fields/picker/entries'
import type { ModuleDefinition } from '@/framework/modules/definition'
import type { HierarchicalRecord } from '../hierarchy/hierarchyTree'

export interface Zone extends HierarchicalRecord {
  description?: string
  /** A part of the site, or something within such a part. */
  zoneType?: 'AREA' | 'UNIT'
  tags?: NamedEntry[]
}

export const zoneClass = 'com.halvestor.tulan.model.company.Zone'

export const zoneDefinition: ModuleDefinition = {
  moduleName: 'zone',
  primaryEntity: { class: zoneClass },
  ui: {
    icon: 'fa-warehouse-alt',
    translations: { new: 'ZONE.ACTIONS.NEW' },
    typeInfo: { href: 'zone', clazz: 'text-primary', name: 'ZONE.IMPORT' },
    list: { dateIntervalEnabled: true, hideReport: true },
    menu: {
      list: [
        {
          id: 'zone-menu-pandemy',
          label: 'ZONE.MENU',
          parent: 'menu-pandemy-corona',
          after: 'menu-general-company-vehicles',
        },
        {
          id: 'zone-menu',
          label: 'ZONE.MENU',
          parent: 'menu-general-classification',
          after: 'root_cause-name-classification',
        },
        {
          id: 'zone-menu-management',
          label: 'ZONE.MENU',
          parent: 'company-management',
          after: 'menu-general-company-vehicles',
        },
      ],
      companyList: {
        label: 'ZONE.COMPANY',
        parent: 'export-company-name/company-about',
        after: 'location-company',
      },
    },
  },
}
