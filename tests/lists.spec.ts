/*
 * Drives record lists in a browser against a demo server: narrowing them by filters, keeping those
 * filters over a reload, keeping them apart per company, and returning to the row that was opened.
 * The tests sign in first, open lists by their hash address and read the outcome mostly from the
 * rows and the pager text. The server fixture serves two ends: its request log is emptied before a
 * step so that only later requests are looked at, and its rules can hold an answer back.
 */
import type { Locator, Page } from '@playwright/test'
import { companyId } from '../demo-server/seed/companies.ts'
import { expect, test } from './fixtures.ts'
import { signIn } from './session.ts'

/**
 * A row made only of column headers has no element with the role cell, so it is not counted and an
 * empty list gives 0.
 */
const rows = (page: Page) => page.getByRole('row').filter({ has: page.getByRole('cell') })

async function choose(page: Page, field: string, name: string): Promise<void> {
  await page.getByRole('button', { name: 'Add filter' }).click()
  // The Company box gets the focus whichever field is wanted. Waiting for that keeps a late change
  // of focus from disturbing the field used next.
  await expect(page.getByRole('combobox', { name: 'Company' })).toBeFocused()
  await page.getByRole('combobox', { name: field }).press('ArrowDown')
  await page.getByRole('option', { name }).click()
}

test('a list is narrowed, found again after a reload and asked for once', async ({ page, server }) => {
  await signIn(page, 'safety')
  await page.goto('/main#/list/zones')
  await expect(page.getByText('1–10 of 49')).toBeVisible()

  await choose(page, 'Company', 'Sarıçay Tekstil')
  await expect(rows(page)).toHaveCount(6)
  await choose(page, 'Created by', 'Emre Taşdelen')
  // Filters hold together: none of the company's six records was created by this person, so adding
  // the second one empties the list.
  await expect(page.getByText('No record fits these filters.')).toBeVisible()
  await page.getByRole('button', { name: 'Remove the filter “Created by: Emre Taşdelen”' }).click()
  await expect(rows(page)).toHaveCount(6)
  await page.getByRole('button', { name: 'Add filter' }).click()
  await page.getByRole('button', { name: 'Created on' }).last().click()
  await page.getByText('This year').click()
  await expect(page.getByText(/^Created on: 1 Jan \d+ - 31 Dec/)).toBeVisible()
  await expect(rows(page)).toHaveCount(0)
  await page.getByRole('button', { name: /Remove the filter “Created on/ }).click()
  await expect(rows(page)).toHaveCount(6)

  // Emptied before the reload, so the check below sees one query exactly. A first query without
  // the filter, followed by one with it, would fail there.
  server.control.requests.length = 0
  await page.reload()
  await expect(page.getByText('Company: Sarıçay Tekstil')).toBeVisible()
  await expect(rows(page)).toHaveCount(6)
  const asked = server.control.requests.filter(({ path }) => path.startsWith('tulan/zone/'))
  expect(asked.map(({ path }) => path)).toEqual(['tulan/zone/query'])

  // A second page of the same context shares cookies and local storage, but not session storage.
  // All 49 records show up in it, so the filter stays with the page it was set in.
  const another = await page.context().newPage()
  await another.goto('/main#/list/zones')
  await expect(another.getByText('1–10 of 49')).toBeVisible()

  await choose(page, 'Created by', 'Emre Taşdelen')
  await page.getByRole('button', { name: 'Remove filters' }).click()
  await expect(page.getByText('1–10 of 49')).toBeVisible()
})

test("a company's list has its records, and archived ones when they are asked for", async ({ page }) => {
  await signIn(page, 'admin')
  const companyRef = { _id: companyId('textile'), type: 'COMPANY' }
  const name = '<img src=x onerror=alert(1)>'
  await page.request.post('/rest/tulan/zone', {
    data: { name, zoneType: 'AREA', archived: true, companyRef },
  })

  await page.goto(`/main#/company/${companyRef._id}/list/zones`)
  // The archived zone just posted is not among these six. The button then shows it alone, hence
  // one row and not seven.
  await expect(rows(page)).toHaveCount(6)
  await page.getByRole('button', { name: 'Click to see them' }).click()
  await expect(rows(page)).toHaveCount(1)
  // The name has to be shown as plain text to be found here; read as markup it would not name the
  // link.
  await expect(page.getByRole('link', { name })).toBeVisible()
})

