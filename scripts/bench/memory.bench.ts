/*
 * Walks one browser tab through lists and records and samples its heap and node count at even
 * distances. Moves happen by changing the hash, so the document stays the same and whatever it
 * doesn't release adds up. Each round opens a list and its first record; after every `step` pages
 * the tab returns to the dashboard for a sample, and the last samples yield the growth.
 */
import { companyId } from '../../demo-server/seed/companies.ts'
import { isOnce, type Measurement, withGoal } from './measurement.ts'

const step = isOnce ? 2 : 40
/**
 * Five samples in either mode, of which the growth at the end needs at least three.
 */
const pages = 5 * step
/** In per cent, over the last two steps. */
const mostGrowth = 5

const company = `/company/${companyId('metal')}`
const lists = [
  ...['incidents', 'trainings', 'machineries', 'inspections', 'zones', 'operations', 'departments'],
  ...['locations', 'psychotechnic-examinations', 'custom-employee-groups'],
].map((name) => `/list/${name}`)
const addresses = [...lists, `${company}/list/employee`, `${company}/list/metrics`]

/** What a tab holds after many lists and records, each time back on the dashboard: it must level off. */
export default (async ({ browser, server, signIn }) => {
  const context = await browser.newContext({ locale: 'en-GB', viewport: { width: 1440, height: 900 } })
  await signIn(context, 'admin')
  const page = await context.newPage()
  await page.goto(`${server.url}/main#/dash`)
  const inspector = await context.newCDPSession(page)
  const open = async (address: string) => {
    await page.evaluate((hash) => (location.hash = hash), address)
    await page.locator('h1').first().waitFor()
    await page.waitForLoadState('networkidle')
  }
  const held: { megabytes: number; nodes: number }[] = []
  for (let opened = 2; opened <= pages; opened += 2) {
    await open(`#${addresses[(opened / 2) % addresses.length]}`)
    const record = page.locator('main .data-table__title[href], main .data-table__title a').first()
    await record.waitFor()
    await open((await record.getAttribute('href'))!)
    // Only multiples of `step` go on to a sample: 40, 80, 120, 160 and 200 pages.
    if (opened % step) continue
    await open('#/dash')
    await page.waitForTimeout(1000)
    await inspector.send('HeapProfiler.collectGarbage')
    const { usedSize } = await inspector.send('Runtime.getHeapUsage')
    const { nodes } = await inspector.send('Memory.getDOMCounters')
    held.push({ megabytes: usedSize / 1e6, nodes })
  }
  await context.close()
  // Compares the last sample with the one two steps earlier, 200 pages with 120: 52 MB after 50 MB
  // is a growth of 4 %.
  const growth = (held.at(-1)!.megabytes / held.at(-3)!.megabytes - 1) * 100
  return {
    ...Object.fromEntries(
      held.map(({ megabytes, nodes }, index) => [
        `after ${(index + 1) * step} pages`,
        { 'held, MB': Math.round(megabytes * 10) / 10, 'nodes of pages': nodes },
      ]),
    ),
    'growth at last, %': { 'held, MB': withGoal(Math.round(growth * 10) / 10, mostGrowth) },
  }
}) satisfies Measurement
