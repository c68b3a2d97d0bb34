/*
 * Declares the page of a company's processes and a state below it for a single process, with the
 * breadcrumbs of both.
 */
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule } from '@/framework/declaration/defineModule'
import type { SettledValues } from '@/framework/router/stateDef'

const addTrail = ({ company }: SettledValues) =>
  breadcrumbService.reset().addCompanyList(company, 'TASK.PROCESS.TRAIL', 'company.processes')

export default defineModule({
  states: [
    {
      name: 'company.processes',
      url: '/process',
      component: () => import('./CompanyProcesses.vue'),
      data: { pageHeader: { title: 'TASK.PROCESS.MULTIPLE_NAME' } },
      onEnter: addTrail,
    },
    {
      name: 'company.processes.select',
      url: '/:processInstanceId',
      // Starts the trail anew before adding to it, so that going from one process to another
      // doesn't pile up items.
      onEnter: (values) => addTrail(values).addCustomItem('TASK.PROCESS.SCOPES'),
    },
  ],
})
