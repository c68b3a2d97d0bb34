/*
 * Declares the sets of findings to the framework: their menu entries, list and record pages, extra
 * addresses, cache task and link renderer. The record page first reads the set from the id in its
 * address, and the findings are resolved from that set. Three alias states lead to the states that
 * the framework is asked to redirect to, and other code here and in the buttons navigates by those
 * alias names.
 */
import { logViewEvent } from '@/core/http/eventLoggerService'
import { entityService } from '@/core/records/entityService'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule, lazy } from '@/framework/declaration/defineModule'
import { recordLink } from '@/framework/renderers/recordLinks'
import { aliasState } from '@/framework/states/redirects'

/**
 * Merges a kind into the framework's interface for type checking alone. It adds nothing at run
 * time, so its key has to match the one under `renderers` below.
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    NONCONFORMITYSET: true
  }
}

/**
 * Used both for the entity and for the cache task, which have to name the same class.
 */
const ncrSetClass = 'com.halvestor.tulan.model.ncr.NonConformitySet'

export default defineModule({
  definition: {
    moduleName: 'nonconformity-set',
    stateNamingConvention: 'camelCase',
    primaryEntity: { class: ncrSetClass },
    ui: {
      icon: 'fa-binoculars',
      translationBaseKey: 'NCR_SET',
      translations: { new: 'NCR_SET.ACTIONS.NEW' },
      typeInfo: { href: 'non-conformity-set', clazz: 'text-warning', name: 'NCR_SET.MULTIPLE_NAME' },
      list: {
        dateIntervalEnabled: true,
        hideReport: false,
        userQueryField: 'createdByActorIds',
        showArchivementFilter: true,
      },
      menu: {
        list: {
          id: 'ncr_set-multiple_name',
          label: 'NCR_SET.MULTIPLE_NAME',
          parent: 'menu-safety-safety/inspection-menu_parent',
          index: 0,
        },
        companyList: {
          label: 'NCR_SET.COMPANY',
          parent: 'export-company-name/menu-safety-safety',
          after: 'NCR.COMPANY',
        },
        shouldAddNewAsHiddenMenu: true,
      },
    },
  },
  pages: {
    // Imported inside a function, so the code of each screen is loaded when it is needed and not
    // with this declaration.
    list: () => import('./NcrSetList.vue'),
    record: () => import('./NcrSetPage.vue'),
    states: {
      new: { resolve: { nonConformities: () => [] } },
      edit: {
        url: '/non-conformity-set/:nonConformitySetId?justSaved',
        resolve: {
          // `nonConformities` awaits this same value, since it needs the set's id and references
          // before it can query. A new set has neither, and starts with an empty array instead.
          record: ({ params }) => entityService.queryById('non-conformity-set', params.nonConformitySetId),
          nonConformities: lazy(() => import('./setFindings'), 'nonConformities'),
          // The audit goes on after its first save.
          beingEdited: ({ params }) => params.justSaved === 'true',
        },
        data: { pageHeader: { title: 'NCR_SET.NAME', titleSmall: 'NCR_SET.DETAILED_INFO', isOnPage: true } },
        onEnter({ record }) {
          // Not awaited, so that logging the view doesn't hold up the opening of the page.
          void logViewEvent(record, 'NCRSET')
          // The order of the calls is the order of the trail: the list of all sets, then that of
          // the set's company. The latter is named by its alias, declared under `states`.
          breadcrumbService
            .addRootItem('NCR_SET.ALL', 'nonConformitySets')
            .addCompanyRefItem(record, 'NCR_SET.MULTIPLE_NAME', 'company.list.ncr-sets')
        },
      },
    },
  },
  states: [
    aliasState({
      name: 'non-conformity-sets',
      parent: 'root',
      url: '/non-conformity-sets',
      redirectTo: 'nonConformitySets',
    }),
    aliasState({
      name: 'company.list.ncr-sets',
      url: '/ncr-sets/:action',
      params: { action: { value: null, squash: true } },
      redirectTo: 'company.list.nonConformitySets',
    }),
    aliasState({
      name: 'company.new-ncr-set',
      url: '/ncr-set/new',
      params: { entityReferences: null },
      redirectTo: 'company.newNonConformitySet',
    }),
  ],
  contributions: { preCacheTasks: { NCRSET: ncrSetClass } },
  renderers: { NONCONFORMITYSET: recordLink({ address: (id) => ['non-conformity-set', id] }) },
})
