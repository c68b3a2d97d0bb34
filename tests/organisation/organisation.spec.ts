/*
 * Checks in the browser how departments, zones and locations are created, edited, archived and
 * deleted. Each test signs in, works through the page and then compares the result with the demo
 * server's store or its log of requests. The sample companies supply the ids and names, so the
 * tests depend on particular entries such as 'Tekne Montaj' or 'Kum Hazırlama'. States that the
 * steps need beforehand, such as an archived zone or an unaccepted assignment, are written
 * straight into the store.
 */
import type { Page } from '@playwright/test'
import { userRef } from '../../demo-server/seed/accounts.ts'
import { companyId, departmentRef, sampleCompanies, zoneRef } from '../../demo-server/seed/companies.ts'
import type { StoredRecord } from '../../demo-server/records/store.ts'
import { providerId } from '../../demo-server/seed/tenants.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

/**
 * A key that is not among the sample companies gives undefined despite the exclamation mark, and
 * fails only where the company is used.
 */
const company = (key: string) => sampleCompanies.find((one) => one.key === key)!
const shipyard = company('shipyard')

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
/**
 * Unlike button, this matches part of a name and ignores case, so 'Name' also finds longer labels
 * that contain it. Where several match, the caller has to narrow the choice, as with first() for
 * 'Phone'.
 */
const field = (page: Page, name: string) => page.getByRole('textbox', { name })
const section = (page: Page, name: string | RegExp) => page.getByRole('region', { name })
const options = (page: Page) => page.getByRole('option')

test('departments are made below others, and none gets a parent from below itself', async ({
  page,
  server,
}) => {
  await signIn(page, 'admin')
  await page.goto(`/main#/department/${departmentRef(shipyard, 'Tekne Montaj')._id}`)
  const below = section(page, /^Departments below this one/)
  await expect(below.getByRole('row')).toHaveCount(5)

  await below.getByRole('button', { name: 'New department' }).click()
  const dialog = page.getByRole('dialog')
  // The link shows that the dialog, opened from the list below a department, already has that
  // department as the parent.
  await expect(dialog.getByRole('link', { name: 'Tekne Montaj' })).toBeVisible()
  // The name is taken within the company, so Save leaves the dialog open and creates nothing.
  await dialog.getByRole('textbox', { name: 'Name' }).fill('İSG')
  await expect(dialog.getByText('The company already has a department of this name')).toBeVisible()
  await dialog.getByRole('button', { name: 'Save' }).click()
  await expect(dialog).toBeVisible()
  // The same letters in lower case pass as a different name, and the list grows from 5 rows to 6.
  await dialog.getByRole('textbox', { name: 'Name' }).fill('isg')
  await dialog.getByRole('button', { name: 'Save' }).click()
  await expect(dialog).toBeHidden()
  await expect(below.getByRole('row')).toHaveCount(6)

  await below.getByRole('listitem').getByRole('link', { name: 'Blok Montaj' }).click()
  await expect(page.getByRole('heading', { name: 'Blok Montaj', level: 1 })).toBeVisible()
  await button(page, 'Edit').click()
  const parent = page.getByRole('combobox', { name: 'Parent department' })
  await parent.press('ArrowDown')
  // Waiting for a permitted option first makes sure the list is filled. The count of 0 below would
  // also hold for a list that hasn't loaded.
  await expect(options(page).filter({ hasText: 'Kızak Montaj' })).toBeVisible()
  // Neither the department itself nor one from below it may be offered, since choosing either
  // would close the tree into a circle.
  await expect(options(page).filter({ hasText: /^(Blok Montaj|Kaynak Ekibi)/ })).toHaveCount(0)

  // A parent can be created in the middle of editing. It then has to appear among the options
  // without the page being opened again.
  await button(page, 'Create a new one').click()
  await dialog.getByRole('textbox', { name: 'Name' }).fill('Gövde Grubu')
  await dialog.getByRole('button', { name: 'Save' }).click()
  await options(page).filter({ hasText: 'Gövde Grubu' }).click()
  await button(page, 'Save').click()
  await expect(page.getByRole('link', { name: 'Gövde Grubu' })).toBeVisible()
  const stored = server.store.get('department', departmentRef(shipyard, 'Blok Montaj')._id)
  expect(stored).toMatchObject({ parentRef: { name: 'Gövde Grubu' } })
})

