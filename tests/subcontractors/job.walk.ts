/*
 * Supplies the walk with the ids for the job page's address, taken from the first stored job, and
 * names the page the second entry leads to.
 */
import type { SubcontractorJob } from '../../src/features/subcontractors/job/subcontractorJob.ts'
import { defineWalkHints } from '../walk/hints.ts'

export default defineWalkHints({
  'subcontractor.job': {
    params: async ({ first }) => {
      const job = await first<SubcontractorJob & { _id: string }>('subcontractor-job')
      return { subcontractorId: job?.subcontractorRef?._id, subcontractorJobId: job?._id }
    },
  },
  'subcontractor-job': { leadsTo: 'subcontractor.job' },
})
