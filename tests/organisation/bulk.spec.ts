/*
 * Takes bulk work through the page: a sheet of companies, a list of assignments and a document
 * transfer. Both imports follow the same path, in which a workbook is chosen and checked, its
 * preview is corrected or confirmed, and only then is it saved. The outcome is read from the demo
 * server's store, or from its log of requests where the number of calls matters. Rules and routes
 * that bend an answer have to be set before the click that sends the request.
 */
import type { Page } from '@playwright/test'
import type { User } from '../../demo-server/context.ts'
import { sampleUserId, userRef } from '../../demo-server/seed/accounts.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import { plantId, providerId } from '../../demo-server/seed/tenants.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'
import { chooseWorkbook, identityNumber } from '../workbooks.ts'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
/**
 * Months count from zero, so `date(2026)` is 1 June 2026. UTC keeps the day the same in whatever
 * time zone the tests run.
 */
const date = (year: number) => ({ value: new Date(Date.UTC(year, 5, 1)), format: 'dd.mm.yyyy' })

test('companies are imported with their specialist, also after a refusal and when the answer is lost', async ({
  page,
  server,
}) => {
  // The first tenant of a user isn't always the one whose page is open.
  const user = server.store.get('user', userRef('admin')._id)!
  // The tenant of the page comes second here. An import that simply took the first one would file
  // the companies under `plantId`, which the check of `ownerId` below would show.
  server.store.put('user', { ...user, ownerIds: [plantId, providerId] })
  await signIn(page, 'admin')
  await page.goto(`/main#/managing-entity/${providerId}/company-import`)
  await page.getByRole('radio', { name: 'Yes' }).check()
  // Without headings the columns follow each other, as the page lists them.
  const row = (name: string, nace: string, ...rest: string[]) => [name, '41002233', nace, 'KM-1', ...rest]
  await chooseWorkbook(page, [
    ['Firmalar'],
    row('Poyraz Cam', '25.62.01', 'Bursa', 'Nilüfer', 'Sanayi Caddesi 4', '35', 'Emre Taşdelen'),
    row('Lodos Kağıt', '99.99', 'Bursa', 'Nilüfer', 'Sanayi Caddesi 6', '12', 'Emre Taşdelen'),
  ])
  await button(page, 'Check the file').click()
  await expect(page.getByText('“99.99” is unknown.')).toBeVisible()
  // Rows are numbered as in the sheet: the title is row 1, Poyraz Cam row 2 and Lodos Kağıt, with
  // the unknown code, row 3.
  await page.getByRole('textbox', { name: 'Row 3' }).fill('10.73.03')
  await page.getByRole('textbox', { name: 'Row 3' }).press('Enter')
  await button(page, 'Check again').click()
  await expect(page.getByText('No problems were found')).toBeVisible()

  await button(page, 'Name: Poyraz Cam').click()
  await page.getByRole('textbox', { name: 'Name' }).fill('Poyraz Cam Sanayi')
  // Each rule holds for one request. The first save is refused, and the corrected name has to stay
  // on the page. The second is carried out but its answer never arrives, and the page still has to
  // find out that the import is done.
  server.control.addRule({ path: 'tulan/company/company-import/complete', status: 500, times: 1 })
  await button(page, 'Save').click()
  await expect(page.getByText('could not complete the request')).toBeVisible()
  await expect(page.getByText('Poyraz Cam Sanayi')).toBeVisible()
  server.control.addRule({
    path: 'tulan/company/company-import/complete',
    done: true,
    vanish: true,
    times: 1,
  })
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: /have been imported/ })).toBeVisible()

  const stored = server.store.all('company').find(({ name }) => name === 'Poyraz Cam Sanayi')!
  // No cell of the sheet says `HIGH`, so the classification has to be worked out during the
  // import.
  expect(stored).toMatchObject({
    ownerId: providerId,
    naceCode: { _id: '25.62.01' },
    warningClassification: 'HIGH',
  })
  // `Object()` turns a missing reference into an empty object, so a job without a company is
  // passed over instead of throwing.
  const job = server.store.all('job').find(({ companyRef }) => Object(companyRef)._id === stored._id)
  expect(job).toMatchObject({ jobAssignments: [{ userRef: { _id: userRef('safety')._id } }] })
})

