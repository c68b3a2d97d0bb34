/*
 * Covers the employee pages: creating and editing a record, its photo, archive, lists and
 * printing, and what each account may see. Actions go through the browser, while server.store
 * shows what was stored and server.control.requests what was asked for. The tests on rights look
 * at both sides, because data hidden on the page could still have been sent to it. Helpers look up
 * controls by role, and staffOf gives the unarchived staff of one company to compare with.
 */
import { readFileSync } from 'node:fs'
import type { Page } from '@playwright/test'
import type { Store } from '../../demo-server/records/store.ts'
import { sampleUserId } from '../../demo-server/seed/accounts.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import type { Employee } from '../../demo-server/seed/employees.ts'
import { expect, test } from '../fixtures.ts'
import { reopenAs, signIn } from '../session.ts'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const field = (page: Page, name: string) => page.getByRole('textbox', { name })
const card = (page: Page) => page.locator('.employee-header')
const staffOf = (store: Store, company: string) =>
  store.all<Employee>('employee').filter((one) => one.companyRef._id === companyId(company) && !one.archived)
/**
 * The path is relative, so the tests have to be started from the root of the project.
 */
const photo = (name: string) => ({
  name: `${name}.png`,
  mimeType: 'image/png',
  buffer: readFileSync(`public/asset/images/site/avatar_${name}_l.png`),
})

