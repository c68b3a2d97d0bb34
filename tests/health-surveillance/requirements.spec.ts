/*
 * Checks three pages around requirements at work: the permits that a group must hold, the
 * admission register with its export, and the import of exposures from a workbook. Each test signs
 * in, works through the page by role and label, and then looks at what reached the demo server,
 * either as a stored record or as a logged request. Rules added to server.control replace single
 * answers, to bring about a failure or a long list of companies.
 */
import type { Page } from '@playwright/test'
import { companyId } from '../../demo-server/seed/companies.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'
import { chooseWorkbook } from '../workbooks.ts'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

test('permits that a group needs are required under a name of their own, and the page says who lacks them', async ({
  page,
  server,
}) => {
  await signIn(page, 'admin')
  await page.goto('/main#/list/activity-permission-requirement-specs')
  await page.getByTestId('create-button').click()
  const name = page.getByRole('textbox', { name: /^Name/ })
  // The warning depends on the seeded data, which must hold a requirement of this name. The next
  // name has to make it go away without a save.
  await name.fill('yüksekte çalışma yeterliği')
  await expect(page.getByText('Another requirement has this name already.')).toBeVisible()
  await name.fill('Platform work')
  await expect(page.getByText('Another requirement has this name already.')).toBeHidden()
  // Adds one option to a field. Called twice for the same field it adds to the choice, as the two
  // permit codes in the stored requirement show.
  const choose = async (field: RegExp, option: string) => {
    await page.getByRole('combobox', { name: field }).fill(option)
    await page.getByRole('option', { name: option }).click()
    await page.keyboard.press('Escape')
  }
  await choose(/^Required permits/, 'Work at height')
  await choose(/^Required permits/, 'Work in confined spaces')
  await choose(/^Chosen employee groups/, 'Yüksekte çalışanlar')
  await button(page, 'Save').click()
  await expect(page.getByText('The requirement has been saved')).toBeVisible()

  const requirement = server.store
    .all('activity-permission-requirement-spec')
    .find((one) => one.name === 'Platform work')!
  expect(requirement).toMatchObject({
    requiredPermissionCodes: [{ _id: 'HIGH_WORK' }, { _id: 'CONFINED_SPACE' }],
    requirementStrategy: { dynamicGroupRefs: [{ name: 'Yüksekte çalışanlar' }] },
  })
  const table = page.getByRole('region', { name: 'Employees and their permits' }).getByRole('table')
  await expect(table.getByRole('cell', { name: /^Unfit.*expires in/ }).first()).toBeVisible()
  // Some digit from 1 to 9 is demanded, so a count of 0 fails while 10 passes.
  await expect(page.getByTestId('coverage-missing').first()).toContainText(/[1-9]/)

  // The failure is used up by the reload. No count may be shown then, and the query sent by "Try
  // again" gets its real answer.
  server.control.addRule({ path: 'tulan/activity-permission/query', status: 500, times: 1 })
  await page.reload()
  await expect(page.getByTestId('coverage-missing')).toHaveCount(0)
  await page.getByRole('button', { name: 'Try again' }).click()
  await expect(table.getByRole('row').nth(1)).toBeVisible()
})

test('the register leads to what became of a report, and asks for one of many companies', async ({
  page,
  server,
}) => {
  await signIn(page, 'doctor')
  await page.goto('/main#/list/admission-register')
  const search = page.getByRole('searchbox', { name: 'Search in this list' })
  await search.fill('Successful')
  await page.getByRole('button', { name: 'Show details' }).first().click()
  await expect(page.getByRole('region', { name: /İBYS submissions/ })).toBeInViewport()

  const companies = server.store.all('company')
  // Stored companies come first and invented ones fill up to 51. With 5 in the store, indexes 0 to
  // 4 are real and index 5 becomes { _id: '5', name: 'C5' }. The real ones are needed because one
  // of them is chosen below.
  const many = Array.from(
    { length: 51 },
    (_, index) => companies[index] ?? { _id: `${index}`, name: `C${index}` },
  )
  server.control.addRule({ path: 'tulan/company/authorized', status: 200, body: many })
  await page.goto('/main#/')
  await page.goto('/main#/list/admission-register')
  const question = page.getByRole('dialog')
  await question.getByRole('combobox', { name: 'Company' }).fill('Yıldırak')
  await page.getByRole('option', { name: /Yıldırak Metal Gebze/ }).click()
  await expect(page.getByRole('heading', { name: 'Admission register' })).toBeVisible()
  await expect(page).toHaveURL(new RegExp(`company/${companyId('metal')}/list/admission-register`))

  await button(page, 'Export').click()
  // Waiting starts before the click that sets off the download; started afterwards, it could miss
  // the event.
  const download = page.waitForEvent('download')
  await page.getByText('Detailed Excel, all my companies').click()
  expect((await download).suggestedFilename()).toMatch(/\.xlsx$/)
  // The newest matching request counts. Its empty companyIds goes with the choice of all
  // companies, although the page itself stands on a single one.
  const { body } = server.control.requests.findLast(({ path }) => path.endsWith('excel-report'))!
  expect(body).toMatchObject({
    entityQuery: { companyIds: [], creationDateFrom: expect.any(Number) as unknown, notPaged: true },
  })
})

test('exposure at work is imported, several risks in one cell', async ({ page, server }) => {
  const employee = server.store
    .all('employee')
    .find(
      ({ companyRef, archived }) => (companyRef as { _id: string })._id === companyId('metal') && !archived,
    )!
  await signIn(page, 'doctor')
  await page.goto(`/main#/company/${companyId('metal')}/employee-owned-risk-import`)
  const headings = ['Registry or identity no.', 'Physical environment', 'Work equipment']
  const row = (risks: string) => [employee.internalUniqueName, risks, 'Lathe']
  // A semicolon parts the risks within a cell, and case doesn't matter: "VIBRATION" is taken for
  // Vibration. "Solvents" is unknown, so the second row is reported by that word.
  await chooseWorkbook(page, [headings, row('Noise; VIBRATION'), row('Noise; Solvents')])
  await button(page, 'Check the file').click()
  await expect(page.getByText('“Solvents” is no entry of this column.')).toBeVisible()

  await page.getByRole('list').getByRole('button', { name: 'File' }).click()
  await chooseWorkbook(page, [headings, row('Noise; VIBRATION')])
  await button(page, 'Check the file').click()
  await expect(page.getByRole('cell', { name: 'Noise, Vibration' })).toBeVisible()
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'Exposure at work has been imported' })).toBeVisible()
  // The last record in the store is the one just imported. Its single cell of text has become two
  // references, in the order in which they were written.
  expect(server.store.all('employee-owned-job-risks').at(-1)).toMatchObject({
    employeeRef: { _id: employee._id },
    physicalEnvironment: [{ _id: 'NOISE' }, { _id: 'VIBRATION' }],
    equipments: [{ _id: 'LATHE' }],
  })
})
