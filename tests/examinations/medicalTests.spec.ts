/*
 * Covers the ways a medical test gets its result: on its own page, within an examination, from a
 * sheet and through a set of tests. Each test signs in as a doctor, works through the pages and
 * then compares them or the store with what was there before. Much of it turns on the difference
 * between a test that is merely asked for and one that is completed, since a result has to
 * complete the open request instead of adding a second record. The last test also changes the
 * store and makes the server fail while the page is open.
 */
import type { Page } from '@playwright/test'
import { companyId } from '../../demo-server/seed/companies.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'
import { chooseWorkbook } from '../workbooks.ts'

const path = 'healthcare/examination-test-item'
/**
 * Playwright refuses to click when several elements match, so the first button of that exact name
 * is taken.
 */
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).first().click()

/**
 * The text both filters the list and picks the option. Option names match on a part, so a bare
 * test code finds the entry that contains it.
 */
async function choose(page: Page, field: string | RegExp, text: string): Promise<void> {
  await page.getByRole('combobox', { name: field }).fill(text)
  await page.getByRole('option', { name: text }).first().click()
}

test('a result goes to the test that was asked for, and is measured against its range', async ({
  page,
  server,
}) => {
  // An open request has to exist in the seed. Its employee and test code lead the form to the same
  // test again.
  const request = server.store.all(path).find(({ completed }) => !completed)!
  const { _id: employeeId } = request.employeeRef as { _id: string }
  const { _id: code } = request.testCode as { _id: string }
  await signIn(page, 'doctor')
  await page.goto(`/main#/employee/${employeeId}/examination-test-item-new`)
  await choose(page, /^Test/, code)
  // Nothing is said about the request while the new test is itself only being asked for. The
  // question comes with the change of status.
  await expect(page.getByText(/has been requested for the same day/)).toBeHidden()
  await page.getByRole('switch', { name: /^Status/ }).click()
  const question = page.getByRole('dialog', { name: 'There is an open request' })
  await page.getByRole('textbox', { name: 'Value' }).fill('12,5')
  await press(page, 'Continue')
  // The new form already holds a value, so continuing with the request means giving up that entry
  // first.
  await press(page, 'Leave without saving')
  await expect(question).toBeHidden()

  // The page is now that of the request itself, so the value has to be entered again there.
  await expect(page).toHaveURL(new RegExp(`examination-test-item/${request._id}`))
  await page.getByRole('switch', { name: /^Status/ }).click()
  await page.getByRole('textbox', { name: 'Value' }).fill('12,5')
  // The value has a decimal comma, the bound a decimal point and a unit. They must still compare
  // as numbers: 12.5 is above 12.4, which turns the switch on by itself.
  await page.getByRole('textbox', { name: 'Upper bound' }).fill('12.4 mg')
  await expect(page.getByRole('switch', { name: /^Out of range/ })).toBeChecked()
  await page.keyboard.press('Control+Enter')
  await expect(page.getByRole('button', { name: 'Edit', exact: true })).toBeVisible()
  // The request has its Turkish name.
  await expect(page.getByRole('heading', { name: 'Glucose' })).toBeVisible()
  // The value is kept as it was typed, comma included, and the completion date is the day the test
  // was due.
  expect(server.store.get(path, request._id)).toMatchObject({
    completed: true,
    value: '12,5',
    anomalyFound: true,
    completionDate: request.dueDate,
  })
})

