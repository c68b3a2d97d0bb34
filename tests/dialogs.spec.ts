import type { Page } from '@playwright/test'
import { companyId } from '../demo-server/seed/companies.ts'
import { expect, test } from './fixtures.ts'
import { signIn } from './session.ts'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

/** The server has done what it was asked for, and its answer waits until it is let go. */
async function holdAnswer(page: Page, path: string): Promise<() => void> {
  let letGo = () => {}
  const isLetGo = new Promise<void>((resolve) => (letGo = resolve))
  await page.route(`**/rest/tulan/${path}`, async (route) => {
    if (route.request().method() === 'GET') return route.fallback()
    const response = await route.fetch()
    await isLetGo
    await route.fulfill({ response })
  })
  return letGo
}

test.beforeEach(({ page }) => signIn(page, 'admin'))

test('a dialog stays open until its record is stored, so that the page hears of it', async ({ page }) => {
  await page.goto(`/main#/company/${companyId('textile')}/machinery-new`)
  const department = page.getByPlaceholder('Choose a department')
  await department.press('ArrowDown')
  await button(page, 'Create a new one').click()
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('textbox', { name: 'Name' }).fill('Boyahane 2')
  const answer = await holdAnswer(page, 'department')
  await dialog.getByRole('button', { name: 'Save' }).click()
  await expect(dialog.getByRole('button', { name: 'Close' })).toBeDisabled()
  await page.keyboard.press('Escape')
  answer()
  await expect(dialog).toBeHidden()
  await expect(page.getByRole('combobox', { name: 'Department' })).toHaveValue('Boyahane 2')
})

test('templates for a diagnosis take no key of whoever types the next one', async ({ page, server }) => {
  await signIn(page, 'doctor')
  const employee = server.store.all('employee').find(({ archived }) => !archived)!
  await page.goto(`/main#/employee/${employee._id}/new-prescription`)
  const diagnosis = page.getByRole('combobox', { name: /^Diagnosis/ })
  await diagnosis.fill('M54.5')
  await page.keyboard.press('Enter')
  const isOffered = page.waitForResponse(/user-saved-info-template\/query/)
  await expect(diagnosis).toHaveValue('')
  await page.keyboard.type('J06', { delay: 200 })
  await isOffered
  await expect(diagnosis).toHaveValue('J06')
  await page.keyboard.press('Enter')

  const templates = page.getByRole('dialog', { name: 'Templates for these diagnoses' })
  await expect(templates.locator('.v-overlay__content')).toBeFocused()
  for (const key of ['Space', 'Enter']) await page.keyboard.press(key)
  await expect(templates.getByRole('button', { name: "Don't use a template" })).toBeVisible()
  await expect(page.locator('.record-picker .v-chip')).toHaveCount(2)
})
