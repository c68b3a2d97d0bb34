/*
 * Feeds lists of cost entries to auditRiskOf and compares the whole result.
 */
import { expect, it } from 'vitest'
import { auditRiskOf } from './auditRisk'

const monthly = (amount: number) => ({ recurral: 'MONTHLY', amount })
const yearly = (amount: number) => ({ recurral: 'YEARLY', amount })
const once = (amount: number) => ({ recurral: 'SINGLEPAYMENT', amount })

// In the fourth row the later entry of each kind wins: 10 a month and 2 once, so a year costs 2 +
// 12 * 10 = 122.
it.each([
  [[yearly(1000), monthly(50)], { monthly: 50, oneOff: 1000, yearly: 1600 }],
  [[once(700)], { monthly: 0, oneOff: 700, yearly: 700 }],
  [[monthly(50)], { monthly: 50, oneOff: 0, yearly: 600 }],
  [[monthly(9), once(1), monthly(10), yearly(2)], { monthly: 10, oneOff: 2, yearly: 122 }],
  [undefined, { monthly: 0, oneOff: 0, yearly: 0 }],
])('%j may cost %j', (totalCompanyMonetaryRisks, expected) => {
  expect(auditRiskOf({ totalCompanyMonetaryRisks })).toEqual(expected)
})
