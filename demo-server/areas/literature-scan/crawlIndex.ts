/*
 * Plays the crawler: it reads the published articles as if they lay at the sources' addresses and
 * stores a result for each new one, tied to its session, source and container. The seed replays a
 * past run for each time at which sample articles were collected, and `crawl` does the same on
 * request for one container. Both also write the running figures of each source back into its
 * container. The routes that mark or delete results share `mark` and `drop` and differ in the
 * `Choose` test they pass.
 */
import type { CrawlResource } from '../../../src/features/literature-scan/crawlResource/crawlResource.ts'
import type {
  CrawlSession,
  ResourceCrawlSummary,
} from '../../../src/features/literature-scan/crawlSession/crawlSession.ts'
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import type { Records } from '../../records/records.ts'
import { newRecordId } from '../../records/recordIds.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { notFound } from '../../refusal.ts'
import { minute, random } from '../../seed/random.ts'
import { articlePdf, articlePicture } from './articleFiles.ts'
import { publishedArticles, type SampleArticle, sampleArticles, type StoredArticle } from './articles.ts'
import { containersPath, sampleSources, type StoredContainer } from './crawlSources.ts'
import { pharma } from './drugs.ts'

const resultsPath = 'crawl-result'
const sessionsPath = 'crawl-result/session'

type StoredSession = CrawlSession & StoredRecord

/**
 * The fixed time zone keeps the name the same wherever the server runs.
 */
const sessionName = (startedAt: number) =>
  new Date(startedAt).toLocaleString('tr', {
    dateStyle: 'short',
    timeStyle: 'short',
    timeZone: 'Europe/Istanbul',
  })
/**
 * Copies the name into the reference, so a session needs both its id and its name before results
 * can point to it.
 */
const referTo = ({ _id, name }: StoredSession): Reference => ({ type: 'CRAWL_SESSION', _id, name })

/** About as much as a printed article of this length weighs. */
const sizeOf = ({ pages }: SampleArticle) => 38_000 + 24 * pages.flat().join().length

/**
 * Shared by the seed and by `crawl`, so that both store results of the same shape. `crawl` sets
 * `initialCrawl` anew after spreading these.
 */
const resultFields = (article: SampleArticle, session: Reference) => ({
  url: article.url,
  initialCrawl: false,
  dateOfCrawl: article.collectedAt,
  crawlSessionRef: session,
  crawlResourceRef: article.resource,
  crawlContainerRef: article.container,
  contentLength: sizeOf(article),
  thumbnailPresent: article.contentType === 'application/pdf',
  creationDate: article.collectedAt,
})

/**
 * A figure that a summary lacks counts as 0.
 */
const sum = (
  summaries: ResourceCrawlSummary[],
  field: 'totalVisited' | 'totalStored' | 'durationInMinutes',
) => summaries.reduce((total, summary) => total + (summary[field] ?? 0), 0)

/**
 * The sources count as read one after the other, so their minutes add up: three sources of one
 * minute each put `completedAt` three minutes after `startedAt`. Megabytes are rounded up, so 0.05
 * shows as 1 while 0 stays 0.
 */
function sessionFields(startedAt: number, megabytes: number, resourceCrawlSummaries: ResourceCrawlSummary[]) {
  const durationInMinutes = sum(resourceCrawlSummaries, 'durationInMinutes')
  return {
    name: sessionName(startedAt),
    startedAt,
    completedAt: startedAt + durationInMinutes * minute,
    durationInMinutes,
    numberOfCrawledItems: sum(resourceCrawlSummaries, 'totalVisited'),
    totalContentLengthInMegabytes: Math.ceil(megabytes),
    resourceCrawlSummaries,
    creationDate: startedAt,
  }
}

/** What a source has at its address, as far as the crawl follows its links. */
function articlesAt({
  httpAddress = '',
  maxDepth = 0,
  fileTypesToStore = [],
}: CrawlResource): SampleArticle[] {
  // Covers an empty address as well; without this, `new URL` would throw and stop the whole crawl.
  if (!URL.canParse(httpAddress)) return []
  const { host } = new URL(httpAddress)
  // Searches all published articles, which is how the ones not yet collected come in.
  return publishedArticles.filter(({ url, contentType }) => {
    // An empty list of types lets everything through. Otherwise a part of the address or of the
    // content type is enough, so `pdf` and `application/pdf` both accept a PDF article.
    const isStored =
      !fileTypesToStore.length ||
      fileTypesToStore.some((type) => url.includes(type) || contentType.includes(type))
    // Depth 0 takes just the article at exactly this address. Any greater depth takes all that
    // share the host, so 1 and 5 give the same result.
    return isStored && (maxDepth > 0 ? new URL(url).host === host : url === httpAddress)
  })
}

