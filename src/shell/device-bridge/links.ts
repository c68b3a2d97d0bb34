export const schemes = ['tasmolinde', 'morvanel', 'quillmar']
export const pages = ['server-picker', 'login', 'main', 'tokened']

/** Links that the system hands to another app. Any other kind might run code in ours. */
const otherApps = ['mailto:', 'tel:', 'sms:', 'geo:', 'market:', 'itms-apps:']
const qrRoute = '#/qr-code/'

export interface LinkTarget {
  /** Where to go; nowhere when the page is there already. */
  address?: string
  /** One of the app's own pages. */
  isLocal?: boolean
  /** Opened as a new entry of the history. */
  isShortLink?: boolean
  /** The server that has issued a web link. */
  server?: string
}

/** The page that a path names; a server's root leads to the main page. */
export function pageOf({ pathname }: { pathname: string }): string | undefined {
  const name = pathname.slice(pathname.lastIndexOf('/') + 1).replace(/\.html$/, '') || 'main'
  return pages.find((page) => page === name)
}

/** Only the pages: under its other local paths the shell hands out any file of the device. */
function localPage(link: URL, here: URL): LinkTarget | undefined {
  const page = pageOf(link)
  if (!page) return undefined
  const isSamePage = page === pageOf(here) && link.search === here.search
  // A page that was opened with a query has moved on from the link that opened it.
  const isThere = link.hash === here.hash || (here.search && !link.hash.includes(qrRoute))
  if (isSamePage && isThere) return {}
  // The worker also serves a page without its ending, and another spelling would load it anew.
  const path = isSamePage ? here.pathname : `./${page}.html`
  return { address: new URL(path + link.search + link.hash, here).href, isLocal: true }
}

function webLink(link: URL, here: URL): LinkTarget | undefined {
  const server = link.origin
  if (link.href.includes('/rest/s/')) return { address: link.href, isShortLink: true, server }
  const isCode = link.hash.includes(qrRoute) && pageOf(link) !== 'tokened'
  const page = isCode ? new URL(`./main${qrRoute}${link.hash.split(qrRoute).at(-1)}`, here) : link
  const target = localPage(page, here)
  return target && { ...target, server }
}

/** What following a link means on the page `here`; nothing for one that is refused. Throws for a broken one. */
export function targetOf(text: string, here: URL): LinkTarget | undefined {
  const scheme = schemes.find((name) => text.startsWith(`${name}://`))
  const link = new URL(scheme ? text.slice(`${scheme}://`.length).replace(/^(?!\/)/, './') : text, here)
  if (link.protocol === here.protocol && link.host === here.host) return localPage(link, here)
  if (scheme) return undefined
  if (link.protocol === 'http:' || link.protocol === 'https:') return webLink(link, here)
  return otherApps.includes(link.protocol) ? { address: link.href } : undefined
}
