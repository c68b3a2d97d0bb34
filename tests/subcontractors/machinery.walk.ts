/*
 * Supplies the walk with the ids for a machine's page, taken from the first stored machine, and
 * declares that the redirecting route ends there.
 */
import type { SubcontractorMachinery } from '../../src/features/subcontractors/machinery/subcontractorMachinery.ts'
import { defineWalkHints } from '../walk/hints.ts'

export default defineWalkHints({
  'subcontractor.machinery': {
    params: async ({ first }) => {
      const machine = await first<SubcontractorMachinery>('subcontractor-machinery')
      return { subcontractorId: machine?.subcontractorRef?._id, machineryId: machine?._id }
    },
  },
  'subcontractor-machinery-for-redirection': { leadsTo: 'subcontractor.machinery' },
})
