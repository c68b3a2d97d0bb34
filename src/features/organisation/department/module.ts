/*
 * Declares departments to the framework: their pages, menu items, a link renderer, a field for
 * choosing one, and the approval page with its guards. On the way to `department` the first guard
 * searches for an unaccepted assignment and redirects to `department-approve` if there is one.
 * There `resolve` searches again, and the second guard leads back when nothing is found. The two
 * must share one search, or their redirects could chase each other.
 */
import { entityService } from '@/core/records/entityService'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule, lazy } from '@/framework/declaration/defineModule'
import type { Entry } from '@/framework/fields/picker/entries'
import { showReferences } from '@/framework/fields/showReferences'
import { recordLink } from '@/framework/renderers/recordLinks'
import type { RelatedRecord } from '@/framework/states/recordValues'
import { mustApproveAssignments } from '../company/approvalRule'
import type { Place } from '../place'
import { departmentClass } from './department'

declare module '@/framework/fields/fieldKinds' {
  interface FieldKinds {
    department: FieldType<
      Entry,
      { company?: Place; companyRef?: Place; entity?: object; doNotRedirect?: boolean }
    >
  }
}

declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    DEPARTMENT: true
  }
}

/**
 * `lazy` puts off the import of approval.ts until the search is needed. The wrapper is called like
 * the function itself, by the first guard and as a resolver of the approval state.
 */
const findAssignment = lazy(() => import('./approval'), 'findAssignment')

export default defineModule({
  definition: {
    moduleName: 'department',
    primaryEntity: { class: departmentClass, stateParent: 'company' },
    ui: {
      icon: 'fa-users',
      translations: { new: 'DEPARTMENT.ACTIONS.NEW' },
      overrides: { isCompanyRelated: true, isSingleCompanyRelated: true },
      list: {
        dateIntervalEnabled: false,
        hideReport: true,
        hideUserFilter: true,
        showArchivementFilter: false,
      },
      menu: {
        list: { parent: 'company-management', after: 'company-multiple', icon: 'fa-industry' },
        new: { icon: 'fa-industry' },
        shouldAddNewAsHiddenMenu: true,
      },
    },
  },
  pages: {
    list: () => import('./DepartmentList.vue'),
    record: () => import('./DepartmentPage.vue'),
  },
  states: [
    {
      name: 'department-approve',
      parent: 'root',
      url: '/department/:departmentId/approve',
      component: () => import('./DepartmentApproval.vue'),
      resolve: {
        // The keys matter: `onEnter` reads `record`, and the second guard reads
        // `jobAndAssignment`.
        record: ({ params }) => entityService.queryById<RelatedRecord>('department', params.departmentId),
        jobAndAssignment: findAssignment,
      },
      data: { pageHeader: { title: 'DEPARTMENT.NAME', titleSmall: 'DEPARTMENT.DESCRIPTION' } },
      // The trail is built from the outside in: the companies, the department's company, then the
      // department.
      onEnter: ({ record }) =>
        breadcrumbService
          .addCompanies()
          .addCompany(record.companyRef)
          .addEntityName(record, 'department', { departmentId: record._id }),
    },
  ],
  // Professionals accept their assignment to a department before they see it.
  guards: [
    {
      entering: 'department',
      async afterResolve({ params }) {
        // The order saves work: without the duty to approve, neither the search nor the import of
        // its code is started. Undefined lets the navigation go on.
        if (!mustApproveAssignments() || !(await findAssignment({ params }))) return undefined
        return { state: 'department-approve', params: { departmentId: params.departmentId } }
      },
    },
    {
      entering: 'department-approve',
      // Someone who opens the approval address with nothing left to accept thus lands on the
      // department.
      afterResolve: ({ jobAndAssignment, params: { departmentId } }) =>
        jobAndAssignment ? undefined : { state: 'department', params: { departmentId } },
    },
  ],
  renderers: { DEPARTMENT: recordLink() },
  fieldKinds: {
    department: {
      input: () => import('./DepartmentSelect.vue'),
      show: showReferences,
      // The input gets one `company`, whichever of the two names the field was declared with.
      // `company` wins if both are given; null or undefined falls through to `companyRef`.
      props: ({ company, companyRef, entity }) => ({ company: company ?? companyRef, entity }),
    },
  },
})
