/*
 * Declares the state that shows the activity plan of one job of a company. Its resolves build on
 * each other: the company's related jobs are read, one of them is chosen, and the report is read
 * for that company and job. On entry the resolved company and job give the breadcrumb its label.
 */
import { jobService } from '@/core/companies/jobService'
import { knownUser } from '@/core/page'
import { NoRecord, otherwise } from '@/core/records/requests'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule } from '@/framework/declaration/defineModule'
import { jobOfPlan } from '@/framework/planning/planChoice'
import { t } from '@/ui/translate'
import { readReport } from './activityReport'

export default defineModule({
  states: [
    {
      name: 'company.activityplan',
      url: '/activityplan/:jobId',
      component: () => import('./ActivityPlan.vue'),
      resolve: {
        relatedJobs: async ({ company }) =>
          jobService.query({ jobOwningEntityIds: [(await company)._id!] }).catch(otherwise([])),
        async selectedJob({ relatedJobs, params: { jobId } }) {
          const jobs = await relatedJobs
          const job = jobOfPlan(jobs, { jobId, userId: (await knownUser())._id })
          // A company without jobs is no error, so the page opens without one. Only when there are
          // jobs and none is chosen does the state fail.
          if (jobs.length && !job) throw new NoRecord()
          return job
        },
        async activityReport({ company, selectedJob }) {
          const [{ _id }, job] = await Promise.all([company, selectedJob])
          // Without a job nothing is requested, and the empty object counts as a report without
          // groups.
          return job ? readReport(_id, job._id) : {}
        },
      },
      data: {
        pageHeader: {
          title: 'PAGE_HEADER.ACTIVITY_PLAN.TITLE',
          titleSmall: 'PAGE_HEADER.ACTIVITY_PLAN.DESCRIPTION',
        },
      },
      onEnter({ company, selectedJob }) {
        // The job's own name comes before that of its contract; with neither, nothing follows the
        // colon.
        const label = `${t('BREADCRUMB.ACTIVITY_PLAN')} : ${selectedJob?.name ?? selectedJob?.jobContract?.name ?? ''}`
        breadcrumbService.addCompanyList(company, label, 'company.activityplan')
      },
    },
  ],
})
