/*
 * Checks the imports of employees and of equipment inspections, from choosing a workbook to the
 * stored records. The employee tests build on the same sheet, whose surname heading is unknown to
 * the page and has to be matched by hand. After that come the check, the corrections in faulty
 * cells, another check and the save. Several tests press a button while an answer or an edit is
 * still pending, because what was typed must neither be lost nor stored unseen.
 */
import type { Page } from '@playwright/test'
import { companyId } from '../demo-server/seed/companies.ts'
import { expect, test } from './fixtures.ts'
import { signIn } from './session.ts'
import { chooseWorkbook, identityNumber } from './workbooks.ts'

/**
 * Shares its name with Playwright's page fixture, which the tests therefore take under the name
 * tab.
 */
const page = (company: string) => `/main#/company/${companyId(company)}/employee-bulk`
/**
 * Months count from zero in Date.UTC, so 10 is November and date(2) is 02.11.2024.
 */
const date = (day: number) => ({ value: new Date(Date.UTC(2024, 10, day)), format: 'dd.mm.yyyy' })

/** Below a title, with a heading that the client doesn't know. */
async function chooseFile(page: Page, rows: unknown[][]): Promise<void> {
  // The title fills row 1 and these headings row 2, so the first person stands in row 3. That is
  // the number by which the tests address a cell.
  const headings = ['Ad', 'T.C. KİMLİK NO', 'Görev', 'Aile Adı', 'Departman', 'İşe Giriş Tarihi', 'Cinsiyet']
  await chooseWorkbook(page, [['Personel listesi'], headings, ...rows])
}

/**
 * The values follow the order of the headings in chooseFile; moving one means moving the other.
 */
const person = (serial: number) => ['Ece', identityNumber(serial), 'Tornacı', 'Ak', 'Bakım', date(2), 'Kadın']

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true }).click()

