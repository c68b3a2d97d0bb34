/*
 * Gives the offline tests a Playwright `test` whose page reaches the demo server over a line that
 * can be cut, and the steps that those tests share. The `line` fixture opens on the server's
 * address, and `baseURL` hands the line's own address to the page, so relative addresses go
 * through it. A test cuts or disturbs the line itself and calls `reconnect` to bring the page
 * back. `openForm` has to run while the line still works, as it waits until the device has stored
 * what the form reads.
 */
import type { Locator, Page } from '@playwright/test'
import { companyId } from '../../demo-server/seed/companies.ts'
import { type Line, openLine } from '../../demo-server/testing/line.ts'
import { test as base, expect } from '../fixtures.ts'

/** A phone whose connection to the server a test can cut. */
export const test = base.extend<{ line: Line }>({
  viewport: { width: 360, height: 740 },
  serviceWorkers: 'allow',
  line: async ({ server }, use) => {
    const line = await openLine(server.url)
    await use(line)
    await line.close()
  },
  // Naming `line` here makes Playwright open it for a test that uses the base address, even if the
  // test doesn't ask for it. `slow` triples the time limit.
  baseURL({ line }, use, testInfo) {
    testInfo.slow(true, 'The worker fetches hundreds of files, and a return is confirmed after seconds')
    return use(line.url)
  },
})

export const button = (within: Page | Locator, name: string) =>
  within.getByRole('button', { name, exact: true })
export const offlineSign = (page: Page) => page.getByTitle('You are offline')

/** The worker takes over once it has all files. */
export const workerIsReady = (page: Page) =>
  page.waitForFunction(() => navigator.serviceWorker.controller?.state === 'activated')

export async function reconnect(page: Page, line: Line): Promise<void> {
  // The line has to work again before the event, because the page may turn to the server as soon
  // as it hears `online`.
  line.restore()
  await page.evaluate(() => window.dispatchEvent(new Event('online')))
  await expect(offlineSign(page)).toBeHidden({ timeout: 20_000 })
}

export async function signOut(page: Page): Promise<void> {
  await page.getByRole('button', { name: /^Your account/ }).click()
  await page.getByText('Sign out', { exact: true }).click()
}

/** The addresses of the answers that the device holds, in any of its stores. */
export const storedAnswers = (page: Page) =>
  page.evaluate(async () => {
    const keys: string[] = []
    for (const name of await caches.keys())
      for (const { url } of await (await caches.open(name)).keys()) keys.push(url)
    // Opening a database that doesn't exist would create it without the store that is read below,
    // so the list of databases is asked first.
    if ((await indexedDB.databases()).some(({ name }) => name === 'tulan-offline-queue')) {
      const opening = indexedDB.open('tulan-offline-queue')
      await new Promise((resolve) => opening.addEventListener('success', resolve))
      const reading = opening.result.transaction('queryCache').objectStore('queryCache').getAllKeys()
      await new Promise((resolve) => reading.addEventListener('success', resolve))
      keys.push(...reading.result.map(String))
      // A connection left open would hold up a later upgrade or deletion of the database.
      opening.result.close()
    }
    return keys.filter((key) => key.includes('/rest/tulan/'))
  })

export const company = `/main#/company/${companyId('shipyard')}`

export async function openFindings(page: Page): Promise<void> {
  await page.goto(`${company}/list/ncrs`)
  await expect(button(page, 'New non-conformity')).toBeVisible()
}

/**
 * Asks for `getByRole` alone, so that a whole page and a region of it both fit.
 */
export async function score(form: Pick<Page, 'getByRole'>): Promise<void> {
  await form.getByRole('radio', { name: 'Matrix', exact: true }).check()
  await form.getByRole('radiogroup', { name: 'Severity' }).getByRole('radio', { name: /^4/ }).check()
  await form.getByRole('radiogroup', { name: 'Likelihood' }).getByRole('radio', { name: /^3/ }).check()
}

/** Opens the form of a finding once the device has read ahead what the form needs. */
export async function openForm(page: Page): Promise<void> {
  await openFindings(page)
  await button(page, 'New non-conformity').click()
  // The reading ahead goes on after the form is shown, so this polls. The addresses are joined to
  // one string, in which a part of one address is enough.
  await expect
    .poll(async () => (await storedAnswers(page)).join(), { timeout: 60_000 })
    .toContain('PEAR_MATRIX_COMBINED/2')
}

export async function saveFinding(page: Page, description: string): Promise<void> {
  const field = page.getByRole('textbox', { name: 'Description *' })
  await field.fill(description)
  await score(page)
  await button(page, 'Save').click()
  // The emptied field shows that the save was taken. The new, empty form must not complain about
  // its required field yet.
  await expect(field).toBeEmpty()
  await expect(page.getByText('This field must be filled in')).toBeHidden()
}