test('a result that an examination enters where it was asked for is stored once', async ({
  page,
  server,
}) => {
  const request = server.store.all(path).find(({ completed }) => !completed)!
  const { _id: employeeId } = request.employeeRef as { _id: string }
  const { _id: code } = request.testCode as { _id: string }
  // Counted before anything is entered, so that a second record for the same test would show at
  // the end.
  const count = server.store.all(path).length
  await signIn(page, 'doctor')
  // The id between the two slashes is left empty, which opens the form of a new examination.
  await page.goto(`/main#/employee/${employeeId}/examination//policlinic`)
  await press(page, 'Add a test')
  const form = page.getByRole('dialog', { name: 'Add a test' })
  await form.getByRole('switch', { name: /^Status/ }).click()
  await choose(page, /^Test/, code)
  await page.getByRole('dialog', { name: 'There is an open request' }).getByText('Continue').click()
  const record = page.getByRole('dialog', { name: 'Medical test' })
  await record.getByRole('switch', { name: /^Status/ }).click()
  await record.getByRole('textbox', { name: 'Value' }).fill('7')
  await record.getByRole('button', { name: 'Save', exact: true }).first().click()
  await expect(record).toBeHidden()
  await expect(form).toBeHidden()
  // The result went to the record of the request, so the examination itself lists no test.
  await expect(page.getByText('No tests yet.')).toBeVisible()
  expect(server.store.get(path, request._id)).toMatchObject({ completed: true, value: '7' })
  expect(server.store.all(path)).toHaveLength(count)
})

// The flag says how the status switch starts: off in a policlinic examination, on in a periodic
// one. The outcome must be the same for both, because no result is entered.
for (const [kind, entersResults] of [
  ['policlinic', false],
  ['periodic', true],
] as const)
  test(`a test that is added to a ${kind} examination without an entry is asked for`, async ({
    page,
    server,
  }) => {
    // Somebody without any test is needed. An open request for the same test would bring up the
    // question about it, and older rows could match too.
    const tested = new Set(
      server.store.all(path).map(({ employeeRef }) => (employeeRef as { _id: string })._id),
    )
    const employee = server.store.all('employee').find(({ _id, archived }) => !archived && !tested.has(_id))!
    await signIn(page, 'doctor')
    await page.goto(`/main#/employee/${employee._id}/examination//${kind}`)
    await press(page, 'Add a test')
    const form = page.getByRole('dialog', { name: 'Add a test' })
    await expect(form.getByRole('switch', { name: /^Status/ })).toBeChecked({ checked: entersResults })
    await choose(page, /^Test/, 'Audiometry')
    await form.getByRole('button', { name: 'OK' }).click()
    const cells = page.getByRole('row', { name: /^Audiometry/ }).getByRole('cell')
    // Cells count from zero: the second holds the date, the third stays empty, and the fifth must
    // not claim a normal result.
    await expect(cells.nth(1)).toHaveText('28/12/2026')
    await expect(cells.nth(2)).toHaveText('')
    await expect(cells.nth(4)).toHaveText('Not specified')
  })

test('tests that a group needs: who has them, and results from a sheet', async ({ page, server }) => {
  await signIn(page, 'doctor')
  await page.goto('/main#/list/examination-test-item-specs')
  await press(page, 'New test requirement')
  await choose(page, /^Test/, 'Glucose')
  await page.keyboard.press('Escape')
  await page.getByRole('textbox', { name: /^Validity/ }).fill('6')
  await choose(page, /^Chosen employee groups/, 'Yüksekte çalışanlar')
  await page.keyboard.press('Escape')
  await press(page, 'Save')
  const missing = page.getByTestId('coverage-missing').first()
  // Waits for a number other than zero, because innerText reads the cell once and does not retry.
  await expect(missing).toContainText(/[1-9]/)
  const covered = await missing.innerText()

  // Wrapping and flattening lets skills be a list, a single value or absent. The employee must
  // have the skill and belong to the company of the import, or the result would not count for the
  // group.
  const employee = server.store.all('employee').find(({ skills, companyRef, archived }) => {
    const isHere = (companyRef as { _id: string })._id === companyId('shipyard')
    return isHere && !archived && [skills].flat().includes('Yüksekte çalışma')
  })!
  await page.goto(`/main#/company/${companyId('shipyard')}/examination-test-item-import`)
  const headings = [
    'Registry or identity no.',
    'LOINC code of the test',
    'Date of the result',
    'Out of range',
  ]
  // A real date cell with a display format, unlike the plain text dates of other sheets.
  const today = { value: new Date(), format: 'dd.mm.yyyy' }
  await chooseWorkbook(page, [headings, [employee.internalUniqueName, '2345-7', today, 'No']])
  await press(page, 'Check the file')
  await expect(page.getByText('2345-7 Glukoz')).toBeVisible()
  await press(page, 'Save')
  await expect(page.getByRole('heading', { name: 'The medical tests have been imported' })).toBeVisible()

  await page.goBack()
  // A number must be back before the comparison. An empty cell would also differ from the earlier
  // text and let the next check pass too soon.
  await expect(missing).toContainText(/[1-9]/)
  await expect(missing).not.toHaveText(covered)
})

