/*
 * Fills in forms that point to other records and then checks what was saved in the demo server's
 * store. Two of the tests make a missing record from inside a form that is still open, so a dialog
 * has to close before the form behind it can go on. The last one takes two permissions away and
 * checks that references already on a record survive. The store is read without any waiting, so a
 * visible sign on the page that the save is over has to come before such a read.
 */
import type { Page } from '@playwright/test'
import { companyId } from '../../demo-server/seed/companies.ts'
import type { RunningServer } from '../../demo-server/server.ts'
import { expect, test } from '../fixtures.ts'
import { fillMachine } from '../inspections/machineryForm.ts'
import { signIn } from '../session.ts'

test('a form names its places, and makes those that are missing on the way', async ({ page, server }) => {
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${companyId('textile')}/machinery-new`)
  const dialog = page.getByRole('dialog')
  // One locator serves all three dialogs, because it is resolved anew at every use. The wait for
  // it to be hidden keeps the next step from reaching the dialog that is just closing.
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
  // The address goes in first, because `create` fills one field and saves right away.
  await dialog.getByRole('textbox', { name: 'Address' }).fill('İpek Yolu No: 90')
  await create('Açık Stok Sahası', 'Location')

  await page.getByRole('button', { name: 'Save', exact: true }).click()
  // The link appears once the machine has been saved, so the store is read only after it.
  await expect(page.getByRole('link', { name: 'Vinç Sahası' })).toBeVisible()
  const [stored] = server.store.all('machinery').filter(({ name }) => name === 'Vinç 9')
  const inCompany = 'com.halvestor.tulan.model.company'
  // Arrays have to match in length and order here: the zone that was picked, then the one made on
  // the way, and no third.
  expect(stored).toMatchObject({
    departmentRef: { name: 'Vinç Ekibi', type: `${inCompany}.Department` },
    zoneRefs: [{ name: 'Boyahane' }, { name: 'Vinç Sahası', type: `${inCompany}.Zone` }],
    locationRef: { name: 'Açık Stok Sahası', type: `${inCompany}.Location` },
  })
})

/**
 * Takes the last match in the store's order. An unknown name gives undefined in spite of the `!`,
 * and the test then fails where it uses the record.
 */
const sample = ({ store }: RunningServer, path: string, name: string) =>
  store.all(path).findLast((record) => record.name === name)!
const findingOf = (server: RunningServer) =>
  sample(server, 'non-conformity', 'Taşlama tezgâhının siperliği sökülmüş')

/**
 * Saving a change takes two steps: the form's own button opens a question, and only its answer
 * sends the change. The return of "Edit" shows that the form is closed, so callers may read the
 * store afterwards.
 */
async function saveChange(page: Page): Promise<void> {
  const question = page.getByRole('dialog', { name: 'What are you changing, and why?' })
  await page.getByRole('button', { name: 'Save', exact: true }).click()
  await question.getByRole('textbox').fill('Yeri eklendi')
  await question.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByRole('button', { name: 'Edit', exact: true })).toBeVisible()
}

test('a finding makes the machine that is missing, and names a step of an operation', async ({
  page,
  server,
}) => {
  await signIn(page, 'admin')
  const { _id, companyRef } = findingOf(server)
  await page.goto(`/main#/non-conformity/${_id}`)
  await page.getByRole('button', { name: 'Edit', exact: true }).click()
  await page.getByRole('combobox', { name: 'Work equipment' }).last().fill('Vinç 9')
  await page.getByRole('button', { name: 'Create a new one' }).click()
  await fillMachine(page, 'Vinç 9')
  await page.getByRole('dialog').getByRole('button', { name: 'Save' }).click()
  await expect(page.getByRole('dialog')).toBeHidden()
  const operations = page.getByRole('combobox', { name: 'Operations' }).last()
  await operations.fill('puntalama')
  await page.getByRole('option', { name: 'Step: Puntalama' }).click()
  await operations.blur()
  await saveChange(page)

  const machine = sample(server, 'machinery', 'Vinç 9')
  // The machine has to land in the company of the finding from whose form it was made.
  expect(machine.companyRef).toMatchObject({ _id: (companyRef as { _id: string })._id })
  expect(server.store.get('non-conformity', _id)).toMatchObject({
    relatedMachineryRefs: [{ _id: machine._id }],
    operationReferences: [
      { operationRef: { name: 'Blok montajı' }, operationStepRef: { name: 'Puntalama' } },
    ],
  })
})

test('who may not list operations and chemicals keeps those of a record, and asks for none', async ({
  page,
  server,
}) => {
  // Passes on the real account with just two flags changed. It has to be in place before signing
  // in, since a route doesn't touch requests that were made earlier.
  await page.route('**/rest/account', async (route) => {
    const account = await (await route.fetch()).json()
    Object.assign(account.permissionsMap, { OPERATION_LIST: false, CHEMICAL_LIST: false })
    await route.fulfill({ json: account })
  })
  await signIn(page, 'admin')
  const finding = findingOf(server)
  const chemical = sample(server, 'chemical-product', 'Asetilen')
  const operationReferences = [{ operationRef: sample(server, 'operation', 'Temizlik') }]
  // Written straight into the store, so both records hold an operation before their forms are
  // opened.
  server.store.put('non-conformity', { ...finding, operationReferences })
  server.store.put('chemical-product', { ...chemical, operationReferences })

  await page.goto(`/main#/non-conformity/${finding._id}`)
  await page.getByRole('button', { name: 'Edit', exact: true }).click()
  await expect(page.getByRole('combobox', { name: 'Work equipment' }).last()).toBeVisible()
  await expect(page.getByRole('link', { name: 'Temizlik' })).toBeVisible()
  await saveChange(page)
  // The operations weren't touched in the form, so saving something else has to leave them as they
  // were.
  expect(server.store.get('non-conformity', finding._id)).toMatchObject({ operationReferences })

  await page.goto(`/main#/chemical-product/${chemical._id}?beingEdited=true`)
  await expect(page.getByRole('group', { name: 'Operations' })).toContainText('Temizlik')
  // Checked at the very end, so that the log covers both the finding and the chemical.
  expect(
    server.control.requests.filter(({ path }) => /(operation|chemical-product)\/query/.test(path)),
  ).toEqual([])
})
