/*
 * Declares non-conformities to the framework: pages for the whole list and for a company, menu
 * entries, dashboard tiles, renderers and labels. Record pages hang under an abstract state that
 * owns the address with the id, while new findings are made under a company. Values such as a new
 * finding's fields or the corrective actions come from functions that are imported on demand. The
 * tiles are built by spreading shared pieces over each other, so the order of the spreads decides
 * which property wins.
 */
import { companyPage } from '@/catalog/menu/targets'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule, lazy } from '@/framework/declaration/defineModule'
import type { TileDefinition } from '@/framework/modules/definition'
import { label, namedLabel } from '@/framework/renderers/factories'
import { recordLink } from '@/framework/renderers/recordLinks'
import { ncrClass } from './ncrClass'

/**
 * These names have to match the keys under `renderers` at the end of the definition.
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    NCR_TYPE: true
    /**
     * Takes its texts from the label ncrState, which puts the state in capitals under TASK.STATE:
     * ActionPlanned becomes TASK.STATE.ACTIONPLANNED. Completed is the exception and becomes
     * TASK.STATE.CLOSED.
     */
    NCRSTATE: true
    /**
     * Its link is built from 'non-conformity' and the id, so it must change together with the
     * address of the state nonConformity.
     */
    NONCONFORMITY: true
  }
}

/**
 * Starts the breadcrumb anew at each call and returns the service's answer for chaining. Both
 * onEnter handlers below build on it, so the list of all findings comes first in either trail.
 */
const trail = () => breadcrumbService.addRootItem('NCR.ALL', 'nonConformities')
const values = () => import('./ncrValues')
/**
 * The general import and the one within a company show the same header.
 */
const importData = {
  data: { pageHeader: { title: 'NCR.IMPORT.TITLE', titleSmall: 'NCR.DESCRIPTION_EXCEL' } },
}

/**
 * The base of all tiles here. It is spread first so that a tile can override it, as the last one
 * does with the context COMPANY, its own state and another beforeStat.
 */
const tile: TileDefinition = {
  name: 'NCR.NAME',
  class: 'blue',
  context: 'DASHBOARD',
  type: 'count',
  state: { name: 'nonConformities' },
  beforeStat: 'INCIDENT.NAME',
}
/**
 * Turns a counting tile into a ratio. It must be spread after `tile` or `createdByUser`, whose
 * type 'count' would otherwise win.
 */
const ratio: TileDefinition = { type: 'ratio', description: 'FORMS.OPEN_COMPLETED' }
/**
 * Goes into a countPath next to the address, not into the tile itself.
 */
const ofUser = { addRelatedUser: true, includeDurationScope: true }
/**
 * Listed twice below, once as a count and once with `ratio` over it, so both share their key,
 * address and permissions. The second condition leaves it out for users who have
 * NCR_STAT_COUNT_USER.
 */
const createdByUser: TileDefinition = {
  ...tile,
  statKey: 'NCR_STAT_COUNT_CREATEDBYUSER',
  countPath: { address: 'NCR/CREATED_BY_USER', ...ofUser },
  permissions: [
    { name: 'NCR_STAT_COUNT_CREATEDBYUSER', condition: true },
    { name: 'NCR_STAT_COUNT_USER', condition: false },
  ],
}

/**
 * The edit page has an empty url because its parent, the abstract state nonConformity, already
 * holds the whole address with the id. NCR_STAT_COUNT_USER is the key of two tiles that differ in
 * context: the dashboard's counts what the user is authorized for, the company's uses NCR/ALL.
 */
