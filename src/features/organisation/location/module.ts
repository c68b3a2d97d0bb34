/*
 * Registers locations with the framework by passing one declarative object to defineModule:
 * dashboard counts, lists, menu entries, pages, a renderer and a picker field. The class name from
 * location.ts ties the definition to its records and also goes into the pre-cache task. Pages and
 * the field's input sit behind import functions, so their components load only once those
 * functions are called.
 */
import type { EntityQuery } from '@/core/records/types'
import { defineModule } from '@/framework/declaration/defineModule'
import type { Entry } from '@/framework/fields/picker/entries'
import { showReferences } from '@/framework/fields/showReferences'
import type { TileDefinition } from '@/framework/modules/definition'
import { recordLink } from '@/framework/renderers/recordLinks'
import type { Place } from '../place'
import { locationClass } from './location'

/**
 * Merges the location kind into the framework's own interface, so the key has to match the one
 * under fieldKinds below. The value is a single Entry, and each of the settings may be left out.
 */
declare module '@/framework/fields/fieldKinds' {
  interface FieldKinds {
    location: FieldType<
      Entry,
      { company?: Place; companies?: readonly Place[]; entity?: object; baseQuery?: EntityQuery }
    >
  }
}

/**
 * The key has to match the one under renderers below.
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    LOCATION: true
  }
}

/**
 * Holds what both dashboard counts have in common. Both statDefs entries spread it first and then
 * add their own statKey and countPath, so a change here reaches both figures.
 */
const tile: TileDefinition = {
  name: 'LOCATION.MULTIPLE_NAME',
  context: 'DASHBOARD',
  type: 'count',
  state: { name: 'locations' },
  icon: 'fa-building',
  class: 'blue',
}

export default defineModule({
  definition: {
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
  },
  pages: { list: () => import('./LocationList.vue'), record: () => import('./LocationPage.vue') },
  renderers: { LOCATION: recordLink() },
  contributions: { preCacheTasks: { LOCATION: locationClass } },
  fieldKinds: { location: { input: () => import('./LocationSelect.vue'), show: showReferences } },
})
