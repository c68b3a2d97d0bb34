import { defineWalkHints } from '../walk/hints.ts'

export default defineWalkHints({
  'company.riskGroup': { params: { riskGroupId: null } },
  'velshare-employee-detail': { accounts: ['employee'] },
})
