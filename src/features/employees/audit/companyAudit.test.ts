/*
 * Checks which view auditViewOf picks from a company's jobs and its recorded risks.
 */
import { expect, test } from 'vitest'
import { auditViewOf } from './companyAudit'

const once = (amount: number) => ({ recurral: 'SINGLEPAYMENT', amount })
const monthly = { recurral: 'MONTHLY', amount: 250 }

// An empty job list wins even over a risk of 1000, and a single payment of 0 beside 250 a month
// still counts as findings.
test.each([
  ['no jobs', [], [once(1000)]],
  ['findings', [{ _id: 'job' }], [once(1000), monthly]],
  ['findings', [{ _id: 'job' }], [once(0), monthly]],
  ['no risk', [{ _id: 'job' }], [once(0)]],
  ['not audited', [{ _id: 'job' }], []],
  ['not audited', [{ _id: 'job' }], undefined],
])('shows %s', (view, jobs, totalCompanyMonetaryRisks) => {
  expect(auditViewOf({ jobs }, { totalCompanyMonetaryRisks })).toBe(view)
  expect(auditViewOf({ jobs: undefined })).toBe('not audited')
})
