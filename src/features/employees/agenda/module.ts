import { defineModule, section } from '@/framework/declaration/defineModule'

export default defineModule({
  labels: { appointmentType: { prefix: 'APPOINTMENT.TYPES' } },
  sections: [
    section('frame.header', () => import('./AgendaWithFloatingButton.vue'), {
      permission: 'UI_VIEW_CALENDAR',
    }),
  ],
  contributions: { taskSteps: { COMPAGENDA: () => import('./VisitAgendaStep.vue') } },
})
