/*
 * Takes two kinds of record from the form to the store: an intervention with a test result, and an
 * occupational disease. The employee comes from the sample data, a doctor fills in the form, and
 * the outcome is compared with what the server holds. In the first test the saving breaks off once
 * between the two records, which shows that the second try goes on from there and doesn't store
 * the intervention again.
 */
import type { Page } from '@playwright/test'
import type { StoredRecord } from '../../demo-server/records/store.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const idOf = (reference: unknown) => (reference as { _id?: string } | undefined)?._id

/**
 * The option is found by a part of its name, so a code such as L23 is enough, and the first match
 * is taken. A field whose label goes on after its name is given as a pattern.
 */
async function choose(page: Page, field: string | RegExp, text: string): Promise<void> {
  await page.getByRole('combobox', { name: field }).fill(text)
  await page.getByRole('option', { name: text }).first().click()
}

test('an intervention is stored with its test result, which is sent again when it fails', async ({
  page,
  server,
  pageErrors,
}) => {
  // The refused request further down would otherwise count as a page error and fail the test.
  pageErrors.expect(/500/)
  const employee = server.store
    .all('employee')
    .find(({ companyRef, archived }) => idOf(companyRef) === companyId('metal') && !archived)!
  const testPath = 'healthcare/examination-test-item'
  const isHers = ({ employeeRef }: StoredRecord) => idOf(employeeRef) === employee._id
  // The sample data may hold results of this employee already, so the end is compared with this
  // number.
  const before = server.store.all(testPath).filter(isHers).length

  await signIn(page, 'doctor')
  await page.goto(`/main#/company/${companyId('metal')}/list/interventions`)
  await button(page, 'New intervention').click()
  const chooser = page.getByRole('dialog', { name: 'For which employee?' })
  // The company is not chosen here; it has to come from the list where the intervention was begun.
  await expect(chooser.getByRole('combobox', { name: 'Company' })).toHaveValue(/Gebze/)
  await choose(page, 'Employee', String(employee.name))
  await expect(page).toHaveURL(new RegExp(`employee/${employee._id}/intervention/new`))
  await choose(page, 'Complaint', 'Headache')
  await choose(page, /^Procedures/, 'ECG')
  await page.keyboard.press('Escape')
  await page.getByRole('textbox', { name: 'What was done' }).fill('Rested for a while')
  const hasResult = page.getByRole('switch', { name: /^Enter a test result/ })
  await hasResult.click()
  // Nobody chose this test: it must already be filled in after the ECG was chosen as a procedure.
  await expect(page.getByRole('combobox', { name: /^Test/ })).toHaveValue(/Electrocardiogram/)
  await page.getByRole('textbox', { name: 'Value' }).fill('Sinus rhythm')
  // Pressed by mistake.
  await hasResult.uncheck()
  // The value isn't typed again, so "Sinus rhythm" has to survive the switch going off and on,
  // down to the stored result.
  await hasResult.check()

  const admission = page.getByRole('textbox', { name: /^Admission time/ })
  const discharge = page.getByRole('textbox', { name: /^Discharge time/ })
  await admission.fill('01/12/2026 10:00')
  await admission.press('Tab')
  // Leaving the admission at 10:00 proposes a discharge ten minutes later. 09:00 is then refused
  // as earlier than the admission, and 10:30 is accepted.
  await expect(discharge).toHaveValue('01/12/2026 10:10')
  await discharge.fill('01/12/2026 09:00')
  await discharge.press('Tab')
  await expect(page.getByText("The discharge can't be earlier than the admission.").first()).toBeVisible()
  await discharge.fill('01/12/2026 10:30')
  await discharge.press('Tab')

  // Only the test result is refused, and only once, so "Try again" can succeed.
  server.control.addRule({ path: `tulan/${testPath}`, method: 'POST', status: 500, times: 1 })
  await button(page, 'Save').click()
  await expect(page.getByText('“Medical tests” could not be saved.')).toBeVisible()
  await button(page, 'Try again').click()
  await expect(page.getByRole('heading', { name: 'The intervention has been saved' })).toBeVisible()
  await expect(page.getByRole('cell', { name: 'Sinus rhythm' })).toBeVisible()

  const made = server.store
    .all('healthcare/intervention')
    .filter(({ description }) => description === 'Rested for a while')
  // An array is matched with its length, so a second intervention from the repeated saving would
  // fail here.
  expect(made).toMatchObject([{ complaints: [{ _id: 'HEADACHE' }], procedures: [{ _id: 'ECG' }] }])
  expect(made[0]).not.toHaveProperty('state')
  const results = server.store.all(testPath).filter(isHers)
  expect(results).toHaveLength(before + 1)
  // The result must point to the intervention, whose id is known only once that is stored.
  expect(results.find(({ value }) => value === 'Sinus rhythm')).toMatchObject({
    testCode: { _id: '34534-8' },
    stemmingEntityRefs: [{ _id: made[0]!._id }],
  })

  await page.getByRole('link', { name: 'Go to the list' }).click()
  await expect(page.getByRole('row', { name: /ECG/ }).getByText(String(employee.name))).toBeVisible()
})

test('an occupational disease is recorded once for an employee', async ({ page, server }) => {
  const path = 'occupational-disease'
  // The employee of the first known disease is certain to have one on record.
  const [known] = server.store.all(path)
  const employeeId = idOf(known!.employeeRef)
  await signIn(page, 'doctor')
  await page.goto(`/main#/employee/${employeeId}/new-occupational-disease`)
  await choose(page, /^Diagnosis/, 'H83.3')
  await expect(page.getByText('has this occupational disease on record already').first()).toBeVisible()
  await expect(page.getByText('Diseases of inner ear')).toBeVisible()
  // Another diagnosis takes the place of the first, and the warning must go with it.
  await choose(page, /^Diagnosis/, 'L23')
  await expect(page.getByText('has this occupational disease on record already')).toBeHidden()
  await page.getByRole('textbox', { name: /^Final diagnosis/ }).fill('01/12/2026')
  await page.keyboard.press('Control+Enter')
  // An id of 24 hexadecimal digits in the address shows that the record was stored.
  await expect(page).toHaveURL(/\/occupational-disease\/[0-9a-f]{24}/)

  await button(page, 'Go to the list').click()
  const row = page.getByRole('row', { name: /01\/12\/2026/ })
  await row.getByRole('link', { name: /^OCC-/ }).click()
  await expect(page).toHaveURL(new RegExp(`employee/${employeeId}/occupational-disease`))
  // The one known before and the new one.
  expect(server.store.all(path).filter((one) => idOf(one.employeeRef) === employeeId)).toHaveLength(2)
})
