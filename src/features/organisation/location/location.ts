import type { Address } from '@/core/companies/company'
import type { TulanRecord } from '@/core/records/types'
import type { ModuleDefinition, TileDefinition } from '@/framework/modules/definition'

/** A site that several companies may share. */
export interface Location extends TulanRecord {
  /** As lists call it, where the server gives one. */
  displayName?: string
  address?: Address & {
    /** The map is shown; not while the address is being written. */
    mapReady?: boolean
  }
}

export const locationClass = 'com.halvestor.tulan.model.company.Location'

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
  primaryEntity: { class: locationClass },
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
        // Whoever sees all of the tenant's needs no second figure.
        permissions: [
          { name: 'LOCATION_STAT_COUNT_USER', condition: true },
          { name: 'LOCATION_STAT_COUNT_TENANT', condition: false },
        ],
      },
    ],
  },
}