test('a department is given employees, but never loses them to a failed read', async ({ page, server }) => {
  await signIn(page, 'admin')
  const department = departmentRef(company('textile'), 'Kalite')
  // Reads the store on each call, so the same function gives the number before and after the
  // change. Employees without a department are passed over.
  const members = () =>
    server.store
      .all<StoredRecord & { departmentRef?: { _id: string } }>('employee')
      .filter(({ departmentRef: own }) => own?._id === department._id)
  const before = members().length
  // With nobody in the department, a list lost to the failed read would look the same as the true
  // one.
  expect(before).toBeGreaterThan(0)

  // Only the first read of employees fails, so 'Try again' succeeds.
  server.control.addRule({ path: 'tulan/employee/query', status: 500, times: 1 })
  await page.goto(`/main#/department/${department._id}`)
  await expect(page.locator('.usage-tiles').getByText('Employees')).toHaveCount(1)
  const employees = section(page, /^Employees of the department/)
  await expect(employees.getByText(/The employees could not be read/)).toBeVisible()
  // While it isn't known who belongs to the department, the dialog must not be offered: saving
  // from an empty list could remove everybody.
  await expect(button(page, 'Add or remove employees')).toBeHidden()
  await employees.getByRole('button', { name: 'Try again' }).click()

  await button(page, 'Add or remove employees').click()
  const dialog = page.getByRole('dialog')
  // The first list holds people who can be added. One click moves one of them, so 4 employees
  // would become 5.
  await dialog.getByRole('listbox').first().getByRole('option').first().click()
  await dialog.getByRole('button', { name: 'Save' }).click()
  await expect(
    page.getByRole('heading', { name: `Employees of the department (${before + 1})` }),
  ).toBeVisible()
  expect(members()).toHaveLength(before + 1)
})

test('a professional accepts the assignment to a department before seeing it', async ({ page, server }) => {
  const department = departmentRef(shipyard, 'Boru')
  const job = server.store.all('job').find(({ ownerId }) => ownerId === providerId)
  // A copy of one of the provider's jobs is pointed at the department under its own id. Its one
  // assignment carries no approval, so the page has to ask for acceptance first.
  server.store.put('job', {
    ...job!,
    _id: '5f0000000000000000000001',
    jobOwningEntity: department,
    jobAssignments: [{ userRef: userRef('safety'), managingRole: 'SAFETY_SPECIALIST' }],
  })
  await signIn(page, 'safety')
  await page.goto(`/main#/department/${department._id}`)
  await button(page, 'Accept the assignment').click()
  await expect(page.getByRole('heading', { name: 'Boru', level: 1 })).toBeVisible()
  // Once accepted, the address for approving has to lead back to the department. The pattern
  // allows nothing after the id, so a page still on /approve fails.
  await page.goto(`/main#/department/${department._id}/approve`)
  await expect(page).toHaveURL(/department\/\w+$/)
})

test('a zone is made with its code, and the codes of a list come as labels', async ({ page, server }) => {
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${companyId('textile')}/new-zone`)
  await field(page, 'Name').fill('Dokumahane')
  // The name is already used at the top level. Below 'Konfeksiyon', chosen further down, it is
  // free, because names are compared within one place only.
  await expect(page.getByText('There is already a zone of this name in the same place')).toBeVisible()
  // A parent can't be chosen until the zone is said to be a unit.
  await expect(page.getByRole('combobox', { name: 'Parent zone' })).toBeHidden()
  await page.getByRole('radio', { name: 'Unit' }).check()
  await page.getByRole('combobox', { name: 'Parent zone' }).press('ArrowDown')
  await options(page)
    .filter({ hasText: /^Konfeksiyon/ })
    .click()
  await button(page, 'Save').click()
  await expect(page.getByText('The zone has been created')).toBeVisible()
  const code = page.getByRole('img', { name: 'QR code of the zone' })
  // An image that hasn't loaded, or can't be read, has a natural width of 0, so a greater width
  // shows that the code really arrived.
  await expect.poll(() => code.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0)

  await page.goto(`/main#/company/${companyId('textile')}/list/zones`)
  await button(page, 'Export').click()
  await page.getByText('QR code list').click()
  await page.getByRole('combobox', { name: 'Label sheet' }).press('ArrowDown')
  await options(page).filter({ hasText: 'TW-2115' }).click()
  // Waiting for the download begins before the click that starts it, or the event could be missed.
  const download = page.waitForEvent('download')
  await page.getByRole('dialog').getByRole('button', { name: 'QR code list' }).click()
  expect((await download).suggestedFilename()).toMatch(/^QR Code Labels-.*\.pdf$/)
  const sent = server.control.requests.find(({ path }) => path === 'tulan/zone/pdf/qr-code-list')
  // The sheet travels in the query and the choice of zones in the body, limited to the one company
  // whose list is open.
  expect(sent).toMatchObject({
    query: { labelPresetCode: 'TW-2115' },
    body: { entityQuery: { companyIds: [companyId('textile')] } },
  })
})

