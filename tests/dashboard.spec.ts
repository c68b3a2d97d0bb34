/*
 * Follows figures from the dashboard to the lists behind them and compares the two. A test reads a
 * number from a tile or link, opens it, and expects the same number in the list. The server of the
 * test is changed beforehand where a figure has to fail, be late or fall into this year, and its
 * log of requests shows which period was asked for.
 */
import type { Page } from '@playwright/test'
import { companyId } from '../demo-server/seed/companies.ts'
import { expect, test } from './fixtures.ts'
import { signIn } from './session.ts'

const tile = (page: Page, name: string) =>
  page.locator(':is(#stats1, .figure-list) .stat-tile').filter({ hasText: name })
/**
 * Rows without a cell, such as those that hold only column headers, are left out, so first() is a
 * row of data.
 */
const rows = (page: Page) =>
  page
    .getByRole('main')
    .getByRole('row')
    .filter({ has: page.getByRole('cell') })

test('the administrator sees what is due and gets to the people concerned', async ({ page, server }) => {
  // One figure fails and others take a minute. The remaining tiles have to show their numbers
  // regardless, and the failed one shows a dash.
  server.control.addRule(
    { path: 'tulan/stats/TASK/*', status: 500 },
    { path: 'tulan/metric/query/*', delay: 60_000 },
  )
  await signIn(page, 'admin')
  await page.goto('/main')
  await expect(tile(page, 'Companies')).toContainText('12')
  await expect(tile(page, 'Tasks')).toContainText('–')
  await expect(page.locator('.figure-list').getByText('Locations')).toHaveCount(1)

  const today = page.locator('#summaries_today')
  await today.locator('summary', { hasText: 'Examinations' }).click()
  const due = today.getByRole('link', { name: /^Examinations due: \d+$/ })
  // From a text like "Examinations due: 7" this takes 7, the sum that the list must give.
  const count = Number((await due.textContent())!.match(/\d+/)![0])
  await due.click()
  await expect(page.getByText('Type: Examinations')).toBeVisible()
  // Only cells made up of digits count. With 3 and 4 in two rows the sum is 7, and the first text
  // belongs to the first row, whose list is opened below.
  const counts = await rows(page).getByText(/^\d+$/).allTextContents()
  expect(counts.reduce((sum, text) => sum + Number(text), 0)).toBe(count)

  await rows(page).first().getByRole('button', { name: 'Show list' }).click()
  await expect(page.getByRole('dialog').getByText(`of ${counts[0]}`)).toBeVisible()
})

test('a specialist gets from a figure to just what it counts, and from the map to its companies', async ({
  page,
  server,
}) => {
  // One company loses its address, and the map further down must still be drawn.
  server.store.put('company', { ...server.store.get('company', companyId('textile'))!, address: null })
  // The figures are of this year, which may have just begun.
  for (const path of ['incident', 'training'])
    server.store.putAll(
      path,
      server.store.all(path).map((record) => ({ ...record, creationDate: Date.now() })),
    )
  await signIn(page, 'safety')
  await page.goto('/main')
  for (const name of ['Companies', 'Occupational accident', 'Trainings']) {
    await expect(tile(page, name)).toContainText(/\d/)
    // A tile may hold more than one number, and the last is the one compared with the list's
    // total.
    const count = (await tile(page, name).textContent())!.match(/\d+/g)!.at(-1)
    await tile(page, name).click()
    await expect(page.getByText(`of ${count}`)).toBeVisible()
    await page.goBack()
  }

  const map = page.getByRole('figure', { name: 'Companies by province' })
  await map.locator('canvas').waitFor()
  // A canvas has no elements to press, so the province is reached through the row and button that
  // the figure offers beside it.
  await map.getByRole('row', { name: 'Konya' }).getByRole('button').press('Enter')
  await expect(rows(page)).toHaveText([/Derbent Makarna Konya Tesisi/])
})

test('a region has its own figures, of this year or of all', async ({ page, server }) => {
  await signIn(page, 'admin')
  await page.goto('/main')
  await page.getByRole('button', { name: 'Regions' }).click()
  await page.getByRole('link', { name: 'Ege Bölgesi' }).click()
  await expect(page.getByRole('heading', { name: 'Region : Ege Bölgesi' })).toBeVisible()
  await expect(tile(page, 'Companies')).not.toContainText('12')
  // The last figure of the first period to be asked for.
  await expect(page.getByRole('main')).toContainText(/Trainings\s*\d/)

  // The log is emptied in place, so that what is found below was asked for after the click and not
  // while the page was loading.
  server.control.requests.length = 0
  await page.getByRole('button', { name: 'All years' }).click()
  const paths = () => server.control.requests.map(({ path }) => path)
  await expect.poll(paths).toContain('tulan/stats/TRAININGSESSION/AUTHORIZED')
  await expect(page.getByRole('main')).toContainText(/Trainings\s*\d/)
  // This is checked once the new figure is visible, as an empty log would pass without proving
  // anything.
  expect(paths()).not.toContain('tulan/stats/TRAININGSESSION/AUTHORIZED/CURRENT_YEAR')
})

for (const [figure, entry] of [
  ['Near misses', 'near-misses'],
  ['Companies', 'companies'],
  ['Tasks', 'tasks'],
] as const)
  test(`${figure} of a group say so until the menu opens the whole list`, async ({ page }) => {
    const group = page.getByText('Region: Kocaeli', { exact: true })
    const shown = page.getByRole('group', { name: 'Pages' }).getByRole('status')
    const menu = page.getByRole('navigation', { name: 'Menu' }).getByTestId(`menu-item-${entry}`)
    await signIn(page, 'admin')
    await page.goto('/main')
    await page.getByRole('button', { name: 'Company groups' }).click()
    await page.getByRole('link', { name: 'Kocaeli' }).click()
    await tile(page, figure).first().click()
    await expect(group).toBeVisible()
    await expect(shown).toHaveText(/of \d+$/)
    const ofGroup = await shown.innerText()
    const filters = page.locator('.closable-chip')
    // The chips are kept word for word, because going back must restore every filter and not just
    // the region.
    const asOpened = await filters.allInnerTexts()

    await menu.first().click()
    await expect(group).toBeHidden()
    await expect(shown).not.toHaveText(ofGroup)
    await page.goBack()
    await expect(filters).toHaveText(asOpened)
    await expect(shown).toHaveText(ofGroup)
    await page.getByRole('button', { name: 'Remove the filter “Region: Kocaeli”' }).click()
    await expect(group).toBeHidden()
    await expect(shown).not.toHaveText(ofGroup)
    // A removed filter must not come back from the address or from anything the browser has
    // stored.
    await page.reload()
    await expect(shown).not.toHaveText(ofGroup)
  })