test('a list of assignments is compared, agreed to and taken over', async ({ page, server }) => {
  const nehir = server.store.get<User>('user', sampleUserId('nehir'))!
  const { tckimlik } = nehir.properties as { tckimlik: string }
  const metal = server.store.get('company', companyId('metal'))!
  /** At the letters that such lists usually have. */
  const row = (cells: Record<string, unknown>) =>
    Array.from({ length: 24 }, (_, column) => cells[String.fromCharCode(65 + column)] ?? null)
  const common = {
    G: 'Occupational safety',
    I: 'Full',
    J: 600,
    R: 20,
    S: '25.62.01',
    T: date(2026),
    U: date(2028),
  }
  // Drops `userPreferences` from the answer to the upload and leaves the rest alone, so the page
  // has to manage without it.
  await page.route('**/tulan/job/import/upload', async (route) => {
    const { userPreferences: _notRepeated, ...json } = await (await route.fetch()).json()
    await route.fulfill({ json })
  })
  await signIn(page, 'admin')
  await page.goto(`/main#/managing-entity/${providerId}/job-assignment-import`)
  await chooseWorkbook(page, [
    row({ A: 'No' }),
    row({ ...common, E: tckimlik, F: 'Nehir Tuncer', O: 'Imbat Lojistik', P: '5511', Q: 'İzmir' }),
    row({ ...common, E: tckimlik, F: 'Nehir Tuncer', O: metal.name, P: metal.sgkNo, Q: 'Kocaeli' }),
    row({ ...common, E: identityNumber(7), F: 'Ada Yeni', O: metal.name, P: metal.sgkNo, Q: 'Kocaeli' }),
  ])
  await button(page, 'Check the file').click()
  const section = (name: string) => page.getByRole('heading', { name })
  // Imbat Lojistik is the one new company, and Ada Yeni the one person without an account. The two
  // new assignments are those of Nehir, one in each company; the row of Ada adds none.
  await expect(section('New companies (1)')).toBeVisible()
  await expect(section('Professionals without an account (1)')).toBeVisible()
  await expect(section('New assignments (2)')).toBeVisible()
  await expect(section('Companies to archive')).toBeHidden()
  await button(page, 'Save').click()
  await expect(page.getByRole('dialog')).toContainText('Assignments to create: 2')
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click()
  // Cancelling has to bring back the same preview and leave the store alone, so that the save can
  // still be made afterwards.
  await expect(section('New companies (1)')).toBeVisible()
  expect(server.store.all('company').some(({ name }) => name === 'Imbat Lojistik')).toBe(false)
  await button(page, 'Save').click()
  await page.getByRole('dialog').getByRole('button', { name: 'Continue' }).click()
  await expect(page.getByText('Companies created: 1')).toBeVisible()
  // Searches the assignments as text, so the id is found wherever it stands in them. Nehir may
  // have other jobs too, which is why the check below asks only that these two places are among
  // them.
  const jobs = server.store
    .all('job')
    .filter(({ jobAssignments }) => JSON.stringify(jobAssignments).includes(nehir._id))
  const places = jobs.map(({ companyRef }) => Object(companyRef).name)
  expect(places).toEqual(expect.arrayContaining(['Imbat Lojistik', metal.name]))
})

test('the document transfer is started once a visit', async ({ page, server }) => {
  await signIn(page, 'admin')
  await page.goto('/main#/document-transfer')
  await button(page, 'Start the transfer').click()
  await expect(page.getByText('Documents being transferred')).toBeVisible()
  await expect(button(page, 'Start the transfer')).toBeDisabled()
  // Counted after the button is seen disabled, when the click has had its effect.
  const starts = server.control.requests.filter(({ path }) => path.includes('start-document-transfer'))
  expect(starts).toHaveLength(1)
})
