/*
 * Works through forms, dialogs, filters and lists by keyboard, and checks where the focus is after
 * each step. Keys sent to the page go to whatever has the focus, so many steps succeed only if the
 * one before left it in the right place. Rules on the demo server make a saving fail or alter an
 * answer, and its recorded requests show what wasn't sent. The last tests look at whether focused
 * elements stay uncovered and whether a click survives a change of the layout.
 */
import type { Page } from '@playwright/test'
import { largeAssessmentId } from '../demo-server/areas/risk/assessmentSamples.ts'
import { userRef } from '../demo-server/seed/accounts.ts'
import { companyId } from '../demo-server/seed/companies.ts'
import { expect, test } from './fixtures.ts'
import { signIn } from './session.ts'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const nameField = (page: Page) => page.locator('input[name="name"]')
const title = (page: Page) => page.getByRole('heading', { level: 1 })
/** What has the focus; its markup if something covers it. */
const isInSight = (page: Page) =>
  page.evaluate(() => {
    // A name may take two lines.
    const { x, y, width, height } = document.activeElement!.getClientRects()[0]!
    // The point tested is the middle of the element's first line, as the middle of a box around
    // two lines could miss the text. Outside the window nothing is found, which counts as covered.
    // Comparing the result with true makes a failure print the markup.
    const shown = document.elementFromPoint(x + width / 2, y + height / 2)
    return document.activeElement!.contains(shown) || document.activeElement!.outerHTML
  })

test.beforeEach(({ page }) => signIn(page, 'admin'))

test('a record is edited, cancelled and saved by keyboard without losing the focus', async ({
  page,
  server,
}) => {
  await page.goto(`/main#/department/${server.store.all('department')[0]!._id}`)
  // Pressing a key on a locator focuses the element first, so the focus starts out on this button.
  await button(page, 'Edit').press('Enter')
  await expect(nameField(page)).toBeFocused()
  await button(page, 'Cancel').press('Enter')
  await expect(button(page, 'Edit')).toBeFocused()

  // Sent to the page and not to a button: it opens the form again only because Cancel gave the
  // focus back to Edit.
  await page.keyboard.press('Enter')
  await nameField(page).fill('Press shop')
  // One PUT fails. The focus then has to be on Save, so that a plain Enter is enough to try again.
  server.control.addRule({ path: 'tulan/department', method: 'PUT', status: 500, times: 1 })
  await page.keyboard.press('Control+Enter')
  const failure = page.locator('.toast-host').getByRole('alert')
  await expect(failure).toBeVisible()
  await expect(button(page, 'Save')).toBeFocused()
  await page.keyboard.press('Enter')
  await expect(title(page)).toHaveText('Press shop')
  await expect(button(page, 'Edit')).toBeFocused()
  // Well before its own ten seconds are over.
  await expect(failure).toBeHidden({ timeout: 4000 })

  await page.keyboard.press('Enter')
  await nameField(page).fill('Paint shop')
  // Tab from the last field of the form has to lead straight to the button that saves.
  await page
    .locator('.record-content')
    .getByRole('combobox', { name: /department/i })
    .last()
    .press('Tab')
  await expect(button(page, 'Save changes')).toBeFocused()
  await page.keyboard.press('Enter')
  await expect(title(page)).toHaveText('Paint shop')
  await expect(button(page, 'Edit')).toBeFocused()
})

test('Ctrl+Enter saves the dialog, not the form behind it', async ({ page, server }) => {
  const zone = server.store.all('zone')[0]!
  await page.goto(`/main#/zone/${zone._id}`)
  await button(page, 'Edit').click()
  await button(page, 'New zone').click()
  await page.getByRole('dialog').locator('input[name="name"]').fill('Tool store')
  await page.keyboard.press('Control+Enter')
  await expect(page.getByRole('dialog')).toBeHidden()
  // One new zone shows that the dialog was saved once, and the absence of a PUT shows that the
  // form behind it wasn't saved along with it.
  expect(server.store.all('zone').filter(({ name }) => name === 'Tool store')).toHaveLength(1)
  expect(
    server.control.requests.filter(({ method, path }) => method === 'PUT' && path === 'tulan/zone'),
  ).toEqual([])
})

