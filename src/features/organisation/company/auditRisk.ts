import type { TulanRecord } from '@/core/records/types'

/** What an audit found in a company, and what that may cost. */
export interface AuditReport extends TulanRecord {
  totalCompanyMonetaryRisks?: { recurral?: string; amount?: number }[]
}

export interface AuditRisk {
  monthly: number
  /** To be paid once. */
  oneOff: number
  /** Of a year, with both. */
  yearly: number
}

/** The last amount of each kind counts. */
export function auditRiskOf(audit?: AuditReport | null): AuditRisk {
  const risks = audit?.totalCompanyMonetaryRisks ?? []
  const amountOf = (isMonthly: boolean) =>
    risks.findLast(({ recurral }) => (recurral === 'MONTHLY') === isMonthly)?.amount ?? 0
  const monthly = amountOf(true)
  const oneOff = amountOf(false)
  return { monthly, oneOff, yearly: oneOff + 12 * monthly }
}
