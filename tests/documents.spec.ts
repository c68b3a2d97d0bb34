/*
 * Sends files along with records and checks both the table of documents and what the server has
 * stored. The longer test takes one photo through its whole life: chosen in a new record, refused
 * once, sent again, renamed, given a category and deleted. In between it writes to the store
 * directly, playing a colleague whose changes the open page does not know of.
 */
import { companyId } from '../demo-server/seed/companies.ts'
import { expect, test } from './fixtures.ts'
import { signIn } from './session.ts'

const pixel =
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg=='

test('files of a new record are sent with it, and again where that failed', async ({ page, server }) => {
  await signIn(page, 'admin')
  await page.goto(`/main#/machinery/${server.store.all('machinery')[0]!._id}/equipmentMaintenance/new`)
  await page.getByRole('textbox', { name: 'Inspection body' }).fill('Ölçüt')
  await page.getByRole('textbox', { name: 'Inspector' }).fill('Melike Otağ')
  await page.locator('input[type=file]').setInputFiles([
    { name: 'pres.png', mimeType: 'image/png', buffer: Buffer.from(pixel, 'base64') },
    { name: 'bakım.txt', mimeType: 'text/plain', buffer: Buffer.from('Her ay') },
  ])
  // The last field names the second file. Its angle brackets must appear as text in the table, not
  // turn into bold type.
  await page.getByRole('textbox', { name: 'Document *', exact: true }).last().fill('<b>Bakım</b>')
  // The rule holds for a single request, so one of the two uploads fails and the next attempt
  // succeeds.
  server.control.addRule({ path: 'tulan/resource/binary-resource', status: 500, times: 1 })
  await page.getByRole('button', { name: 'Save', exact: true }).click()

  const documents = page.getByRole('table', { name: 'Documents' })
  // Both are sent at once, so it may be either.
  await expect(page.getByText('Files not uploaded: 1')).toBeVisible()
  await page.getByRole('button', { name: 'Try again' }).click()
  await expect(documents.getByRole('link', { name: '<b>Bakım</b>' })).toBeVisible()
  const photo = documents.getByRole('row', { name: 'pres.png' })
  await expect(photo).toBeVisible()
  await expect(page.getByText('Files not uploaded: 1')).toBeHidden()

  // A colleague says until when it counts, while somebody else corrects its name.
  const stored = server.store.all('resource/managed-resource').find(({ name }) => name === 'pres.png')!
  // Thirty days in milliseconds, 2,592,000,000 from now.
  const expiryDate = Date.now() + 30 * 86_400_000
  server.store.put('resource/managed-resource', { ...stored, expiryDate })
  await photo.getByRole('button', { name: 'Edit' }).click()
  await page
    .getByRole('dialog')
    .getByRole('textbox', { name: 'Document *', exact: true })
    .fill('Hidrolik pres.png')
  await page.getByRole('dialog').getByRole('button', { name: 'Save' }).click()
  await expect(documents.getByRole('row', { name: 'Hidrolik pres.png' })).toBeVisible()
  // The new name and the colleague's date must both be there. A dialog that sent back its old copy
  // of the record would have wiped out the date.
  expect(server.store.get('resource/managed-resource', stored._id)).toMatchObject({
    name: 'Hidrolik pres.png',
    expiryDate,
  })

  // A certificate doesn't lose its last day.
  const resourceCategoryRef = { _id: 'RC102', name: 'Sertifika' }
  // Read again, because the first copy still has the old name and would bring it back.
  const certificate = server.store.get('resource/managed-resource', stored._id)!
  server.store.put('resource/managed-resource', { ...certificate, resourceCategoryRef })
  await page.reload()
  // The row is looked up by part of its name, so "pres.png" also finds "Hidrolik pres.png".
  await photo.getByRole('button', { name: 'Edit' }).click()
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('textbox', { name: 'Valid until' }).fill('')
  await expect(dialog.getByRole('button', { name: 'Save' })).toBeDisabled()
  await dialog.getByRole('button', { name: 'Cancel' }).click()
  await expect(dialog).toBeHidden()
  expect(server.store.get('resource/managed-resource', stored._id)).toMatchObject({
    expiryDate,
    resourceCategoryRef,
  })

  await photo.getByRole('button', { name: 'Delete' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click()
  await expect(page.getByText('Hidrolik pres.png')).toBeHidden()
})

test('a company gets a photo among its documents, also straight from the menu', async ({ page }) => {
  await signIn(page, 'admin')
  // The address alone opens the dialog, without a click on the page.
  await page.goto(`/main#/company/${companyId('metal')}/resource/RC10/NewDocument`)
  const dialog = page.getByRole('dialog')
  await dialog
    .locator('input[type=file]')
    .setInputFiles({ name: 'cephe.png', mimeType: 'image/png', buffer: Buffer.from(pixel, 'base64') })
  await dialog.getByRole('button', { name: 'Upload', exact: true }).click()
  await expect(dialog).toBeHidden()
  await expect(page.getByRole('table', { name: 'Documents' }).getByText('cephe.png')).toBeVisible()
})