export default defineModule({
  definition: {
    moduleName: 'nonconformity',
    stateNamingConvention: 'camelCase',
    primaryEntity: {
      class: ncrClass,
      requiredModuleId: 'NCR',
      sref: 'nonConformities',
      listState: 'nonConformities',
      editState: 'nonConformity.main',
    },
    ui: {
      icon: 'fa-exclamation',
      translationBaseKey: 'NCR',
      typeInfo: {
        clazz: 'text-warning',
        name: 'NCR.MULTIPLE_NAME',
        tellApart: ['uniqueName', { field: 'state', label: 'ncrState' }, 'companyRef'],
      },
      list: { dateIntervalEnabled: true, userQueryField: 'createdByActorIds', dateQueryField: 'findingDate' },
      companyList: { userQueryField: 'supervisedByUserId', dateQueryField: 'findingDate' },
      menu: {
        list: [
          { id: 'ncr-multiple_name-safety', parent: 'menu-safety-safety', after: 'ppe_item-title' },
          {
            id: 'ncr-multiple_name-observation',
            parent: 'inspection-observation',
            after: 'inspection-audit',
          },
          { id: 'ncr-multiple_name-risk', parent: 'risk-management', after: 'risk-multiple_name' },
        ],
        import: {
          label: 'NCR.IMPORT.TITLE',
          parent: 'MENU.IMPORT.IMPORT/MENU.SAFETY.SAFETY',
          after: 'RISK_ASSESSMENT.IMPORT',
          permission: 'UI_GENERAL_CREATE',
        },
        shouldAddNewAsHiddenMenu: true,
        new: companyPage('company.newNcr'),
        // The company's list doesn't bear the name that would be derived for it.
        customItems: [
          {
            ...companyPage('company.list.ncrs'),
            label: 'NCR.COMPANY',
            permission: 'NCR_LIST',
            class: 'title',
            parent: 'export.company.name/MENU.SAFETY.SAFETY',
            after: 'INCIDENT.COMPANY',
          },
        ],
      },
      statDefs: [
        { ...tile, statKey: 'NCR_STAT_COUNT_TENANT', countPath: { address: 'NCR/ALL' } },
        {
          ...tile,
          ...ratio,
          statKey: 'NCR_STAT_COUNT_USER',
          countPath: { address: 'NCR/AUTHORIZED', ...ofUser },
        },
        createdByUser,
        { ...createdByUser, ...ratio },
        {
          ...tile,
          statKey: 'NCR_STAT_COUNT_USER',
          context: 'COMPANY',
          state: { name: 'company.list.ncrs' },
          countPath: { address: 'NCR/ALL' },
          visible: { contractedConcept: 'NCR' },
          beforeStat: 'HSE_PRESCRIPTION.MULTIPLE_NAME',
        },
      ],
    },
  },
  pages: {
    list: () => import('./NcrList.vue'),
    record: () => import('./NcrPage.vue'),
    import: () => import('./NcrImport.vue'),
    newRecord: lazy(values, 'newNcrFields'),
    states: {
      list: { resolve: { ncrCount: lazy(values, 'countNcrs') } },
      companyList: { name: 'company.list.ncrs', url: '/ncrs/:action' },
      edit: {
        url: '',
        resolve: { preventives: lazy(values, 'readPreventives') },
        // Gets the resolved record, from which the middle crumb leads to the list of the finding's
        // own company.
        onEnter: ({ record }) => trail().addCompanyRefItem(record, 'NCR.MULTIPLE_NAME', 'company.list.ncrs'),
      },
      new: {
        name: 'company.newNcr',
        url: '/ncr/new',
        // Here the crumbs go by the company instead of a record, and the last one needs its id to
        // lead back to this page.
        onEnter: ({ company }) =>
          trail()
            .addCompanyList(company, 'NCR.MULTIPLE_NAME', 'company.list.ncrs')
            .addCustomItem('NCR.NEW', 'company.newNcr', { companyId: company._id }),
      },
      import: importData,
      companyImport: importData,
    },
  },
  states: [
    {
      name: 'nonConformity',
      parent: 'root',
      abstract: true,
      url: '/non-conformity/:nonConformityId?justSaved',
    },
  ],
  renderers: {
    NCR_TYPE: label('NCR.TYPES'),
    NCRSTATE: namedLabel('ncrState', {
      tones: { AwaitingApproval: 'warning', Open: 'error', ActionPlanned: 'info', Completed: 'success' },
    }),
    NONCONFORMITY: recordLink({ address: (id) => ['non-conformity', id], maxLength: 120 }),
  },
  labels: {
    ncrType: { prefix: 'NCR.TYPES' },
    employeeFormSeriousnessType: { prefix: 'NCR.SIMPLIFIEDRISKSCORE' },
    ncrState: { keyOf: (state) => `TASK.STATE.${state === 'Completed' ? 'CLOSED' : state.toUpperCase()}` },
  },
  contributions: { preCacheTasks: { NCR: lazy(values, 'preCacheScoring') } },
})
