import type { EntityReference, TulanRecord } from '@/core/records/types'

export const crawlResourceTypes = [
  '.HttpCrawlResource',
  '.UserFtpdCrawlResource',
  '.LocalCrawlResource',
] as const
export type CrawlResourceType = (typeof crawlResourceTypes)[number]

/** To which part of a domain a crawl keeps. */
interface RestrictedAddress {
  domain: string
  subdomains: string[]
  includesWithOr: string[]
  excludesWithOr: string[]
}

/** One source of literature; it is stored within its container. */
export interface CrawlResource {
  _id?: string
  _class?: CrawlResourceType
  name?: string
  httpAddress?: string
  /** How many links are followed from the address; 0 reads the address alone. */
  maxDepth?: number
  /** Whether documents that are stored already are fetched again. */
  shouldCheckForUpdates?: boolean
  shouldRefresh?: boolean
  notifyUsersOnInitialCrawl?: boolean
  /** Whether the drop folder is one for all tenants. */
  global?: boolean
  restrictedDomains?: string[] | string
  restrictedAddresses?: RestrictedAddress[]
  fileTypesToStore?: string[]
  lastCrawlDate?: number
  lastCrawlDurationInMinutes?: number
  /** Of the last run; the server spells it so. */
  unsuccessulAttempts?: number
  totalCrawledAddresses?: number
  totalIndexedResources?: number
  lastSessionCrawledAddresses?: number
  lastSessionIndexedAddresses?: number
}

/** Uploaded literature has none. */
export const hasAddress = ({ _class }: CrawlResource): boolean =>
  _class === '.HttpCrawlResource' || _class === '.UserFtpdCrawlResource'

/** Whether the server can read it. */
export const isComplete = (source: CrawlResource): boolean =>
  !!source.name &&
  !!source._class &&
  (!hasAddress(source) || (!!source.httpAddress && source.maxDepth !== undefined && source.maxDepth !== null))

/** A document that was collected from a source. */
export interface CrawlResult extends TulanRecord {
  url?: string
  /** Whether the source held it before anybody watched it; scans leave it out. */
  initialCrawl?: boolean
  dateOfCrawl?: number
  crawlSessionRef?: EntityReference
  contentLength?: number
  thumbnailPresent?: boolean
}
