/*
 * Prints literature scans and the reports that gather them as PDF, and adds the filters and the
 * figure shown for reports. A report holds no findings itself: its sections point to scans by id,
 * `scansOf` fetches those, and their approved findings are laid out one below another. A single
 * scan can be printed with all its findings, and a report either whole or for one bucket. All of
 * these end in `print`, which sets the common page style.
 */
import { defineArea, type PrintRequest } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import type { Records } from '../../records/records.ts'
import { notFound } from '../../refusal.ts'
import type { StoredRecord } from '../../records/store.ts'
import { makePdf } from '../documents/makePdf.ts'
import { approvedFindings, type Finding, type Scan } from './scans.ts'

const reportsPath = 'pharma/literature-scan-report'

interface Section {
  relatedBucket?: Reference
  crawlBucketRefs?: Reference[]
  keywordScanPerEntityRefs?: Reference[]
}

interface Report extends StoredRecord {
  name: string
  companyRef?: Reference
  durationBeginDate?: number
  durationEndDate?: number
  sections?: Section[]
}

/**
 * A section names its bucket in one of two ways. `relatedBucket` goes first; otherwise the first
 * of the list counts.
 */
const bucketOf = ({ relatedBucket, crawlBucketRefs }: Section) => relatedBucket ?? crawlBucketRefs?.[0]
/**
 * Keeps the order of sections and scans, which becomes the order in print. A scan named in two
 * sections appears twice.
 */
const scanIdsOf = ({ sections = [] }: Report): string[] =>
  sections.flatMap(({ keywordScanPerEntityRefs = [] }) => keywordScanPerEntityRefs.map(({ _id }) => _id))
const day = (date: unknown) => new Date(Number(date)).toLocaleDateString('tr')

/** The keywords that were found stand out. */
const passage = (text: string) =>
  text.split(/<em>(.*?)<\/em>/).map((part, index) => (index % 2 ? { text: part, bold: true } : part))

/**
 * A revised passage replaces the original one. In `passage`, `split` keeps the captured text at
 * odd positions, so “Yaygın <em>döküntü</em> görüldü.” becomes three parts, of which the middle
 * one is bold.
 */
const printFinding = ({ elasticSearchResult: found, revisionInfo }: Finding) => [
  { text: found.name, bold: true, margin: [0, 10, 0, 2] },
  { text: `${found.resourceName} · ${found.url}`, color: '#51606e', fontSize: 8 },
  {
    ul: found.highlightedContent.map(({ original, revised }) => ({ text: passage(revised ?? original) })),
    margin: [0, 4, 0, 0],
  },
  ...(revisionInfo?.revisionComments ? [{ text: revisionInfo.revisionComments, italics: true }] : []),
]

/**
 * A scan without findings still prints its heading, followed by a line that says so.
 */
const printScan = (scan: Scan, findings: Finding[]) => [
  { text: scan.entityRef.name, fontSize: 13, bold: true, margin: [0, 16, 0, 0] },
  { text: `${scan.crawlBucketRef.name} · ${day(scan.creationDate)}`, color: '#51606e' },
  ...(findings.length ? findings.flatMap(printFinding) : ['Bulgu yok.']),
]

const print = (title: string, subtitle: string, content: object[]) =>
  makePdf({
    info: { title },
    pageSize: 'A4',
    pageMargins: [42, 42, 42, 48],
    defaultStyle: { fontSize: 10, lineHeight: 1.2 },
    content: [{ text: title, fontSize: 17, bold: true }, { text: subtitle, color: '#51606e' }, ...content],
  })

function printReport(report: Report, scans: Scan[], bucket?: Reference): Promise<Buffer> {
  const period = `${day(report.durationBeginDate)} - ${day(report.durationEndDate)}`
  // Company and bucket may be missing; dropping them first avoids stray separators.
  const subtitle = [report.companyRef?.name, bucket?.name, period].filter(Boolean).join(' · ')
  const content = scans.flatMap((scan) => printScan(scan, approvedFindings(scan)))
  // Used only when there is no scan to print, since each scan brings at least its heading.
  const nothing = { text: 'Dönem içerisinde bulguya rastlanmamıştır.', margin: [0, 16, 0, 0] }
  return print(report.name, subtitle, content.length ? (content as object[]) : [nothing])
}

/**
 * An id whose scan can't be found is left out, and the rest of the report still prints.
 */
const scansOf = (records: Records, ids: string[]) =>
  ids.flatMap((id) => records.find<Scan>('pharma/literature-scan', id) ?? [])

export default defineArea({
  filters: {
    [reportsPath]: {
      keywordScanPerEntityResultRefIds: (wanted, report) =>
        scanIdsOf(report as Report).some((id) => [wanted].flat().includes(id)),
      // Takes one user id or a list of them.
      createdByRef: (wanted, { createdByRef }) => [wanted].flat().includes((createdByRef as Reference)._id),
    },
  },
  reports: {
    LITERATURESCANREPORT: ({ list }) => ({
      statValues: [{ name: 'LITERATURE_SCAN_REPORT.MULTIPLE_NAME', value: list.length }],
    }),
  },
  recordPrints: {
    'pharma/literature-scan'({ found: [found], params }: PrintRequest) {
      const scan = found as Scan
      // The parameter arrives as text, so only the exact word “true” narrows the print to approved
      // findings.
      const findings = params.onlyApproved === 'true' ? approvedFindings(scan) : scan.keywordScanResultItems
      return print(
        scan.name,
        String((scan.companyRef as Reference | undefined)?.name ?? ''),
        printScan(scan, findings) as object[],
      )
    },
    [reportsPath]: ({ records, found: [report] }: PrintRequest) =>
      printReport(report as Report, scansOf(records, scanIdsOf(report as Report))),
  },
  routes(app) {
    app.get(`/tulan/${reportsPath}/pdf-as-report/:id/:bucketId`, async (c) => {
      const { records } = c.var
      records.demand('LITERATURESCANREPORT_READ')
      const report = records.get<Report>(reportsPath, c.req.param('id'))
      // Only the sections of the requested bucket are kept. If none is left, the request is
      // answered as not found, which also guarantees the first section used below.
      const sections = (report.sections ?? []).filter(
        (section) => bucketOf(section)?._id === c.req.param('bucketId'),
      )
      if (!sections.length) throw notFound()
      // The scans are collected from a copy of the report with the filtered sections, so the
      // record itself keeps all of them. The sections share one bucket id, so the first can supply
      // the bucket for the subtitle.
      const pdf = await printReport(
        report,
        scansOf(records, scanIdsOf({ ...report, sections })),
        bucketOf(sections[0]!),
      )
      return c.body(new Uint8Array(pdf), 200, { 'Content-Type': 'application/pdf' })
    })
    // Empties the report but doesn't delete it: the record stays with its name and period, and the
    // count is set to 0 to agree with the empty sections.
    app.delete(`/tulan/${reportsPath}/clear/:id`, (c) => {
      const { records } = c.var
      const report = records.get<Report>(reportsPath, c.req.param('id'))
      return c.json(records.update(reportsPath, { ...report, sections: [], itemCount: 0 }))
    })
  },
})
