import type { TulanRecord } from '@/core/records/types'
import type { ModuleDefinition, TileDefinition } from '@/framework/modules/definition'

/** A site that several companies may share. */
export interface Location extends TulanRecord {
  address?: {
    provinceId?: string
    districtId?: string
    addressText?: string
    phone?: string
    contact?: { nameSurname?: string; cellphone?: string }
  }
}

const tile: TileDefinition = {
  name: 'LOCATION.MULTIPLE_NAME',
  context: 'DASHBOARD',
  type: 'count',
  state: { name: 'locations' },
  icon: 'fa-building',
  class: 'blue',
}

export const locationDefinition: ModuleDefinition = {
  moduleName: 'location',
  primaryEntity: { class: 'com.halvestor.tulan.model.company.Location' },
  ui: {
    icon: 'fa-building',
    typeInfo: { clazz: 'text-warning', name: 'SEARCH.GROUP.LOCATION' },
    list: {
      dateIntervalEnabled: true,
      userQueryField: 'createdByRef',
      hideReport: true,
      showArchivementFilter: false,
    },
    companyList: { dateIntervalEnabled: true, userQueryField: 'createdByRef' },
    menu: {
      list: [
        {
          id: 'location-multiple_name-pandemy',
          label: 'LOCATION.MULTIPLE_NAME',
          parent: 'menu-pandemy-corona',
          after: 'zone-menu',
        },
        {
          id: 'location-multiple_name',
          label: 'LOCATION.MULTIPLE_NAME',
          parent: 'company-management',
          after: 'department-multiple_name',
        },
      ],
      companyList: {
        label: 'LOCATION.COMPANY',
        parent: 'export-company-name/company-about',
        after: 'department-company',
      },
    },
    statDefs: [
      { ...tile, statKey: 'LOCATION_STAT_COUNT_TENANT', countPath: { address: 'LOCATION/ALL' } },
      {
        ...tile,
        statKey: 'LOCATION_STAT_COUNT_USER',
        countPath: { address: 'LOCATION/AUTHORIZED', addRelatedUser: true, includeDurationScope: true },
      },
    ],
  },
}
