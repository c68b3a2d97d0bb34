import { defineAsyncComponent } from 'vue'

export type { RoutineMedication } from './healthSummary/healthSummary'
export type { EmployeeOwnedJobRisks } from './jobRisks/jobRisks'
export {
  type OccupationalDisease,
  occupationalDiseaseDiagnosis,
} from './occupationalDisease/occupationalDisease'

/** An employee's health at a glance, beside a form. */
export const EmployeeHealthSummaryPanel = defineAsyncComponent(
  () => import('./healthSummary/EmployeeHealthSummaryPanel.vue'),
)

/** The fields of an employee's exposure at work, or of the equipment alone. */
export const EmployeeOwnedRisks = defineAsyncComponent(() => import('./jobRisks/EmployeeOwnedRisks.vue'))
