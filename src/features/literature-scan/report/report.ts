import { dayHere } from '@/core/days'
import type { EntityReference, TulanRecord } from '@/core/records/types'
import { t } from '@/ui/translate'
import type { LiteratureScan } from '../scan/scan'

export const literatureScanReportClass = 'com.halvestor.tulan.model.pharma.scan.KeywordScanReport'

/** The published scans of one crawl bucket. */
export interface ReportSection {
  relatedBucket?: EntityReference
  crawlBucketRefs?: EntityReference[]
  keywordScanPerEntityRefs?: EntityReference[]
}

/** The approved findings of a company's drugs in one period. */
export interface LiteratureScanReport extends TulanRecord {
  publishDate?: number
  durationBeginDate?: number
  durationEndDate?: number
  /** How many findings it holds. */
  itemCount?: number
  /** Lists leave them out. */
  sections?: ReportSection[]
}

/** Sections that were made with a new report name their bucket in a list. */
export const bucketOf = ({ relatedBucket, crawlBucketRefs }: ReportSection): EntityReference | undefined =>
  relatedBucket ?? crawlBucketRefs?.[0]

/** The scans that a report holds. */
export const scanIdsOf = ({ sections = [] }: LiteratureScanReport): string[] =>
  sections.flatMap(({ keywordScanPerEntityRefs = [] }) => keywordScanPerEntityRefs.map(({ _id }) => _id))

interface ScannedDrug extends TulanRecord {
  scanToDate?: number
}

/** What a report says of one drug of its company. */
export interface DrugBasedReport {
  drug: TulanRecord
  reportString: string
  /** The drug's approved scan, if there is one. */
  report?: LiteratureScan
}

/** One line a drug, in the order of the drugs; of several scans of a drug the last one counts. */
export function drugBasedReports(
  drugs: readonly ScannedDrug[],
  scans: readonly LiteratureScan[],
  { durationEndDate = 0 }: LiteratureScanReport,
): DrugBasedReport[] {
  const byDrug = new Map(scans.map((scan) => [scan.entityRef?._id, scan]))
  return drugs.map((drug) => {
    const report = byDrug.get(drug._id)
    if (report) {
      const reportString = t('LIST.LITERATURE.FINDINGS_PRESENT', { count: report.approvedCount ?? 0 })
      return { drug, reportString, report }
    }
    const wasScanned = !drug.scanToDate || dayHere(drug.scanToDate) > dayHere(durationEndDate)
    return {
      drug,
      reportString: t(wasScanned ? 'LIST.LITERATURE.NOT_MATCHED_FINDING' : 'LIST.LITERATURE.EXCLUDED'),
    }
  })
}
