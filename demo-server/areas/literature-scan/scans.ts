/*
 * Searches collected articles for the keywords of drugs and lets users decide on what was found. A
 * trigger route checks the right to scan, goes through the drugs and buckets, and stores scans,
 * log entries and a session that sums them up. A mark for each pair of drug and bucket remembers
 * how far the search has come, so the next run takes up from there; resetting the log or deleting
 * a scan moves it. Decisions are merged into the findings of a scan, and hooks keep its count of
 * approved findings in step.
 */
import { defineArea } from '../../areas.ts'
import type { Reference, Services } from '../../context.ts'
import type { Records } from '../../records/records.ts'
import { notFound, Refusal } from '../../refusal.ts'
import { refTo } from '../../seed/samples.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { namedRecordId } from '../../records/recordIds.ts'
import { indexedArticles, type SampleArticle } from './articles.ts'
import { scanKeywordsOf } from './drugs.ts'
import { findPassages } from './passages.ts'

const scansPath = 'pharma/literature-scan'

/**
 * Flags may be missing in what a client sends; decisionOf turns them into plain booleans before
 * they are stored.
 */
interface Decision {
  approved?: boolean
  denied?: boolean
  clinicalResearch?: boolean
}

/**
 * A finding without revisionInfo is still undecided, which is how the report counts open ones. The
 * id inside elasticSearchResult is that of the article, while _id names the finding itself.
 */
export interface Finding {
  _id: string
  revisionInfo?: Decision & { revisionComments?: string }
  relatedAdverseReactionRefs?: Reference[]
  elasticSearchResult: {
    id: string
    name: string
    url: string
    contentType: string
    resourceName: string
    thumbnailPresent: boolean
    highlightedContent: { original: string; revised?: string }[]
  }
}

/**
 * Holds the findings for one drug in one bucket. The approvedCount is derived from the findings
 * and recounted after the record is created or updated, so a value sent by a client does not last.
 */
export interface Scan extends StoredRecord {
  name: string
  entityRef: Reference
  crawlBucketRef: Reference
  /** What was collected since then was searched. */
  scannedFrom: number
  keywordScanResultItems: Finding[]
  approvedCount: number
  revisionInfo?: { published?: boolean; revisedBy?: Reference }
}

/**
 * Undecided findings drop out together with the denied ones, and a record without a list counts as
 * empty.
 */
export const approvedFindings = ({ keywordScanResultItems = [] }: Scan): Finding[] =>
  keywordScanResultItems.filter(({ revisionInfo }) => revisionInfo?.approved)

/** Articles in which one of the keywords stands, each with the sentences around it. */
export const findingsIn = (articles: readonly SampleArticle[], keywords: string[]): Finding[] =>
  articles
    .map((article) => ({
      _id: namedRecordId(`finding ${keywords.join()} ${article.id}`),
      elasticSearchResult: {
        id: article.id,
        name: article.title,
        url: article.url,
        contentType: article.contentType,
        resourceName: article.resourceName,
        thumbnailPresent: article.contentType === 'application/pdf',
        highlightedContent: findPassages(article.pages, keywords).map((original) => ({ original })),
      },
    }))
    .filter(({ elasticSearchResult }) => elasticSearchResult.highlightedContent.length)

/** Until when the articles of a bucket have been searched for a drug. */
export const searched = '#literature-searches'
/**
 * Seeds, scans, resets and deletions must all build the key here, or they would miss each other's
 * marks. A reference will do as well as a record, since only the _id is read.
 */
export const searchId = (drug: { _id: string }, bucket: { _id: string }) => `${drug._id} ${bucket._id}`

/**
 * Overwrites the marks in all listed buckets, including those not meant for the drug's company. A
 * mark of 0 still counts as a mark, so the next scan starts at 0 and does not fall back to the
 * drug's scanFromDate.
 */
function searchAgain(records: Records, store: Store, drugId: string, from: number): void {
  const drug = records.get('pharma/drug', drugId)
  for (const bucket of records.all('crawl-bucket'))
    store.put(searched, { _id: searchId(drug, bucket), until: from })
}

/**
 * A bucket that names no companies is open to all. One that names some is closed to a drug without
 * a company.
 */