test('a set of tests is made, its results are entered at once, and an earlier test goes', async ({
  page,
  server,
}) => {
  const earlier = server.store.all(path).find(({ completed }) => completed)!
  const employee = earlier.employeeRef as { _id: string }
  await signIn(page, 'doctor')
  await page.goto(`/main#/employee/${employee._id}/examination//policlinic`)
  const admission = page.getByRole('textbox', { name: /^Admission/ })
  await admission.fill('01/12/2026 22:15')
  // Leaving the field makes the form take over the typed time. The tests entered below carry this
  // day.
  await admission.press('Tab')
  await press(page, 'Quick test entry and update')
  await press(page, 'Add new')
  const form = page.getByRole('dialog', { name: 'Set of tests' })
  await form.getByRole('textbox', { name: /^Name/ }).fill('Kidneys')
  await form.getByRole('radio', { name: 'Frequently used' }).click()
  await form.getByRole('option', { name: 'Urinalysis (24356-8)' }).click()
  await form.getByRole('radio', { name: 'All tests' }).click()
  await form.getByRole('option', { name: 'Creatinine (2160-0)' }).click()
  await form.getByRole('button', { name: 'Save', exact: true }).click()
  await expect(form).toBeHidden()
  await page
    .getByRole('row', { name: /Kidneys/ })
    .getByRole('button', { name: 'Enter results' })
    .click()
  const results = page.getByRole('dialog', { name: 'Kidneys' })
  const creatinine = results.getByRole('group', { name: 'Creatinine' })
  await creatinine.getByRole('textbox', { name: 'Result', exact: true }).fill('1,9')
  // 1.9 is above 1.2, so the switch turns on without a click. The row shows the value with a
  // point.
  await creatinine.getByRole('textbox', { name: 'Upper bound' }).fill('1,2')
  await expect(creatinine.getByRole('switch')).toBeChecked()
  await results.getByRole('button', { name: 'OK' }).click()
  await expect(page.getByRole('row', { name: /Creatinine.*1\.9.*Yes/ })).toBeVisible()
  // Nothing was entered for it, so it isn't normal but still asked for.
  await expect(page.getByRole('row', { name: /Urinalysis 01\/12\/2026/ })).toBeVisible()
  // The word boundaries matter: "Not specified" also begins with "No" but is no sign of a normal
  // result.
  await expect(page.getByRole('row', { name: /Urinalysis.*\bNo\b/ })).toBeHidden()

  await page.getByRole('button', { name: /^Earlier medical tests/ }).click()
  const row = page.getByRole('row', { name: String(earlier.uniqueName) })
  await expect(row).toBeVisible()
  // Somebody else has corrected it since the page was opened.
  server.store.put(path, { ...earlier, value: 'Corrected' })
  await row.getByRole('button', { name: 'Relate to the examination' }).click()
  await expect(row).toContainText('Corrected')
  // The first deletion fails with status 500 and the second goes through, hence one row left and
  // then none.
  server.control.addRule({ path: `tulan/${path}/*`, method: 'DELETE', status: 500, times: 1 })
  for (const left of [1, 0]) {
    await row.getByRole('button', { name: 'Delete' }).click()
    // The wait starts before the click, so that a quick answer is not missed. Without it the first
    // round would find the row still there before the server had answered, and prove nothing.
    const answered = page.waitForResponse((answer) => answer.request().method() === 'DELETE')
    await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click()
    await answered
    await expect(row).toHaveCount(left)
  }
  expect(server.store.get(path, earlier._id)).toBeFalsy()
})
