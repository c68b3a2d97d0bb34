/*
 * Declares how permit statuses are labelled and registers the permits section, whose component is
 * loaded on demand.
 */
import { defineModule, section } from '@/framework/declaration/defineModule'

const statuses = ['APPROVED', 'DENIED']
const ofStatus = (prefix: string, others: string) => ({
  // A value outside the list gets the key for empty ones: 'X' gives 'REPORT.STATE.UNKNOWN', not
  // 'ACTIVITY_PERMISSION.REPORT.X'.
  keyOf: (status: string) => (statuses.includes(status) ? `${prefix}.${status}` : others),
  empty: others,
})

export default defineModule({
  labels: {
    activityPermissionApprovalStatus: ofStatus(
      'ACTIVITY_PERMISSION.LIST',
      'ACTIVITY_PERMISSION.LIST.UNKNOWN',
    ),
    approvalStatus: ofStatus('ACTIVITY_PERMISSION.REPORT', 'REPORT.STATE.UNKNOWN'),
  },
  sections: [
    section('health.permits', () => import('./PermitsSection.vue'), {
      module: 'HEALTH_PERMIT',
      permission: 'ACTIVITY_PERMISSION_LIST',
    }),
  ],
})
