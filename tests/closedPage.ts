import { expect, type Locator, type Page } from '@playwright/test'

const storedText = (page: Page) => page.evaluate(() => JSON.stringify(localStorage))

/** Types into a field and hides the page in the same moment; then the phone ends it without a word. */
export async function typeAndClose(page: Page, field: Locator, text: string): Promise<void> {
  const before = await field.evaluate((input: HTMLTextAreaElement, typed) => {
    const kept = JSON.stringify(localStorage)
    input.value = typed
    input.dispatchEvent(new Event('input', { bubbles: true }))
    document.dispatchEvent(new Event('visibilitychange'))
    return kept
  }, text)
  await expect.poll(() => storedText(page)).not.toBe(before)
  const crashed = page.waitForEvent('crash')
  const devTools = await page.context().newCDPSession(page)
  devTools.send('Page.crash').catch(() => {})
  await crashed
}
