/*
 * Declares to the framework the screens, the menu entries and the link renderer of the
 * requirements that name the work needing a permit. One title key labels the page type and both
 * menu entries, which stand next to the permits under healthcare and under employee. The pages are
 * loaded by dynamic import when their functions are called.
 */
import { companyService } from '@/core/companies/companyService'
import { defineModule } from '@/framework/declaration/defineModule'
import { recordLink } from '@/framework/renderers/recordLinks'
import { type ActivityPermissionRequirementSpec, permitRequirementClass } from './permitRequirement'

/**
 * Declaration merging adds the kind to the framework's own interface; the key under `renderers`
 * below has to be spelled the same.
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    ACTIVITYPERMISSION_REQUIREMENT: true
  }
}

const title = 'ACTIVITY_PERMISSION_SPEC.TITLE'
const permits = 'activity_permission-multiple_name'

export default defineModule({
  definition: {
    moduleName: 'activity-permission-requirement-spec',
    stateNamingConvention: 'rest-path',
    primaryEntity: { class: permitRequirementClass },
    ui: {
      icon: 'fa-hand-paper',
      translationBaseKey: 'ACTIVITY_PERMISSION_SPEC',
      typeInfo: { clazz: 'text-primary', name: title },
      list: { dateIntervalEnabled: true, hideReport: true, hideUserFilter: true },
      menu: {
        list: [
          {
            label: title,
            id: 'activity_permission_spec-title-healthcare',
            parent: `menu-healthcare-healthcare/${permits}-healthcare`,
            after: `${permits}-healthpermit`,
          },
          {
            label: title,
            id: 'activity_permission_spec-title-employee',
            parent: `menu-general-employee-employee/${permits}-employee`,
            after: `${permits}-employee-healthpermit`,
          },
        ],
        shouldAddNewAsHiddenMenu: true,
      },
    },
  },
  pages: {
    list: () => import('./PermitRequirementList.vue'),
    record: () => import('./PermitRequirementPage.vue'),
    // The function builds a new list on each call, so two new requirements don't share one array.
    newRecord: () => ({ requiredPermissionCodes: [] }),
    states: {
      edit: {
        resolve: {
          // `record` is a promise here, so the owner is known only after it resolves; the query is
          // then narrowed to that one owner.
          companies: async ({ record }) =>
            companyService.getAuthorizedCompaniesByQuery(
              { ownerIds: [(await record).ownerId] },
              { onlyNameAndId: true },
            ),
        },
      },
    },
  },
  renderers: {
    ACTIVITYPERMISSION_REQUIREMENT: recordLink<ActivityPermissionRequirementSpec>({
      // With `||` an empty name gives way to the description too, which `??` would not do.
      name: ({ name, description }) => name || description,
      onlyNamed: true,
    }),
  },
})