test('a sheet with faulty rows is matched, mended and stored', async ({ page: tab, server }) => {
  await signIn(tab, 'turkish')
  await tab.goto(page('metal'))
  // Row 3 is sound. Row 4 names an unknown department, row 5 repeats the identity number of row 3,
  // and row 6 has a date that doesn't exist. Row 6 also lacks an occupation, which is not among
  // the three corrections but is asked for later.
  await chooseFile(tab, [
    ['Ali', identityNumber(41), 'Tornacı', 'Deneme', 'Bakım', date(2), 'Erkek'],
    ['Ece', identityNumber(42), 'Tornacı', 'Deneme', 'Uzay Üssü', date(3), 'Bayan'],
    ['Can', identityNumber(41), 'Tornacı', 'Deneme', 'Kaynak', date(4), 'erkek'],
    ['Efe', identityNumber(44), null, 'Deneme', 'Kaynak', '31.02.2024', 'Erkek'],
  ])
  await expect(tab.getByText('4 satır okunacak')).toBeVisible()

  // The one column that has to be chosen takes the focus.
  await press(tab, 'Dosyayı kontrol et')
  await expect(tab.getByRole('combobox', { name: 'Soyad' })).toBeFocused()
  await tab.keyboard.type('Aile')
  await tab.keyboard.press('Enter')
  // "Bayan" is not recognised as a gender and has to be matched to "Kadın"; the lower-case "erkek"
  // needs no such help.
  await tab.getByRole('combobox', { name: 'Bayan' }).press('ArrowDown')
  await tab.getByRole('option', { name: 'Kadın' }).click()
  await press(tab, 'Dosyayı kontrol et')

  await expect(tab.getByRole('heading', { name: 'Düzeltilmesi gerekenler (3)' })).toBeVisible()
  const cell = (row: number) => tab.getByRole('textbox', { name: `Satır ${row}` })
  await cell(4).fill('Bakım')
  await cell(4).press('Enter')
  // Enter leads on to the next faulty cell.
  await expect(cell(5)).toBeFocused()
  await cell(5).fill(identityNumber(43))
  await cell(5).press('Enter')
  await cell(6).fill('28.02.2024')
  await cell(6).press('Enter')
  await expect(tab.getByText('3 hücre düzeltildi')).toBeVisible()
  // Whoever presses once more as the answer comes doesn't store what nobody has seen.
  const place = (await tab.getByRole('button', { name: 'Yeniden kontrol et' }).boundingBox())!
  await press(tab, 'Yeniden kontrol et')
  await expect(tab.getByRole('button', { name: 'Kaydet', exact: true })).toBeVisible()
  await tab.mouse.click(place.x + place.width - 5, place.y + place.height / 2)

  // A found record lacks something that the page wants.
  await press(tab, '1 eksik kaydı göster')
  await press(tab, 'Görev: Eksik')
  await expect(tab.getByText('Dosyada sorun bulunmadı.')).toBeHidden()
  await tab.getByRole('textbox', { name: 'Görev' }).fill('Kaynakçı')
  await expect(tab.getByText('Dosyada sorun bulunmadı.')).toBeVisible()

  // In a sorted column, too, its row stays under the cursor.
  await press(tab, 'Tümünü göster')
  // Sorted by occupation, "Kaynakçı" stands before the three "Tornacı" and "Ustabaşı" after them.
  // The row would jump away during typing if it were sorted again at once.
  await tab.getByRole('columnheader', { name: 'Görev' }).getByRole('button').click()
  await press(tab, 'Görev: Kaynakçı')
  await tab.keyboard.press('Control+A')
  await tab.keyboard.type('Ustabaşı')
  // The first save fails and the corrections have to be kept for the second.
  server.control.addRule({ path: 'tulan/company/*/employees', status: 500, times: 1 })
  await press(tab, 'Kaydet')
  await expect(tab.getByText('Görev: Ustabaşı')).toBeVisible()
  await press(tab, 'Kaydet')
  await expect(tab.getByRole('heading', { name: 'Çalışanlar yüklendi' })).toBeVisible()

  const stored = server.store.all('employee').filter(({ surname }) => surname === 'Deneme')
  // Arrays are sorted by their joined text, which begins with the identity number, so the expected
  // rows stand in that order.
  expect(
    stored.map(({ uniqueName, gender, occupation }) => [uniqueName, gender, occupation]).toSorted(),
  ).toEqual([
    [identityNumber(41), 'MALE', 'Tornacı'],
    [identityNumber(42), 'FEMALE', 'Tornacı'],
    [identityNumber(43), 'MALE', 'Tornacı'],
    [identityNumber(44), 'MALE', 'Ustabaşı'],
  ])

  // The next file of this kind needs no answer.
  await press(tab, 'Başka bir dosya yükle')
  await tab.reload()
  await chooseFile(tab, [person(45)])
  // The match made before the reload is remembered. "Aile Adı" is the fourth heading, hence column
  // D.
  await expect(tab.getByRole('combobox', { name: 'Soyad' })).toHaveValue('D · Aile Adı')
})

test('departments that the company lacks are made during the import', async ({ page: tab, server }) => {
  await signIn(tab, 'admin')
  await tab.goto(page('metal'))
  // Eight cells under headings that say nothing. The department is the eighth, and the four before
  // it are empty.
  const row = (serial: number) => ['Ece', 'Ak', identityNumber(serial), null, null, null, null, 'Uzay Üssü']
  await chooseWorkbook(tab, [
    ['1', '2', '3', '4', '5', '6', '7', '8'].map((no) => `Sütun ${no}`),
    row(51),
    row(52),
  ])
  await expect(tab.getByText('None of the headings in the file is known')).toBeVisible()
  await press(tab, 'Check the file')
  await expect(tab.getByRole('heading', { name: 'To be corrected (2)' })).toBeVisible()
  await press(tab, 'New department')
  const form = tab.getByRole('dialog')
  await expect(form.getByRole('textbox', { name: 'Name' })).toHaveValue('Uzay Üssü')
  await form.getByRole('button', { name: 'Save' }).click()
  await press(tab, 'Check again')
  await expect(tab.getByText('No problems were found in the file.')).toBeVisible()
  // Both rows lacked the same department; creating it once has to satisfy the two of them.
  expect(server.store.all('department').filter(({ name }) => name === 'Uzay Üssü')).toHaveLength(1)
})

