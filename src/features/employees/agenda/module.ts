/*
 * Declares what the agenda adds elsewhere: labels for appointment types, a header button tied to a
 * permission, and a task step loaded on demand.
 */
import { defineModule, section } from '@/framework/declaration/defineModule'
import { agendaButton } from './agendaButton'

export default defineModule({
  labels: { appointmentType: { prefix: 'APPOINTMENT.TYPES' } },
  sections: [section('frame.header', agendaButton, { permission: 'UI_VIEW_CALENDAR' })],
  contributions: { taskSteps: { COMPAGENDA: () => import('./VisitAgendaStep.vue') } },
})
