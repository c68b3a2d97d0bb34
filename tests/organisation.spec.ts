/*
 * Checks the pages for departments, zones and locations in their Turkish interface, against a demo
 * server filled with sample companies. Each test signs in, works through the forms as a user
 * would, and compares the outcome on the page, in `server.store` or in the recorded requests. Some
 * put records straight into the store or make a read fail once, to reach states that the forms
 * alone don't give. Elements are mostly found by role and visible name, so a changed text in the
 * interface has to be changed here too.
 */
import type { Page } from '@playwright/test'
import { userRef } from '../demo-server/seed/accounts.ts'
import { companyId, departmentRef, sampleCompanies, zoneRef } from '../demo-server/seed/companies.ts'
import type { StoredRecord } from '../demo-server/store.ts'
import { expect, test } from './fixtures.ts'
import { signIn } from './session.ts'

/**
 * The `!` relies on the key being among the sample companies. An unknown one gives undefined,
 * which fails only where it is first used.
 */
const company = (key: string) => sampleCompanies.find((one) => one.key === key)!
const shipyard = company('shipyard')

/**
 * Names match in part unless `exact` is set, so without it a short one such as `Sil` could fit
 * other buttons too.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const field = (page: Page, name: string) => page.getByRole('textbox', { name })
const section = (page: Page, name: string | RegExp) => page.getByRole('region', { name })
const options = (page: Page) => page.getByRole('option')

test('departments are made below others, and none gets a parent from below itself', async ({
  page,
  server,
}) => {
  await signIn(page, 'admin')
  await page.goto(`/main#/department/${departmentRef(shipyard, 'Tekne Montaj')._id}`)
  const below = section(page, /^Alt departmanlar/)
  await expect(below.getByRole('row')).toHaveCount(5)

  await below.getByRole('button', { name: 'Yeni departman' }).click()
  // A locator is looked up anew at each use, so this one also serves for the dialog that opens
  // from the parent field further down.
  const dialog = page.getByRole('dialog')
  await expect(dialog.getByRole('link', { name: 'Tekne Montaj' })).toBeVisible()
  await dialog.getByRole('textbox', { name: 'Ad' }).fill('İSG')
  await expect(dialog.getByText('Firmada bu adda bir departman zaten var')).toBeVisible()
  await dialog.getByRole('button', { name: 'Kaydet' }).click()
  await expect(dialog).toBeVisible()
  // `isg` differs from the refused `İSG` only in its case, and is accepted as a new name.
  await dialog.getByRole('textbox', { name: 'Ad' }).fill('isg')
  await dialog.getByRole('button', { name: 'Kaydet' }).click()
  await expect(dialog).toBeHidden()
  await expect(below.getByRole('row')).toHaveCount(6)

  await below.getByRole('listitem').getByRole('link', { name: 'Blok Montaj' }).click()
  await expect(page.getByRole('heading', { name: 'Blok Montaj', level: 1 })).toBeVisible()
  await button(page, 'Düzenle').click()
  const parent = page.getByRole('combobox', { name: 'Varsa üst departman' })
  await parent.press('ArrowDown')
  // Waiting for a department that is allowed shows that the options have loaded. The count of zero
  // that follows would also hold for an empty list.
  await expect(options(page).filter({ hasText: 'Kızak Montaj' })).toBeVisible()
  await expect(options(page).filter({ hasText: /^(Blok Montaj|Kaynak Ekibi)/ })).toHaveCount(0)

  await button(page, 'Yeni kayıt oluştur').click()
  await dialog.getByRole('textbox', { name: 'Ad' }).fill('Gövde Grubu')
  await dialog.getByRole('button', { name: 'Kaydet' }).click()
  // The new department is offered in the parent field, but has to be picked there before it is
  // saved as the parent.
  await options(page).filter({ hasText: 'Gövde Grubu' }).click()
  await button(page, 'Kaydet').click()
  await expect(page.getByRole('link', { name: 'Gövde Grubu' })).toBeVisible()
  // Read from the store, since the link on the page alone wouldn't show which record holds it.
  const stored = server.store.get('department', departmentRef(shipyard, 'Blok Montaj')._id)
  expect(stored).toMatchObject({ parentRef: { name: 'Gövde Grubu' } })
})

test('a department is given employees, but never loses them to a failed read', async ({ page, server }) => {
  await signIn(page, 'admin')
  const department = departmentRef(company('textile'), 'Kalite')
  // Filters the store at each call, so the same function gives the number before and after the
  // change.
  const members = () =>
    server.store
      .all<StoredRecord & { departmentRef?: { _id: string } }>('employee')
      .filter(({ departmentRef: own }) => own?._id === department._id)
  const before = members().length
  expect(before).toBeGreaterThan(0)

  // Just the first read fails, so the retry further down gets the list.
  server.control.addRule({ path: 'tulan/employee/query', status: 500, times: 1 })
  await page.goto(`/main#/department/${department._id}`)
  const employees = section(page, /^Departman çalışanları/)
  await expect(employees.getByText(/Çalışanlar okunamadı/)).toBeVisible()
  // A choice saved on top of a list that was never read could drop the present members, so the
  // button must stay away until the read succeeds.
  await expect(button(page, 'Çalışan ekle veya çıkar')).toBeHidden()
  await employees.getByRole('button', { name: 'Tekrar dene' }).click()

  await button(page, 'Çalışan ekle veya çıkar').click()
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('listbox').first().getByRole('option').first().click()
  await dialog.getByRole('button', { name: 'Kaydet' }).click()
  // The heading gives the number in brackets: with 4 members before, it has to end in `(5)`.
  await expect(page.getByRole('heading', { name: `Departman çalışanları (${before + 1})` })).toBeVisible()
  expect(members()).toHaveLength(before + 1)
})

test('a professional accepts the assignment to a department before seeing it', async ({ page, server }) => {
  const department = departmentRef(shipyard, 'Boru')
  const [job] = server.store.all('job')
  // Copies a job from the sample data for its remaining fields. The id of its own keeps `put` from
  // replacing the original.
  server.store.put('job', {
    ...job!,
    _id: '5f0000000000000000000001',
    jobOwningEntity: department,
    jobAssignments: [{ userRef: userRef('safety'), managingRole: 'SAFETY_SPECIALIST' }],
  })
  await signIn(page, 'safety')
  await page.goto(`/main#/department/${department._id}`)
  await button(page, 'Görevlendirmeyi onayla').click()
  await expect(page.getByRole('heading', { name: 'Boru', level: 1 })).toBeVisible()
  // Once accepted, nothing is left to approve, so this address has to lead back to the department.
  // The pattern allows no `/approve` after the id.
  await page.goto(`/main#/department/${department._id}/approve`)
  await expect(page).toHaveURL(/department\/\w+$/)
})

test('a zone is made with its code, and the codes of a list come as labels', async ({ page, server }) => {
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${companyId('textile')}/new-zone`)
  await field(page, 'Alan adı').fill('Dokumahane')
  await expect(page.getByText('Aynı yerde bu adda bir alan zaten var')).toBeVisible()
  // The field for the parent zone appears only once `Birim` is chosen.
  await expect(page.getByRole('combobox', { name: 'Bağlı olduğu alan' })).toBeHidden()
  await page.getByRole('radio', { name: 'Birim' }).check()
  await page.getByRole('combobox', { name: 'Bağlı olduğu alan' }).press('ArrowDown')
  // The name is taken in the place first assumed, but not below this zone, so the save goes
  // through with the name unchanged.
  await options(page)
    .filter({ hasText: /^Konfeksiyon/ })
    .click()
  await button(page, 'Kaydet').click()
  await expect(page.getByText('Alan oluşturuldu')).toBeVisible()
  const code = page.getByRole('img', { name: 'Alanın karekodu' })
  // The width stays 0 until the picture has loaded, so an image that can't be read fails here even
  // though its element is there.
  await expect.poll(() => code.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0)

  await page.goto(`/main#/company/${companyId('textile')}/list/zones`)
  await button(page, 'Dışa aktar').click()
  await page.getByText('Karekod listesi').click()
  await page.getByRole('combobox', { name: 'Etiket kâğıdı' }).press('ArrowDown')
  await options(page).filter({ hasText: 'TW-2115' }).click()
  // The wait is set up before the click, as a download that starts at once would otherwise be
  // missed.
  const download = page.waitForEvent('download')
  await page.getByRole('dialog').getByRole('button', { name: 'Karekod listesi' }).click()
  expect((await download).suggestedFilename()).toMatch(/^Karekod Etiketleri-.*\.pdf$/)
  // The file name says nothing about the contents, so the request is checked for the chosen label
  // sheet and for this company alone.
  const sent = server.control.requests.find(({ path }) => path === 'tulan/zone/pdf/qr-code-list')
  expect(sent).toMatchObject({
    query: { labelPresetCode: 'TW-2115' },
    body: { entityQuery: { companyIds: [companyId('textile')] } },
  })
})

test('an archived zone shows only that it is archived; deleting one asks first', async ({ page, server }) => {
  await signIn(page, 'admin')
  const zone = zoneRef(company('foundry'), 'Kum Hazırlama')
  // Archived directly in the store, so the page meets the zone in that state when it first opens.
  server.store.put('zone', { ...server.store.get('zone', zone._id)!, archived: true })
  await page.goto(`/main#/zone/${zone._id}`)
  await expect(page.getByText('Genel bilgiler')).toBeHidden()
  await page.locator('[data-test-id=revive-button]').click()
  await expect(page.getByText('Genel bilgiler')).toBeVisible()

  const dialog = page.getByRole('dialog')
  await button(page, 'Sil').click()
  // Backing out comes first: the zone must still be stored before the same steps are taken to the
  // end.
  await dialog.getByRole('button', { name: 'Vazgeç' }).click()
  await expect(dialog).toBeHidden()
  expect(server.store.get('zone', zone._id)).toBeTruthy()
  await button(page, 'Sil').click()
  await dialog.getByRole('button', { name: 'Sil' }).click()
  await expect(page).toHaveURL(new RegExp(`company/${companyId('foundry')}/list/zones`))
  expect(server.store.get('zone', zone._id)).toBeUndefined()
})

test('a location is found by its address, and put right on the map', async ({ page, server }) => {
  await signIn(page, 'admin')
  await page.goto('/main#/list/locations')
  await button(page, 'Yeni lokasyon').click()
  // Without a company the page asks for one.
  await page.getByRole('combobox').last().fill('Sarıçay')
  await options(page).filter({ hasText: 'Sarıçay Tekstil' }).click()
  await field(page, 'Lokasyon adı').fill('Denizli Ana Depo')
  await field(page, 'Açık adres').fill('Gümüşler Mahallesi, İpek Yolu No: 88')
  // Moving the focus out of the address field makes the page look the address up, and the marker
  // shows that it was found.
  await field(page, 'Telefon').first().focus()
  const map = page.getByRole('application', { name: 'Harita' })
  await expect(map.locator('.map-marker')).toBeVisible()
  // The position counts from the map's upper left corner. The click moves the location there and
  // fills in new coordinates.
  await map.click({ position: { x: 200, y: 100 } })
  await expect(field(page, 'Koordinatlar')).toHaveValue(/^37\.8\d+, 29\.0\d+$/)
  await button(page, 'Kaydet').click()
  await expect(page.getByText('Lokasyon oluşturuldu')).toBeVisible()
  const [stored] = server.store.all('location').filter(({ name }) => name === 'Denizli Ana Depo')
  // `closeTo` with one digit allows a difference of less than 0.05: for 37.82, a latitude of 37.78
  // passes and 37.90 doesn't.
  expect(stored).toMatchObject({
    companyRefs: [{ _id: companyId('textile'), name: 'Sarıçay Tekstil', type: 'COMPANY' }],
    address: { geolocation: { latitude: expect.closeTo(37.82, 1), longitude: expect.closeTo(29.06, 1) } },
  })
})
