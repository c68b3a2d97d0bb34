/*
 * Measures where things are on the page at several window sizes, on paper and while data is still
 * loading. Positions are taken as boxes before and after a step and compared, so each measurement
 * has to wait until the right state is on the screen. Some tests slow down or hold back a request
 * to make a passing state last long enough to be measured. Others change records in the demo store
 * so that a table gets unusually long contents.
 */
import type { Locator, Page } from '@playwright/test'
import { companyId } from '../demo-server/seed/companies.ts'
import { expect, test } from './fixtures.ts'
import { reopenAs, signIn } from './session.ts'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

/** The names of the page's buttons that overlap an area of the window. */
const buttonsAt = (page: Page, area: Awaited<ReturnType<Locator['boundingBox']>>) =>
  page.locator('main :is(button, .v-btn):visible').evaluateAll(
    (buttons, { x, y, width, height }) =>
      buttons
        .filter((button) => {
          // The comparisons are strict, so a button that merely touches the edge of the area
          // doesn't overlap it.
          const { left, right, top, bottom } = button.getBoundingClientRect()
          return right > x && left < x + width && bottom > y && top < y + height
        })
        .map((button) => button.ariaLabel ?? button.textContent.trim()),
    area!,
  )

test.beforeEach(({ page }) => signIn(page, 'admin'))

for (const width of [1440, 360]) {
  test(`at ${width} pixels toasts have one place, and no button lies there or where Cancel was`, async ({
    page,
    server,
  }) => {
    await page.setViewportSize({ width, height: 740 })
    await page.goto(`/main#/department/${server.store.all('department')[0]!._id}`)
    await button(page, 'Edit').click()
    // The failed saving is what brings up a toast. It also leaves the form open, so that Cancel
    // can be measured next.
    server.control.addRule({ path: 'tulan/department', method: 'PUT', status: 500, times: 1 })
    await button(page, 'Save').click()
    const toast = page.locator('.toast-host').getByRole('alert')
    const place = await toast.boundingBox()
    expect(await buttonsAt(page, place)).toEqual([])

    // Measured before the click, as the button is gone afterwards. A second click at the same
    // place must not hit Delete.
    const cancel = await button(page, 'Cancel').boundingBox()
    await button(page, 'Cancel').click()
    // Collecting the buttons doesn't wait, so without this the check could pass simply because
    // Delete hadn't appeared yet.
    await button(page, 'Delete').waitFor()
    expect(await buttonsAt(page, cancel)).not.toContain('Delete')

    await page.goto('/main#/list/zones')
    await button(page, 'Add filter').waitFor()
    // The toast is still there after the move to a list, and has to be in the very same place
    // although the page differs.
    expect(await toast.boundingBox()).toEqual(place)
    expect(await buttonsAt(page, place)).toEqual([])
  })
}

test('a viewed record has its values in three columns, and a dash for each empty one', async ({
  page,
  server,
}) => {
  await page.setViewportSize({ width: 1440, height: 900 })
  await page.goto(`/main#/location/${server.store.all('location')[0]!._id}`)
  const values = page.locator('.form-field__value')
  await expect(values.filter({ hasText: '—' }).first()).toBeVisible()
  expect(await values.allInnerTexts()).not.toContain('')
  // Left edges are rounded, so that fractions of a pixel don't count as columns of their own.
  // Three different edges then mean three columns.
  const starts = await values.evaluateAll((all) =>
    all.map((value) => Math.round(value.getBoundingClientRect().x)),
  )
  expect(new Set(starts).size).toBe(3)
})

