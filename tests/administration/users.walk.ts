/*
 * Tells a walk over the user and authorization pages which accounts visit them and which ids fill
 * their addresses, either fixed from the seed or looked up on the way.
 */
import { sampleUserId } from '../../demo-server/seed/accounts.ts'
import { defineWalkHints } from '../walk/hints.ts'

const ofUser = { params: { userId: sampleUserId('safety') } }
const accounts = ['admin']

export default defineWalkHints({
  users: { accounts },
  'user.main': ofUser,
  'user.tasks': ofUser,
  'user-detail': ofUser,
  'event-logs': { accounts },
  'auth-delegations': { accounts },
  'managing-entity.authorization-delegation-new': { accounts },
  'authorization-delegation': {
    accounts,
    params: async ({ first }) => ({ authorizationDelegationId: (await first('auth-delegation'))?._id }),
  },
})
