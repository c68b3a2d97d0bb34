/*
 * Files literature scans in reports and marks them as published. `addToReport` either creates a
 * report or rereads the stored one, and leaves the merging to `withScan`, which changes neither
 * argument. `markAsPublished` is a separate step that writes to the scan and not to a report.
 */
import { page } from '@/core/page'
import { createReference } from '@/core/records/references'
import { NoRecord } from '@/core/records/requests'
import type { EntityReference } from '@/core/records/types'
import { entityService, storeChanges } from '@/framework/recordScreen'
import { clock } from '@/ui/clock'
import {
  bucketOf,
  type LiteratureScanReport,
  literatureScanReportClass,
  type ReportSection,
  scanIdsOf,
} from '../report/report'
import { findingsIn } from './review'
import { literatureScanClass, type LiteratureScan } from './scan'

const reportsAddress = 'pharma/literature-scan-report'

/** The report with the scan in the section of its bucket. One that has it already stays as it is. */
export function withScan(report: LiteratureScanReport, scan: LiteratureScan): LiteratureScanReport {
  if (scanIdsOf(report).includes(scan._id!)) return report
  const bucket = scan.crawlBucketRef
  const scanRef: EntityReference = createReference(scan, literatureScanClass)
  const { sections = [] } = report
  // A scan without a bucket matches a section without one, as both ids are undefined.
  const own = sections.find((section) => bucketOf(section)?._id === bucket?._id)
  // Without a section of its own, the scan starts one that names the bucket in both fields.
  const changed: ReportSection = {
    ...(own ?? (bucket && { relatedBucket: bucket, crawlBucketRefs: [bucket] })),
    keywordScanPerEntityRefs: [...(own?.keywordScanPerEntityRefs ?? []), scanRef],
  }
  // The count grows by what is approved now, e.g. 4 + 1 = 5, and is not recomputed from the
  // sections.
  return {
    ...report,
    itemCount: (report.itemCount ?? 0) + findingsIn('approved', scan).length,
    sections: own ? sections.map((section) => (section === own ? changed : section)) : [...sections, changed],
  }
}

/** Puts a scan into a new report, or into a stored one. */
export async function addToReport(
  scan: LiteratureScan,
  report: LiteratureScanReport,
): Promise<LiteratureScanReport> {
  if (!report._id) {
    const { companyRef } = scan
    // `companyRef` comes last, so the scan's company wins over one in the given report.
    return entityService.create(
      reportsAddress,
      withScan({ _class: literatureScanReportClass, ...report, companyRef }, scan),
    )
  }
  // Lists leave out the sections, and others may have added to them meanwhile.
  const now = await entityService.findById<LiteratureScanReport>(reportsAddress, report._id)
  if (!now) throw new NoRecord()
  const changed = withScan(now, scan)
  // The same object means that the scan was already in, so nothing is sent.
  return changed === now ? now : entityService.update(reportsAddress, changed)
}

/**
 * The new `revisionInfo` replaces the former one whole. A user must be signed in, since their id
 * and name are recorded.
 */
export const markAsPublished = (scan: LiteratureScan): Promise<LiteratureScan> =>
  storeChanges('pharma/literature-scan', scan, {
    ...scan,
    revisionInfo: {
      published: true,
      approved: true,
      denied: false,
      revisionDate: clock.now(),
      revisedBy: { type: 'MANAGING_USER', _id: page.user!._id, name: page.user!.name },
    },
  })