test('paper gets each table of a record whole, and no buttons', async ({ page, server }) => {
  const countOf = ({ attendeeRefs }: object & { attendeeRefs?: unknown }) => (attendeeRefs as object[]).length
  // More than ten attendees are needed, since the table shows ten rows at first and a shorter one
  // would be whole anyway.
  const training = server.store.all('training').find((one) => one.completed && countOf(one) > 10)!
  await page.goto(`/main#/training/${training._id}`)
  await page.emulateMedia({ media: 'print' })
  const attendees = page.getByRole('table', { name: 'Attendees' })
  const rows = attendees.locator('tbody > tr')
  await expect(rows).toHaveCount(10)
  // Emulating print changes the styles but doesn't announce printing. The event is sent by hand,
  // and it is what makes the table show the rest of its rows.
  await page.evaluate(() => void dispatchEvent(new Event('beforeprint')))
  await expect(rows).toHaveCount(countOf(training))
  await expect(page.locator('.v-btn').filter({ visible: true })).toHaveCount(0)
  // What is cut can't be read: the browser prints it smaller instead.
  const cut = await attendees.evaluate((table) =>
    [...document.querySelectorAll('body *')]
      .filter((place) => place.contains(table) && place.scrollWidth > place.clientWidth)
      .filter((place) => getComputedStyle(place).overflowX !== 'visible')
      .map(({ className }) => className),
  )
  // Looks at each element around the table whose contents are wider than itself and which doesn't
  // let them show outside. The list holds class names, so a failure tells which element cuts.
  expect(cut).toEqual([])

  // The choice that says what a part is about stays.
  await page.goto(`/main#/zone/${server.store.all('zone')[0]!._id}`)
  // Of the buttons in this group one is left on paper.
  await expect(page.getByRole('group', { name: 'Scope of work' }).getByRole('button')).toHaveCount(1)
})