const isForCompany = (bucket: StoredRecord, company?: Reference) => {
  const companies = (bucket.crawlReferences ?? []) as Reference[]
  return !companies.length || companies.some(({ _id }) => _id === company?._id)
}

/** Searches what was collected for a drug since the last time; answers with the number of matches. */
export function scanDrug(records: Records, store: Store, drug: StoredRecord, now = Date.now()): number {
  const companyRef = drug.companyRef as Reference | undefined
  const keywords = scanKeywordsOf(store, drug)
  let matches = 0
  for (const bucket of records.all('crawl-bucket').filter((one) => isForCompany(one, companyRef))) {
    // Articles belong to containers, not to buckets, so a bucket's articles are found through the
    // containers it refers to. A bucket without containers yields nothing.
    const containers = new Set(((bucket.crawlContainerRefs ?? []) as Reference[]).map(({ _id }) => _id))
    // The mark of the last search comes first, then the start date of the drug, then 0, which
    // takes in everything collected so far.
    const scannedFrom = Number(store.get(searched, searchId(drug, bucket))?.until ?? drug.scanFromDate ?? 0)
    // Both ends are included. Without a scanToDate the window has no upper end.
    const articles = indexedArticles(records).filter(
      ({ container, collectedAt }) =>
        containers.has(container._id) &&
        collectedAt >= scannedFrom &&
        collectedAt <= Number(drug.scanToDate ?? Infinity),
    )
    const findings = findingsIn(articles, keywords)
    const about = {
      name: `${String(drug.name)}, ${String(bucket.name)}`,
      entityRef: refTo('pharma/drug', drug),
      companyRef,
      crawlBucketRef: refTo('crawl-bucket', bucket),
      scannedFrom,
      creationDate: now,
    }
    // Empty results make no scan, so users are not given records with nothing to decide. The log
    // entry below is written either way, with 0 matches if need be.
    if (findings.length)
      records.create(scansPath, { ...about, keywordScanResultItems: findings, approvedCount: 0 })
    records.create('pharma/keyword-scan-log', { ...about, matches: findings.length })
    // Moved only after the results are written: if creating them throws, the mark stays and the
    // next run searches the same span again.
    store.put(searched, { _id: searchId(drug, bucket), until: now })
    matches += findings.length
  }
  return matches
}

function scan(records: Records, { store }: Services, drugs: StoredRecord[], company?: StoredRecord) {
  // Comes before the first search, so a refused caller leaves neither scans nor moved marks
  // behind.
  records.demand('LITERATURESCAN_TRIGGER')
  const found = drugs.map((drug) => {
    const hasKeywords = scanKeywordsOf(store, drug).length > 0
    // A drug without keywords is not searched at all, which also leaves its marks alone. Once it
    // gets keywords, its first scan still covers the earlier articles.
    const matches = hasKeywords ? scanDrug(records, store, drug) : 0
    return {
      relatedEntity: refTo('pharma/drug', drug),
      scanned: hasKeywords,
      matches,
      description: !hasKeywords ? 'Anahtar kelime yok' : matches ? 'Bulgu var' : 'Bulgu yok',
      important: !hasKeywords,
    }
  })
  const total = found.reduce((sum, { matches }) => sum + matches, 0)
  // The company names the session if there is one, even when it has no drugs; otherwise the single
  // scanned drug does.
  const subject = company ?? drugs[0]
  return records.create('pharma/literature-scan-session', {
    name: `${String(subject?.name ?? '')}, ${new Date().toLocaleDateString('tr')}`,
    sessionInfoMap: {
      drugs: found,
      companies: company
        ? [
            {
              relatedEntity: refTo('company', company),
              scanned: drugs.length > 0,
              matches: total,
              description: drugs.length ? `${drugs.length} ürün tarandı` : 'Firmanın ürünü yok',
              important: !drugs.length,
            },
          ]
        : [],
    },
  })
}

/** Findings are decided until their scan is published. */
function openScan(records: Records, id: string): Scan {
  // Both routes that set decisions load their scan through here, so a published one answers 409
  // and stays as it is.
  const found = records.get<Scan>(scansPath, id)
  if (found.revisionInfo?.published) throw new Refusal(409, 'LITERATURE_SCAN_PUBLISHED')
  return found
}

/**
 * Returns a changed copy and saves nothing; the caller passes it to records.update. An unknown
 * finding id is refused as not found instead of being ignored.
 */
