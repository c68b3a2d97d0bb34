/*
 * Checks what becomes of unsaved edits when a session ends, by time or by a sign-out in another
 * tab. A "Signed out" dialog covers the page and hides its texts; signing in again happens in a
 * tab opened from it. The same user then finds the edits still there, while another user is sent
 * to the login page. The tests compare the outcome with the server's store.
 */
import type { Locator, Page } from '@playwright/test'
import { sampleEmail, samplePassword } from '../demo-server/seed/accounts.ts'
import { sampleCompanies, zoneRef } from '../demo-server/seed/companies.ts'
import { expect, test } from './fixtures.ts'
import { signIn } from './session.ts'

const zone = zoneRef(
  sampleCompanies.find(({ key }) => key === 'textile')!,
  'Boyahane',
)
const cover = (page: Page) => page.getByRole('dialog', { name: 'Signed out' })
const stayQuestion = (page: Page) => page.getByText('Do you want to stay signed in?')
const name = (within: Page | Locator) => within.getByRole('textbox', { name: 'Name' })
const save = (within: Page | Locator) => within.getByRole('button', { name: 'Save', exact: true }).first()

async function editZone(page: Page): Promise<void> {
  await page.goto(`/main#/zone/${zone._id}`)
  await page.getByRole('button', { name: 'Edit', exact: true }).first().click()
  await name(page).fill('Dye house')
}

/** From the tab that the covered page opens. */
async function signInAgain(page: Page, account: string): Promise<Page> {
  // Waiting begins before the click, or a tab that opens quickly would be missed.
  const opened = page.waitForEvent('popup')
  await cover(page).getByRole('button', { name: 'Sign in' }).click()
  const tab = await opened
  await tab.getByLabel('E-mail').fill(sampleEmail(account))
  await tab.getByLabel('Password', { exact: true }).fill(samplePassword)
  await tab.keyboard.press('Enter')
  return tab
}

test('after lunch nobody reads what was left unsaved, and its user goes on with it, day after day', async ({
  page,
  context,
  server,
}) => {
  await signIn(page, 'admin')
  await page.clock.install()
  await editZone(page)
  const other = await context.newPage()
  await editZone(other)
  await other.getByRole('button', { name: 'New zone' }).click()
  const dialog = other.getByRole('dialog', { name: 'New zone' })
  await name(dialog).fill('Boiler room')

  for (const day of [1, 2]) {
    // The tabs share the clock.
    await page.clock.fastForward(1_202_000)
    for (const tab of [page, other]) await expect(stayQuestion(tab), `day ${day}`).toBeVisible()
    // The first jump, 20 minutes and 2 seconds, brings the question; this one, 10 minutes and 1
    // second, leaves it unanswered until the cover comes.
    await page.clock.fastForward(601_000)
    for (const tab of [page, other]) {
      await expect(cover(tab)).toBeVisible()
      await tab.bringToFront()
      // Escape must not close the cover, nor Tab lead behind it: the focus ends on the cover's one
      // button.
      for (const key of ['Escape', 'Tab', 'Tab']) await tab.keyboard.press(key)
      await expect(cover(tab).getByRole('button')).toBeFocused()
      // innerText leaves out what isn't rendered, so the page may keep its texts as long as they
      // are hidden. The title counts as well, since it names the zone.
      const readable = await tab.evaluate(() => document.title + document.body.innerText)
      expect(readable).not.toMatch(/Boyahane|Dye house|Boiler|stay signed in/)
    }
    const login = await signInAgain(page, 'admin')
    // One sign-in lifts the covers of both tabs.
    for (const tab of [page, other]) await expect(cover(tab)).toBeHidden()
    await expect(page.getByRole('dialog')).toHaveCount(0)
    await expect(page).toHaveTitle(/Boyahane/)
    await login.close()
  }
  // The half-filled dialog of the second tab has outlived both days.
  await expect(other.getByRole('dialog')).toHaveCount(1)
  await save(dialog).click()
  await expect(dialog).toBeHidden()
  await save(page).click()
  await expect(page.getByRole('heading', { name: 'Dye house', level: 1 })).toBeVisible()
  expect(server.store.all('zone').map((one) => one.name)).toEqual(
    expect.arrayContaining(['Dye house', 'Boiler room']),
  )
})

test('what another tab has signed out waits too, but not for somebody else', async ({
  page,
  context,
  server,
}) => {
  await signIn(page, 'admin')
  await editZone(page)
  const other = await context.newPage()
  await other.goto('/main')
  await other.getByRole('button', { name: /Your account/ }).click()
  await other.getByText('Sign out', { exact: true }).click()
  await signInAgain(page, 'safety')
  await expect(page).toHaveURL(/\/login/)
  // The edit was not saved on the way out: the store still has the old name.
  expect(server.store.get('zone', zone._id)).toMatchObject({ name: 'Boyahane' })
})
