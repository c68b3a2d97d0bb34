/*
 * Declares the page for employee criticality specs, with its route, the data it needs and its
 * header, and maps criticality types to text keys.
 */
import { companyService } from '@/core/companies/companyService'
import { entityService } from '@/core/records/entityService'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule } from '@/framework/declaration/defineModule'
import { get } from '@/core/records/requests'

/**
 * Serves as both the route's name and the target of its breadcrumb, so the two can't drift apart.
 */
const state = 'managing-entity.employee-criticality-specs'
const known = ['CRITICAL', 'IMPORTANT', 'REGULAR']

export default defineModule({
  states: [
    {
      name: state,
      url: '/employee-criticality-specs',
      // The dynamic import keeps the page's component out of this module's own load.
      component: () => import('./EmployeeCriticalitySpecs.vue'),
      resolve: {
        criticalityTypes: () =>
          get('reference/enum/com.halvestor.tulan.model.employee.EmployeeCriticalityType'),
        employeeCriticalities: () => entityService.queryList('employee-criticality-spec', {}),
        companies: () => companyService.getAuthorizedCompanies({ onlyNameAndId: true }),
      },
      data: {
        pageHeader: {
          title: 'PAGE_HEADER.EMPLOYEE_CRITICALITY_SPECS.TITLE',
          titleSmall: 'PAGE_HEADER.EMPLOYEE_CRITICALITY_SPECS.DESCRIPTION',
        },
        dateIntervalEnabled: true,
      },
      onEnter: () => breadcrumbService.addRootItem('BREADCRUMB.EMPLOYEE_CRITICALITY_SPECS', state),
    },
  ],
  labels: {
    // The server may have further types.
    employeeCriticalityType: {
      // `CRITICAL` gives `EMPLOYEE_CRITICALITY.TYPES.CRITICAL`; a type outside `known` gives
      // undefined instead of a key that may have no text. A new type needs an entry in `known`.
      keyOf: (type) => (known.includes(type) ? `EMPLOYEE_CRITICALITY.TYPES.${type}` : undefined),
    },
  },
})
