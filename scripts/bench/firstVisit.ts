import type { BrowserContext } from '@playwright/test'
import { isOnce, type Measured, median, repeat, withGoal } from './measurement.ts'

const runs = repeat(5)
/** Bytes a second, and milliseconds. */
const slowPhone = { offline: false, latency: 300, downloadThroughput: 90_000, uploadThroughput: 40_000 }

interface PageToMeasure {
  address: string
  /** Selects what a person needs to begin. */
  usable: string
  /** The sample account that is signed in. */
  account?: string
  /** In kB: script and style, and everything. */
  goals?: { code?: number; all?: number }
}

async function open(
  { server }: Measured,
  context: BrowserContext,
  { address, usable }: PageToMeasure,
  connection?: typeof slowPhone,
) {
  const page = await context.newPage()
  const network = await context.newCDPSession(page)
  await network.send('Network.enable')
  if (connection) await network.send('Network.emulateNetworkConditions', connection)
  const files = new Map<string, { path: string; isCode: boolean; bytes: number }>()
  network.on('Network.responseReceived', ({ requestId, type, response }) => {
    const isCode = type === 'Script' || type === 'Stylesheet'
    files.set(requestId, { path: response.url.replace(server.url, '').slice(0, 80), isCode, bytes: 0 })
  })
  network.on('Network.loadingFinished', ({ requestId, encodedDataLength }) => {
    const file = files.get(requestId)
    if (file) file.bytes = encodedDataLength
  })
  const start = performance.now()
  await page.goto(server.url + address, { waitUntil: 'commit' })
  await page.locator(usable).first().waitFor()
  const time = performance.now() - start
  await page.waitForLoadState('networkidle')
  await page.close()
  return { time, files: [...files.values()] }
}

async function visit(session: Measured, page: PageToMeasure) {
  const context = await session.browser.newContext({ locale: 'en-GB' })
  if (page.account) await session.signIn(context, page.account)
  const first = await open(session, context, page)
  const second = isOnce ? first : await open(session, context, page, slowPhone)
  await context.close()
  return { ...first, secondTime: second.time }
}

const kilobytes = (files: { bytes: number }[]) =>
  Math.round(files.reduce((sum, { bytes }) => sum + bytes, 0) / 1000)

/**
 * Visits a page with an empty cache: the bytes on the wire, and the time until it can be used; then again, with
 * a slow phone's connection. `FILES=true` also prints each file.
 *
 * @example
 * await firstVisit(session, { address: '/main#/list/zones', usable: 'main tbody tr', account: 'admin' })
 */
export async function firstVisit(session: Measured, page: PageToMeasure) {
  const visits = []
  for (let run = 0; run < runs; run++) visits.push(await visit(session, page))
  const { files } = visits.at(-1)!
  const code = files.filter(({ isCode }) => isCode)
  if (process.env.FILES === 'true') {
    console.log(page.address)
    for (const { bytes, path } of files.toSorted((a, b) => b.bytes - a.bytes))
      console.log(String(bytes).padStart(8), path)
  }
  return {
    'script and style, kB': withGoal(kilobytes(code), page.goals?.code),
    'in files': code.length,
    'all, kB': withGoal(kilobytes(files), page.goals?.all),
    requests: files.length,
    'usable after ms': Math.round(median(visits.map(({ time }) => time))),
    'again, slow phone, ms': Math.round(median(visits.map(({ secondTime }) => secondTime))),
  }
}
