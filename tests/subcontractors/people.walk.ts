/*
 * Fills the ids of the employee page from the first stored employee, and has the redirecting route
 * end there.
 */
import { defineWalkHints } from '../walk/hints.ts'

export default defineWalkHints({
  'subcontractor.employee': {
    async params({ first }) {
      const worker = await first<{ _id: string; subcontractorRef: { _id: string } }>('subcontractor-employee')
      return { employeeId: worker?._id, subcontractorId: worker?.subcontractorRef._id }
    },
  },
  'subcontractor-employee-for-redirection': { leadsTo: 'subcontractor.employee' },
})
