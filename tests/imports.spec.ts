import type { Page } from '@playwright/test'
import writeSheet from 'write-excel-file/universal'
import { companyId } from '../demo-server/seed/companies.ts'
import { expect } from './fixtures.ts'
import { test } from './samples/sampleClient.ts'
import { signIn } from './session.ts'

const page = (company: string) => `/main#/company/${companyId(company)}/machinery-import`
const date = (day: number) => ({ value: new Date(Date.UTC(2026, 10, day)), format: 'dd.mm.yyyy' })

/** Below a title, with a heading that the client doesn't know. */
async function chooseFile(page: Page, rows: unknown[][]): Promise<void> {
  const headings = ['Ekipman Adı', 'REFERANS NO', 'Marka', 'Bölümü', 'Son Kontrol Tarihi', 'Durum']
  const sheet = await writeSheet([['Ekipman listesi'], headings, ...rows] as never).toBlob()
  await page.locator('input[type=file]').setInputFiles({
    name: 'ekipmanlar.xlsx',
    mimeType: sheet.type,
    buffer: Buffer.from(await sheet.arrayBuffer()),
  })
}

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true }).click()

test('a sheet with faulty rows is matched, mended and stored', async ({ page: tab, server }) => {
  await signIn(tab, 'turkish')
  await tab.goto(page('metal'))
  await chooseFile(tab, [
    ['Torna 41', 'TRN-41', 'Arvek', 'Bakım', date(2), 'İyi'],
    ['Torna 42', 'TRN-42', 'Arvek', 'Uzay Üssü', date(3), 'Arızalı'],
    ['Torna 43', 'TRN-41', 'Arvek', 'Kaynak', date(4), 'iyi'],
    ['Torna 44', 'TRN-44', null, 'Kaynak', '31.02.2026', 'İyi'],
  ])
  await expect(tab.getByText('4 satır okunacak')).toBeVisible()

  // The one column that has to be chosen takes the focus.
  await press(tab, 'Dosyayı kontrol et')
  await expect(tab.getByRole('combobox', { name: 'Birim' })).toBeFocused()
  await tab.keyboard.type('Bölüm')
  await tab.keyboard.press('Enter')
  await tab.getByRole('combobox', { name: 'Arızalı' }).press('ArrowDown')
  await tab.getByRole('option', { name: 'Ağır kusurlu' }).click()
  await press(tab, 'Dosyayı kontrol et')

  await expect(tab.getByRole('heading', { name: 'Düzeltilmesi gerekenler (3)' })).toBeVisible()
  const cell = (row: number) => tab.getByRole('textbox', { name: `Satır ${row}` })
  await cell(4).fill('Bakım')
  await cell(4).press('Enter')
  await expect(cell(5)).toBeFocused()
  await cell(5).fill('TRN-43')
  await cell(5).press('Enter')
  await cell(6).fill('28.02.2026')
  await cell(6).press('Enter')
  await expect(tab.getByText('3 hücre düzeltildi')).toBeVisible()
  await press(tab, 'Yeniden kontrol et')
  await expect(tab.getByText('Dosyada sorun bulunmadı.')).toBeVisible()

  // A found record lacks something that the page wants.
  await press(tab, '1 eksik kaydı göster')
  await press(tab, 'Marka: Eksik')
  await tab.getByRole('textbox', { name: 'Marka' }).fill('Teksan')
  server.control.addRule({ path: 'tulan/machinery/import/bulk', status: 500, times: 1 })
  await press(tab, 'Kaydet')
  await expect(tab.getByText('Marka: Teksan')).toBeVisible()
  await press(tab, 'Kaydet')
  await expect(tab.getByRole('heading', { name: 'İş ekipmanları yüklendi' })).toBeVisible()

  const stored = server.store
    .all('machinery')
    .filter(({ uniqueName }) => /^TRN-4\d$/.test(String(uniqueName)))
  expect(stored.map(({ uniqueName, state, make }) => [uniqueName, state, make]).toSorted()).toEqual([
    ['TRN-41', 'GOOD', 'Arvek'],
    ['TRN-42', 'SEVERE_DEFECT', 'Arvek'],
    ['TRN-43', 'GOOD', 'Arvek'],
    ['TRN-44', 'GOOD', 'Teksan'],
  ])

  // The next file of this kind needs no answer.
  await press(tab, 'Başka dosya yükle')
  await tab.reload()
  await chooseFile(tab, [['Torna 45', 'TRN-45', 'Arvek', 'Bakım', date(2), 'İyi']])
  await expect(tab.getByRole('combobox', { name: 'Birim' })).toHaveValue('D · Bölümü')
})

test('for several companies the sheet names them; other files are refused', async ({ page: tab }) => {
  await signIn(tab, 'turkish')
  await tab.goto('/main#/machinery-import')
  await tab
    .locator('input[type=file]')
    .setInputFiles({ name: 'a.xlsx', mimeType: '', buffer: Buffer.from('no workbook') })
  await expect(tab.getByText('“a.xlsx” okunamadı.')).toBeVisible()
  await chooseFile(tab, [['Torna 51', 'TRN-51', 'Arvek', 'Bakım', date(2), 'İyi']])
  await expect(tab.getByRole('combobox', { name: 'Firma' })).toHaveAttribute('aria-invalid', 'true')
  await press(tab, 'Başka dosya seç')
  await tab.getByRole('combobox', { name: 'Firma' }).press('ArrowDown')
  await tab.getByRole('option', { name: 'Yıldırak' }).click()
  await chooseFile(tab, [['Torna 51', 'TRN-51', 'Arvek', 'Bakım', date(2), 'İyi']])
  await expect(tab.getByRole('combobox', { name: 'Birim' })).toBeVisible()
  await expect(tab.getByRole('combobox', { name: 'Firma' })).toBeHidden()
})

test('a fault that the server gives no reason for is a fault all the same', async ({ page: tab, server }) => {
  await signIn(tab, 'turkish')
  await tab.goto(page('metal'))
  await chooseFile(tab, [['Torna 61', 'TRN-61', 'Arvek', 'Bakım', date(2), 'İyi']])
  await press(tab, 'Dosyayı kontrol et')
  await expect(tab.getByRole('combobox', { name: 'Birim' })).toBeFocused()
  await tab.keyboard.type('Bölüm')
  await tab.keyboard.press('Enter')
  server.control.addRule({ path: '*/import/upload*', status: 200, body: { errors: [{ rowIndex: 3 }] } })
  await press(tab, 'Dosyayı kontrol et')
  await expect(tab.getByText('nedenini belirtmedi')).toBeVisible()
  await expect(tab.getByText('Dosyada sorun bulunmadı.')).toBeHidden()
})
