/*
 * Drives the export dialog of a company's zone list, narrowed by a search to one zone, and follows
 * a label size from the preview to the request and the downloaded PDF. The texts of the dialog
 * show what fits, and the requests recorded by the server show what was sent.
 */
import { readFileSync } from 'node:fs'
import { companyId } from '../demo-server/seed/companies.ts'
import { expect, test } from './fixtures.ts'
import { signIn } from './session.ts'

test('labels of a custom size are previewed, refused when too large, and printed', async ({
  page,
  server,
}) => {
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${companyId('textile')}/list/zones`)
  await page.getByRole('searchbox', { name: 'Search in this list' }).fill('Konfeksiyon')
  await expect(page.getByRole('status').filter({ hasText: '1–1 of 1' })).toBeVisible()
  await page.getByRole('button', { name: 'Export', exact: true }).click()
  await page.getByText('QR code list').click()
  const dialog = page.getByRole('dialog')
  const confirm = dialog.getByRole('button', { name: 'QR code list' })
  await expect(dialog).toContainText('Labels per sheet: 2 · QR code: 137.5 mm')
  const sheet = dialog.getByRole('combobox', { name: 'Label sheet' })
  // Escape has to close the option list alone: the dialog around it is still needed by the steps
  // below.
  await sheet.press('ArrowDown')
  await expect(page.getByRole('option', { name: 'TW-2712' })).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(page.getByRole('option', { name: 'TW-2712' })).toBeHidden()
  await sheet.press('ArrowDown')
  await page.getByRole('option', { name: 'TW-2712' }).click()
  await dialog.getByRole('radio', { name: 'Custom size' }).check()
  await expect(dialog.getByRole('spinbutton', { name: 'Height (mm)' })).toHaveValue('42.69')
  await expect(dialog).toContainText('Labels per sheet: 12 · QR code: 36.69 mm')

  // An A4 sheet is 210 mm wide, so 210.1 is refused by a tenth of a millimetre.
  await dialog.getByRole('spinbutton', { name: 'Width (mm)' }).fill('210.1')
  await confirm.click()
  await expect(dialog).toContainText("doesn't fit on an A4 sheet")
  await dialog.getByRole('spinbutton', { name: 'Width (mm)' }).fill('50')
  // Waiting starts before the click, or a quick download could be over before anybody listens.
  const download = page.waitForEvent('download')
  await confirm.click()
  expect(readFileSync(await (await download).path(), 'latin1')).toMatch(/^%PDF[^]*\(Konfeksiyon\)/)
  const sent = server.control.requests.filter(({ path }) => path === 'tulan/zone/pdf/qr-code-list')
  // A single entry proves that the refused width of 210.1 was never sent.
  expect(sent.map(({ query }) => query)).toEqual([{ labelWidthMm: '50', labelHeightMm: '42.69' }])
  // Those that the search has left.
  expect(sent[0]!.body).toMatchObject({ entityQuery: { ids: [expect.any(String)] } })
  await expect(dialog).toHaveCount(0)
})
