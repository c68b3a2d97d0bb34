import type { Browser } from 'playwright-core'

const runs = 5
const median = (values: number[]) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]!

interface PageToMeasure {
  page: string
  address: string
  /** What a person needs to begin. */
  usable: string
}

const pages: PageToMeasure[] = [{ page: 'login', address: '/login', usable: 'input[type=password]' }]

/** Compressed bytes of the first visit, and the time until the page can be used, with an empty cache. */
export async function measurePages(browser: Browser, url: string) {
  const table: Record<string, { 'kB received': number; requests: number; 'usable after ms': number }> = {}
  for (const { page: name, address, usable } of pages) {
    const times: number[] = []
    let bytes = 0
    let requests = 0
    for (let run = 0; run < runs; run++) {
      const context = await browser.newContext({ locale: 'en-GB' })
      const page = await context.newPage()
      const session = await context.newCDPSession(page)
      await session.send('Network.enable')
      bytes = 0
      requests = 0
      session.on('Network.loadingFinished', ({ encodedDataLength }) => {
        bytes += encodedDataLength
        requests++
      })
      const start = performance.now()
      await page.goto(url + address, { waitUntil: 'commit' })
      await page.locator(usable).first().waitFor()
      times.push(performance.now() - start)
      await page.waitForLoadState('networkidle')
      await context.close()
    }
    table[name] = {
      'kB received': Math.round(bytes / 1000),
      requests,
      'usable after ms': Math.round(median(times)),
    }
  }
  return table
}
