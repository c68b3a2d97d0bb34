/*
 * Tests the summary pages: the records behind a finding, their export, the entry of due
 * examinations and the scorecard of companies. Each test starts signed in as admin, and those
 * about another role sign in again before opening a page. Besides the screen,
 * `server.control.requests` tells which calls were made, and so also which were not.
 */
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

test.beforeEach(({ page }) => signIn(page, 'admin'))

test('incomplete examinations are listed with their employees, and exported', async ({ page, server }) => {
  await page.goto('/main#/list/summaries/DAILY/HEALTHDATA_STATE.INCOMPLETE_EXAMINATION///')
  await page.getByRole('button', { name: 'Show list' }).first().click()
  const dialog = page.getByRole('dialog', { name: 'Incomplete examinations' })
  await expect(dialog.locator('tbody a[href^="#/employee/"]').first()).toBeVisible()
  await expect(dialog.getByRole('link', { name: 'Periodic examination' }).first()).toBeVisible()

  await dialog.getByRole('button', { name: 'Export' }).click()
  // The wait is set up before the click that starts the download and awaited after it. Set up
  // later, it could miss the event.
  const download = page.waitForEvent('download')
  await page.getByText('Detailed Excel').click()
  expect((await download).suggestedFilename()).toMatch(/^Detailed Summary Report.*\.xlsx$/)
  // A list in the pattern must match in length too, so the export has to ask for exactly one id.
  expect(
    server.control.requests.find(({ path }) => path === 'tulan/summary/excel-report')!.body,
  ).toMatchObject({
    entityQuery: { ids: [expect.any(String)] },
  })

  await dialog.getByRole('button', { name: 'Close' }).last().click()
  await expect(dialog).toHaveCount(0)
  await page.getByRole('button', { name: 'Show list' }).first().click()
  // Following a link inside the dialog must also close it, or it would lie over the employee's
  // page.
  await dialog.locator('tbody a[href^="#/employee/"]').first().click()
  await expect(page).toHaveURL(/#\/employee\//)
  await expect(dialog).toHaveCount(0)
})

test('examinations are entered for those who are due', async ({ page }) => {
  await signIn(page, 'doctor')
  await page.goto('/main#/list/summaries/DAILY/EXAMINATION///')
  await page.getByRole('button', { name: 'Enter examinations' }).first().click()
  // The first digit must be 1 to 9, so "Overdue: 0" would not pass.
  await expect(page.getByText(/^Overdue: [1-9]/)).toBeVisible()
  const due = page.getByRole('table', { name: 'Employees due for examination' })
  await due.getByRole('button', { name: 'Examine' }).first().click()
  await expect(page).toHaveURL(/#\/employee\/[0-9a-f]{24}\/examination\/\/(periodic|admittance)/)
})

test('who may not read examinations gets their list without the employees', async ({ page, server }) => {
  await signIn(page, 'safety')
  await page.goto('/main#/list/summaries/DAILY/HEALTHDATA_STATE.INCOMPLETE_EXAMINATION///')
  await page.getByRole('button', { name: 'Show list' }).first().click()
  // The range, such as "1–10 of", appears once the list has loaded. Only then does it mean
  // something that no examination query was sent.
  await expect(page.getByRole('dialog').getByText(/^1–\d+ of/)).toBeVisible()
  expect(server.control.requests.map(({ path }) => path)).not.toContain('tulan/examination/query')
})

test('a yes/no finding has neither records nor a detailed sheet', async ({ page }) => {
  await page.goto('/main#/list/summaries/DAILY/EMERGENCY_PLAN///')
  await page.getByRole('button', { name: 'Show list' }).first().waitFor()
  await page.getByRole('button', { name: 'Export' }).click()
  // Seeing "PDF" first proves that the export menu is open, so the absence of the detailed sheet
  // is not just a menu yet to appear.
  await expect(page.getByText('PDF')).toBeVisible()
  await expect(page.getByText('Detailed Excel')).toHaveCount(0)
})

test('the scorecard rates each company over the chosen groups, or without them', async ({ page, server }) => {
  const heading = (name: string) => page.getByRole('columnheader', { name, exact: true })
  await page.goto('/main#/list/consolidated-summary-report')
  await expect(page.getByText('of 12')).toBeVisible()
  await expect(heading('Medical stock')).toBeVisible()
  await expect(heading('Trainings')).toHaveCount(0)
  await expect(page.getByRole('cell', { name: /^\d+% \d+ missing$/ }).first()).toBeVisible()
  await heading('Emergency plan').getByRole('button').click()
  // A click on the heading sorts the companies so that one without a plan comes first. The value
  // is read from the last cell, so this column has to stay the last.
  await expect(page.locator('tbody tr').first().getByRole('cell').last()).toHaveText('Missing')

  server.control.addRule({ path: '*ScoreCardConfigStrategy', status: 500 })
  await page.reload()
  await expect(page.getByText('of 12')).toBeVisible()
  // Without the chosen groups the 12 companies are still listed, but the column that came from the
  // groups is gone.
  await expect(heading('Medical stock')).toHaveCount(0)
})
