/*
 * Follows sick-leave reports and hospital referrals from entry to their later changes. The first
 * test enters a report, is warned about a second one for the same day, and edits the report while
 * a colleague changes it too. The second lets an examination create a referral, completes it and
 * records the return to work. Both work on an employee of one company and read the store afresh
 * after each step, so that what the pages show can be held against what was saved.
 */
import type { Page } from '@playwright/test'
import type { StoredRecord } from '../../demo-server/records/store.ts'
import { userRef } from '../../demo-server/seed/accounts.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

const referrals = 'healthcare/examination-referral'

const idOf = (reference: unknown) => (reference as { _id?: string } | undefined)?._id
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
/**
 * Days from today in the form dd/mm/yyyy that the date fields use; negative numbers lie in the
 * past.
 */
const dayIn = (days: number) => new Date(Date.now() + days * 86_400_000).toLocaleDateString('en-GB')

async function choose(page: Page, field: RegExp, text: string): Promise<void> {
  await page.getByRole('combobox', { name: field }).fill(text)
  await page.getByRole('option', { name: text }).first().click()
  // Closes the list of options, which could otherwise stay open over the next field.
  await page.keyboard.press('Escape')
}

async function enterDate(page: Page, field: RegExp, date: string): Promise<void> {
  await page.getByRole('textbox', { name: field }).fill(date)
  // The form works out dependent dates once the field is left.
  await page.keyboard.press('Tab')
}

const somebodyOf = (employees: StoredRecord[]) =>
  employees.find((one) => idOf(one.companyRef) === companyId('metal') && !one.archived)!

test('an employee brings a sick-leave report, which is entered once', async ({ page, server }) => {
  const employee = somebodyOf(server.store.all('employee'))
  const ofEmployee = (path: string) =>
    server.store.all(path).filter((one) => idOf(one.employeeRef) === employee._id)
  // Seeded reports go first, so that the one entered here is the only one and no other first day
  // can set off the warning.
  for (const { _id } of ofEmployee('examinationReport')) server.store.remove('examinationReport', _id)
  await signIn(page, 'doctor')
  await page.goto(`/main#/employee/${employee._id}/examinationReports`)
  await button(page, 'New sick-leave report').first().click()
  await expect(page.getByText('you can give a sick leave within a walk-in examination')).toBeVisible()
  const trail = page.getByRole('navigation', { name: 'You are here' })
  await expect(trail.getByRole('link').last()).toHaveAttribute('href', `#/employee/${employee._id}`)

  await page.getByRole('radio', { name: 'Illness' }).check()
  await choose(page, /^Diagnosis/, 'M54.5')
  // Both ends count: the days -9, -8 and -7 make three.
  await enterDate(page, /^First day/, dayIn(-9))
  await enterDate(page, /^Last day/, dayIn(-7))
  await expect(page.getByText('3 days')).toBeVisible()
  // With the switch off the duration is typed and the dates follow: five days from -9 end on -5,
  // and work begins again on -4.
  await page.getByRole('switch', { name: 'Count the days from the dates' }).click()
  await page.getByRole('textbox', { name: /^Duration/ }).fill('5')
  await page.keyboard.press('Tab')
  await expect(page.getByRole('textbox', { name: /^Last day/ })).toHaveValue(dayIn(-5))
  await expect(page.getByRole('textbox', { name: /^Back to work/ })).toHaveValue(dayIn(-4))
  await page.getByRole('textbox', { name: /^Physician/ }).fill('Dr. Selin Arıkan')
  await button(page, 'Save and complete').first().click()
  // The issuer is still missing, so saving is refused. The button in the alert is pressed before
  // the field is filled in.
  await page.getByRole('alert').filter({ hasText: 'Not saved yet' }).getByRole('button').click()
  await choose(page, /^Issued by/, 'Gebze')
  await page.keyboard.press('Control+Enter')

  await expect(page.getByRole('heading', { name: 'The sick-leave report has been saved' })).toBeVisible()
  await expect(page.locator('.record-header__title')).toContainText('Sick-leave report')
  await expect(page.getByText('5 days')).toBeVisible()
  const [report] = ofEmployee('examinationReport')
  // The typed length is stored as reportDays, while durationInDays stays null because the days
  // were not counted from the dates.
  expect(report).toMatchObject({ reportDays: 5, durationInDays: null, state: 'COMPLETED', external: true })

  await page.getByRole('link', { name: 'New sick-leave report' }).click()
  // The same first day as the saved report is enough for the warning. This second form is then
  // left without saving.
  await enterDate(page, /^First day/, dayIn(-9))
  await expect(page.getByText('The employee has a report that begins on this day.').first()).toBeVisible()
  await button(page, 'Cancel').click()
  await page.getByRole('dialog').getByRole('button', { name: 'Yes' }).click()

  // A colleague corrects the first day meanwhile.
  await page.getByRole('link', { name: String(report!.uniqueName) }).click()
  await button(page, 'Edit').click()
  await page.getByRole('switch', { name: 'Count the days from the dates' }).click()
  // Counting is on again: from -9 to -4 are six days.
  await enterDate(page, /^Last day/, dayIn(-4))
  await expect(page.getByText('6 days')).toBeVisible()
  // The colleague's first day is one day earlier, -10. Only that field changes in the record, and
  // the open form knows nothing of it.
  const beginDate = Number(report!.beginDate) - 86_400_000
  server.store.put('examinationReport', { ...ofEmployee('examinationReport')[0]!, beginDate })
  await page.keyboard.press('Control+Enter')
  // Saving keeps the colleague's first day and counts again from it: -10 to -4 are seven days. The
  // six shown before would no longer fit the dates.
  await expect(page.getByText('7 days')).toBeVisible()
  // An array pattern has to match in length too, so this also proves that there is still a single
  // report.
  expect(ofEmployee('examinationReport')).toMatchObject([{ beginDate, durationInDays: 7 }])
})