/** Reads all sources of a container and keeps what is new there. */
function crawl(records: Records, store: Store, container: StoredContainer): StoredRecord {
  // One moment for the session, its results and its sources, so that their dates agree.
  const startedAt = Date.now()
  // The id is made here because the results refer to the session before it is stored at the end.
  const session = { _id: newRecordId(), name: sessionName(startedAt) } as StoredSession
  // Read once, before anything is added, and used for all sources of the container.
  const known = records.all<StoredArticle>(resultsPath)
  let bytes = 0
  const summaries: ResourceCrawlSummary[] = []
  const crawlResources = (container.crawlResources ?? []).map((resource) => {
    const crawlResourceRef = {
      type: 'com.halvestor.tulan.model.crawl.definition.HttpCrawlResource',
      _id: resource._id!,
      name: resource.name!,
    }
    const found = resource._class === '.HttpCrawlResource' ? articlesAt(resource) : []
    // An article is known per source: if two sources lead to the same address, each gets its own
    // result.
    const isKnown = ({ url }: SampleArticle) =>
      known.some((one) => one.url === url && one.crawlResourceRef._id === resource._id)
    const added = found.filter((article) => !isKnown(article))
    for (const article of added) {
      // Replaces the sample's references with those of the source and container being crawled,
      // whose ids a user may have created.
      const collected = {
        ...article,
        collectedAt: startedAt,
        resource: crawlResourceRef,
        container: { type: container._class as string, _id: container._id, name: container.name! },
      }
      // Counts new articles alone, so a run that adds nothing has a size of 0.
      bytes += sizeOf(article)
      // What a source held before it was watched is initial data.
      records.create(resultsPath, {
        ...resultFields(collected, referTo(session)),
        initialCrawl: !resource.lastCrawlDate,
      })
    }
    // The extra visit is the source's own address: three articles found, one of them new, make 4
    // visited and 1 stored. Finding nothing at all is a failure, finding nothing new isn't, and a
    // source of another class never fails.
    const summary = {
      crawlResourceRef,
      totalVisited: 1 + found.length,
      totalStored: added.length,
      durationInMinutes: 1,
      ...(added.length > 0 && { lastAdditionToIndexDate: startedAt }),
      failed: resource._class === '.HttpCrawlResource' && !found.length,
    }
    summaries.push(summary)
    // The totals grow with each run, while the figures of the last session are replaced. Setting
    // `lastCrawlDate` also means that whatever the next run adds no longer counts as initial.
    return {
      ...resource,
      lastCrawlDate: startedAt,
      lastCrawlDurationInMinutes: 1,
      unsuccessulAttempts: summary.failed ? 1 : 0,
      totalCrawledAddresses: (resource.totalCrawledAddresses ?? 0) + summary.totalVisited,
      totalIndexedResources: (resource.totalIndexedResources ?? 0) + added.length,
      lastSessionCrawledAddresses: summary.totalVisited,
      lastSessionIndexedAddresses: added.length,
    }
  })
  store.put(containersPath, { ...container, crawlResources })
  // Comes last because the totals are known once all sources have been read.
  return records.create(sessionsPath, { ...session, ...sessionFields(startedAt, bytes / 1e6, summaries) })
}

/**
 * Tells whether a result is meant. The routes build these tests and hand them to `mark` or `drop`.
 */
type Choose = (result: StoredArticle) => boolean

const ofResource =
  (id: string): Choose =>
  ({ crawlResourceRef }) =>
    crawlResourceRef._id === id
/**
 * Without an id it matches no result that has a session, which `ofLastSession` relies on.
 */
const ofSession =
  (id?: string): Choose =>
  ({ crawlSessionRef }) =>
    crawlSessionRef._id === id

/** The runs that read a source, the newest first. */
const sessionsOf = (records: Records, resourceId?: string): StoredSession[] =>
  records
    .all<StoredSession>(sessionsPath)
    .filter(
      ({ resourceCrawlSummaries = [] }) =>
        !resourceId || resourceCrawlSummaries.some(({ crawlResourceRef: { _id } }) => _id === resourceId),
    )
    .toSorted((one, other) => other.startedAt! - one.startedAt!)

/**
 * Means the latest run that read the source, even if that run stored nothing. If the first run
 * stored three results and the second none, nothing is chosen.
 */
