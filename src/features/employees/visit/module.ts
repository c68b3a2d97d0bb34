/*
 * Declares three states: the capacity page, the agenda of all companies and the agenda of one
 * company. Both agendas load the same component and differ in parent, header and breadcrumb.
 */
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule } from '@/framework/declaration/defineModule'

/**
 * Shared by `visits` and `company.list.visit`, so a change to the agenda affects both.
 */
const agenda = () => import('./VisitsAgenda.vue')

export default defineModule({
  states: [
    {
      name: 'visit',
      parent: 'root',
      url: '/visit',
      component: () => import('./VisitCapacity.vue'),
      data: { pageHeader: { title: 'VISIT.CAPACITY_AND_VISITS' } },
      onEnter: () => breadcrumbService.addRootItem('BREADCRUMB.VISIT', 'visit'),
    },
    {
      name: 'visits',
      parent: 'list',
      url: '/visit',
      component: agenda,
      data: {
        pageHeader: { title: 'VISIT.CAPACITY_IN_HOURS', titleSmall: 'VISIT.ALL_COMPANIES' },
        dateIntervalEnabled: true,
      },
      onEnter: () => breadcrumbService.addRootItem('BREADCRUMB.VISITS', 'visits'),
    },
    {
      name: 'company.list.visit',
      url: '/visit',
      component: agenda,
      data: {
        pageHeader: { title: 'PAGE_HEADER.VISITS.TITLE', titleSmall: 'PAGE_HEADER.VISITS.DESCRIPTION' },
        dateIntervalEnabled: true,
      },
      // Unlike the root items above, this breadcrumb needs the company, taken from the values
      // handed to `onEnter`.
      onEnter: ({ company }) =>
        breadcrumbService.addCompanyList(company, 'BREADCRUMB.VISITS', 'company.list.visit'),
    },
  ],
})
