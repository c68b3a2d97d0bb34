import type { CrawlResource, CrawlResourceType } from './crawlResource'

const subdomain = import.meta.env.VITE_FTP_DROP_SUBDOMAIN as string
const domain = import.meta.env.VITE_FTP_DROP_DOMAIN as string

/** Folders on the server have plain names: "Çalışma 2" is "_ALI_MA_2". */
const folderOf = (name: string) => name.toUpperCase().replace(/[^A-Za-z0-9_]/g, '_')

/** What only a drop folder's form fills in, without showing it. */
const noFolder: Partial<CrawlResource> = {
  notifyUsersOnInitialCrawl: undefined,
  global: undefined,
  restrictedDomains: undefined,
  restrictedAddresses: undefined,
  fileTypesToStore: undefined,
}
const noAddress: Partial<CrawlResource> = {
  httpAddress: undefined,
  maxDepth: undefined,
  shouldCheckForUpdates: undefined,
  shouldRefresh: undefined,
}

/** What a source of this kind starts with; nothing of the kind before that its form doesn't show stays. */
export function defaultsOf(type: CrawlResourceType, name = ''): Partial<CrawlResource> {
  if (type === '.LocalCrawlResource') return { ...noFolder, ...noAddress }
  if (type === '.HttpCrawlResource') return { ...noFolder, shouldRefresh: true }
  const host = `${subdomain}.${domain}`
  return {
    shouldRefresh: true,
    notifyUsersOnInitialCrawl: true,
    maxDepth: 1,
    shouldCheckForUpdates: true,
    global: false,
    httpAddress: `http://${host}/ftp/lokal/${folderOf(name)}`,
    restrictedDomains: host,
    fileTypesToStore: ['pdf'],
    restrictedAddresses: [{ includesWithOr: [], domain, excludesWithOr: [], subdomains: [subdomain] }],
  }
}

/** Its stored kind gives a source back what it had. */
export function changeKind(source: CrawlResource, type: CrawlResourceType, stored?: CrawlResource): void {
  const fields = defaultsOf(type, source.name)
  if (stored?._class === type)
    for (const name of Object.keys({ ...noFolder, ...noAddress }) as (keyof CrawlResource)[])
      Object.assign(fields, { [name]: stored[name] })
  Object.assign(source, fields)
}

/** The same folder among those of all tenants, or among the tenant's own. */
export const movedAddress = (address: string, isGlobal: boolean): string =>
  isGlobal ? address.replace('lokal', 'global') : address.replace('global', 'lokal')

export const isGlobalAddress = (address = ''): boolean => address.includes('/global/')