test('the list of sections marks the one that it led to', async ({ page, server }) => {
  await page.setViewportSize({ width: 1440, height: 900 })
  await page.goto(`/main#/employee/${server.store.all('employee')[0]!._id}`)
  const sections = page.getByRole('navigation', { name: 'Sections of this page' })
  // Waits until this section has its count, so that the list of sections is complete before one of
  // them is chosen.
  await sections.getByRole('button', { name: /^Documents \(/ }).waitFor()
  await button(page, 'Past employments').click()
  await expect(sections.locator('[aria-current]')).toHaveText('Past employments')
})

test("the menu shows the open company first, and marks a record's list", async ({ page, server }) => {
  const menu = page.getByRole('navigation', { name: 'Menu' })
  await page.goto(`/main#/zone/${server.store.all('zone')[0]!._id}`)
  await expect(menu.locator('[aria-current]').last()).toHaveText('Zones')
  await expect(menu.locator('[aria-current]').last()).toBeInViewport()

  await page.goto(`/main#/company/${companyId('shipyard')}`)
  await expect(menu.getByText('Mavikum Tersanecilik')).toBeInViewport()
  await expect(menu.locator('.side-menu__context .sidebar-entry').last()).toBeInViewport()

  await page.goto(`/main#/company/${companyId('shipyard')}/new-zone`)
  await page.getByRole('button', { name: 'Save', exact: true }).waitFor()
  await expect(menu.locator('[aria-current]').first()).toBeInViewport()
})

test('on a phone the trail is the way back to the list', async ({ page, server }) => {
  await page.setViewportSize({ width: 360, height: 740 })
  await page.goto(`/main#/zone/${server.store.all('zone')[0]!._id}`)
  const steps = page.locator('#breadcrumb').getByRole('listitem')
  // A list of texts has to match in number as well, so the trail consists of this one step.
  await expect(steps).toHaveText(['Zones'])
  await steps.getByRole('link').click()
  await expect(page).toHaveURL(/\/list\/zones$/)
})

test('a table goes to any page, and remembers its page size', async ({ page }) => {
  await page.goto('/main#/list/zones')
  const shown = page.getByRole('group', { name: 'Pages' }).getByRole('status')
  await expect(shown).toHaveText(/^1–10 of/)
  await button(page, 'Last page').press('Enter')
  // The \1 repeats the number caught before it: "41–47 of 47" fits, "41–50 of 97" doesn't. So the
  // last row shown is the last there is.
  await expect(shown).toHaveText(/–(\d+) of \1$/)
  await expect(button(page, 'Last page')).toBeFocused()
  await button(page, 'First page').click()
  await expect(shown).toHaveText(/^1–10 of/)

  const number = page.getByRole('textbox', { name: 'Page number' })
  // A number beyond the end leads to the last page and isn't refused.
  await number.fill('999')
  await number.press('Enter')
  await expect(shown).toHaveText(/–(\d+) of \1$/)
  await number.fill('4')
  await number.press('Enter')
  await expect(shown).toHaveText(/^31–40 of/)
  await page.getByLabel('Rows per page').selectOption('25')
  // Page 4 began at row 31. With 25 rows to a page that row is on the second, 26–50, so the reader
  // stays near the same rows. Both page and size have to survive the reload.
  await expect(shown).toHaveText(/^26–50 of/)
  await page.reload()
  await expect(shown).toHaveText(/^26–50 of/)
})

test('no column makes the rows of records higher, and their names stay in sight', async ({
  page,
  server,
}) => {
  const address = 'non-conformity'
  // The newest finding is altered because it has to be among the first rows of the list, in sight
  // without paging.
  const newest = server.store.all(address).toSorted((a, b) => +b.findingDate! - +a.findingDate!)[0]!
  const name = 'A rope that has been cut in two places '.repeat(3).trim()
  // Nine zones in one cell would make the row higher if the cell were allowed to wrap.
  const zoneRefs = server.store.all('zone').slice(0, 9)
  server.store.put(address, { ...newest, name, zoneRefs })

  await page.setViewportSize({ width: 1280, height: 720 })
  await page.goto('/main#/list/nonConformities')
  const rows = page.locator('.data-table tbody tr')
  const link = rows.getByRole('link', { name })
  await expect(link).toBeInViewport()
  const heights = await rows.evaluateAll((all) => all.map((row) => row.clientHeight))
  // One pixel of difference is allowed between the highest and the lowest row.
  expect(Math.max(...heights)).toBeLessThanOrEqual(Math.min(...heights) + 1)

  // Focusing the last of the nine zones scrolls the table sideways. The name of the record has to
  // remain partly visible all the same.
  await rows
    .getByRole('link', { name: String(zoneRefs[8]!.name) })
    .first()
    .focus()
  await expect(link).toBeInViewport({ ratio: 0.1 })
  await link.hover()
  await expect(page.getByTitle(name)).toBeVisible()
})

test('what comes late takes the place of nothing that is there already', async ({ page, server }) => {
  const { store, control } = server
  await page.goto(`/main#/machinery/${store.all('machinery')[0]!._id}`)
  let arrive = () => {}
  // The promise hands over its resolve function at once, so calling arrive later lets the request
  // held back below go on.
  const arrived = new Promise<void>((resolve) => (arrive = resolve))
  // Holds back the file of one field. Its neighbour is measured while the file is missing and
  // again after it has come, and must not have moved.
  await page.route(/MachineryTypeSelect/, async (route) => {
    await arrived
    await route.continue()
  })
  await button(page, 'Edit').click()
  const brand = page.getByRole('textbox', { name: 'Make', exact: true })
  const seen = await brand.boundingBox()
  arrive()
  await page.getByRole('combobox', { name: 'Equipment type' }).waitFor()
  expect(await brand.boundingBox()).toEqual(seen)

  // The delay gives time to measure the button before the answer on permissions arrives. The other
  // button becoming enabled is the sign that it has.
  control.addRule({ path: 'tulan/auth-delegation/can-modify-entity/*', delay: 700 })
  await reopenAs(page, 'safety', `/main#/zone/${store.all('zone')[0]!._id}`)
  const deletion = await button(page, 'Request deletion').boundingBox()
  await expect(button(page, 'Request permission to change')).toBeEnabled()
  expect(await button(page, 'Request deletion').boundingBox()).toEqual(deletion)

  control.addRule({ path: 'tulan/zone/*', delay: 700 })
  await page.goto('/main#/list/zones')
  const heading = page.getByRole('columnheader', { name: 'Name' })
  // The delayed answer keeps the table busy. Until the rows come the heading has to be hidden, so
  // that it doesn't appear first and then shift.
  await page.locator('.data-table[aria-busy=true]').waitFor()
  await expect(heading).toBeHidden()
  await expect(heading).toBeVisible()
})
