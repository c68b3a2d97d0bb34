/*
 * Types words and paired Enter presses into the first text area of the new zone page, signed in as
 * admin, then prints the text that the field holds.
 */
import { companyId } from '../demo-server/seed/companies.ts'
import { test } from './fixtures.ts'
import { signIn } from './session.ts'
test('enter', async ({ page }) => {
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${companyId('metal')}/new-zone`)
  const area = page.locator('textarea').first()
  await area.click()
  await page.keyboard.type('a')
  await page.keyboard.press('Enter')
  await page.keyboard.press('Enter')
  await page.keyboard.type('b c')
  await page.keyboard.press('Enter')
  await page.keyboard.press('Enter')
  await page.keyboard.type('d')
  // As JSON, line breaks show as \n on one line.
  console.log('VALUE', JSON.stringify(await area.inputValue()))
})
