/*
 * Follows companies from their making to their archiving, along with the assignments and logos
 * that belong to them. What the page shows is compared with the demo server's store and its log of
 * requests, which also proves that something was not sent. Several tests change only the part of
 * the address after the "#", which loads no new document, and so reload where the app has to start
 * without what it already holds. Assignments are made or looked up by direct requests, which share
 * the cookies of the signed-in page.
 */
import type { Page } from '@playwright/test'
import { sampleUserId } from '../../demo-server/seed/accounts.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import type { CompanyRecord } from '../../src/core/companies/company.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

const field = (page: Page, name: string | RegExp) => page.getByRole('textbox', { name })
/**
 * The text typed narrows the list, and the exact match then keeps a longer name that contains it
 * from being clicked.
 */
const choose = async (page: Page, name: string, option: string) => {
  await page.getByRole('combobox', { name }).fill(option)
  await page.getByRole('option', { name: option, exact: true }).click()
}

test('a company is made, and its specialist accepts the assignment before working in it', async ({
  page,
  server,
}) => {
  await signIn(page, 'admin')
  await page.goto('/main#/companies')
  await page.getByRole('button', { name: 'New company' }).click()

  // The seeded company is written "Sarıçay Tekstil", so the comparison of names has to ignore
  // case.
  await field(page, 'Company name').fill('sarıçay tekstil')
  await expect(page.getByText('Another company already has this name')).toBeVisible()
  await field(page, 'Company name').fill('Gökçe Seramik')
  await field(page, 'Employees').fill('120')
  await choose(page, 'Country', 'United States')
  // Seeing the heading first proves that this part of the form is drawn. Otherwise the check for a
  // hidden field could pass on a form that isn't there yet.
  await expect(page.getByRole('heading', { name: 'Industry' })).toBeVisible()
  await expect(page.getByText('NACE code')).toBeHidden()
  await choose(page, 'Country', 'Türkiye')
  // Typed key by key, so the field handles each digit as it would for a person.
  await field(page, 'Employer registration number').pressSequentially('22562010110000010410111')
  await field(page, 'Address').fill('Organize Sanayi Bölgesi No: 3')
  const next = page.locator('[data-save-button]')
  // The code of the industry is still missing, and the button stays disabled without it. The later
  // click waits by itself until the button is enabled.
  await expect(next).toBeDisabled()
  await expect(page.getByRole('button', { name: 'NACE code' })).toBeVisible()
  await page.getByRole('main').getByRole('textbox', { name: 'Search' }).last().fill('casting')
  await page.getByText('24.51.13 .. Casting of iron').click()
  await next.click()
  await expect(page.getByText('The logo appears on printouts')).toBeVisible()
  // The record is in the store although the steps aren't finished, which is why leaving now brings
  // a different question than leaving with a correction.
  const id = server.store.all('company').find(({ name }) => name === 'Gökçe Seramik')!._id
  // Only the hash changes, so the app keeps running and can hold the user back with its own
  // question.
  await page.goto(`/main#/company/${id}`)
  const question = page.getByRole('dialog')
  await expect(question).toContainText('The company is already saved')
  await question.getByRole('button', { name: 'Cancel' }).click()
  // A correction isn't.
  await page.getByRole('button', { name: 'Previous' }).click()
  await field(page, 'Employees').fill('130')
  await page.goto(`/main#/company/${id}`)
  await expect(question).toContainText('What you typed will be lost')
  await question.getByRole('button', { name: 'Leave without saving' }).click()

  await expect(page.getByText('No service has been set up here yet')).toBeVisible()
  await expect(page.getByRole('heading', { name: 'Gökçe Seramik' })).toBeVisible()
  // The 23 digits typed above are shown in groups of 1, 4, 4, 7, 3, 2 and 2.
  await expect(page.getByText('2-2562-0101-1000001-041-01-11')).toBeVisible()
  // No step above enters a province, so Kocaeli has to be filled in from the other entries.
  await expect(page.getByText('Türkiye / Kocaeli').first()).toBeVisible()
  await expect(page.getByText('Very hazardous')).toBeVisible()
  const jobAssignments = [{ userRef: { _id: sampleUserId('safety') }, managingRole: 'SAFETY_SPECIALIST' }]
  // Sent with the session of the admin, so it has to come before the specialist signs in.
  await page.request.post(`/rest/tulan/job/company/${id}/contract-init/ISG_SP`, {
    data: { jobAssignments, durationScope: { _class: '.NonTimeFramed', startDate: Date.now() } },
  })

  await signIn(page, 'safety')
  // Empties the log in place, after signing in, so that the counts below cover just what the
  // specialist does from here on.
  server.control.requests.length = 0
  const approvals = () => server.control.requests.filter(({ path }) => path.includes('approve-assignment'))
  await page.goto(`/main#/company/${id}/list/zones`)
  await page.reload()
  await expect(page.getByText('Occupational safety service')).toBeVisible()
  await expect(page.getByText('End date')).toBeHidden()
  // Opening the company mustn't accept anything; the one approval comes from the click below.
  expect(approvals()).toHaveLength(0)
  await page.getByRole('button', { name: 'Accept the assignment' }).click()
  await expect(page.getByRole('heading', { name: 'About the company' })).toBeVisible()
  expect(approvals()).toHaveLength(1)

  await page.goto(`/main#/company/${id}/list/zones`)
  await expect(page.getByRole('heading', { level: 1 })).toHaveText('Zones')
  // The path is compared as a whole, so requests for things below the company don't count.
  // Accepting the assignment and moving on to the zones may not read the company a second time.
  const read = server.control.requests.filter(({ path }) => path === `tulan/company/${id}`)
  expect(read).toHaveLength(1)
})

