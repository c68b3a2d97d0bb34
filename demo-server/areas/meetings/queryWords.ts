/*
 * Registers employeeIds and subcontractorIds as query words for incentive.
 */
import { defineArea } from '../../areas.ts'

export default defineArea({
  queryWords: {
    incentive: ['employeeIds', 'subcontractorIds'],
  },
})