function changeFinding(found: Scan, id: string, change: (finding: Finding) => Finding): Scan {
  const { keywordScanResultItems: findings } = found
  if (!findings.some(({ _id }) => _id === id)) throw notFound()
  return { ...found, keywordScanResultItems: findings.map((one) => (one._id === id ? change(one) : one)) }
}

/**
 * Picks just the three flags, so other fields in a request are dropped. Sending only approved as
 * true gives denied and clinicalResearch as false, which clears an earlier denial when merged.
 */
const decisionOf = ({ approved, denied, clinicalResearch }: Decision): Decision => ({
  approved: !!approved,
  denied: !!denied,
  clinicalResearch: !!clinicalResearch,
})

/**
 * Stores the record again only if the number differs. With two approved findings and a count of 0,
 * it is written once with 2; a matching count causes no write.
 */
function countApproved(now: StoredRecord, { store }: Services): void {
  const approvedCount = approvedFindings(now as Scan).length
  if (approvedCount !== now.approvedCount) store.put(scansPath, { ...now, approvedCount })
}

export default defineArea({
  defaults: { [scansPath]: () => ({ keywordScanResultItems: [], approvedCount: 0 }) },
  afterCreate: { [scansPath]: (created, _records, services) => countApproved(created, services) },
  afterUpdate: {
    [scansPath]: (now, _before, _records, services) => countApproved(now, services),
    // Initial data is what a source held before anybody watched it, so it is no finding.
    'crawl-result'(now, before, records, { store }) {
      // Acts only at the moment the flag is switched on, not at later updates of the same result.
      if (!now.initialCrawl || before.initialCrawl) return
      for (const one of records.all<Scan>(scansPath)) {
        const left = one.keywordScanResultItems.filter(({ elasticSearchResult: { id } }) => id !== now._id)
        // Published scans keep their findings, and scans that never held this article are not
        // written again.
        if (one.revisionInfo?.published || left.length === one.keywordScanResultItems.length) continue
        store.put(scansPath, { ...one, keywordScanResultItems: left })
      }
    },
  },
  afterRemove: {
    // A renewed scan finds again what the deleted one had found.
    [scansPath](removed, { store }) {
      const { entityRef, crawlBucketRef, scannedFrom } = removed as Scan
      const _id = searchId(entityRef, crawlBucketRef)
      const until = Number(store.get(searched, _id)?.until ?? Infinity)
      // The mark only ever moves back. If it stands at 500 and the deleted scan started at 200, it
      // becomes 200; deleting a scan that started at 300 afterwards leaves it there. A missing
      // mark counts as infinitely late, so one is set.
      if (until > scannedFrom) store.put(searched, { _id, until: scannedFrom })
    },
  },
  filters: {
    [scansPath]: {
      revised: (wanted, { revisionInfo }) => !!revisionInfo === wanted,
      revisedByIds: (wanted, record) =>
        (wanted as string[]).includes((record as Scan).revisionInfo?.revisedBy?._id ?? ''),
      // A false value switches the filter off; it does not ask for scans without approvals.
      onlyApproved: (wanted, record) => !wanted || (record as Scan).approvedCount > 0,
    },
    'pharma/literature-scan-session': {
      revisedByIds: (wanted, { createdByRef }) =>
        (wanted as string[]).includes((createdByRef as Reference)._id),
    },
    'pharma/keyword-scan-log': {
      drugIds: (wanted, { entityRef }) => (wanted as string[]).includes((entityRef as Reference)._id),
    },
  },
  reports: {
    LITERATURESCAN({ list, charts }) {
      const findings = (list as Scan[]).flatMap(({ keywordScanResultItems }) => keywordScanResultItems)
      // The test also receives undefined for undecided findings, which is why the callers use
      // optional access. The groups may overlap: a finding both approved and marked as clinical
      // research counts in each, so the points need not add up to the total.
      const count = (test: (decision?: Decision) => unknown) =>
        findings.filter(({ revisionInfo }) => test(revisionInfo)).length
      const approved = count((decision) => decision?.approved)
      const open = count((decision) => !decision)
      const points = [
        { name: 'REPORT.SCAN.NONINSPECTED_FINDINGS', value: { value: open } },
        { name: 'REPORT.SCAN.APPROVED_FINDINGS', value: { value: approved } },
        { name: 'REPORT.SCAN.DENIED_FINDINGS', value: { value: count((decision) => decision?.denied) } },
        {
          name: 'REPORT.SCAN.CLINICAL_RESEARCH',
          value: { value: count((decision) => decision?.clinicalResearch) },
        },
      ]
      const name = 'REPORT.SCAN.TOTAL_FINDINGS'
      return {
        statValues: [
          { name, value: findings.length },
          { name: 'REPORT.SCAN.NONINSPECTED_FINDINGS', value: open },
          { name: 'REPORT.SCAN.APPROVED_FINDINGS', value: approved },
        ],
        aggregates: [{ name, comparable: false, value: [{ name, value: points }] }, ...charts],
      }
    },
  },
  routes(app, services) {
    const { store } = services
    const scans = `/tulan/${scansPath}`
    // A GET that writes: it stores scans, log entries, marks and the session it answers with.
    app.get(`${scans}/scan/drug/:id`, (c) => {
      const { records } = c.var
      return c.json(scan(records, services, [records.get('pharma/drug', c.req.param('id'))]))
    })
    app.get(`${scans}/scan/company/:id`, (c) => {
      const { records } = c.var
      const company = records.get('company', c.req.param('id'))
      return c.json(
        scan(records, services, records.query('pharma/drug', { companyIds: [company._id] }), company),
      )
    })

    app.get(`${scans}/reset-log/drug/:id`, (c) => {
      c.var.records.demand('LITERATURESCAN_TRIGGER')
      // Starting from 0 makes the next scan search all that was ever collected for the drug.
      searchAgain(c.var.records, store, c.req.param('id'), 0)
      return c.json({})
    })
    app.post(`${scans}/reset-log/drug/date/:id`, async (c) => {
      c.var.records.demand('LITERATURESCAN_TRIGGER')
      const from = await c.req.json<unknown>()
      // The body is a bare JSON number, on the same scale as collectedAt. A date sent as text is
      // refused before it can become a mark.
      if (typeof from !== 'number') throw new Refusal(400, 'MALFORMED_REQUEST')
      searchAgain(c.var.records, store, c.req.param('id'), from)
      return c.json({})
    })

    app.post(`${scans}/update-scan-item/:id`, async (c) => {
      const { records } = c.var
      const sent = await c.req.json<Finding>()
      // Loaded without openScan on purpose, since a published scan still accepts reactions here.
      const found = records.get<Scan>(scansPath, c.req.param('id'))
      // A reaction may still be recorded from a published finding; the rest of it stays.
      const { relatedAdverseReactionRefs } = sent
      // In an open scan the sent finding replaces the known one as a whole, so fields missing from
      // the request are lost.
      const isPublished = found.revisionInfo?.published
      records.update(
        scansPath,
        changeFinding(found, sent._id, (known) =>
          isPublished ? { ...known, relatedAdverseReactionRefs } : sent,
        ),
      )
      return c.json(sent)
    })
    app.post(`${scans}/update-resultitem-revision/:id/:itemId`, async (c) => {
      const { records } = c.var
      const decision = decisionOf(await c.req.json<Decision>())
      const { id, itemId } = c.req.param()
      // Filled in by the callback, which changeFinding calls before it returns. If no finding
      // matches, it throws, so the answer below always has a value.
      let revisionInfo: Finding['revisionInfo']
      const changed = changeFinding(openScan(records, id), itemId, (finding) => {
        // The old revisionInfo is spread first: its comments survive, while the three flags are
        // replaced together.
        revisionInfo = { ...finding.revisionInfo, ...decision }
        return { ...finding, revisionInfo }
      })
      records.update(scansPath, changed)
      return c.json(revisionInfo)
    })
    // Gives all findings of the scan the same decision, overriding flags set one by one but
    // keeping their comments.
    app.post(`${scans}/update-all-resultitems/:id`, async (c) => {
      const { records } = c.var
      const decision = decisionOf(await c.req.json<Decision>())
      const found = openScan(records, c.req.param('id'))
      const keywordScanResultItems = found.keywordScanResultItems.map((finding) => ({
        ...finding,
        revisionInfo: { ...finding.revisionInfo, ...decision },
      }))
      return c.json(records.update(scansPath, { ...found, keywordScanResultItems }))
    })
  },
})
