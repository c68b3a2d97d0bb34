import { companyId } from '../../demo-server/seed/companies.ts'
import { expect, test } from '../fixtures.ts'
import { fillMachine } from '../inspections/machineryForm.ts'
import { signIn } from '../session.ts'

test('a form names its places, and makes those that are missing on the way', async ({ page, server }) => {
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${companyId('textile')}/machinery-new`)
  const dialog = page.getByRole('dialog')
  const create = async (name: string, label: string) => {
    await dialog.getByRole('textbox', { name: label }).fill(name)
    await dialog.getByRole('button', { name: 'Save' }).click()
    await expect(dialog).toBeHidden()
  }
  await fillMachine(page, 'Vinç 9')
  await page.getByPlaceholder('Choose a department').press('ArrowDown')
  await page.getByRole('button', { name: 'Create a new one' }).click()
  await create('Vinç Ekibi', 'Name')

  await page.getByRole('combobox', { name: 'Zones' }).press('ArrowDown')
  await page.getByRole('option', { name: 'Boyahane', exact: true }).click()
  await page.getByRole('button', { name: 'Create a new one' }).click()
  await create('Vinç Sahası', 'Name')

  await page.getByRole('button', { name: 'Define' }).click()
  await dialog.getByRole('textbox', { name: 'Address' }).fill('İpek Yolu No: 90')
  await create('Açık Stok Sahası', 'Location')

  await page.getByRole('button', { name: 'Save', exact: true }).click()
  await expect(page.getByRole('link', { name: 'Vinç Sahası' })).toBeVisible()
  const [stored] = server.store.all('machinery').filter(({ name }) => name === 'Vinç 9')
  const inCompany = 'com.halvestor.tulan.model.company'
  expect(stored).toMatchObject({
    departmentRef: { name: 'Vinç Ekibi', type: `${inCompany}.Department` },
    zoneRefs: [{ name: 'Boyahane' }, { name: 'Vinç Sahası', type: `${inCompany}.Zone` }],
    locationRef: { name: 'Açık Stok Sahası', type: `${inCompany}.Location` },
  })
})
