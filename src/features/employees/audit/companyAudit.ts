import type { Company } from '@/core/companies/company'
import type { EntityReference, TulanRecord } from '@/core/records/types'
import { type AuditReport, auditRiskOf } from '@/features/organisation'

export type AuditResult = 'RISKY' | 'SUCCESS' | 'INDETERMINATE'

/** A duty that an inspector would look at. */
export interface AuditItem {
  /** Keys of what is looked at, of the law that wants it, and of what was found. */
  name: string
  definition?: string
  resultDescription?: string
  result: AuditResult
  monetaryAmount?: { amount?: number; recurral?: string }
}

export interface CompanyAuditReport extends AuditReport, TulanRecord {
  companyRef?: EntityReference
  /** The server leaves it out when there is nothing to pay. */
  totalAmount?: number
  auditItems?: AuditItem[]
}

/** What the page of a company's audit shows. */
export type AuditView = 'no jobs' | 'no risk' | 'findings' | 'not audited'

export function auditViewOf({ jobs }: Pick<Company, 'jobs'>, audit?: AuditReport): AuditView {
  if (jobs?.length === 0) return 'no jobs'
  if (!audit?.totalCompanyMonetaryRisks?.length) return 'not audited'
  return auditRiskOf(audit).yearly > 0 ? 'findings' : 'no risk'
}
