/*
 * Contributes the choosers of employees and machines to a subcontractor's job, both loaded on
 * demand from one import.
 */
import { defineModule, lazy } from '@/framework/declaration/defineModule'

const choosers = () => import('./chooseForJob')

export default defineModule({
  contributions: {
    subcontractorJobChoosers: {
      employees: lazy(choosers, 'chooseEmployees'),
      machineries: lazy(choosers, 'chooseMachineries'),
    },
  },
})
