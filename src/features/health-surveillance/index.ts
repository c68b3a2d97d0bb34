import { lazyPart } from '@/core/lazyPart'

export { readRoutineMedications, type RoutineMedication } from './healthSummary/healthSummary'
export {
  type OccupationalDisease,
  occupationalDiseaseDiagnosis,
} from './occupationalDisease/occupationalDisease'

/** An employee's health at a glance, beside a form. */
export const EmployeeHealthSummaryPanel = lazyPart(
  () => import('./healthSummary/EmployeeHealthSummaryPanel.vue'),
)
