/*
 * Seeds the demo with two past literature runs: an older one that is decided and published, and a
 * recent one whose findings are still open. Each run matches the sample articles of a time window
 * against the keywords of the drugs, then adds logs, scans and one session. The published scans
 * are also gathered into company reports. The search marks it stores are the ones that later scans
 * on the server continue from, so they have to agree with the age of the recent run.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { daysAgo } from '../../seed/random.ts'
import { refTo } from '../../seed/samples.ts'
import type { StoredRecord } from '../../records/store.ts'
import { sampleArticles } from './articles.ts'
import { pharma, pharmaCompanyRef, sampleDrugs, scanKeywordsOf } from './drugs.ts'
import { approvedFindings, type Finding, findingsIn, type Scan, searched, searchId } from './scans.ts'

/** Drugs that nobody has scanned for yet, so that a first scan finds something. */
const unscanned = new Set(['amoksera', 'setrivia'])
/** When the literature was last scanned, and the time before. */
const [lastScan, scanBefore] = [3, 32]

/**
 * Goes by the position within one scan: of five findings, indexes 0, 1, 3 and 4 are approved and
 * index 2 is denied with a comment. A scan with fewer than three findings therefore has no denied
 * one.
 */
const decided = (finding: Finding, index: number): Finding => ({
  ...finding,
  revisionInfo: {
    approved: index % 3 !== 2,
    denied: index % 3 === 2,
    clinicalResearch: false,
    ...(index % 3 === 2 && { revisionComments: 'Ürünle ilgisi yok, yalnızca kaynakçada geçiyor.' }),
  },
})

export default defineArea({
  seeds: {
    literatureScans: {
      after: ['drugs'],
      // Runs after the drugs are seeded, since it looks up their records and takes names,
      // companies and keywords from them.
      fill({ samples, store }) {
        // Many articles can share a bucket; keying by id leaves one entry for each, so a drug is
        // scanned once per bucket. Buckets without a sample article do not appear.
        const buckets = new Map<string, Reference>(sampleArticles.map(({ bucket }) => [bucket._id, bucket]))

        /** One run over all drugs: their scans, the log and the session. */
        function scan(age: number, since: number, isPublished: boolean): Scan[] {
          const found: Scan[] = []
          const infos = sampleDrugs
            .filter(({ key }) => !unscanned.has(key))
            .map(({ _id }) => {
              // The stored record wins over the sample, so keywords and references come from what
              // the server holds.
              const drug =
                store.get('pharma/drug', _id) ?? samples.all('pharma/drug').find((one) => one._id === _id)!
              const keywords = scanKeywordsOf(store, drug)
              let matches = 0
              for (const bucket of buckets.values()) {
                // The window leaves out its older end and includes its newer one. With runs of 365
                // to 32 and 32 to 3 days ago, an article collected exactly 32 days ago belongs to
                // the first run only.
                const articles = sampleArticles.filter(
                  (one) =>
                    one.bucket._id === bucket._id &&
                    one.collectedAt <= daysAgo(age) &&
                    one.collectedAt > daysAgo(since),
                )
                const findings = findingsIn(articles, keywords)
                const about = {
                  name: `${String(drug.name)}, ${bucket.name}`,
                  entityRef: refTo('pharma/drug', drug),
                  companyRef: drug.companyRef as Reference,
                  crawlBucketRef: bucket,
                  scannedFrom: daysAgo(since),
                  creationDate: daysAgo(age),
                }
                samples.add('pharma/keyword-scan-log', pharma, { ...about, matches: findings.length })
                // Both runs store the date of the latest scan, whatever their own age, so the mark
                // is right after either. Unscanned drugs get no mark and start from their own date
                // or from zero.
                store.put(searched, { _id: searchId(drug, bucket), until: daysAgo(lastScan) })
                // A search without findings leaves a log entry and a mark, but no scan.
                if (!findings.length) continue
                matches += findings.length
                const keywordScanResultItems = isPublished ? findings.map(decided) : findings
                const record = samples.add('pharma/literature-scan', pharma, {
                  ...about,
                  keywordScanResultItems,
                  ...(isPublished && {
                    revisionInfo: {
                      published: true,
                      approved: true,
                      denied: false,
                      revisionDate: daysAgo(age - 4),
                      revisedBy: pharma.administrator,
                    },
                  }),
                }) as Scan
                // Reports add up this count. It is 0 in the open run, where findings carry no
                // decision yet.
                record.approvedCount = approvedFindings(record).length
                found.push(record)
              }
              return {
                relatedEntity: refTo('pharma/drug', drug),
                scanned: true,
                matches,
                description: matches ? 'Bulgu var' : 'Bulgu yok',
                important: false,
              }
            })
          samples.add('pharma/literature-scan-session', pharma, {
            name: `Aylık tarama, ${new Date(daysAgo(age)).toLocaleDateString('tr', { month: 'long', year: 'numeric' })}`,
            creationDate: daysAgo(age),
            sessionInfoMap: { drugs: infos, companies: [] },
          })
          return found
        }

        function report(key: string, scans: Scan[]): StoredRecord {
          const companyRef = pharmaCompanyRef(key)
          // Scans are matched to the company by id; the sections below then split them by bucket,
          // and buckets without a scan are dropped.
          const own = scans.filter((one) => (one.companyRef as Reference)._id === companyRef._id)
          const sections = [...buckets.values()].map((bucket) => ({
            relatedBucket: bucket,
            crawlBucketRefs: [bucket],
            keywordScanPerEntityRefs: own
              .filter(({ crawlBucketRef }) => crawlBucketRef._id === bucket._id)
              .map((one) => refTo('pharma/literature-scan', one)),
          }))
          return samples.add('pharma/literature-scan-report', pharma, {
            name: `${companyRef.name} literatür raporu`,
            companyRef,
            publishDate: daysAgo(scanBefore - 4),
            durationBeginDate: daysAgo(scanBefore + 30),
            durationEndDate: daysAgo(scanBefore),
            itemCount: own.reduce((sum, { approvedCount }) => sum + approvedCount, 0),
            sections: sections.filter(({ keywordScanPerEntityRefs }) => keywordScanPerEntityRefs.length),
            creationDate: daysAgo(scanBefore - 4),
          })
        }

        // The older run comes first because the reports need its scans. The result of the recent
        // run is not used, as open scans go into no report.
        const published = scan(scanBefore, 365, true)
        for (const key of ['tuvana', 'narvel']) report(key, published)
        scan(lastScan, scanBefore, false)
      },
    },
  },
})
