/*
 * Tells the page walk how to fill the addresses of the plan pages: null for parameters left empty,
 * ids from the first stored check, and both ids undefined if there is none.
 */
import type { Reference } from '../../demo-server/context.ts'
import { defineWalkHints } from '../walk/hints.ts'

export default defineWalkHints({
  'company.monitoringplan': { params: { jobId: null, year: null } },
  'company.activityplan': { params: { jobId: null } },
  'company.monitorable': {
    async params({ first }) {
      const check = await first<{ _id: string; companyRef: Reference }>('monitorable')
      return { monitorableId: check?._id, companyId: check?.companyRef._id }
    },
  },
  monitorable: { leadsTo: 'company.monitorable' },
})
