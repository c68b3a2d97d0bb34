/*
 * Adds a vehicle from one company's page, gives it a second company, and then checks the stored
 * record and the vehicle lists of three companies.
 */
import { companyId } from '../../demo-server/seed/companies.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

test('a shuttle is added for two companies and is in the lists of both', async ({ page, server }) => {
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${companyId('food')}/list/company-vehicles`)
  await page.getByRole('button', { name: 'New shuttle or vehicle' }).click()
  await page.getByRole('textbox', { name: 'Name' }).fill('Akşam servisi')
  await page.getByRole('radio', { name: 'Minibus' }).check()
  await page.getByRole('textbox', { name: 'Passenger seats' }).fill('14')
  await page.getByRole('combobox', { name: 'Whose employees it carries' }).fill('Sarıçay')
  await page.getByRole('option', { name: 'Sarıçay Tekstil' }).click()
  // Closes the list of options, which may stay open after a choice and lie over the form.
  await page.keyboard.press('Escape')
  await page.getByRole('button', { name: 'Save', exact: true }).click()
  await expect(page.getByRole('heading', { name: 'The vehicle has been added' })).toBeVisible()
  // Relies on the new vehicle being the last in the store. The company whose page was opened comes
  // first in its companies, although it was never chosen in the form.
  expect(server.store.all('company-vehicle').at(-1)).toMatchObject({
    vehicleType: 'MINIBUS',
    capacity: 14,
    companyRefs: [{ _id: companyId('food') }, { _id: companyId('textile') }],
  })
  for (const company of ['food', 'textile']) {
    await page.goto(`/main#/company/${companyId(company)}/list/company-vehicles`)
    await expect(page.getByRole('link', { name: 'Akşam servisi' })).toBeVisible()
  }
  await page.goto(`/main#/company/${companyId('metal')}/list/company-vehicles`)
  // Waits for this company's own vehicle first, so that the missing shuttle can't be explained by
  // a list still loading.
  await expect(page.getByRole('link', { name: 'Gebze sabah servisi' })).toBeVisible()
  await expect(page.getByRole('link', { name: 'Akşam servisi' })).toBeHidden()
})
