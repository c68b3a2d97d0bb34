/*
 * Declares the preventive feature to the application as one object: its record class, list, menu
 * entries, dashboard counts, pages, redirects, labels and contributions to other features. The
 * interface additions at the top let the framework's types accept the keys that the declaration
 * then fills. The constants hold what several entries share, so a change to one of them reaches
 * each place that spreads or names it. Components and origin handling are given as import
 * functions, which keeps them out of this file's static imports. That matters because
 * usePreventiveForm imports this declaration, and a static import leading back to it would close a
 * cycle.
 */
import type { EntityReference } from '@/core/records/types'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule, lazy, section } from '@/framework/declaration/defineModule'
import type { TileDefinition } from '@/framework/modules/definition'
import { recordLink } from '@/framework/renderers/recordLinks'
import { aliasState } from '@/framework/states/redirects'
import { preventiveClass } from './preventive'

/**
 * Interface merging adds the key to the framework's own type, so the entries under
 * `contributions.preventiveOrigins` below are checked against this signature.
 */
declare module '@/framework/sections/contributions' {
  interface Contributions {
    /**
     * By the `type` of a stemming reference: completes an origin that the server doesn't complete together
     * with the others. Rejects when it stays open.
     */
    preventiveOrigins: (origin: EntityReference) => Promise<unknown>
  }
}
/**
 * Makes PREVENTIVE a known renderer kind. The `renderers` entry below supplies it, and the title
 * column in preventiveColumns asks for it by this name, so the three must be renamed together.
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    PREVENTIVE: true
  }
}

/**
 * One function serves two keys below, because the type of such an origin can be written as a short
 * code or as a full class name.
 */
const completeFormRow = lazy(() => import('./completeOrigins'), 'completeFormRow')
const typeInfo = {
  href: 'preventive',
  clazz: 'text-warning',
  name: 'PREVENTIVE.MULTIPLE_NAME',
  tellApart: ['uniqueName', { field: 'state', label: 'taskState' }, 'companyRef'],
}
/**
 * Shared by the five list entries of the menu, which differ in their id and parent.
 */
const label = 'PREVENTIVE.LIST'
/**
 * Spread first into each of the three counts, so a key written after it in one of them wins.
 */
const tile: TileDefinition = {
  name: 'PREVENTIVE.NAME',
  class: 'yellow',
  countPath: { address: 'PREVENTIVE/ALL' },
  beforeStat: 'NCR.NAME',
}
/**
 * Used as it is for the import within a company; the general import adds its breadcrumb to it.
 */
const importPage = {
  data: { pageHeader: { title: 'PREVENTIVE.UPLOAD', titleSmall: 'PREVENTIVE.DESCRIPTION_IMPORT' } },
}
/**
 * A behaviour that isn't listed gives undefined, which `Partial` makes visible in the type. For
 * example, '.ProcessBehaviour' gives 'PREVENTIVE.BEHAVIOUR_TYPES.PROCESS'.
 */
const behaviourKeys: Partial<Record<string, string>> = {
  '.ActionBehaviour': 'PREVENTIVE.BEHAVIOUR_TYPES.ACTION',
  '.ProcessBehaviour': 'PREVENTIVE.BEHAVIOUR_TYPES.PROCESS',
}

/**
 * `typeInfo` is repeated under `extra`, so that the key PREVENTIVE_ACTION, the type that
 * `preventiveRef` writes, gets the same link, colour and name. The settings card is tied to both
 * modules through `allOf`, not to either one.
 */
