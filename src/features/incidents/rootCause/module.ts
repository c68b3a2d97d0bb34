/*
 * Declares the pages, menu entries, type entries, renderer and labels for root causes. Two proxy
 * states turn the id of an analysis or of a single cause into an analysis for one shared
 * component; the other two let the user choose a category and then show it. The values that the
 * states resolve come from resolves.ts, which is loaded lazily like the components. The choosing
 * page is also where the breadcrumb trail of both category pages begins.
 */
import type { ReferenceItem } from '@/core/records/types'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule, lazy } from '@/framework/declaration/defineModule'
import type { CustomMenuEntry } from '@/framework/modules/definition'
import { recordLink } from '@/framework/renderers/recordLinks'
import {
  categoryItemClass,
  rootCauseAnalysisClass,
  type RootCauseCategoryList,
  rootCauseLeafClass,
} from './rootCause'

/**
 * Merged into the router's own interface, this gives rootCauseCategory its type in onEnter below
 * and in itemOfList.
 */
declare module '@/framework/router/stateDef' {
  interface StateValues {
    rootCauseCategory: RootCauseCategoryList
  }
}

/**
 * Adds the kind under which the renderer below is registered, so the two names have to agree.
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    ROOTCAUSE_CATEGORYITEM: true
  }
}

/**
 * The import runs only when the function is called, which keeps the resolves and the component out
 * of the initial load.
 */
const resolves = () => import('./resolves')
const proxy = () => import('./RootCauseProxy.vue')

/**
 * The entries differ only in where they stand in the menu; each leads to the same choosing page.
 */
const menuEntry = (id: string, parent: string, after: string): CustomMenuEntry => ({
  id,
  parent,
  after,
  label: 'ROOT_CAUSE.NAME',
  module: 'RCA_INSIGHT',
  sref: 'root-cause-insight-choose',
  icon: 'fa-leaf',
  class: 'title',
})

const typeEntry = (key: string, href: string, icon: string, name: string) => ({
  keys: [key],
  info: { href, icon, name, clazz: 'text-danger' },
})

/**
 * The reset comes first, so that the trail starts anew at the choosing page. The chain is returned
 * for the category page to add its own entry.
 */
const startTrail = () =>
  breadcrumbService.reset().addCustomItem('ROOT_CAUSE.CATEGORY_SELECT', 'root-cause-insight-choose')

export default defineModule({
  states: [
    {
      name: 'root-cause-proxy-state',
      parent: 'root',
      url: '/root-cause-proxy-state/:rootCauseId',
      component: proxy,
      resolve: { rootCause: lazy(resolves, 'analysisById') },
    },
    {
      name: 'root-cause-leaf-proxy-state',
      parent: 'root',
      url: '/root-cause-leaf-proxy-state/:rootCauseLeafId',
      component: proxy,
      resolve: { rootCause: lazy(resolves, 'analysisOfCause') },
    },
    {
      name: 'root-cause-category-item',
      parent: 'root',
      url: '/root-cause-category-item/:rootCauseCategoryListId/:itemId',
      // Of the values resolved below, the item depends on the list: itemOfList awaits
      // rootCauseCategory by that name, so the key can't be renamed here alone.
      component: () => import('./RootCauseCategoryItemInfo.vue'),
      resolve: {
        rootCauseCategory: lazy(resolves, 'listOfItem'),
        rootCauseCategoryItem: lazy(resolves, 'itemOfList'),
      },
      data: {
        pageHeader: { title: 'ROOT_CAUSE.TITLE', titleSmall: 'ROOT_CAUSE.WITH_RELATIONS' },
        dateIntervalEnabled: true,
      },
      // The params go along with the entry, so that it leads back to this same category.
      onEnter: ({ rootCauseCategory, params }) =>
        void startTrail().addEntityName(rootCauseCategory, 'root-cause-category-item', params),
    },
    {
      name: 'root-cause-insight-choose',
      parent: 'root',
      url: '/root-cause-insight-choose',
      component: () => import('./RootCauseInsightChoose.vue'),
      resolve: { categoryLists: lazy(resolves, 'categoryLists') },
      data: {
        pageHeader: { title: 'ROOT_CAUSE.CHOOSE_CATEGORY', titleSmall: 'ROOT_CAUSE.CHOOSING_CATEGORY' },
      },
      onEnter: () => void startTrail(),
    },
  ],
  menuItems: [
    menuEntry(
      'root_cause-name-classification',
      'menu-general-classification',
      'organizational_chart-multiple_name',
    ),
    menuEntry('root_cause-name-safety', 'menu-safety-safety', 'machinery-periodic-safety'),
    menuEntry('root_cause-name-incident', 'incident-management', 'preventive-list-incident'),
  ],
  typeInfo: [
    typeEntry(
      rootCauseAnalysisClass,
      'root-cause-proxy-state',
      'fa-tree',
      'ENTITY_STEMMING_ALIAS.RootCauseAnalysis',
    ),
    typeEntry(
      rootCauseLeafClass,
      'root-cause-leaf-proxy-state',
      'fa-leaf',
      'ENTITY_STEMMING_ALIAS.RootCauseLeaf',
    ),
    typeEntry(categoryItemClass, 'root-cause-category-item/', 'fa-search', 'ROOT_CAUSE.CATEGORY_ITEM'),
  ],
  renderers: {
    ROOTCAUSE_CATEGORYITEM: recordLink<ReferenceItem>({
      // The list's id is left empty, since only the item's id is at hand; listOfItem then searches
      // all the lists for it.
      address: (id) => ['root-cause-category-item', '', id],
    }),
  },
  labels: {
    rootCauseCauses: { prefix: 'INCIDENT.ROOTCAUSE.CATEGORIES', empty: 'FORMS.UNKNOWN' },
    rootCausePresency: { prefix: 'INCIDENT.ROOTCAUSE.PRESENCY', empty: 'FORMS.UNKNOWN' },
  },
})
