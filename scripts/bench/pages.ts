/*
 * Measures how heavy three pages are and how soon they can be used, on a server given by its URL.
 * `measurePages` takes the pages one after another and visits each five times, every time in a
 * fresh context. `visit` signs in if needed, counts bytes through the browser's debugging protocol
 * and stops the clock at the first usable element. Sizes come from the last visit, times from the
 * median.
 */
import { createHash } from 'node:crypto'
import type { Browser, BrowserContext } from 'playwright-core'

const runs = 5
const median = (values: number[]) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]!

interface PageToMeasure {
  address: string
  /** What a person needs to begin. */
  usable: string
  signedIn?: boolean
}

const pages: Record<string, PageToMeasure> = {
  login: { address: '/login', usable: 'input[type=password]' },
  'first list': { address: '/main#/list/zones', usable: 'main table tbody tr', signedIn: true },
  dashboard: { address: '/main#/dash', usable: 'main h1', signedIn: true },
}

async function signIn(context: BrowserContext, url: string): Promise<void> {
  const Password = createHash('md5').update('Guvenli-2024').digest('hex')
  const form = { AccountName: 'admin@karacinar.example', Password }
  // The context's own requests share its cookies with its pages, so a cookie set by this answer
  // holds for the page opened afterwards.
  const answer = await context.request.post(`${url}/rest/login`, { form })
  if (!answer.ok()) throw new Error(`Signing in answered ${answer.status()}`)
}

/** One first visit with an empty cache: compressed bytes by kind, and the time until the page can be used. */
async function visit(browser: Browser, url: string, { address, usable, signedIn }: PageToMeasure) {
  const context = await browser.newContext({ locale: 'en-GB' })
  if (signedIn) await signIn(context, url)
  const page = await context.newPage()
  const session = await context.newCDPSession(page)
  await session.send('Network.enable')
  const code = new Set<string>()
  const bytes = { all: 0, code: 0 }
  // The type comes with the response and the final size only at the end, so the request's id links
  // the two.
  session.on('Network.responseReceived', ({ requestId, type }) => {
    if (type === 'Script' || type === 'Stylesheet') code.add(requestId)
  })
  session.on('Network.loadingFinished', ({ requestId, encodedDataLength }) => {
    bytes.all += encodedDataLength
    if (code.has(requestId)) bytes.code += encodedDataLength
  })
  const start = performance.now()
  // `commit` returns before the page has loaded, leaving the wait to the usable element.
  await page.goto(url + address, { waitUntil: 'commit' })
  await page.locator(usable).first().waitFor()
  const time = performance.now() - start
  // Files that arrive later still count in the bytes, but no longer in the time.
  await page.waitForLoadState('networkidle')
  await context.close()
  return { time, bytes }
}

export async function measurePages(browser: Browser, url: string) {
  const table: Record<string, Record<string, number>> = {}
  for (const [name, page] of Object.entries(pages)) {
    const visits = []
    for (let run = 0; run < runs; run++) visits.push(await visit(browser, url, page))
    const { bytes } = visits.at(-1)!
    table[name] = {
      'script and style, kB': Math.round(bytes.code / 1000),
      'all, kB': Math.round(bytes.all / 1000),
      'usable after ms': Math.round(median(visits.map(({ time }) => time))),
    }
  }
  return table
}