function ofLastSession(records: Records, resourceId: string): Choose {
  // Looked up once here rather than again for every result.
  const isOfLast = ofSession(sessionsOf(records, resourceId)[0]?._id)
  return (result) => ofResource(resourceId)(result) && isOfLast(result)
}

/**
 * Sets the flag on all chosen results and counts them all, including those that had this value
 * before.
 */
function mark(records: Records, initialCrawl: boolean, choose: Choose): object {
  records.demand('CRAWLRESULT_MODIFY_CREATEDBY_SELF')
  const chosen = records.all<StoredArticle>(resultsPath).filter(choose)
  records.together(() => chosen.map((known) => records.update(resultsPath, { ...known, initialCrawl })))
  return { count: chosen.length }
}

/**
 * Chooses first and removes afterwards, so the count is taken from the full list. No match gives a
 * count of 0.
 */
function drop(records: Records, choose: Choose): object {
  records.demand('CRAWLRESULT_DELETE_CREATEDBY_SELF')
  const chosen = records.all<StoredArticle>(resultsPath).filter(choose)
  records.together(() => chosen.map(({ _id }) => records.remove(resultsPath, _id)))
  return { count: chosen.length }
}

/**
 * Goes through the stored result to the published article by address, as the result has no text of
 * its own.
 */
function articleOf(records: Records, id: string): SampleArticle {
  const { url } = records.get<StoredArticle>(resultsPath, id)
  const article = publishedArticles.find((one) => one.url === url)
  if (!article) throw notFound()
  return article
}