test('for several companies the sheet names them; other files are refused', async ({ page: tab }) => {
  await signIn(tab, 'turkish')
  await tab.goto('/main#/employee-bulk')
  // The name ends in .xlsx but the content is plain text, so the refusal depends on reading the
  // file.
  await tab
    .locator('input[type=file]')
    .setInputFiles({ name: 'a.xlsx', mimeType: '', buffer: Buffer.from('no workbook') })
  await expect(tab.getByText('“a.xlsx” okunamadı.')).toBeVisible()
  await chooseFile(tab, [person(51)])
  // The sheet has no column for the company and this address names none, so the field is marked
  // invalid until a company is chosen on the page.
  await expect(tab.getByRole('combobox', { name: 'Firma' })).toHaveAttribute('aria-invalid', 'true')
  await press(tab, 'Başka dosya seç')
  await tab.getByRole('combobox', { name: 'Firma' }).press('ArrowDown')
  await tab.getByRole('option', { name: 'Yıldırak' }).click()
  await chooseFile(tab, [person(51)])
  await expect(tab.getByRole('combobox', { name: 'Soyad' })).toBeVisible()
  await expect(tab.getByRole('combobox', { name: 'Firma' })).toBeHidden()
})

test('a fault that the server gives no reason for is a fault all the same', async ({ page: tab, server }) => {
  await signIn(tab, 'turkish')
  await tab.goto(page('metal'))
  await chooseFile(tab, [person(61)])
  await press(tab, 'Dosyayı kontrol et')
  await expect(tab.getByRole('combobox', { name: 'Soyad' })).toBeFocused()
  await tab.keyboard.type('Aile')
  await tab.keyboard.press('Enter')
  // The answer is a success by its status, yet lists an error with a row and no reason. The page
  // must say so and not report a sound file.
  server.control.addRule({ path: '*/employees/upload', status: 200, body: { errors: [{ rowIndex: 3 }] } })
  await press(tab, 'Dosyayı kontrol et')
  await expect(tab.getByText('nedenini belirtmedi')).toBeVisible()
  await expect(tab.getByText('Dosyada sorun bulunmadı.')).toBeHidden()
})

test('a correction counts that is typed last, and so does the press that ends it', async ({ page: tab }) => {
  await signIn(tab, 'turkish')
  await tab.goto(page('metal'))
  const row = ['Ece', identityNumber(71), 'Tornacı', 'Ak', 'Uzay Üssü', date(2), 'Kadın']
  await chooseFile(tab, [row])
  await tab.getByRole('combobox', { name: 'Soyad' }).fill('Aile')
  await press(tab, 'Dosyayı kontrol et')
  const cell = tab.getByRole('textbox', { name: 'Satır 3' })
  await cell.press('End')
  // The cell ends up with the text it had, but an edit has taken place and the focus is still
  // inside. The press must send the check all the same.
  await tab.keyboard.type('x')
  await tab.keyboard.press('Backspace')
  const trial = tab.waitForRequest(/employees.upload/)
  await press(tab, 'Yeniden kontrol et')
  await trial
  await expect(tab.getByRole('button', { name: 'Kaydet', exact: true })).toBeVisible()

  await cell.click()
  await tab.keyboard.press('Control+A')
  await tab.keyboard.type('Bakım')
  // Neither Enter nor Tab ends the typing; the press itself has to take "Bakım" into the check.
  await press(tab, 'Yeniden kontrol et')
  await expect(tab.getByText('Dosyada sorun bulunmadı.')).toBeVisible()
})

