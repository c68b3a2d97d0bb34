/*
 * Declares near misses to the framework: their entity, list, menu entries, dashboard figures,
 * pages and the way a near miss is rendered as a link. Almost all of it is plain data handed to
 * defineModule when the module loads, while the pages are fetched on demand.
 */
import { defineModule } from '@/framework/declaration/defineModule'
import type { TileDefinition } from '@/framework/modules/definition'
import { recordLink } from '@/framework/renderers/recordLinks'
import { type NearMiss, nearMissClass } from './nearMiss'

/**
 * Merges the NEARMISS key into the framework's interface, for the type checker only; the renderer
 * of that name is defined under renderers below.
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    NEARMISS: true
  }
}

/**
 * Shared by both statistics below, which spread it and add their own key, so a change here alters
 * both.
 */
const tile: TileDefinition = { context: 'DASHBOARD', class: 'yellow' }

export default defineModule({
  definition: {
    moduleName: 'nearmiss',
    primaryEntity: {
      class: nearMissClass,
      entityPath: 'near-miss',
      sref: 'near-misses',
      listState: 'near-misses',
    },
    ui: {
      overrides: { isExcelImportable: true },
      icon: 'fa-traffic-cone',
      translationBaseKey: 'NEARMISS',
      translations: { new: 'NEARMISS.ACTIONS.NEW', import: 'NEARMISS.ACTIONS.IMPORT' },
      typeInfo: {
        clazz: 'text-primary',
        name: 'NEARMISS.MULTIPLE_NAME',
        tellApart: ['uniqueName', 'companyRef'],
      },
      list: { userQueryField: 'createdByActorIds', dateQueryField: 'date' },
      companyList: { userQueryField: 'createdByActorIds', dateQueryField: 'date' },
      menu: {
        list: { parent: 'menu-safety-safety', after: 'incident-multiple' },
        import: {
          parent: 'menu-import-import/menu-safety-safety',
          after: 'measurement-import',
          label: 'NEARMISS.IMPORT',
        },
        shouldAddNewAsHiddenMenu: true,
      },
      statDefs: [
        { ...tile, statKey: 'NEARMISS_STAT_COUNT_TENANT' },
        {
          ...tile,
          statKey: 'NEARMISS_STAT_COUNT_USER',
          permissions: [
            { name: 'NEARMISS_STAT_COUNT_USER', condition: true },
            { name: 'NEARMISS_STAT_COUNT_TENANT', condition: false },
          ],
        },
      ],
    },
  },
  pages: {
    // Each page is a function around a dynamic import, so its component is loaded when the
    // function is called and not together with this declaration.
    list: () => import('./NearMissList.vue'),
    record: () => import('./NearMissPage.vue'),
    import: () => import('./NearMissImport.vue'),
  },
  renderers: {
    NEARMISS: recordLink<NearMiss>({ name: ({ name, description }) => name || description, maxLength: 500 }),
  },
})
