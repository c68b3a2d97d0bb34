/*
 * Takes an examination from the form to the stored permits, past several refused requests and a
 * question about a permit that is missing. The employee is picked from the sample data and
 * prepared in the store before any page opens. The steps build on one another: the permits stored
 * first are edited later, and the medication put in at the start feeds the summary and the
 * prescription at the end. The store is read after both savings, to show that repeated attempts
 * leave nothing double.
 */
import type { Page } from '@playwright/test'
import type { StoredRecord } from '../../demo-server/records/store.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const section = (page: Page, name: string) => page.getByRole('region', { name }).first()
const idOf = (reference: unknown) => (reference as { _id?: string } | undefined)?._id

test('an examination issues permits, and asks about those that the work needs', async ({
  page,
  server,
  pageErrors,
}) => {
  // The three refusals with this status are provoked, so their errors are allowed.
  pageErrors.expect(/500/)
  const isHers = (employeeId: string) => (record: StoredRecord) => idOf(record.employeeRef) === employeeId
  const permitsOf = (employeeId: string) => server.store.all('activity-permission').filter(isHers(employeeId))
  // The skills may be one value or a list, which flat() makes alike. The employee must have no
  // permits yet, so that those counted later all come from this test.
  const employee = server.store
    .all('employee')
    .find(
      ({ _id, skills, companyRef, archived }) =>
        [skills].flat().includes('Yüksekte çalışma') &&
        idOf(companyRef) === companyId('metal') &&
        !archived &&
        !permitsOf(_id).length,
    )!
  // An age above 60 brings up the note "Over 60" beside the prescription.
  server.store.put('employee', { ...employee, age: 62 })
  const known = {
    ownerId: employee.ownerId,
    companyRef: employee.companyRef,
    employeeRef: { _id: employee._id, name: employee.name, type: 'EMPLOYEE' },
  }
  // Twice a day one unit is what the summary later shows as "2 × 1", followed by the description.
  server.store.put('employee-health-record', {
    ...known,
    _id: 'ab'.repeat(12),
    _class: 'com.halvestor.tulan.model.health.record.EmployeeRoutineMedication',
    drugName: 'İbuprofen 400 mg tablet',
    description: 'Yemeklerden sonra',
    fromPrescriptionItem: { timesPerDosageTimeUnit: 2, dosage: 1 },
  })
  // Known about the employee but not a drug, so no button to prescribe may come of it.
  server.store.put('employee-health-record', {
    ...known,
    _id: 'cd'.repeat(12),
    _class: 'com.halvestor.tulan.model.health.record.EmployeeSurgery',
    description: 'Apendektomi',
  })
  await signIn(page, 'doctor')
  const exposureInstance = `tulan/employee-owned-job-risks/new-examination-instance/${employee._id}`
  // The exposure fails to load the first time, and its section has to offer another try without
  // holding up the rest of the form.
  server.control.addRule({ path: exposureInstance, status: 500, times: 1 })
  await page.goto(`/main#/employee/${employee._id}/examination//periodic`)
  const permits = section(page, 'Work activity permits')
  // The exact name matters, as "Fit" would otherwise be found in "Unfit" too.
  const decide = (work: string, decision: string) =>
    permits
      .getByRole('radiogroup', { name: work })
      .getByRole('radio', { name: decision, exact: true })
      .check()

  await page.getByRole('radio', { name: 'Fit for work', exact: true }).check()
  await decide('Driving a fork-lift truck', 'Unfit')
  // The result was set to fit just before, and one refused activity must lower it.
  await expect(page.getByRole('radio', { name: 'Fit with restrictions' })).toBeChecked()
  await decide('Work at height', 'Fit')
  await permits.getByRole('button', { name: /^Set an end date, Work at height/ }).click()
  await button(page, '2 weeks').click()
  // The digit in the button's name shows that an end date has been set.
  await expect(permits.getByRole('button', { name: /Work at height, \d/ })).toBeVisible()
  const exposure = section(page, 'Exposure at work')
  await exposure.getByRole('button', { name: 'Try again' }).click()
  await exposure.getByRole('checkbox', { name: 'Vibration' }).check()
  await page.getByRole('textbox', { name: 'Audiometry' }).fill('20 dB')
  await page.keyboard.press('Tab')
  // Nothing here presses this switch; it has to follow from what was entered above.
  await expect(exposure.getByRole('switch', { name: 'Hearing test' })).toBeChecked()

  // Each of the two is refused once. The first saving stops at the permits, the second at the
  // exposure, and the third gets as far as the question.
  for (const path of ['tulan/activity-permission', 'tulan/employee-owned-job-risks'])
    server.control.addRule({ path, method: 'POST', status: 500, times: 1 })
  await button(page, 'Save and complete').first().click()
  await expect(page.getByText('“Work permits” could not be saved.')).toBeVisible()
  await button(page, 'Try again').click()
  await expect(page.getByText('“Exposure at work” could not be saved.')).toBeVisible()
  await button(page, 'Try again').click()

  const question = page.getByRole('dialog', { name: 'Required permits are missing' })
  await expect(question.getByRole('cell', { name: 'Work in confined spaces' })).toBeVisible()
  await question.getByRole('button', { name: 'Close' }).click()
  await expect(question).toBeHidden()
  // Closing the question must put the focus on an undecided permit, where the physician can go on.
  await expect(
    permits.getByRole('radio', { name: 'Not specified' }).and(page.locator(':focus')),
  ).toBeVisible()
  await expect(page.getByText(/could not be saved/)).toBeHidden()
  await decide('Work in confined spaces', 'Unfit')
  await button(page, 'Save').first().click()
  // This answer becomes the result of the examination, stored as CHANGE_OF_DUTY.
  await button(page, 'Needs other duties').click()

  await expect(page.getByRole('heading', { name: 'The examination has been saved' })).toBeVisible()
  await expect(section(page, 'Result').getByText('Needs other duties', { exact: true })).toBeVisible()
  // The fork-lift truck and the confined spaces.
  await expect(permits.getByText('Unfit')).toHaveCount(2)
  await expect(exposure.getByText('Vibration')).toBeVisible()

  // The employee may have earlier examinations, so the last one is taken.
  const examination = server.store.all('examination').findLast(isHers(employee._id))!
  expect(examination).toMatchObject({ result: 'CHANGE_OF_DUTY' })
  const stored = permitsOf(employee._id)
  // Exactly one permit for each activity, although the saving was tried several times.
  expect(stored.map(({ dutyId, approvalStatus }) => `${dutyId} ${approvalStatus}`).toSorted()).toEqual([
    'CONFINED_SPACE DENIED',
    'FORKLIFT DENIED',
    'HIGH_WORK APPROVED',
  ])
  // Whatever comes after the first record lands in the second name, which must stay empty.
  const [risks, ...more] = server.store.all('employee-owned-job-risks').filter(isHers(employee._id))
  expect(more).toEqual([])
  expect(idOf((risks!.stemmingEntityRefs as unknown[])[0])).toBe(examination._id)

  // A permit that is taken back goes; the others stay as they are. So does the exposure, which may be a colleague's.
  server.control.addRule({ path: 'tulan/employee-owned-job-risks', method: 'PUT', status: 403 })
  await button(page, 'Edit').first().click()
  await decide('Work in confined spaces', 'Not specified')
  await page.keyboard.press('Control+Enter')
  await expect(permits.getByText('Unfit')).toHaveCount(1)
  await expect(button(page, 'Edit').first()).toBeVisible()
  // Three were stored and one was taken back.
  expect(permitsOf(employee._id)).toHaveLength(2)

  await button(page, 'Health summary').click()
  const summary = section(page, 'Health summary')
  await expect(summary.getByText('İbuprofen 400 mg tablet').first()).toBeVisible()
  await expect(summary.getByText('2 × 1, Yemeklerden sonra')).toBeVisible()

  // Beside a prescription it also offers what the employee takes all the time, and nothing else that is known.
  await page.goto(`/main#/employee/${employee._id}/new-prescription`)
  await expect(summary.getByText('Over 60')).toBeVisible()
  // One button for the medication and none for the surgery.
  await expect(summary.getByRole('button', { name: /^Prescribe/ })).toHaveCount(1)
  const prescribe = summary.getByRole('button', { name: 'Prescribe İbuprofen 400 mg tablet' })
  await prescribe.click()
  const drugs = section(page, 'Drugs').getByRole('listitem')
  await expect(drugs).toContainText(['İbuprofen 400 mg tablet'])
  // The second press must only bring up the message and leave the list at one drug.
  await prescribe.click()
  await expect(page.getByText('This drug is already on the prescription!')).toBeVisible()
  await expect(drugs).toHaveCount(1)
})
