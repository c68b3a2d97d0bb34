/*
 * Shows jobs in several places: a page with the jobs of one user, a section on the page of a
 * company, and lists on the pages of departments and zones. The last two share one component and
 * one condition, and differ in the module they need and the kind of record they stand on.
 */
import { page } from '@/core/page'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule, everybody, section } from '@/framework/declaration/defineModule'
import type { RecordPlaceProps } from '@/framework/records/page/recordPlaces'

const partJobs = () => import('./PartJobs.vue')
/**
 * Takes the address first and gives the condition for `when`. The section is left out in dialogs
 * or other places, while the record is not merely viewed, and for archived records.
 */
const isPageOf =
  (address: string) =>
  ({ screen, record }: RecordPlaceProps) =>
    screen.address === address && screen.place === 'page' && screen.isViewed && !record.archived

export default defineModule({
  states: [
    {
      name: 'jobs-user',
      parent: 'root',
      url: '/jobs-user/:searchUserId',
      component: () => import('./UserJobList.vue'),
      resolve: { searchUserId: ({ params }) => params.searchUserId ?? page.user?._id },
      data: { pageHeader: { title: 'JOB_ASSIGNMENT.MULTIPLE_NAME', titleSmall: 'JOB_ASSIGNMENT.OF_USER' } },
      onEnter: ({ params }) =>
        breadcrumbService
          .addRootItem('BREADCRUMB.ALLUSERS', 'users')
          .addCustomItem('BREADCRUMB.USER', 'user.main', { userId: params.searchUserId })
          .addCustomItem('COMPANY.JOBS', 'jobs-user'),
    },
  ],
  sections: [
    section('company.sections', () => import('./CompanyJobs.vue'), { order: 20, permission: 'UI_SHOW_JOBS' }),
    section('record.lists', partJobs, {
      module: 'DEPARTMENT_JOB',
      permission: everybody,
      when: isPageOf('department'),
    }),
    section('record.lists', partJobs, { module: 'ZONE_JOB', permission: everybody, when: isPageOf('zone') }),
  ],
  labels: {
    jobAssignmentScopeType: { prefix: 'JOB_ASSIGNMENT.SCOPE' },
    contractState: { prefix: 'TASK.STATE' },
  },
})
