/*
 * Takes one emergency plan through its whole life in the browser: filled in, saved, corrected and
 * printed. What the page shows is compared with the records in server.store, so a message of
 * success alone is not enough. The steps build on one another: the record found after the first
 * save supplies the _id for the later correction and for the address of the combined PDF. The
 * small helpers look up controls by role and name, within the page or one section of it.
 */
import type { Locator, Page } from '@playwright/test'
import { companyId } from '../../demo-server/seed/companies.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

const button = (within: Page | Locator, name: string) => within.getByRole('button', { name, exact: true })
const field = (within: Page | Locator, name: string) => within.getByRole('textbox', { name })
const section = (page: Page, name: string) => page.getByRole('region', { name })

async function isPdf(page: Page, path: string, open: () => Promise<void>): Promise<void> {
  // The wait has to start before open() runs, because a request sent at once by the click would
  // otherwise be missed. Decoding the address lets the path be written with its spaces and Turkish
  // letters.
  const asked = page.context().waitForEvent('request', (request) => decodeURI(request.url()).includes(path))
  await open()
  // The document is fetched a second time through page.request, which shares the cookies of the
  // page, and its first five bytes must be the PDF signature.
  const answer = await page.request.get((await asked).url())
  expect((await answer.body()).subarray(0, 5).toString()).toBe('%PDF-')
}

test('an emergency plan gets its date, phone numbers and documents', async ({ page, server }) => {
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${companyId('foundry')}/emergencyPlan-new`)
  await field(page, 'Name of the plan').fill('Döküm hattı acil durum planı')
  await field(page, 'Assembly point').fill('Kuzey otopark')
  await field(page, 'Date prepared').fill('15/03/2026')
  await field(page, 'Date prepared').press('Enter')
  await expect(field(page, 'To be renewed by')).toHaveValue('15/03/2028')

  const units = section(page, 'Outside units to call')
  for (const [index, name] of ['İtfaiye', 'Falsch', 'Hastane'].entries()) {
    await button(units, 'Add a row').click()
    await field(units, 'Unit').nth(index).fill(name)
  }
  // The buttons count from one, so this removes 'Falsch' and leaves İtfaiye and Hastane, in the
  // order the stored record is checked for below.
  await button(units, 'Delete: 2').click()
  await expect(field(units, 'Unit')).toHaveCount(2)
  await field(units, 'Phone').first().fill('112')

  const people = section(page, 'People to call in the company')
  await button(people, 'Add a row').click()
  await people.getByRole('combobox', { name: 'Employee' }).press('ArrowDown')
  await page.getByRole('option').first().click()
  await expect(field(people, 'Mobile phone'), 'from the employee').toHaveValue(/^\d{3}-\d{7}$/)
  await people.getByRole('combobox', { name: 'Role in the team' }).press('ArrowDown')
  await page.getByRole('option', { name: 'Team leader' }).click()
  // Ten digits are typed without a hyphen; the page is expected to show them as 532-1234567.
  await field(people, 'Mobile phone').fill('5321234567')
  await button(page.locator('.record-header'), 'Save').click()

  await expect(page.getByText('The emergency plan has been created')).toBeVisible()
  await expect(people).toContainText('532-1234567')
  const stored = server.store
    .all('emergencyPlan')
    .find(({ meetingPoint }) => meetingPoint === 'Kuzey otopark')!
  expect(stored).toMatchObject({
    emergencyUnits: [{ name: 'İtfaiye', telefon: '112' }, { name: 'Hastane' }],
    emergencyPhoneBooks: [{ employee: { _id: expect.any(String) }, responsible: 'Ekip Lideri' }],
  })

  // The next date follows a corrected one also when Save is pressed before the server has told it.
  server.control.addRule({ path: 'tulan/emergencyPlan/getNextEmergencyPlanDate', delay: 700 })
  await button(page, 'Edit').click()
  await field(page, 'Date prepared').fill('16/04/2025')
  await button(page.locator('.record-header'), 'Save').click()
  await expect(button(page, 'Edit')).toBeVisible()
  const { nextMandatoryDate } = server.store.get('emergencyPlan', stored._id)!
  // Two years after 16/04/2025, at midnight in the +03:00 zone, whatever zone the tests run in.
  expect(nextMandatoryDate).toBe(Date.parse('2027-04-16T00:00+03:00'))

  await button(page, 'Single documents').click()
  await expect(page.locator('.v-list-item', { hasText: /^Annex-\d/ })).toHaveCount(11)
  await isPdf(page, 'EK-2 ACİL DURUM TAHLİYE EKİBi', () => page.getByText('Annex-2 Evacuation team').click())

  await button(page, 'Print in a template').click()
  const dialog = page.getByRole('dialog')
  await dialog
    .getByRole('row', { name: /şablonu/ })
    .getByRole('checkbox')
    .check()
  await isPdf(page, `planAllInOne/${stored._id}/`, () => button(dialog, 'Print').click())
})
