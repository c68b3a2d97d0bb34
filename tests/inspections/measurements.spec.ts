/*
 * Checks how measurements are entered, judged against their limit and imported, by using the pages
 * as the admin and then reading the demo server's store. The company comes from the first stored
 * measurement, and new records are found again by their measuring point. A thread through several
 * tests is the risk warning, which depends on the measurement and on whether its corrective
 * actions are known. Server rules make one request fail, to tell a failed read from an empty one.
 */
import type { Page } from '@playwright/test'
import type { Reference } from '../../demo-server/context.ts'
import type { RunningServer } from '../../demo-server/server.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'
import { chooseWorkbook } from '../workbooks.ts'

const pixel =
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8BQDwAEhQGAhKmMIQAAAABJRU5ErkJggg=='

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const field = (page: Page, name: string) => page.getByRole('textbox', { name })
const warning = (page: Page) => page.getByText('The measurement has revealed a risk.')
/**
 * The first stored measurement also decides which company `companyOf` returns, so tests that use
 * either work within the same company.
 */
const sample = ({ store }: RunningServer) => store.all('measurements')[0]!
const companyOf = (server: RunningServer) => (sample(server).companyRef as Reference)._id
/**
 * Finds by measuring point, so a test has to use a place that no other stored measurement has.
 */
const measuredAt = ({ store }: RunningServer, place: string) =>
  store.all('measurements').find(({ location }) => location === place)!

test.beforeEach(({ page }) => signIn(page, 'admin'))

test('a measurement over its limit warns until something is done about it', async ({ page, server }) => {
  await page.goto(`/main#/company/${companyOf(server)}/list/measurements`)
  await button(page, 'New measurement').click()
  await page.getByRole('combobox', { name: 'Parameter' }).fill('Noise')
  await page.getByRole('option', { name: 'Noise' }).click()
  // Choosing the parameter must bring its limit and unit along; the later comparison relies on
  // this 85.
  await expect(field(page, 'Upper limit')).toHaveValue('85')
  await expect(field(page, 'Unit')).toHaveValue('dB(A)')
  await field(page, 'Measured on').fill('03/03/2025')
  await field(page, 'Measuring point').fill('Compressor room')
  await page.getByRole('radio', { name: 'Personal exposure' }).check()
  // The employee has to belong to the company of the new measurement, or the field might not offer
  // the name.
  const employee = server.store
    .all('employee')
    .find(({ companyRef }) => (companyRef as Reference)._id === companyOf(server))!
  await page.getByRole('combobox', { name: 'Employee' }).fill(String(employee.name))
  await page
    .getByRole('option', { name: String(employee.name) })
    .first()
    .click()
  // Switching back to an area hides the employee already chosen. The hidden choice must not be
  // stored, which the check of `employeeRef` below confirms.
  await page.getByRole('radio', { name: 'Area' }).check()
  await expect(page.getByRole('combobox', { name: 'Employee' })).toBeHidden()
  await field(page, 'Measured value').fill('91.5')
  await page.getByRole('switch', { name: 'The result is a risk' }).check()
  const photo = { name: 'meter.png', mimeType: 'image/png', buffer: Buffer.from(pixel, 'base64') }
  await page.locator('input[type=file]').first().setInputFiles(photo)
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'The measurement has been recorded' })).toBeVisible()
  await expect(warning(page)).toBeVisible()
  await expect(page.getByRole('region', { name: /^Documents/ })).toContainText('meter')
  // 91.5 lies above the limit of 85, so the record is marked as exceeded.
  expect(measuredAt(server, 'Compressor room')).toMatchObject({ measuredValue: 91.5, exceeded: true })
  expect(measuredAt(server, 'Compressor room').employeeRef, 'nobody was exposed').toBeFalsy()

  await button(page, 'Edit').first().click()
  // A value equal to its limit does not exceed it: 91.5 against 91.5 clears `exceeded`. `risky`
  // was switched on by hand and stays.
  await field(page, 'Upper limit').fill('91.5')
  await button(page, 'Save').click()
  await expect(button(page, 'Edit').first()).toBeVisible()
  expect(measuredAt(server, 'Compressor room')).toMatchObject({ exceeded: false, risky: true })

  await page
    .getByRole('region', { name: /^Related records/ })
    .getByRole('button', { name: /corrective/i })
    .click()
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('textbox', { name: /^Corrective action/ }).fill('Enclose the compressor')
  await dialog.getByRole('radio', { name: 'Corrective', exact: true }).check()
  await dialog.getByRole('combobox', { name: 'Person responsible' }).fill('Emre Taş')
  await page.getByRole('option', { name: 'Emre Taşdelen' }).first().click()
  await dialog.getByRole('button', { name: 'Save', exact: true }).click()
  await expect(page.getByRole('region', { name: 'Related corrective actions (1)' })).toContainText('Enclose')
  // The value and the risk mark are unchanged; the warning goes because a corrective action now
  // exists.
  await expect(warning(page)).toBeHidden()
})

