/*
 * Registers the page of a company's appointments, whose address carries five preset values one
 * after another. The names of the type and the employee travel there beside their ids, and one
 * shared dynamic import supplies both resolved values.
 */
import type { EntityReference } from '@/core/records/types'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule, lazy } from '@/framework/declaration/defineModule'

const resolves = () => import('./appointment')
/**
 * Feeds both the url and the defaults, so the order here is the order of the address:
 * /appointment/:examTypeId/:examTypeName and so on. Each name gets null as its default.
 */
const preset = ['examTypeId', 'examTypeName', 'companyName', 'employeeId', 'employeeName']

declare module '@/framework/router/stateDef' {
  interface StateValues {
    /** The physician for whom the page of a company's appointments opens. */
    selectedAssignee: EntityReference | undefined
  }
}

export default defineModule({
  states: [
    {
      name: 'company.appointment',
      url: `/appointment/${preset.map((name) => `:${name}`).join('/')}`,
      params: Object.fromEntries(preset.map((name) => [name, null])),
      component: () => import('./AppointmentPage.vue'),
      resolve: {
        selectedAssignee: lazy(resolves, 'selectedAssignee'),
        appointmentTypes: lazy(resolves, 'appointmentTypes'),
      },
      data: {
        pageHeader: {
          title: 'PAGE_HEADER.APPOINTMENTS.TITLE',
          titleSmall: 'PAGE_HEADER.APPOINTMENTS.DETAIL',
        },
      },
      onEnter: ({ company }) =>
        breadcrumbService.addCompanyList(company, 'BREADCRUMB.APPOINTMENTS', 'company.appointment'),
    },
  ],
})
