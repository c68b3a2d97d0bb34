import { defineAsyncComponent } from 'vue'

/** Chooses whom a requirement such as a training, a certificate or a course is for. */
export const EmployeeRequirementStrategySelect = defineAsyncComponent(
  () => import('./trainingSpec/EmployeeRequirementStrategySelect.vue'),
)