// Runs for a record of the user who is signed in and for one of somebody else.
for (const creator of ['admin', 'safety']) {
  test(`Enter, Enter does not delete a record created by "${creator}"`, async ({ page, server }) => {
    const department = server.store.all('department')[0]!
    const path = `tulan/department/${department._id}`
    const createdByRef = { ...userRef(creator), type: 'MANAGING_USER' }
    // Only the answer to this GET is changed, so the stored department keeps its creator.
    server.control.addRule({ path, method: 'GET', status: 200, body: { ...department, createdByRef } })
    await page.goto(`/main#/department/${department._id}`)
    await button(page, 'Delete').press('Enter')
    // The focus has to start on the button that refuses, whichever of the two names it has. A
    // second Enter then closes the dialog and deletes nothing.
    await expect(page.getByRole('dialog').getByRole('button', { name: /^(Cancel|No)$/ })).toBeFocused()
    await page.keyboard.press('Enter')
    await expect(page.getByRole('dialog')).toBeHidden()
    await expect(button(page, 'Delete')).toBeFocused()
    expect(server.control.requests.filter(({ method }) => method === 'DELETE')).toEqual([])
  })
}

test('a filter is added by typing and Enter, which takes only a single match', async ({ page }) => {
  await page.goto('/main#/list/zones')
  await button(page, 'Add filter').press('Enter')
  const company = page.getByRole('combobox', { name: 'Company' })
  await expect(company).toBeFocused()
  // "ma" fits more than one company, so Enter leaves the text as typed. The next keys make it
  // "mavikum", which fits one, and Enter takes that.
  await page.keyboard.type('ma')
  await page.keyboard.press('Enter')
  await expect(company).toHaveValue('ma')
  await page.keyboard.type('vikum')
  await page.keyboard.press('Enter')
  await expect(page.getByText('Company: Mavikum Tersanecilik')).toBeVisible()
  await expect(button(page, 'Add filter')).toBeFocused()

  await page.getByRole('button', { name: /^Remove the filter/ }).press('Enter')
  await expect(page.getByText('Company: Mavikum Tersanecilik')).toBeHidden()
  // The button that had the focus goes away with its filter, so the focus has to move to something
  // else in the table and not get lost.
  await expect(page.locator('.data-table :focus')).toBeVisible()
})

test('a chooser is sorted, and Enter takes its only match', async ({ page }) => {
  // The address has no company between its slashes, so the page asks for one first. Choosing it
  // puts its id into the address.
  await page.goto('/main#/company//department-new')
  const options = page.getByRole('option')
  // Reading the texts of the options doesn't wait, so the fourth has to be there before the order
  // is judged.
  await options.nth(3).waitFor()
  const names = await options.allInnerTexts()
  // The sorted names are a copy, so the order on the page is compared with a sorted one and not
  // with itself.
  expect(names).toEqual(names.toSorted(new Intl.Collator('en').compare))
  await page.keyboard.type('mavikum')
  await page.keyboard.press('Enter')
  await expect(page).toHaveURL(new RegExp(`#/company/${companyId('shipyard')}/department-new`))
  await expect(page.locator('main:focus-within')).toBeVisible()
})

