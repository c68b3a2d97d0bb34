/*
 * Declares the emergency plan module, which lives under a company: its list, menus, pages and the
 * renderer that links to a plan. It also names a place on the plan's page where sections can be
 * put, and what they are given there.
 */
import type { EntityReference } from '@/core/records/types'
import { defineModule } from '@/framework/declaration/defineModule'
import { recordLink } from '@/framework/renderers/recordLinks'
import type { EmergencyPlan } from './emergencyPlan'

declare module '@/framework/renderers/rendererService' {
  // Type checking only; the renderer itself is registered under the same name in `renderers`
  // below.
  interface FeatureKinds {
    EMERGENCYPLAN: true
  }
}

declare module '@/framework/sections/sections' {
  // Sections at this place can count on the plan, but have to manage without the company.
  interface SectionPlaces {
    /** On the page of a stored emergency plan, above its documents. */
    'emergencyPlan.blueprints': { emergencyPlan: EmergencyPlan; companyRef?: EntityReference }
  }
}

/**
 * The renderer is given its address outright, as it is spelled differently from `moduleName`: the
 * id "p1" leads to `emergencyPlan` and `p1`.
 */
export default defineModule({
  definition: {
    moduleName: 'emergency-plan',
    primaryEntity: { class: 'com.halvestor.tulan.model.emergencyplan.EmergencyPlan', stateParent: 'company' },
    ui: {
      icon: 'fa-siren-on',
      translationBaseKey: 'EMERGENCY_PLAN',
      translations: { new: 'EMERGENCY_PLAN.ACTIONS.NEW' },
      typeInfo: { clazz: 'text-danger', name: 'EMERGENCY_PLAN.NAME' },
      list: {
        dateIntervalEnabled: true,
        hideReport: false,
        userQueryField: 'createdByActorIds',
        availableDateFields: [
          { queryField: 'dueDate', name: 'EMERGENCY_PLAN.PREPARATION_DATE', isDay: true },
        ],
      },
      menu: {
        list: { id: 'emergency_plan-multiple_name', index: 0, parent: 'menu-safety-safety' },
        companyList: {
          id: 'emergency_plan-company',
          label: 'EMERGENCY_PLAN.COMPANY',
          parent: 'export-company-name/menu-safety-safety',
          after: 'ncr_set-company',
        },
        shouldAddNewAsHiddenMenu: false,
      },
    },
  },
  pages: { list: () => import('./EmergencyPlanList.vue'), record: () => import('./EmergencyPlanPage.vue') },
  renderers: { EMERGENCYPLAN: recordLink({ address: (id) => ['emergencyPlan', id], maxLength: 500 }) },
})