test('a company in another country keeps nothing that its form no longer shows', async ({ page, server }) => {
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${companyId('textile')}`)
  await page.getByRole('button', { name: 'Edit', exact: true }).first().click()
  await choose(page, 'Country', 'Germany')
  await page.locator('[data-save-button]').click()
  await expect(page.getByRole('heading', { name: 'About the company' })).toBeVisible()
  const { naceCode, vknNo, address } = server.store.get('company', companyId('textile')) as CompanyRecord
  // All four have to be undefined; a null left behind would fail here. The address itself stays,
  // with the country changed to that of Germany, "276".
  expect([naceCode, vknNo, address?.geolocation, address?.provinceId]).toEqual(Array(4).fill(undefined))
  expect(address?.countryId).toBe('276')
})

test('the link of a message shows an assignment and leaves its approval to the user', async ({
  page,
  server,
}) => {
  await signIn(page, 'doctor')
  // Asked as the doctor, because the link needs the id of the doctor's own job in this company.
  const query = { jobOwningEntityIds: [companyId('timber')] }
  const answer = await page.request.post('/rest/tulan/job/query', { data: query })
  const { list } = (await answer.json()) as {
    list: { _id: string; jobAssignments: { userRef: { _id: string } }[] }[]
  }
  const own = list.find(({ jobAssignments }) => jobAssignments[0]!.userRef._id === sampleUserId('doctor'))!
  await page.goto(`/main#/company/${companyId('timber')}?jobApprovalForJobId=${own._id}`)
  const dialog = page.getByRole('dialog')
  await expect(dialog.getByText('Occupational health service')).toBeVisible()
  // Following the link only shows the assignment. An approval may be sent by the button alone.
  expect(server.control.requests.filter(({ path }) => path.includes('approve-assignment'))).toHaveLength(0)
  await dialog.getByRole('button', { name: 'Accept the assignment' }).click()
  await expect(dialog).toBeHidden()
  // Read afresh after the reload, the list of zones opens only if the server has kept the
  // approval.
  await page.goto(`/main#/company/${companyId('timber')}/list/zones`)
  await page.reload()
  await expect(page.getByRole('heading', { name: 'Zones' })).toBeVisible()
})

test('a logo is used once somebody chooses it', async ({ page, server }) => {
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${companyId('textile')}`)
  const pixel =
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg=='
  const upload = async () => {
    await page.getByRole('button', { name: 'Logo' }).click()
    // The wait starts before the click and is awaited after it. Started later, it could miss the
    // event; awaited at once, it would never reach the click.
    const chooser = page.waitForEvent('filechooser')
    await page.getByRole('button', { name: 'Upload new' }).click()
    await (
      await chooser
    ).setFiles({ name: 'yeni.png', mimeType: 'image/png', buffer: Buffer.from(pixel, 'base64') })
    // "Try again" is there because the first upload was refused, so a rule that fails one request
    // has to be set before `upload` is called.
    await page.getByRole('dialog').getByRole('button', { name: 'Try again' }).click()
    await expect(page.getByRole('img', { name: 'yeni.png' })).toBeVisible()
  }
  const logo = page.getByRole('img', { name: 'Logo' })
  server.control.addRule({ path: 'tulan/resource/binary-resource', status: 500, times: 1 })
  await upload()

  // Until then it has no date, and a new name gives it none.
  await page.keyboard.press('Escape')
  await page.goto(`/main#/company/${companyId('textile')}/resource/RC12/`)
  await page.getByRole('row', { name: 'yeni.png' }).getByRole('button', { name: 'Edit' }).click()
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('textbox', { name: 'Document *', exact: true }).fill('Yeni logo.png')
  await expect(dialog.getByLabel(/^Document date/)).toHaveCount(0)
  await dialog.getByRole('button', { name: 'Save' }).click()
  // A digit followed by a slash would be part of a date such as 01/02/2026.
  await expect(page.getByRole('row', { name: 'Yeni logo.png' })).not.toContainText(/\d\//)

  await page.goto(`/main#/company/${companyId('textile')}`)
  await page.reload()
  // The heading shows that the company is drawn. Without it, the check for a hidden logo could
  // pass on an empty page.
  await expect(page.getByRole('heading', { name: 'Sarıçay Tekstil' })).toBeVisible()
  await expect(logo).toBeHidden()
  await page.getByRole('button', { name: 'Logo' }).click()
  await page.getByRole('button', { name: 'Use this logo' }).click()
  await expect(logo).toBeVisible()
  // The second reload proves that the choice was stored and doesn't live in the open page alone.
  await page.reload()
  await expect(logo).toBeVisible()
})

test('an archived company can be made active again', async ({ page }) => {
  await signIn(page, 'admin')
  const address = `/main#/company/${companyId('software')}`
  await page.goto(address)
  await page.getByRole('button', { name: 'Delete / Archive' }).first().click()
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click()
  // Archiving leads away from the company, and the test waits for that before it goes back, so the
  // two navigations don't cross. The address of the list, with "companies", doesn't match this
  // pattern.
  await expect(page).not.toHaveURL(/company/)
  await page.goto(address)
  await page.getByRole('button', { name: 'Activate' }).click()
  await expect(page).not.toHaveURL(/company/)
  await page.goto(address)
  await expect(page.getByRole('heading', { name: 'About the company' })).toBeVisible()
})