export default defineModule({
  definition: {
    moduleName: 'preventive',
    primaryEntity: { class: preventiveClass },
    ui: {
      icon: 'fa-clipboard-check',
      translations: { import: 'PREVENTIVE.UPLOAD' },
      typeInfo: { ...typeInfo, extra: [{ keys: ['PREVENTIVE_ACTION'], ...typeInfo }] },
      list: {
        dateIntervalEnabled: true,
        hideReport: false,
        rightId: 'PREVENTIVE_LIST',
        availableDateFields: [
          { queryField: 'dueDate', name: 'FORMS.DUE1_DATE', isDay: true },
          { queryField: 'creationDate', name: 'CREATION_DATE' },
        ],
      },
      menu: {
        list: [
          {
            id: 'preventive-list-safety',
            label,
            parent: 'menu-safety-safety',
            after: 'ncr-multiple_name-safety',
          },
          {
            id: 'preventive-list-observation',
            label,
            parent: 'inspection-observation',
            after: 'inspection-multiple_name-observation',
          },
          {
            id: 'preventive-list-incident',
            label,
            parent: 'incident-management',
            after: 'incident-multiple-management',
          },
          { id: 'preventive-list-meeting', label, parent: 'meeting-management' },
          { id: 'preventive-list-risk', label, parent: 'risk-management', after: 'ncr-multiple_name-risk' },
        ],
        companyList: {
          label: 'PREVENTIVE.COMPANY',
          parent: 'export.company.name/MENU.SAFETY.SAFETY',
          after: 'MENU.GENERAL.EMPLOYEE.COMPANY_TEAM',
        },
        import: {
          label: 'MENU.IMPORT.PREVENTIVE',
          parent: 'MENU.IMPORT.IMPORT/MENU.SAFETY.SAFETY',
          after: 'NCR.IMPORT.TITLE',
        },
        shouldAddNewAsHiddenMenu: true,
      },
      statDefs: [
        {
          ...tile,
          statKey: 'PREVENTIVE_STAT_COUNT_TENANT',
          context: 'DASHBOARD',
          type: 'count',
          // The ratio shows the same answer in full.
          permissions: [
            { name: 'PREVENTIVE_STAT_COUNT_TENANT', condition: true },
            { name: 'PREVENTIVE_STAT_COUNT_USER', condition: false },
          ],
        },
        { ...tile, statKey: 'PREVENTIVE_STAT_COUNT_USER', context: 'DASHBOARD', type: 'ratio' },
        {
          ...tile,
          statKey: 'PREVENTIVE_STAT_COUNT_USER',
          context: 'COMPANY',
          type: 'ratio',
          visible: { contractedConcept: 'PREVENTIVEACTION' },
        },
      ],
    },
  },
  pages: {
    list: () => import('./PreventiveList.vue'),
    record: () => import('./PreventivePage.vue'),
    import: () => import('./PreventiveImport.vue'),
    states: {
      import: {
        ...importPage,
        // A function, so the breadcrumb is built on entering the page and not while the feature is
        // being declared. The root item comes first and the import is added behind it.
        onEnter: () =>
          breadcrumbService
            .addRootItem('PREVENTIVE.MULTIPLE_NAME', 'preventives')
            .addCustomItem('PREVENTIVE.UPLOAD', 'preventive-import'),
      },
      companyImport: importPage,
    },
  },
  states: [
    aliasState({
      name: 'company.new-preventive',
      url: '/preventive/new',
      redirectTo: 'company.newPreventive',
    }),
  ],
  renderers: { PREVENTIVE: recordLink() },
  labels: {
    preventiveType: { keyOf: (type) => `PREVENTIVE.TYPES.${type.toUpperCase()}`, empty: '' },
    cpaType: { prefix: 'PREVENTIVE.TYPES', empty: 'PREVENTIVE.TYPES.UNDEFINED' },
    capaBehaviourType: { keyOf: (behaviour) => behaviourKeys[behaviour], empty: '' },
  },
  sections: [
    section('corporateSettings.cards', () => import('./CapaBehaviourConfiguration.vue'), {
      order: 40,
      module: { allOf: ['PREVENTIVE', 'CAPA_PROCESS'] },
      permission: 'MANAGING_ENTITY_CONFIG_MODIFY_CREATEDBY_SELF',
    }),
  ],
  contributions: {
    preventiveOrigins: {
      FORM_INPUT_ITEM: completeFormRow,
      'com.halvestor.tulan.model.form.FormInputItem': completeFormRow,
    },
    taskSteps: {
      // Declaring the steps loads neither component; each import starts when its function is
      // called.
      preventive: () => import('./TaskPreventives.vue'),
      DOFCRE: () => import('./CorrectivePreventiveStep.vue'),
    },
  },
})
