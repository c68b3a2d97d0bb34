/*
 * Declares the monitoring plan of a company and the page of a single check, with their menu items,
 * labels and renderers. The plan's data comes in a chain: the company gives its jobs, the jobs and
 * the address give the selected job, and that job and the year give the report. A link that
 * carries only a check's id goes through the alias state, which reads the record to find its
 * company.
 */
import { companyPage } from '@/catalog/menu/targets'
import { jobService } from '@/core/companies/jobService'
import { knownUser } from '@/core/page'
import { entityService } from '@/core/records/entityService'
import { get } from '@/core/records/requests'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule, everybody, section } from '@/framework/declaration/defineModule'
import type { CustomMenuEntry } from '@/framework/modules/definition'
import { jobOfPlan, thisYear } from '@/framework/planning/planChoice'
import { emptyCell } from '@/framework/renderers/markup'
import type { RendererKind } from '@/framework/renderers/rendererKind'
import { aliasState } from '@/framework/states/redirects'
import { type Monitorable, monitorableClass, planItemClass } from './monitorable'

declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    MONITORABLE: true
  }
}

declare module '@/framework/router/stateDef' {
  interface StateValues {
    monitorable: Monitorable
  }
}

/**
 * Joins number and name and drops whichever is missing: "M7" and "Noise" give "M7 - Noise", and
 * "Noise" alone stays without a dash. With neither, the joined text is empty and the cell falls
 * back to emptyCell.
 */
const nameWithNumber: RendererKind<string | undefined, Monitorable> = (value, type, { uniqueName }) =>
  [uniqueName, value].filter(Boolean).join(' - ') || emptyCell(type)

const typeInfo = {
  href: 'monitorable',
  icon: 'fa-repeat',
  clazz: 'text-primary',
  name: 'SEARCH.GROUP.MONITORABLE',
  tellApart: ['uniqueName', 'companyRef'],
}

/**
 * The order of the keys matters: whatever companyPage returns may replace label and module, while
 * the keys after the spread win over it. The second menu item below copies this entry, id
 * included, and changes only icon and parent.
 */
const menuEntry: CustomMenuEntry = {
  label: 'MONITORING_PLAN.COMPANY',
  module: 'TASKMANAGEMENT',
  ...companyPage('company.monitoringplan'),
  id: 'sidebaritem_monitoringplan',
  icon: 'fa-calendar-check',
  class: 'title',
  parent: 'MENU.GENERAL.AGENDA.AGENDA',
  after: 'MENU.GENERAL.AGENDA.TRAINING_PLAN_COMPANY',
}

/**
 * A kind without an entry gives undefined, which is why the record is Partial.
 */
const kinds: Partial<Record<string, string>> = {
  COMMITEE: 'ENTITY_STEMMING_ALIAS.Meeting',
  FIELDINSPECTION: 'ENTITY_STEMMING_ALIAS.NonConformitySet',
  MEASUREMENT: 'ENTITY_STEMMING_ALIAS.Measurement',
  MAINTENANCE: 'ENTITY_STEMMING_ALIAS.Maintenance',
}

const readCheck = (id: string | undefined) => entityService.queryById<Monitorable>('monitorable', id)

export default defineModule({
  states: [
    {
      name: 'company.monitoringplan',
      url: '/monitoringplan/:jobId/:year/',
      component: () => import('./MonitoringPlan.vue'),
      resolve: {
        year: ({ params }) => params.year ?? thisYear(),
        // The company arrives as a promise and has to be awaited before its id can be read.
        relatedJobs: async ({ company }) => jobService.query({ jobOwningEntityIds: [(await company)._id!] }),
        // Tries the job from the address first. If that gives nothing, the second call leaves out
        // jobId and lets jobOfPlan choose by the user alone; the result may still be missing,
        // which monitoringPlan has to handle.
        async selectedJob({ relatedJobs, params: { jobId } }) {
          const jobs = await relatedJobs
          const userId = (await knownUser())._id
          // A job that has gone leaves the plan of another one.
          return jobOfPlan(jobs, { jobId, userId }) ?? jobOfPlan(jobs, { userId })
        },
        // Waits for company and job together. Without a job there is nothing to ask for, so the
        // plan is an empty list and no request is sent. The year falls back just as in the year
        // resolve above; the two must stay alike, or the page would name one year and show the
        // report of another.
        async monitoringPlan({ company, selectedJob, params }) {
          const [{ _id }, job] = await Promise.all([company, selectedJob])
          if (!job) return []
          return get(['monitorable/monitoring-report/company', _id, job._id, params.year ?? thisYear()])
        },
      },
      data: {
        pageHeader: { title: 'MONITORING_PLAN.GENERAL_NAME', titleSmall: 'MONITORING_PLAN.DESCRIPTION' },
      },
      onEnter: ({ company }) =>
        breadcrumbService.addCompanyList(company, 'MONITORING_PLAN.NAME', 'company.monitoringplan'),
    },
    {
      name: 'company.monitorable',
      url: '/monitorable/:monitorableId',
      component: () => import('./MonitorablePage.vue'),
      resolve: { monitorable: ({ params }) => readCheck(params.monitorableId) },
      data: { pageHeader: { title: 'MONITORING_PLAN.TITLE', isOnPage: true } },
      onEnter: ({ monitorable }) =>
        breadcrumbService.addCompanyRefItem(monitorable, 'MONITORING_PLAN.NAME', 'company.monitoringplan'),
    },
    // Links know a record's type and id alone.
    aliasState({
      name: 'monitorable',
      parent: 'root',
      url: '/monitorable/:monitorableId',
      async redirectTo(transition) {
        const { monitorableId } = transition.params()
        // The company's id is part of the target state's parameters but not of the link, so the
        // check is read here first. The target state then calls readCheck again with the same id.
        const { companyRef } = await readCheck(monitorableId)
        return { state: 'company.monitorable', params: { companyId: companyRef?._id, monitorableId } }
      },
    }),
  ],
  menuItems: [
    menuEntry,
    {
      ...menuEntry,
      icon: 'fa-eye',
      parent: 'export.company.name/MENU.GENERAL.AGENDA.AGENDA',
    },
  ],
  typeInfo: [planItemClass, monitorableClass].map((type) => ({
    keys: ['MONITORABLE', type],
    info: typeInfo,
  })),
  renderers: { MONITORABLE: nameWithNumber },
  labels: { relatedConcept: { keyOf: (kind) => kinds[kind], empty: 'FORMS.UNKNOWN' } },
  sections: [section('measurement.planEntry', () => import('./PlanEntry.vue'), { permission: everybody })],
})