test('what is chosen by name in a cell is stored, whatever is pressed next', async ({
  page: tab,
  server,
}) => {
  const { store, control } = server
  const shipyard = companyId('shipyard')
  const machines = store
    .all('machinery')
    .filter(({ companyRef }) => (companyRef as { _id: string } | undefined)?._id === shipyard)
  const named = (name: string) => machines.find((machine) => machine.name === name)!
  // Each row starts with the same pump and differs in its inspector, by which the rows can be told
  // apart.
  const inspection = (inspector: string) => [
    ...[named('Yangın Pompası').uniqueName, date(2), date(3)],
    ...[inspector, 'Loyd', 'Good'],
  ]
  await signIn(tab, 'admin')
  await tab.goto(`/main#/company/${shipyard}/maintenance-import`)
  const headings = [
    ...['Reference no. of the equipment', 'Start of the inspection', 'End of the inspection'],
    ...['Inspector', 'Inspection body', 'Result'],
  ]
  // Eleven rows: Ali, Veli, eight times Ece, and Can. With ten to a page, Can stands alone on the
  // second.
  const inspectors = ['Ali', 'Veli', ...Array.from({ length: 8 }, () => 'Ece'), 'Can']
  await chooseWorkbook(tab, [headings, ...inspectors.map(inspection)])
  await press(tab, 'Check the file')
  // With 600 ms for each lookup, the next press comes while the typed name is still being
  // resolved.
  control.addRule({ path: 'tulan/machinery/query', delay: 600 })
  const cells = tab.getByRole('button', { name: 'Work equipment: Yangın Pompası' })
  const input = tab.getByRole('combobox', { name: 'Work equipment' })

  await cells.first().click()
  await expect(input).toBeFocused()
  await tab.keyboard.type('Kompresör 1')
  await press(tab, 'Inspector: Veli')
  await expect(tab.getByRole('button', { name: 'Work equipment: Kompresör 1' })).toBeVisible()
  // The first row no longer bears the pump's name, so first() now finds the second row, Veli's.
  await cells.first().click()
  await expect(input).toBeFocused()
  await tab.keyboard.type('Makaslı Platform')
  await press(tab, 'Next page')
  await expect(tab.getByRole('button', { name: 'Inspector: Can' })).toBeVisible()

  const size = tab.getByLabel('Rows per page')
  const search = tab.getByRole('main').getByRole('searchbox')
  await size.selectOption('25')
  // With 25 to a page, the last pump is in row 11, Can's.
  await cells.last().click()
  await expect(input).toBeFocused()
  await tab.keyboard.type('Kompresör 2')
  await size.selectOption('10')
  // Back at ten to a page, rows 1 and 2 have been changed, which leaves eight pumps. The last of
  // them is row 10.
  await expect(cells).toHaveCount(8)
  await cells.last().click()
  await expect(input).toBeFocused()
  await tab.keyboard.type('Ana Dağıtım Panosu')
  await search.fill('Can')
  await expect(tab.getByRole('button', { name: 'Inspector:' })).toHaveText(['Inspector: Can'])
  await search.fill('')
  // Rows 1 and 2 are changed, so this is row 3. Save is pressed while its name is still being
  // looked up.
  await cells.first().click()
  await expect(input).toBeFocused()
  await tab.keyboard.type('Gazaltı Kaynak Makinesi')
  await press(tab, 'Save')
  await expect(tab.getByText('11 records were created.')).toBeVisible()
  const stored = store.all('equipmentMaintenance').slice(-11)
  const names = stored.map(({ stemmingEntityRefs }) => (stemmingEntityRefs as { name: string }[])[0]!.name)
  // The order is that of the rows 1, 2, 3, 10 and 11, not that of the edits. The six rows left
  // alone keep the pump and are filtered out.
  expect(names.filter((name) => name !== 'Yangın Pompası')).toEqual([
    'Kompresör 1',
    'Makaslı Platform',
    'Gazaltı Kaynak Makinesi',
    'Ana Dağıtım Panosu',
    'Kompresör 2',
  ])
})