test('an archived zone shows only that it is archived; deleting one asks first', async ({ page, server }) => {
  await signIn(page, 'admin')
  const zone = zoneRef(company('foundry'), 'Kum Hazırlama')
  // Archived in the store directly, before the page is opened, so the page meets the zone in that
  // state from the start.
  server.store.put('zone', { ...server.store.get('zone', zone._id)!, archived: true })
  await page.goto(`/main#/zone/${zone._id}`)
  await expect(page.getByText('General information')).toBeHidden()
  await page.locator('[data-test-id=revive-button]').click()
  await expect(page.getByRole('heading', { name: 'General information' })).toBeVisible()

  const dialog = page.getByRole('dialog')
  await button(page, 'Delete').click()
  await dialog.getByRole('button', { name: 'Cancel' }).click()
  await expect(dialog).toBeHidden()
  // Cancelling has to leave the record in place. Only the second round, confirmed in the dialog,
  // removes it.
  expect(server.store.get('zone', zone._id)).toBeTruthy()
  await button(page, 'Delete').click()
  await dialog.getByRole('button', { name: 'Delete' }).click()
  await expect(page).toHaveURL(new RegExp(`company/${companyId('foundry')}/list/zones`))
  expect(server.store.get('zone', zone._id)).toBeUndefined()
})

test('a location is found by its address, and put right on the map', async ({ page, server }) => {
  await signIn(page, 'admin')
  await page.goto('/main#/list/locations')
  await button(page, 'New location').click()
  // Without a company the page asks for one.
  await page.getByRole('combobox').last().fill('Sarıçay')
  await options(page).filter({ hasText: 'Sarıçay Tekstil' }).click()
  // Nothing is lost that was only looked at.
  await field(page, 'Address').click()
  await field(page, 'Location').click()
  // dispatchEvent gives false if a listener prevents a cancelable event. True therefore means that
  // the page would let itself be left without a question.
  expect(
    await page.evaluate(() => window.dispatchEvent(new Event('beforeunload', { cancelable: true }))),
  ).toBe(true)
  await field(page, 'Location').fill('Denizli Ana Depo')
  await field(page, 'Address').fill('Gümüşler Mahallesi, İpek Yolu No: 88')
  // Taking the focus out of the address starts the search that puts a marker on the map.
  await field(page, 'Phone').first().focus()
  const map = page.getByRole('application', { name: 'Map' })
  await expect(map.locator('.map-marker')).toBeVisible()
  // The click, counted in pixels from the top left corner of the map, moves the place, and the
  // coordinates have to follow.
  await map.click({ position: { x: 200, y: 100 } })
  await expect(field(page, 'Coordinates')).toHaveValue(/^37\.8\d+, 29\.0\d+$/)
  await button(page, 'Save').click()
  await expect(page.getByText('The location has been created')).toBeVisible()
  const [stored] = server.store.all('location').filter(({ name }) => name === 'Denizli Ana Depo')
  // A precision of 1 allows a difference below 0.05: the latitude may lie between 37.77 and 37.87,
  // the longitude between 29.01 and 29.11. The exact spot depends on how the map is drawn.
  expect(stored).toMatchObject({
    companyRefs: [{ _id: companyId('textile'), name: 'Sarıçay Tekstil', type: 'COMPANY' }],
    address: { geolocation: { latitude: expect.closeTo(37.82, 1), longitude: expect.closeTo(29.06, 1) } },
  })
})
