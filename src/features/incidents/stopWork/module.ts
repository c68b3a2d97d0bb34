/*
 * Declares the work-stop module to the framework: its record class, menus, pages, renderers and
 * label prefixes. The renderer names appear twice, once as types for the rendererService and once
 * with their implementations, and both lists have to agree.
 */
import { defineModule } from '@/framework/declaration/defineModule'
import { label } from '@/framework/renderers/factories'
import { recordLink } from '@/framework/renderers/recordLinks'

/**
 * Merged into the interface of the rendererService. A kind that is added here needs an entry of
 * the same name under renderers below.
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    WORKSTOP: true
    WORKSTOP_SOURCE_CONTEXT: true
    WORKSTOP_DANGER: true
    WORKSTOPSTATE: true
  }
}

/**
 * Spread into the list menu and the company list menu, which differ only in their parent, so a
 * change here reaches both.
 */
const menuEntry = {
  id: 'work_stop-multiple_name',
  label: 'WORK_STOP.MULTIPLE_NAME',
  after: 'action_item-multiple_name',
}

export default defineModule({
  definition: {
    moduleName: 'work-stop',
    stateNamingConvention: 'camelCase',
    primaryEntity: { class: 'com.halvestor.tulan.model.workstop.WorkStop' },
    ui: {
      icon: 'fa-pause-circle',
      translationBaseKey: 'WORK_STOP',
      translations: { new: 'WORK_STOP.ACTIONS.NEW' },
      typeInfo: { clazz: 'text-warning', name: 'WORK_STOP.MULTIPLE_NAME' },
      list: { hideReport: false },
      menu: {
        list: { ...menuEntry, parent: 'menu-safety-safety' },
        companyList: { ...menuEntry, parent: 'export-company-name/menu-safety-safety' },
        shouldAddNewAsHiddenMenu: true,
      },
    },
  },
  pages: {
    // The page components are loaded when these functions are called, not together with this
    // declaration.
    list: () => import('./WorkStopList.vue'),
    record: () => import('./WorkStopPage.vue'),
    states: { new: { resolve: { hideInjectableFields: () => false } } },
  },
  renderers: {
    WORKSTOP: recordLink({ address: (id) => ['work-stop', id], maxLength: 500 }),
    WORKSTOP_SOURCE_CONTEXT: label('WORK_STOP.SOURCE_CONTEXT'),
    WORKSTOP_DANGER: label('FORMS', { tones: { YES: 'error', NO: 'success' } }),
    WORKSTOPSTATE: label('WORK_STOP.STATES', { tones: { STOPPED: 'error', RESUMED: 'success' } }),
  },
  labels: {
    workStopState: { prefix: 'WORK_STOP.STATES', empty: 'FORMS.UNKNOWN' },
    workStopSourceContext: { prefix: 'WORK_STOP.SOURCE_CONTEXT' },
    workStopPlanningBehaviour: { prefix: 'WORK_STOP.PLANNING_BEHAVIOUR' },
  },
})