test('an employee is created with a photo, found, edited, archived and revived', async ({ page, server }) => {
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${companyId('metal')}/list/employee`)
  await button(page, 'New employee').click()
  await field(page, 'Name *').first().fill('Nilüfer')
  await field(page, 'Surname').fill('Abacıoğlu')
  // The number is taken from an existing employee of the same company, so the first save must be
  // refused.
  await field(page, 'National identity no.').fill(String(staffOf(server.store, 'metal')[0]!.uniqueName))
  await page.getByRole('checkbox', { name: 'Pregnant' }).check()
  await button(page, 'Save').click()
  await expect(page.getByText(/already has an employee with this identity number/)).toBeVisible()
  await field(page, 'National identity no.').fill('10000000146')
  server.control.addRule({ path: 'tulan/sensitive-info', status: 500, times: 1 })
  await button(page, 'Save').click()
  await expect(page.getByRole('alert').filter({ hasText: 'Health and special considerations' })).toBeVisible()
  // The health data failed to be stored, so Save is pressed again. It must complete the same
  // employee and not create a second one, as the count below shows.
  await button(page, 'Save').click()
  await expect(page.getByText('The employee has been created')).toBeVisible()
  await expect(card(page)).toContainText('Pregnant')
  const stored = () => server.store.all('employee').filter(({ name }) => name === 'Nilüfer Abacıoğlu')
  expect(stored()).toHaveLength(1)

  await button(page, 'Edit').click()
  await field(page, 'Job title').fill('Formen')
  const picture = card(page).getByRole('img', { name: 'Photo' })
  await page.locator('#employeeImageUpload').setInputFiles(photo('female'))
  // A natural width of 160 pixels means that the picture was really loaded; a broken image has a
  // width of 0.
  await expect(picture).toHaveJSProperty('naturalWidth', 160)
  // The photo is stored at once, while the open form keeps its unsaved job title. The upload must
  // neither save the form nor discard what was typed.
  await expect(card(page)).not.toContainText('Formen')
  await button(page, 'Save').click()
  await expect(card(page)).toContainText('Formen')
  // The photo has its own request, so the last PUT, that of the form, must not carry it along.
  expect(server.control.requests.findLast(({ method }) => method === 'PUT')?.body).not.toHaveProperty(
    'imageSource',
  )

  // The address of the present photo is kept, to show that a refused upload leaves it in place.
  const shown = await picture.getAttribute('src')
  server.control.addRule({ path: 'tulan/employee/*/img', method: 'POST', status: 413, times: 1 })
  await Promise.all([
    page.waitForResponse((answer) => answer.status() === 413),
    page.locator('#employeeImageUpload').setInputFiles(photo('male')),
  ])
  // The enabled button marks the end of the failed attempt; comparing the picture earlier could
  // pass too soon.
  await expect(button(page, 'Edit photo')).toBeEnabled()
  await expect(picture).toHaveAttribute('src', shown!)

  await button(page, 'Delete / Archive').click()
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /^(Yes|OK|Delete)/ })
    .click()
  // The search has to match without Turkish letters and by part: 'nilufer abaci' finds 'Nilüfer
  // Abacıoğlu', who is now in the archive.
  await page.getByRole('searchbox', { name: 'Search by name' }).fill('nilufer abaci')
  await expect(page.getByRole('row')).toHaveCount(1)
  await button(page, 'Click to see them').click()
  await page.getByRole('link', { name: 'Nilüfer Abacıoğlu' }).click()
  await button(page, 'Take out of the archive').click()
  await expect(button(page, 'Edit')).toBeVisible()
  // The array form also demands exactly one record. Photo and risk group must have survived
  // archiving and revival.
  expect(stored()).toMatchObject([{ archived: false, photoExists: true, riskGroupIds: ['pregnant'] }])

  await page.goto('/main#/list/employees')
  await expect(page.getByRole('heading', { name: 'Employees', level: 1 })).toBeVisible()
  await page.getByRole('main').getByRole('searchbox').fill('10000000146')
  await page.getByRole('link', { name: 'Nilüfer Abacıoğlu' }).click()
  await expect(picture).toHaveJSProperty('naturalWidth', 160)
})

test('without the rights, sensitive data is neither requested nor shown', async ({ page, server }) => {
  // The sample data has to contain an employee of this company with a chronic disease.
  const ill = staffOf(server.store, 'metal').find((one) => one.chronicDiseaseRefs.length)!
  const [chronic] = ill.chronicDiseaseRefs
  const diagnosis = chronic!.name!
  const main = page.getByRole('main')
  await signIn(page, 'safety')
  await page.goto('/main#/list/employees')
  await main.getByRole('searchbox').fill(`${ill.name} ${ill.internalUniqueName}`)
  await expect(page.getByRole('columnheader', { name: /identity/ })).toHaveCount(0)
  await page.locator(`a[href$="${ill._id}"]`).click()
  await button(page, 'Edit').click()
  await field(page, 'Job title').fill('Formen')
  await expect(main).not.toContainText(/identity no|Blood type|Chronic/)
  await button(page, 'Save').click()
  await expect(card(page)).toContainText('Formen')
  await expect(main).not.toContainText(String(ill.uniqueName))
  await page.goto('/main#/list/chronics')
  await expect(main).toContainText('your account may not see')
  // Requests with PUT are left aside, as the question here is what the page tried to read.
  const reads = server.control.requests.filter(({ method }) => method !== 'PUT')
  expect(JSON.stringify(reads)).not.toMatch(/sensitive-info|occupational-disease|employee-chronic|bloodType/)
  // The account cannot see these values, so saving its form must not overwrite them with nothing.
  expect(server.store.get('employee', ill._id)).toMatchObject({
    uniqueName: ill.uniqueName,
    bloodType: ill.bloodType,
  })
  // The server is asked directly, with the session of the page, to see that it withholds the data
  // itself and doesn't leave that to the page.
  const ask = (data: object) => page.request.post('/rest/tulan/employee/query', { data })
  const { list } = await (await ask({ ids: [ill._id] })).json()
  expect(list).toMatchObject([{ name: ill.name }])
  // The fields may be present when they are null: '"bloodType":null' passes, while any other value
  // after the colon fails.
  expect(JSON.stringify(list)).not.toMatch(/(bloodType|chronicDisease\w*)":(?!null)/)
  // Filtering by illness would reveal who is ill even if the fields were left out, so the query
  // itself is refused.
  expect((await ask({ chronicDiseased: true })).status()).toBe(403)

  await reopenAs(page, 'doctor')
  await main.getByRole('searchbox').fill(`${ill.name} ${ill.internalUniqueName}`)
  await expect(page.getByRole('row').filter({ hasText: String(ill.uniqueName) })).toContainText(diagnosis)
  await page.locator(`a[href$="${ill._id}"]`).click()
  await expect(card(page)).toContainText(`${chronic!._id} - `)
  // It was entered in another language.
  await expect(card(page)).not.toContainText(diagnosis)
  await button(page, 'Edit').click()
  // The box is ticked and then cancelled, so nothing of it may remain on the page.
  await page.getByRole('checkbox', { name: 'Former convict' }).check()
  await button(page, 'Cancel').click()
  await expect(button(page, 'Edit')).toBeVisible()
  await expect(main).not.toContainText('Former convict')
})

test("a tag's page and the import show identity numbers only with the right", async ({ page, server }) => {
  const person = staffOf(server.store, 'metal')[1]!
  const { _id } = server.store.all('tag').find(({ ownerId }) => ownerId === person.ownerId)!
  // The answer is fixed and contains the identity number for both accounts, so it is up to the
  // page to leave it out.
  server.control.addRule({ path: 'tulan/tag/tag-owners/*', status: 200, body: { EMPLOYEE: [person] } })
  const main = page.getByRole('main')
  for (const [account, count] of [
    ['doctor', 1],
    ['safety', 0],
  ] as const) {
    await signIn(page, account)
    // Going to an address that differs only after the # doesn't load the page again. The blank
    // page in between forces a fresh start with the new account.
    await page.goto('about:blank')
    await page.goto(`/main#/tag/${_id}`)
    await expect(main.getByRole('link', { name: person.name })).toBeVisible()
    await expect(main.getByText(String(person.uniqueName))).toHaveCount(count)
    await page.goto(`/main#/company/${companyId('metal')}/employee-bulk`)
    await expect(main).toContainText('Surname')
    // The filter applies to the main element itself, so the count is 1 when the text occurs in it
    // and 0 when it doesn't.
    await expect(main.filter({ hasText: 'National identity no.' })).toHaveCount(count)
  }
})

