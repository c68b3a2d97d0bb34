import type { Session } from '../session.ts'
import { median, withGoal } from './measurement.ts'

const runs = 5

interface PageToMeasure {
  address: string
  /** Selects what a person needs to begin. */
  usable: string
  /** The sample account that is signed in. */
  account?: string
  /** In kB: script and style, and everything. */
  goals?: { code?: number; all?: number }
}

async function visit({ browser, server, signIn }: Session, { address, usable, account }: PageToMeasure) {
  const context = await browser.newContext({ locale: 'en-GB' })
  if (account) await signIn(context, account)
  const page = await context.newPage()
  const network = await context.newCDPSession(page)
  await network.send('Network.enable')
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
  await context.close()
  return { time, files: [...files.values()] }
}

const kilobytes = (files: { bytes: number }[]) =>
  Math.round(files.reduce((sum, { bytes }) => sum + bytes, 0) / 1000)

/**
 * Visits a page with an empty cache: the bytes on the wire, and the time until it can be used. `FILES=true`
 * also prints each file.
 *
 * @example
 * await firstVisit(session, { address: '/main#/list/zones', usable: 'main tbody tr', account: 'admin' })
 */
export async function firstVisit(session: Session, page: PageToMeasure) {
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
  }
}
