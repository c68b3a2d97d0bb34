/*
 * Registers zones with the framework: their list and record pages, menu entries, renderers and a
 * picker field that can hold one zone or several. The class name from zone.ts ties the definition
 * to its records. The two interface extensions only inform the type checker; the values for their
 * keys are given in the defineModule call.
 */
import type { EntityQuery } from '@/core/records/types'
import { defineModule } from '@/framework/declaration/defineModule'
import type { Entry } from '@/framework/fields/picker/entries'
import { showReferences } from '@/framework/fields/showReferences'
import { label } from '@/framework/renderers/factories'
import { recordLink } from '@/framework/renderers/recordLinks'
import type { Place } from '../place'
import { zoneClass } from './zone'

declare module '@/framework/fields/fieldKinds' {
  interface FieldKinds {
    /**
     * The value may be one entry or an array, which goes with the multi setting.
     */
    zone: FieldType<
      Entry | Entry[],
      { company?: Place; entity?: object; doNotRedirect?: boolean; multi?: boolean; baseQuery?: EntityQuery }
    >
  }
}

declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    ZONE: true
    ZONE_TYPE: true
  }
}

/**
 * The location module places one of its menu entries after the id "zone-menu", so renaming that id
 * here means changing it there as well.
 */
export default defineModule({
  definition: {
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
  },
  pages: {
    list: () => import('./ZoneList.vue'),
    record: () => import('./ZonePage.vue'),
    // A new zone starts with the type AREA, and each call returns a fresh object, so two new
    // records don't share one.
    newRecord: () => ({ zoneType: 'AREA' }),
    states: {
      new: { name: 'company.new-zone', url: '/new-zone' },
    },
  },
  renderers: { ZONE: recordLink(), ZONE_TYPE: label('ZONE.TYPES') },
  labels: { zoneType: { prefix: 'ZONE.TYPES' } },
  fieldKinds: {
    zone: {
      input: () => import('./ZoneSelect.vue'),
      show: showReferences,
      // Takes doNotRedirect out and passes on the rest: multi and doNotRedirect together leave
      // only multi. The underscore name just receives the value that is dropped.
      props: ({ doNotRedirect: _doNotRedirect, ...settings }) => settings,
    },
  },
})
