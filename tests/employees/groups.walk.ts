/*
 * Gives one walk hint, whose companies parameter is a JSON array with one id.
 */
import { companyId } from '../../demo-server/seed/companies.ts'
import { defineWalkHints } from '../walk/hints.ts'

export default defineWalkHints({
  'managing-entity.new-custom-employee-group': {
    params: { companies: JSON.stringify([companyId('shipyard')]) },
  },
})
