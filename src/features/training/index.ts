import { lazyPart } from '@/core/lazyPart'

/** Chooses whom a requirement such as a training, a certificate or a course is for. */
export const EmployeeRequirementStrategySelect = lazyPart(
  () => import('./trainingSpec/EmployeeRequirementStrategySelect.vue'),
)
