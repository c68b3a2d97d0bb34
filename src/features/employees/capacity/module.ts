/*
 * Declares the capacity plan, whose period stands in the address, and the capacity report. Both
 * share the header, the breadcrumb and one dynamic import of the functions that read their data.
 */
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule, lazy } from '@/framework/declaration/defineModule'

const reads = () => import('./capacityPlan')
const data = { pageHeader: { title: 'CAPACITY.TITLE', titleSmall: 'CAPACITY.DESCRIPTION' } }
/**
 * The report uses this as well, so its breadcrumb names the state of the plan too.
 */
const onEnter = () => breadcrumbService.addRootItem('BREADCRUMB.CAPACITY_PLAN', 'capacity-plan')

/**
 * Both ends of the period may be null, and periodOf then fills each with its default.
 */
export default defineModule({
  states: [
    {
      name: 'capacity-plan',
      parent: 'root',
      url: '/capacity-plan/:beginDate/:endDate',
      params: { beginDate: { value: null, squash: true }, endDate: { value: null, squash: true } },
      component: () => import('./CapacityPlanPage.vue'),
      resolve: { capacityPlan: lazy(reads, 'readCapacityPlan') },
      data,
      onEnter,
    },
    {
      name: 'capacity-report',
      parent: 'list',
      url: '/capacity-report',
      component: () => import('./CapacityReport.vue'),
      resolve: { capacityReport: lazy(reads, 'readCapacityReport') },
      data,
      onEnter,
    },
  ],
})
