/*
 * Lets the walk visit three administration pages as operator, the last with the provider's id.
 */
import { providerId } from '../../demo-server/seed/tenants.ts'
import { defineWalkHints } from '../walk/hints.ts'

const accounts = ['operator']

export default defineWalkHints({
  'admin-dashboard': { accounts },
  'new-managing-entity': { accounts },
  'managing-entity.main': { accounts, params: { managingEntityId: providerId } },
})
