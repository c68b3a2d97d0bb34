import type { Page } from '@playwright/test'

/**
 * Follows the page's requests from now on. The answer waits until they have paused for half a second, and says
 * whether they have done so within half a minute.
 */
export function watchRequests(page: Page): () => Promise<boolean> {
  const pending = new Set<unknown>()
  let lastChange = 0
  const finish = (request: unknown) => pending.delete(request) && (lastChange = Date.now())
  page.on('request', (request) => pending.add(request))
  page.on('requestfinished', finish)
  page.on('requestfailed', finish)

  return async function settled() {
    const start = (lastChange = Date.now())
    const isBusy = () => pending.size > 0 || Date.now() - lastChange < 500
    while (isBusy() && Date.now() - start < 30_000) {
      // On a busy machine the page may not yet have got to its next request.
      await page.evaluate(() => new Promise((idle) => requestIdleCallback(idle, { timeout: 2000 })))
      await page.waitForTimeout(100)
    }
    // Charts draw themselves on a canvas, whose animation a screenshot can't skip.
    if (await page.locator('canvas').count()) await page.waitForTimeout(1000)
    return !isBusy()
  }
}