test('follow-ups that cannot be read are not taken for none', async ({ page, server }) => {
  // Marked as risky so that the warning is due as soon as the follow-ups are known to be none.
  const { _id } = server.store.put('measurements', { ...sample(server), risky: true })
  // Fails just the first query, which lets “Try again” succeed without removing the rule.
  server.control.addRule({ path: 'tulan/preventive/query', status: 500, times: 1 })
  await page.goto(`/main#/measurement/${_id}`)
  await expect(page.getByText('corrective actions of this measurement could not be loaded')).toBeVisible()
  // As long as the follow-ups are unknown, the page may neither warn nor suggest that there are
  // none; it reports the failed read instead.
  await expect(warning(page)).toBeHidden()
  await button(page, 'Try again').click()
  await expect(warning(page)).toBeVisible()
})

test('an item for the monitoring plan is not left behind when the measurement is saved', async ({
  page,
  server,
}) => {
  await page.goto(`/main#/company/${companyOf(server)}/measurement-new`)
  await page.getByRole('combobox', { name: 'Parameter' }).fill('Noise')
  await page.getByRole('option', { name: 'Noise' }).click()
  await field(page, 'Measured on').fill('03/03/2025')
  await page.getByRole('radio', { name: 'Area' }).check()
  await field(page, 'Measured value').fill('61.5')
  await page.getByRole('switch', { name: 'Add to the monitoring plan' }).check()
  await field(page, 'Description').fill('Beside the press')
  // The item of the plan has a description but no frequency yet, and saving must ask before it is
  // lost.
  await button(page, 'Save').first().click()
  const question = page.getByRole('dialog', { name: 'Please confirm' })
  await expect(question).toContainText('The new item of the monitoring plan has not been saved')
  await question.getByRole('button', { name: 'Cancel' }).click()

  // Cancelling the question keeps what was entered, so choosing a frequency is enough for the next
  // save to store the item as well.
  await page.getByRole('radio', { name: 'Every day' }).check()
  await button(page, 'Save').click()
  await expect(page.getByText('Added to the monitoring plan')).toBeVisible()
  expect(server.store.all('monitorable')).toContainEqual(
    expect.objectContaining({ description: 'Beside the press' }),
  )
  // Leaving the page must work without a further question about unsaved input.
  await page.getByRole('link', { name: 'Cockpit' }).first().click()
  await expect(page).not.toHaveURL(/measurement/)
})

test('the list of all companies asks whose a new measurement is', async ({ page }) => {
  await page.goto('/main#/list/measurements')
  await button(page, 'New measurement').click()
  await page.getByRole('option', { name: 'Mavikum Tersanecilik' }).click()
  // The company chosen in the list ends up in the address as an id of 24 characters.
  await expect(page).toHaveURL(/company\/\w{24}\/measurement-new/)
  await button(page, 'Cancel').click()
  await button(page, 'Yes').click()
  // Cancelling returns to the list of all companies, where the test began, and not to that of the
  // chosen company.
  await expect(page).toHaveURL(/#\/list\/measurements$/)
})

test('measurements are imported by the numbers or names of their parameters', async ({ page, server }) => {
  await page.goto(`/main#/company/${companyOf(server)}/measurement-import`)
  await page.getByRole('radio', { name: 'Chemical' }).check()
  await page.getByRole('searchbox', { name: 'Type to search' }).fill('13')
  await expect(page.getByRole('row', { name: 'Dusts and chemicals' }).getByRole('cell')).toHaveText(
    '13 - Toluene',
  )
  // Mixes the ways to name a parameter, by number and by name, and holds two faults: a date in
  // 2042 and an unknown name. The text “61,5” has to be read with a decimal comma.
  await chooseWorkbook(page, [
    ['Parameter', 'Scope', 'Date of measurement', 'Upper limit', 'Measured value', 'Measuring point'],
    [13, 'Area', '14.03.2042', 50, '61,5', 'Paint booth'],
    ['Glare', 'Area', '14.03.2025', 85, 70, 'Gate'],
  ])
  await button(page, 'Check the file').click()
  await expect(page.getByText('“Glare” is not in the list of parameters.')).toBeVisible()
  // The headings are row 1, so row 2 is the paint booth and row 3 the gate.
  await field(page, 'Row 2').fill('14.03.2025')
  await page.keyboard.press('Enter')
  await field(page, 'Row 3').fill('Noise')
  await page.keyboard.press('Enter')
  await button(page, 'Check again').click()
  await expect(page.getByRole('row', { name: 'Noise Area' })).toBeVisible()
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'The measurements have been imported' })).toBeVisible()
  // Read in the order of the expected records: 61.5 is over the limit of 50, while 70 stays under
  // 85.
  expect(['Paint booth', 'Gate'].map((place) => measuredAt(server, place))).toMatchObject([
    { qualitativeSubjectRef: { _id: '13' }, measuredValue: 61.5, exceeded: true },
    { qualitativeSubjectRef: { _id: '1' }, exceeded: false },
  ])
})
