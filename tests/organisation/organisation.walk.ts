/*
 * Tells the page walk which parameters and accounts the organisation pages need, with null for
 * parameters left empty. Most values are fixed; the approval page also needs a record that is made
 * on the spot.
 */
import { userRef } from '../../demo-server/seed/accounts.ts'
import { providerId } from '../../demo-server/seed/tenants.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import { defineWalkHints } from '../walk/hints.ts'

export default defineWalkHints({
  'company.resources': { params: { category: null, action: null } },
  'company.new-contract-wizard': { params: { jobOwningEntityRef: null, jobContractId: null } },
  'jobs-user': { params: { searchUserId: userRef('safety')._id } },
  'company.approve': { accounts: ['doctor'], params: { companyId: companyId('timber') } },
  'department-approve': {
    accounts: ['safety'],
    // Stores a job for a shipyard department with an assignment nobody has accepted, so that there
    // is something to approve. The fixed id gives a repeated call the same record to write.
    async params({ first, store }) {
      const department = await first('department', { companyIds: [companyId('shipyard')] })
      store.put('job', {
        ...store.all('job').find(({ ownerId }) => ownerId === providerId)!,
        _id: '5f0000000000000000000001',
        jobOwningEntity: { ...department, type: 'DEPARTMENT' },
        jobAssignments: [{ userRef: userRef('safety'), managingRole: 'SAFETY_SPECIALIST' }],
      })
      return { departmentId: department?._id }
    },
  },
})
