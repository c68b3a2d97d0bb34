import { expect, test } from 'vitest'
import { auditViewOf } from './companyAudit'

const once = (amount: number) => ({ recurral: 'SINGLEPAYMENT', amount })
const monthly = { recurral: 'MONTHLY', amount: 250 }

test.each([
  ['no jobs', false, [once(1000)]],
  ['findings', true, [once(1000), monthly]],
  ['no risk', true, [once(0), monthly]],
  ['not audited', true, [monthly]],
  ['not audited', true, undefined],
])('shows %s', (view, hasJobs, totalCompanyMonetaryRisks) => {
  expect(auditViewOf({ hasJobs: () => hasJobs }, { totalCompanyMonetaryRisks })).toBe(view)
  expect(auditViewOf({ hasJobs: () => true })).toBe('not audited')
})