test('an examination refers an employee to a hospital, who later comes back to work', async ({
  page,
  server,
}) => {
  const employee = somebodyOf(server.store.all('employee'))
  const ofEmployee = () =>
    server.store.all(referrals).filter(({ employeeRef }) => idOf(employeeRef) === employee._id)
  // The ids from before tell the new referral apart from those the employee already had.
  const before = ofEmployee().map(({ _id }) => _id)
  await signIn(page, 'doctor')
  await page.goto(`/main#/employee/${employee._id}/examination//policlinic`)
  await choose(page, /^Diagnosis/, 'T15')
  await page.getByRole('region', { name: 'Referral' }).getByRole('switch').click()
  await expect(page.getByRole('combobox', { name: 'Clinic', exact: true })).toBeVisible()
  await page.keyboard.press('Control+Enter')
  await expect(page.getByRole('heading', { name: 'The examination has been saved' })).toBeVisible()
  await expect(page.getByText('The referral names no clinic yet.')).toBeVisible()
  // Looks the referral up at every call, since a record read earlier would not show later changes.
  const stored = () => ofEmployee().find(({ _id }) => !before.includes(_id))!
  // The referral is complete even without a clinic, and has taken over the diagnosis of the
  // examination.
  expect(stored()).toMatchObject({ state: 'COMPLETED', diagnosisList: [{ diagnosisRef: { _id: 'T15' } }] })

  await page.goto(`/main#/examination-referral/${stored()._id}`)
  await button(page, 'Edit').click()
  // Turning the list off allows the hospital to be typed as free text.
  await page.getByRole('switch', { name: 'Choose from the list of hospitals' }).click()
  await page.getByRole('textbox', { name: /^Referred to/ }).fill('Eye clinic')
  // Accepts whichever of the two buttons the form offers.
  await button(page, 'Save and complete').or(button(page, 'Save')).first().click()
  await page.getByRole('alert').filter({ hasText: 'Not saved yet' }).getByRole('button').click()
  // The label may carry a star for a required field. The anchors keep out longer names that begin
  // with the same word.
  await choose(page, /^Clinic( \*)?$/, 'Ophthalmology')
  await page.keyboard.press('Control+Enter')
  await expect(button(page, 'Back to work')).toBeVisible()
  // The same where a nurse has entered the referral.
  server.store.put(referrals, { ...stored(), createdByRef: userRef('nurse') })
  await page.reload()
  await button(page, 'Back to work').click()
  const prompt = page.getByRole('dialog', { name: 'Note on the return to work' })
  await expect(prompt).toBeVisible()
  // Closing the prompt must not record the return, which is why the store is checked before the
  // second try.
  await page.keyboard.press('Escape')
  await expect(prompt).toBeHidden()
  expect(stored().readmittanceDone).toBeFalsy()
  await button(page, 'Back to work').click()
  await prompt.getByRole('textbox').fill('Fit again')
  await prompt.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByText('Fit again')).toBeVisible()
  // The return is recorded once, so the button has to go.
  await expect(button(page, 'Back to work')).toBeHidden()
  expect(stored()).toMatchObject({
    referredTo: 'Eye clinic',
    readmittanceDone: true,
    readmittanceDescription: 'Fit again',
  })
})
