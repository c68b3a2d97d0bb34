/*
 * Declares the floor plan module: its menus, list, edit and new pages, renderer, and the section
 * shown with an emergency plan. Page components and the functions that read their values are
 * imported on demand. Both pages share one component and differ in how its record and images are
 * resolved.
 */
import { deviceDetectorService } from '@/core/deviceDetector'
import type { EntityReference } from '@/core/records/types'
import { defineModule, lazy, section } from '@/framework/declaration/defineModule'
import { recordLink } from '@/framework/renderers/recordLinks'
import { blueprintClass } from './blueprint'

/**
 * Adds to an interface of the renderer service by declaration merging, which makes BLUEPRINT a
 * known kind for columns. It exists for the type checker alone; the renderer itself is given under
 * `renderers` below.
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    BLUEPRINT: true
  }
}

/**
 * Types the parameter that the `new` state declares with null as its default; newBlueprint turns
 * null into an empty list of plans.
 */
declare module '@/framework/router/stateDef' {
  interface RichParams {
    /** The emergency plan that a new floor plan is drawn for. */
    emergencyPlan?: EntityReference
  }
}

/**
 * The names passed to `lazy` are exports of this module, so renaming one there means changing it
 * here too.
 */
const values = () => import('./blueprintValues')
const page = () => import('./BlueprintPage.vue')
/** Nobody draws on a small screen. */
const visible = () => !deviceDetectorService.isPhoneOrTablet
/**
 * Spread into the data of both states, so a change here reaches the edit and the new page alike.
 */
const wholeWindow = { pageHeaderDisabled: true, sidebar: { disabled: true } }

export default defineModule({
  definition: {
    moduleName: 'blueprint',
    primaryEntity: { class: blueprintClass },
    ui: {
      icon: 'fa-map',
      translationBaseKey: 'BLUEPRINT',
      typeInfo: { icon: 'fa-map', clazz: 'text-danger' },
      list: { dateIntervalEnabled: true, hideReport: true, hideUserFilter: true },
      menu: {
        list: { id: 'blueprint-multiple_name', parent: 'menu-general-document-document', visible },
        companyList: {
          id: 'blueprint-company',
          label: 'BLUEPRINT.COMPANY',
          parent: 'export-company-name/company-document',
          visible,
        },
        shouldAddNewAsHiddenMenu: true,
      },
    },
  },
  pages: {
    list: () => import('./BlueprintList.vue'),
    states: {
      edit: {
        component: page,
        resolve: { blueprint: lazy(values, 'openedBlueprint'), images: lazy(values, 'imagesOfOpened') },
        data: { ...wholeWindow, pageHeader: { title: 'BLUEPRINT.NAME' } },
      },
      new: {
        component: page,
        params: { emergencyPlan: null },
        resolve: { record: lazy(values, 'newBlueprint'), images: lazy(values, 'imagesOfCompany') },
        data: { ...wholeWindow, pageHeader: { title: 'BLUEPRINT.NEW' } },
      },
    },
  },
  renderers: { BLUEPRINT: recordLink({ maxLength: 500 }) },
  sections: [
    section('emergencyPlan.blueprints', () => import('./BlueprintsOfPlan.vue'), {
      module: 'BLUEPRINT',
      permission: 'BLUEPRINT_LIST',
    }),
  ],
})
