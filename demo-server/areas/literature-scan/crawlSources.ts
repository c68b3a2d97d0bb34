/*
 * Seeds the sample crawl containers and the buckets that draw on them, and supplies the hooks and
 * filters for both kinds of record. One text table is parsed when the module loads, and its rows
 * feed both `sampleSources` and the seed, so the two agree on ids and order. After a container is
 * created or updated, its sources are checked and those without an id get one, which the
 * `resourceId` filter compares with. The buckets come from `sampleArticles` instead.
 */
import type { CrawlContainer } from '../../../src/features/literature-scan/crawlContainer/crawlContainer.ts'
import type { CrawlResource } from '../../../src/features/literature-scan/crawlResource/crawlResource.ts'
import { defineArea } from '../../areas.ts'
import type { Reference, Services } from '../../context.ts'
import { newRecordId } from '../../records/recordIds.ts'
import type { StoredRecord } from '../../records/store.ts'
import { daysAgo } from '../../seed/random.ts'
import { rowsOf } from '../../seed/table.ts'
import { refOf, sampleArticles } from './articles.ts'
import { pharma, pharmaCompanyRef } from './drugs.ts'

export type StoredContainer = CrawlContainer & StoredRecord
type Ids = string[]

export const containersPath = 'crawl-container'

/** container | tags | source | kind | address | depth */
const sourceRows = `
  Tıp fakültesi dergileri | ulusal, hakemli | Anadolu Klinik Dergisi | .HttpCrawlResource | https://anadoluklinik.example/ | 3
  Tıp fakültesi dergileri | ulusal, hakemli | Marmara Acil Tıp Dergisi | .HttpCrawlResource | https://marmara-acil.example/ | 2
  İlaç güvenliği dergileri | uluslararası, hakemli | Northern Journal of Drug Safety | .HttpCrawlResource | https://northern-drug-safety.example/articles/ | 2
  Pubmed özetleri | uluslararası, özet | Pubmed özetleri | .HttpCrawlResource | https://articles.example/ | 1
  Basılı bültenler | ulusal | Eczacı odası bültenleri | .UserFtpdCrawlResource | http://drop.tasmolinde.example/ftp/lokal/ECZACI_ODASI_BULTENLERI | 1`

/**
 * Each id is asked of `refOf` with the source's name and the same class word, even for the FTP
 * row. The address must be a full URL, or `new URL` throws while the module loads; its host name
 * alone, without the path, becomes the restricted domain.
 */
const rows = rowsOf(sourceRows).map(([container = '', tags = '', name = '', type = '', address, depth]) => ({
  container,
  tags: tags.split(', '),
  resource: {
    _id: refOf('HttpCrawlResource', name)._id,
    _class: type as CrawlResource['_class'],
    name,
    httpAddress: address,
    maxDepth: Number(depth),
    shouldCheckForUpdates: false,
    shouldRefresh: true,
    restrictedDomains: [new URL(address!).hostname],
    fileTypesToStore: name.startsWith('Pubmed') ? ['xml', 'html'] : ['pdf'],
  } satisfies CrawlResource,
}))

/** The sources of the sample containers, in their order. */
export const sampleSources = rows.map(({ container, resource }) => ({
  container: refOf('CrawlContainer', container),
  resource,
}))

const sourcesOf = (container: StoredRecord) => (container as StoredContainer).crawlResources ?? []

/** Sources that come without an id get one. */
function identifySources(container: StoredRecord, { store }: Services): void {
  // Nothing is written when no id is missing. An empty list ends here too, because `every` is true
  // for it.
  if (sourcesOf(container).every(({ _id }) => _id)) return
  const crawlResources = sourcesOf(container).map((one) => ({ ...one, _id: one._id || newRecordId() }))
  store.put(containersPath, { ...container, crawlResources })
}

export default defineArea({
  afterCreate: { [containersPath]: (created, _records, services) => identifySources(created, services) },
  afterUpdate: { [containersPath]: (now, _before, _records, services) => identifySources(now, services) },
  filters: {
    [containersPath]: {
      httpAddress: (wanted, container) =>
        sourcesOf(container).some(({ httpAddress }) => httpAddress === wanted),
      resourceId: (wanted, container) => sourcesOf(container).some(({ _id }) => _id === wanted),
    },
    'crawl-bucket': {
      // One shared container is enough for a match; a bucket without containers never matches.
      crawlContainerIds: (wanted, { crawlContainerRefs = [] }) =>
        (crawlContainerRefs as Reference[]).some(({ _id }) => (wanted as Ids).includes(_id)),
    },
  },
  seeds: {
    crawlSources: {
      after: ['drugs'],
      fill({ samples }) {
        const names = [...new Set(rows.map(({ container }) => container))]
        // The names are spread into an array first because a Set's own `entries()` gives no
        // positions. The four containers are dated 400, 370, 340 and 310 days back, in the order
        // in which the table first names them.
        for (const [index, name] of names.entries()) {
          const own = rows.filter(({ container }) => container === name)
          samples.add(containersPath, pharma, {
            _id: refOf('CrawlContainer', name)._id,
            name,
            tags: own[0]!.tags,
            crawlResources: own.map(({ resource }) => resource),
            creationDate: daysAgo(400 - index * 30),
          })
        }
        // Several articles can share a bucket, and keying by id leaves one entry for each. The
        // container references below are reduced in the same way.
        const buckets = new Map(sampleArticles.map(({ bucket }) => [bucket._id, bucket]))
        for (const { _id, name } of buckets.values()) {
          const articles = sampleArticles.filter(({ bucket }) => bucket._id === _id)
          samples.add('crawl-bucket', pharma, {
            _id,
            name,
            crawlContainerRefs: [
              ...new Map(articles.map(({ container }) => [container._id, container])).values(),
            ],
            crawlReferences: [pharmaCompanyRef('tuvana'), pharmaCompanyRef('narvel')],
            creationDate: daysAgo(380),
          })
        }
      },
    },
  },
})
