/*
 * Seeds a record of possible fines for each Turkish-language site and answers how the points of a
 * company's audit came out. addAudit turns the site's daily summaries into items with an amount,
 * adds one for health support and sums them by how often they are to be paid. The route reads
 * those items back and counts them by result.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import type { StoredRecord } from '../../records/store.ts'
import { hazardOf } from '../../seed/employees.ts'
import type { Samples, Site } from '../../seed/samples.ts'

interface Finding {
  name: string
  result: 'RISKY' | 'SUCCESS' | 'INDETERMINATE'
  monetaryAmount: { amount: number; recurral: 'SINGLEPAYMENT' | 'MONTHLY' }
}

/** Fines that an inspector could impose, by what the summaries found. */
const fines = [
  ['EXAMINATION', 3300],
  ['TRAINING_SPEC', 2500],
  ['EMERGENCY_PLAN', 5900],
  ['RISK_ASSESSMENT', 15_300],
] as const

/**
 * The texts are translation keys: TRAINING_SPEC with the result RISKY gives
 * AUDIT.ITEMS.TRAINING_SPEC, AUDIT.LAW.TRAINING_SPEC and AUDIT.RESULT.RISKY.
 */
const explained = (subject: string, finding: Omit<Finding, 'name'>) => ({
  name: `AUDIT.ITEMS.${subject}`,
  definition: `AUDIT.LAW.${subject}`,
  resultDescription: `AUDIT.RESULT.${finding.result}`,
  ...finding,
})

/** To be paid for every month in which nobody is appointed. */
function healthSupport(site: Site): Omit<Finding, 'name'> {
  // A HIGH hazard site with 20 employees is RISKY at 20 * 45 = 900 a month. Elsewhere the amount
  // is 0, and the result is INDETERMINATE from 51 employees on and SUCCESS up to 50.
  const isNeeded = hazardOf(site.company) === 'HIGH'
  const isUnknown = !isNeeded && site.employees.length > 50
  const amount = isNeeded ? site.employees.length * 45 : 0
  const result = isNeeded ? 'RISKY' : isUnknown ? 'INDETERMINATE' : 'SUCCESS'
  return { result, monetaryAmount: { amount, recurral: 'MONTHLY' } }
}

function addAudit(samples: Samples, site: Site): void {
  if (site.language !== 'tr') return
  // An audit that found nothing comes without amounts.
  if (site.company.key === 'software')
    return void samples.of('audit', site, { name: site.company.name, creationDate: Date.now() })
  const factor = { HIGH: 2, NORMAL: 1.5, LOW: 1 }[hazardOf(site.company)]
  const summaries = samples.ofSite('summary', site).filter(({ summaryType }) => summaryType === 'DAILY')
  const auditItems = fines.map(([group, fine]) => {
    const found = summaries.find(
      ({ summaryGroupRef }) => (summaryGroupRef as Reference | undefined)?._id === group,
    )
    // A count of 3 for TRAINING_SPEC at NORMAL hazard gives 3 * 2500 * 1.5 = 11,250. The result
    // depends on whether a summary exists, not on its count: one without a count is RISKY with an
    // amount of 0.
    const amount = Math.round(Number(found?.count ?? 0) * fine * factor)
    return explained(group, {
      result: found ? 'RISKY' : 'SUCCESS',
      monetaryAmount: { amount, recurral: 'SINGLEPAYMENT' },
    })
  })
  // This must come before the totals, which read auditItems; it is the only item paid monthly.
  auditItems.push(explained('HEALTH_SUPPORT', healthSupport(site)))
  const totalOf = (wanted: string) =>
    auditItems
      .filter(({ monetaryAmount }) => monetaryAmount.recurral === wanted)
      .reduce((total, { monetaryAmount }) => total + monetaryAmount.amount, 0)
  const totals = (['SINGLEPAYMENT', 'MONTHLY'] as const).map((recurral) => ({
    recurral,
    amount: totalOf(recurral),
  }))
  // The total covers one year: 900 a month adds 10,800 to the single payments.
  samples.of('audit', site, {
    name: site.company.name,
    totalAmount: totalOf('SINGLEPAYMENT') + 12 * totalOf('MONTHLY'),
    totalCompanyMonetaryRisks: totals,
    auditItems,
    creationDate: Date.now(),
  })
}

export default defineArea({
  routes(app) {
    /** How many points came out how. */
    app.get('/tulan/audit/audit-summary/company/:id', (c) => {
      const company = c.var.records.get('company', c.req.param('id'))
      // Only the first audit found is counted. Without one, or with one that has no items, the
      // answer is an empty object.
      const [audit] = c.var.records.query<StoredRecord & { auditItems?: Finding[] }>('audit', {
        companyIds: [company._id],
      })
      const counts: Partial<Record<Finding['result'], number>> = {}
      // A result that doesn't occur has no key, rather than a count of 0.
      for (const { result } of audit?.auditItems ?? []) counts[result] = (counts[result] ?? 0) + 1
      return c.json(counts)
    })
  },
  seeds: {
    audits: {
      after: ['figures'],
      fill({ samples, sites }) {
        for (const site of sites) addAudit(samples, site)
      },
    },
  },
})