test("a company's employees are printed whole, and listed as a tile narrows them", async ({
  page,
  server,
}) => {
  const staff = staffOf(server.store, 'shipyard')
  await signIn(page, 'admin')
  // The replacement is installed before the scripts of each page loaded from here on, so no print
  // dialog can block the test.
  await page.addInitScript(() => void (window.print = () => {}))
  let sendRest = () => {}
  const restIsWanted = new Promise<void>((resolve) => (sendRest = resolve))
  await page.route('**/tulan/employee/query/report', async (route) => {
    // Only the request for the unpaged list is held back. The first 75 employees appear meanwhile,
    // and printing is asked for while the rest is still missing.
    if (route.request().postDataJSON().notPaged) await restIsWanted
    await route.continue()
  })
  await page.goto(`/main#/company/${companyId('shipyard')}/list/employee`)
  const pager = page.getByRole('group', { name: /pages/i })
  await expect(pager).toContainText('of 75')
  await expect(page.getByText('The first 75 employees are listed')).toBeVisible()
  await button(page, 'Export').click()
  await page.getByText('Print', { exact: true }).click()
  sendRest()
  // The printed table must wait for the held answer and contain the whole staff, not just the
  // first 75.
  await expect(page.locator('.table-on-paper tbody tr')).toHaveCount(staff.length)
  await expect(pager).toContainText(`of ${staff.length}`)

  const disabled = staff.filter(({ riskGroupIds }) => riskGroupIds.includes('handicapped'))
  await page.goto(`/main#/company/${companyId('shipyard')}`)
  await page.getByRole('link', { name: /With a disability/ }).click()
  await expect(button(page, 'Show all employees')).toBeVisible()
  // No digit may follow, otherwise 'of 7' would also be found in 'of 75'.
  await expect(pager).toContainText(new RegExp(`of ${disabled.length}(?!\\d)`))
  await button(page, 'Show all employees').click()
  await expect(pager).toContainText(`of ${staff.length}`)

  await page.goto(`/main#/company/${companyId('shipyard')}/riskgroup/`)
  await button(page, 'With a disability').click()
  await expect(page.getByRole('heading', { name: `Employees (${disabled.length})` })).toBeVisible()
  await page.goto('/main#/riskgroup')
  await expect(page.getByText('Employees who need special protection')).toBeVisible()
  await button(page, 'With a disability').click()
  // This page covers more than one company, so it must list more people than the shipyard alone.
  // The count is polled because count() doesn't wait for the list to fill.
  await expect.poll(() => page.locator('.risk-groups li').count()).toBeGreaterThan(disabled.length)
})

test('a page without its employee asks for one, who can be made in the short form', async ({ page }) => {
  await signIn(page, 'admin')
  await page.goto('/main#/employee/')
  await button(page, 'New employee').click()
  // No company is given by the address, so one has to be chosen before the form opens.
  await page.getByRole('option', { name: 'Sarıçay Tekstil' }).click()
  await field(page, 'Name *').first().fill('Cem')
  await field(page, 'Surname').fill('Yalın')
  await expect(page.getByText('Past employments')).toHaveCount(0)
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'Cem Yalın', level: 1 })).toBeVisible()
})

test('a self-service user gets the own card, and no page of a colleague', async ({ page, server }) => {
  const own = server.store.get('user', sampleUserId('employee'))!.employeeRef as { _id: string }
  // The colleague is from the metal company and must differ from the user's own record, or the
  // redirection would be tested with the wrong person.
  const colleague = staffOf(server.store, 'metal').find(({ _id }) => _id !== own._id)!
  await signIn(page, 'employee')
  await page.goto(`/main#/employee/${colleague._id}`)
  await expect(page).toHaveURL(/#\/velshare$/)
  await page.goto(`/main#/employee/${own._id}`)
  await expect(page).toHaveURL(/#\/velshare\/employee-detail$/)
  // Neither address may lead to a request for a single employee: the redirection has to come
  // before anything is loaded.
  expect(server.control.requests.filter(({ path }) => path.includes('tulan/employee/'))).toEqual([])
})