test('each field with a list is one named field to a screen reader, and chosen from by keyboard', async ({
  page,
}) => {
  const fields = page.getByRole('combobox')
  // Elements with the role of a combobox that aren't themselves a field. A screen reader would
  // announce such a frame as a second field, so there may be none.
  const frames = fields.and(page.locator(':not(input, select)'))
  // The first arrow opens the list, and the second moves on to an option once one has loaded. The
  // field is returned so that the caller can check its value.
  const chooseNext = async (name: string) => {
    const field = fields.and(page.getByLabel(name, { exact: true }))
    await field.press('ArrowDown')
    await page.getByRole('listbox').getByRole('option').first().waitFor()
    await page.keyboard.press('ArrowDown')
    await page.keyboard.press('Enter')
    return field
  }
  await page.goto('/main#/list/preventives')
  await button(page, 'Add filter').press('Enter')
  await expect(fields.and(page.getByLabel('Company', { exact: true }))).toBeFocused()
  await expect(await chooseNext('Date')).toHaveValue('Created on')
  await expect(frames).toHaveCount(0)

  await page.goto(`/main#/company/${companyId('shipyard')}/machinery-new`)
  await expect(await chooseNext('Department')).toHaveValue(/./)
  await page.getByRole('combobox', { name: 'Tags' }).fill('Rented')
  await page.keyboard.press('Enter')
  await expect(page.locator('.v-chip', { hasText: 'Rented' })).toBeVisible()
  await expect(frames).toHaveCount(0)

  // One Enter too many chooses nothing else, and takes nothing back.
  await page.getByRole('combobox', { name: 'Zones' }).fill('a')
  // The second Enter comes when the option has already been taken. One chip has to remain, neither
  // joined by another nor removed.
  for (const key of ['ArrowDown', 'Enter', 'Enter']) await page.keyboard.press(key)
  await expect(page.getByRole('option')).toHaveCount(0)
  await expect(page.locator('.form-field', { hasText: 'Zones' }).locator('.v-chip')).toHaveCount(1)
})

test('what is reached in a wide list isn’t behind the columns that stay, nor behind the page’s head', async ({
  page,
}) => {
  // The window is kept small so that the list has to scroll both ways to bring its links into
  // view.
  await page.setViewportSize({ width: 1000, height: 700 })
  await page.goto('/main#/list/incidents')
  const rows = page.locator('tbody > tr')
  await rows.first().locator('a').first().focus()
  for (let link = 0; link < 12; link++) {
    await page.keyboard.press('Tab')
    expect(await isInSight(page)).toBe(true)
  }
  await rows.nth(9).locator('a').first().focus()
  // Going backwards from the foot of the page makes it scroll up, where a focused link could end
  // up under the head.
  await page.evaluate(() => scrollTo(0, document.body.scrollHeight))
  for (let link = 0; link < 12; link++) {
    await page.keyboard.press('Shift+Tab')
    expect(await isInSight(page)).toBe(true)
  }
})

test('nothing in the tree of a risk assessment is reached behind the page’s head, and typing in its search moves nothing', async ({
  page,
}) => {
  await page.setViewportSize({ width: 1000, height: 800 })
  await page.goto(`/main#/form/RSKDEG/${largeAssessmentId}?isRevisionBeingCreated=true`)
  await page.locator('.form-row__line').nth(3).press('Enter')
  await page.locator('.row-details').getByRole('button', { name: 'Save' }).focus()
  for (let field = 0; field < 26; field++) {
    await page.keyboard.press('Shift+Tab')
    expect(await isInSight(page)).toBe(true)
  }

  // The search has come to its place above the rows. Spaces find them all.
  await page.evaluate(() => scrollTo(0, 3000))
  // The keys are sent one by one, since it is the handling of typing that could scroll the page.
  // As no row is filtered out, the page keeps its height.
  await page.getByRole('searchbox', { name: 'Search 500 rows' }).pressSequentially('   ')
  expect(await page.evaluate(() => scrollY)).toBe(3000)
})

test('the message of a field that is left keeps no click from what is below it', async ({ page }) => {
  await page.emulateMedia({ forcedColors: 'active' })
  await page.goto(`/main#/company/${companyId('shipyard')}/machinery-new`)
  const choice = (name: string) => page.getByRole('radio', { name })
  await nameField(page).click()
  // This click takes the focus from the empty name, whose message appears at that moment. If the
  // message moved the choice away from the pointer, the choice would stay unchecked and this step
  // would fail.
  await choice('Minor defect').check()
  await expect(page.getByText('This field must be filled')).toBeVisible()

  // High contrast has no backgrounds but the system's own.
  const background = (name: string) =>
    choice(name)
      .locator('..')
      .evaluate((label) => getComputedStyle(label).backgroundColor)
  // A chosen and an unchosen option have to differ in the colours that are really computed, not
  // just in the style sheet.
  expect(await background('Minor defect')).not.toBe(await background('Good'))
})