export default defineArea({
  recordTypes: [
    {
      path: sessionsPath,
      className: 'com.halvestor.tulan.model.crawl.result.CrawlSession',
      name: 'CRAWL_SESSION',
      rights: { list: 'CRAWLRESULT_LIST', read: 'CRAWLRESULT_LIST' },
    },
  ],
  filters: {
    [resultsPath]: {
      crawlResourceId: (wanted, result) => ofResource(String(wanted))(result as StoredArticle),
      crawlSessionId: (wanted, result) => ofSession(String(wanted))(result as StoredArticle),
    },
  },
  afterRemove: {
    // A container's documents go with it.
    [containersPath](removed, { store }) {
      // Reads the store itself rather than one user's records, so it goes through the results of
      // all owners.
      for (const { _id, crawlContainerRef } of store.all<StoredArticle>(resultsPath))
        if (crawlContainerRef._id === removed._id) store.remove(resultsPath, _id)
    },
  },
  seeds: {
    crawlIndex: {
      after: ['crawlSources'],
      fill({ samples, store }) {
        const chance = random(22)
        const sources = sampleSources.filter(({ resource }) => resource._class === '.HttpCrawlResource')
        // The set leaves one run for each distinct time. Oldest first matters, because the figures
        // of a later run overwrite the earlier ones below.
        const runs = [...new Set(sampleArticles.map(({ collectedAt }) => collectedAt))].toSorted(
          (a, b) => a - b,
        )
        // Running figures by source id, gathered over all runs and written to the containers once
        // at the end.
        const figures = new Map<string, Partial<CrawlResource>>()
        for (const collectedAt of runs) {
          const collected = sampleArticles.filter((article) => article.collectedAt === collectedAt)
          // Each run covers all sources of this class, including those that gave no article at
          // that time.
          const summaries = sources.map(({ resource }): ResourceCrawlSummary => {
            const found = collected.filter((article) => article.resource._id === resource._id)
            // A source that gave an article can't have failed, so the chance is drawn for the
            // others alone.
            const failed = !found.length && chance.chance(0.08)
            return {
              crawlResourceRef: {
                type: 'com.halvestor.tulan.model.crawl.definition.HttpCrawlResource',
                _id: resource._id,
                name: resource.name,
              },
              totalVisited: failed ? 0 : chance.number(40, 320),
              totalStored: found.length,
              durationInMinutes: chance.number(2, 14),
              ...(found.length > 0 && { lastAdditionToIndexDate: collectedAt }),
              failed,
            }
          })
          // Counts back from the end: with 15 minutes in all, the run starts 15 minutes before
          // `collectedAt`, and `sessionFields` then arrives at `collectedAt` again as the time of
          // completion.
          const startedAt = collectedAt - sum(summaries, 'durationInMinutes') * minute
          const fields = sessionFields(startedAt, chance.number(20, 180), summaries)
          // Must be added before its results, which need its id and name for their reference.
          const session = samples.add(sessionsPath, pharma, fields) as StoredSession
          for (const article of collected)
            samples.add(resultsPath, pharma, { _id: article.id, ...resultFields(article, referTo(session)) })
          for (const one of summaries) {
            // Nothing in the first run, when the totals start from 0.
            const before = figures.get(one.crawlResourceRef._id)
            figures.set(one.crawlResourceRef._id, {
              lastCrawlDate: session.completedAt,
              lastCrawlDurationInMinutes: one.durationInMinutes,
              unsuccessulAttempts: one.failed ? 1 : 0,
              totalCrawledAddresses: (before?.totalCrawledAddresses ?? 0) + one.totalVisited!,
              totalIndexedResources: (before?.totalIndexedResources ?? 0) + one.totalStored!,
              lastSessionCrawledAddresses: one.totalVisited,
              lastSessionIndexedAddresses: one.totalStored,
            })
          }
        }
        // A source without figures, such as one of another class, spreads nothing and stays as it
        // was.
        for (const container of store.all<StoredContainer>(containersPath))
          store.put(containersPath, {
            ...container,
            crawlResources: container.crawlResources!.map((one) => ({ ...one, ...figures.get(one._id!) })),
          })
      },
    },
  },
  routes(app, { store }) {
    const base = `/tulan/${resultsPath}`

    app.post(`${base}/session/query`, async (c) => {
      const { records } = c.var
      records.demand('CRAWLRESULT_LIST')
      const { crawlResourceId, onlyLast } = await c.req.json<{
        crawlResourceId?: string
        onlyLast?: boolean
      }>()
      const found = sessionsOf(records, crawlResourceId)
      // Still a list when just the last run is wanted, with one entry or none.
      return c.json(onlyLast ? found.slice(0, 1) : found)
    })
    app.get(`${base}/action/crawl/:id`, (c) => {
      const { records } = c.var
      records.demand('CRAWLRESULT_TRIGGER')
      const container = records.get<StoredContainer>(containersPath, c.req.param('id'))
      // The results and the session of a run are written inside one `together` call.
      return c.json(records.together(() => crawl(records, store, container)))
    })

    // Registers each marking route twice, once per value of the flag, with paths such as
    // `mark-result-as-initial` and `mark-result-as-not-initial`.
    for (const [word, isInitial] of [
      ['as-initial', true],
      ['as-not-initial', false],
    ] as const) {
      const reset = `${base}/action/reset/mark`
      app.get(`${reset}-result-${word}/:id`, (c) => {
        const { _id } = c.var.records.get(resultsPath, c.req.param('id'))
        return c.json(mark(c.var.records, isInitial, (result) => result._id === _id))
      })
      app.get(`${reset}-resource-results-${word}/:id`, (c) =>
        c.json(mark(c.var.records, isInitial, ofResource(c.req.param('id')))),
      )
      app.get(`${reset}-last-resource-results-${word}/:id`, (c) =>
        c.json(mark(c.var.records, isInitial, ofLastSession(c.var.records, c.req.param('id')))),
      )
      // Takes both ids, because a session can hold results of several sources.
      app.get(`${reset}-session-resource-results-${word}/:id/:session`, (c) => {
        const { id, session } = c.req.param()
        return c.json(
          mark(c.var.records, isInitial, (result) => ofResource(id)(result) && ofSession(session)(result)),
        )
      })
    }
    app.get(`${base}/action/reset/mark-session-as-initial/:id`, (c) =>
      c.json(mark(c.var.records, true, ofSession(c.req.param('id')))),
    )

    app.delete(`${base}/action/delete/last-resource-results/:id`, (c) =>
      c.json(drop(c.var.records, ofLastSession(c.var.records, c.req.param('id')))),
    )
    app.delete(`${base}/action/reset/resource/:id`, (c) =>
      c.json(drop(c.var.records, ofResource(c.req.param('id')))),
    )
    app.delete(`${base}/action/reset/session/:id`, (c) => {
      const { records } = c.var
      const { _id } = records.get(sessionsPath, c.req.param('id'))
      // Runs before the session itself is removed, since `drop` is where the right to delete is
      // demanded; the removal from the store below asks for none here.
      const dropped = drop(records, ofSession(_id))
      store.remove(sessionsPath, _id)
      return c.json(dropped)
    })

    app.get(`${base}/pdf/:id`, async (c) => {
      const file = await articlePdf(articleOf(c.var.records, c.req.param('id')))
      return c.body(new Uint8Array(file), 200, { 'Content-Type': 'application/pdf' })
    })
    app.get(`${base}/:id/thumbnail`, (c) =>
      c.body(articlePicture(articleOf(c.var.records, c.req.param('id'))), 200, {
        'Content-Type': 'image/svg+xml',
      }),
    )
  },
})
