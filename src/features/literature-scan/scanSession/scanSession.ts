import type { EntityReference, TulanRecord } from '@/core/records/types'

export const literatureScanSessionClass = 'com.halvestor.tulan.model.pharma.scan.KeywordScanSession'

/** What one run of a scan found for a drug or a company. */
export interface ScanInfo {
  relatedEntity?: EntityReference
  scanned?: boolean
  matches?: number
  description?: string
  important?: boolean
}

/** One run of keyword scans. */
export interface LiteratureScanSession extends TulanRecord {
  /** First what was scanned for drugs, then for companies, whatever the keys; an empty list may be missing. */
  sessionInfoMap?: Record<string, ScanInfo[]>
}

const matchesOf = (infos: ScanInfo[]) => infos.reduce((sum, { matches = 0 }) => sum + matches, 0)

/** The drugs by what is said of them, and the companies with the important ones first. */
export function infosOf({ sessionInfoMap = {} }: LiteratureScanSession) {
  const lists = Object.values(sessionInfoMap)
  if (/company$/i.test(lists[0]?.[0]?.relatedEntity?.type ?? '')) lists.unshift([])
  const [drugs = [], companies = []] = lists
  return {
    drugs: drugs.toSorted((a, b) => (a.description ?? '').localeCompare(b.description ?? '')),
    companies: companies.toSorted((a, b) => Number(!!b.important) - Number(!!a.important)),
    matches: matchesOf(drugs),
  }
}
