/*
 * Describes the workplace policy feature to the framework as plain data: its entity and list
 * state, menu entries, dashboard count, pages and renderer. The list and record pages sit behind
 * import functions, so their components load when a page is asked for. The class names come from
 * the policy's own types, which keeps them the same in both places.
 */
import { defineModule } from '@/framework/declaration/defineModule'
import { recordLink } from '@/framework/renderers/recordLinks'
import { hrPolicyClass, workplacePolicyClass } from './workplacePolicy'

/**
 * Adds the kind to the shared interface by declaration merging. The same key is used under
 * `renderers` below, so both must be renamed together.
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    WORKPLACE_POLICY: true
  }
}

export default defineModule({
  definition: {
    moduleName: 'workplace-policy',
    primaryEntity: {
      class: workplacePolicyClass,
      sref: 'workplace-policies',
      listState: 'workplace-policies',
    },
    ui: {
      icon: 'fa-child',
      typeInfo: { href: 'workplace-policy', clazz: 'text-primary', name: 'WORKPLACE_POLICY.MULTIPLE_NAME' },
      list: { dateIntervalEnabled: true, hideUserFilter: true, hideCompanyFilter: true, hideReport: true },
      menu: {
        list: [
          {
            id: 'menu-general-policies',
            label: 'MENU.GENERAL.POLICIES',
            parent: 'menu-general-employee-employee',
            after: 'menu-general-employee-new',
          },
          {
            id: 'menu-general-policies-sustainability',
            label: 'MENU.GENERAL.POLICIES',
            parent: 'sustainability-menu',
          },
        ],
      },
      statDefs: [
        {
          name: 'WORKPLACE_POLICY.NAME',
          context: 'DASHBOARD',
          countPath: { address: 'POLICY/AUTHORIZED', addRelatedUser: true, includeDurationScope: false },
          beforeStat: 'OCCUPATIONAL_DISEASE.NAME',
          class: 'orange',
          permissions: [{ name: 'WORKPLACE_POLICY_STAT_COUNT_TENANT', condition: true }],
        },
      ],
    },
  },
  pages: {
    list: () => import('./WorkplacePolicyList.vue'),
    record: () => import('./WorkplacePolicyPage.vue'),
    // A new record gets the class of the HR policy, not the general class that the module is
    // registered for. Each call makes a new object, so two drafts don't share one.
    newRecord: () => ({ _class: hrPolicyClass, type: undefined }),
    states: {
      new: {
        data: {
          pageHeader: {
            title: 'WORKPLACE_POLICY.NAME',
            titleSmall: 'WORKPLACE_POLICY.CREATE_NEW',
            isOnPage: true,
          },
        },
      },
    },
  },
  renderers: { WORKPLACE_POLICY: recordLink({ maxLength: 500 }) },
})