test('every company has filters of its own', async ({ page, server }) => {
  await signIn(page, 'admin')
  const listOf = (key: string) => page.goto(`/main#/company/${companyId(key)}/list/preventives`)
  const filter = page.getByRole('button', { name: /^Remove the filter “Companies: Yıldırak/ })
  await listOf('metal')
  // What is drawn on a canvas has no elements to look up, so the click goes to a point that must
  // lie on the bar of the expected company.
  await page
    .getByRole('figure', { name: 'Companies' })
    .locator('canvas')
    .click({ position: { x: 40, y: 10 } })
  await expect(filter).toBeVisible()

  server.control.requests.length = 0
  await listOf('textile')
  // An absence check passes at once on a page that is still loading. The company's name and a
  // first row are therefore awaited before the filter is expected to be gone.
  await expect(page.getByRole('main').getByText('Sarıçay Tekstil').first()).toBeVisible()
  await expect(rows(page).first()).toBeVisible()
  await expect(filter).toBeHidden()
  const asked = server.control.requests.find(({ path }) => path.startsWith('tulan/preventive/query'))
  // Arrays must match in length here, so an id left over from the other company would fail as
  // well.
  expect(asked!.body).toMatchObject({ companyIds: [companyId('textile')] })
  await listOf('metal')
  await expect(filter).toBeVisible()
})

for (const [device, width, height] of [
  ['desk', 1440, 600],
  ['phone', 390, 844],
] as const)
  test(`who goes back finds the opened row where it was, at a ${device}`, async ({ page, server }) => {
    await page.setViewportSize({ width, height })
    await signIn(page, 'admin')
    const list = page.locator('.data-table--main')
    const pager = page.getByRole('group', { name: 'Pages' })
    const scrolled = () => page.evaluate(() => window.scrollY)
    async function openAndReturn(row: Locator, goBack: () => Promise<unknown>): Promise<void> {
      await row.scrollIntoViewIfNeeded()
      const place = await scrolled()
      // From a place of 0 the checks for the top of the page and for the way back would prove
      // nothing.
      expect(place).toBeGreaterThan(0)
      await row.click()
      await expect(list).toBeHidden()
      await expect.poll(scrolled).toBe(0)
      await goBack()
      await expect(row).toBeInViewport()
      await expect(row).toBeFocused()
      await expect.poll(scrolled).toBe(place)
    }

    await page.goto('/main#/list/zones')
    await pager.getByRole('combobox').selectOption('50')
    await expect(pager).toContainText('1–50 of')
    // Counting starts at 0, so this is the fortieth link of a page of 50, well below the first
    // screen at both sizes.
    const zone = list.locator('a[href^="#/zone/"]').nth(39)
    server.control.addRule({ path: 'tulan/zone/query*', delay: 700 })
    await openAndReturn(zone, () => page.goBack())
    const trail = page.locator('.breadcrumb-bar').getByRole('link', { name: 'Zones' })
    await openAndReturn(zone, () => trail.first().click())

    // Of these the server sends the first 75 before the others.
    await page.goto(`/main#/company/${companyId('shipyard')}/list/employee`)
    await expect.poll(scrolled).toBe(0)
    // Three digits in the total mean that more than the first 75 have arrived. Page 9 starts at (9
    // - 1) × 10 + 1 = 81, which lies beyond them.
    await expect(pager).toContainText(/of \d{3}/)
    await pager.getByRole('textbox').fill('9')
    await pager.getByRole('textbox').press('Enter')
    await expect(pager).toContainText('81–90')
    await openAndReturn(list.locator('a[href*="/employee/"]').nth(9), () => page.goBack())
    await expect(pager).toContainText('81–90')

    // Here the page is as high before its rows come.
    await page.setViewportSize({ width, height: 1600 })
    await page.goto('/main#/list/preventives')
    const action = list.locator('a[href^="#/preventive/"]').nth(5)
    await action.click()
    await expect(list).toBeHidden()
    await page.goBack()
    await expect(action).toBeFocused()
  })
