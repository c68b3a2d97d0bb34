/*
 * Follows a doctor who looks into an employee's earlier records while an examination is being
 * typed. The sample data is searched for a suitable employee, whose pages are then opened by
 * address. The records open in dialogs over the form, and the typed complaint has to outlast them
 * all.
 */
import { companyId } from '../../demo-server/seed/companies.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

test("an employee's earlier records are read beside a new examination, which keeps what was typed", async ({
  page,
  server,
}) => {
  // Somebody with few enough records to be seen at once.
  const records = ['examination', 'examinationReport', 'prescription', 'incident'].flatMap((path) =>
    server.store.all(path),
  )
  const idOf = (reference: unknown) => (reference as { _id?: string } | undefined)?._id
  // The employee needs a sick-leave report from the shipyard that is linked to an examination, and
  // at most five records of the four kinds together, this report included.
  const { employeeRef: employee } = server.store
    .all('examinationReport')
    .find(
      ({ companyRef, employeeRef, relatedAbstractExaminationRef }) =>
        idOf(companyRef) === companyId('shipyard') &&
        relatedAbstractExaminationRef &&
        records.filter((one) => idOf(one.employeeRef) === idOf(employeeRef)).length <= 5,
    )!
  const employeeId = idOf(employee)!
  await signIn(page, 'doctor')
  // One kind that is refused hides none of the others.
  server.control.addRule({ path: 'tulan/incident/query*', status: 403 })
  await page.goto(`/main#/employee/${employeeId}`)
  const history = page.getByRole('region', { name: 'Health history' })
  await history.getByRole('link', { name: 'Sick-leave report' }).first().click()
  await expect(page).toHaveURL(/#\/examinationReport\//)

  await page.goto(`/main#/employee/${employeeId}/examination//policlinic`)
  // The field is looked up anew at each use, so the last check reads what the page shows then.
  const typed = page.getByRole('textbox', { name: 'Complaint', exact: true })
  await typed.fill('Baş dönmesi')
  await page.getByRole('button', { name: 'Health summary' }).click()
  const summary = page.getByRole('region', { name: 'Health summary' })
  const dialog = page.getByRole('dialog')
  for (const [kind, text] of [
    ['Walk-in examination', 'Coded complaints'],
    ['Sick-leave report', 'Back to work on'],
  ] as const) {
    await summary.getByRole('link', { name: kind }).first().click()
    await expect(dialog.getByText(text).first()).toBeVisible()
    await dialog.getByRole('button', { name: 'Close' }).first().click()
    // The dialog must be gone before the next link, or a text could be found in the old one.
    await expect(dialog).toHaveCount(0)
  }

  // Every page about the employee has it beside the name.
  await page.getByRole('button', { name: 'Health history' }).click()
  await dialog.getByRole('link', { name: 'Sick-leave report' }).first().click()
  // Two dialogs are open now, so the report is found by its name. It is closed first, then the
  // history behind it.
  const report = page.getByRole('dialog', { name: 'Sick-leave report' })
  await expect(report.getByText('Back to work on')).toBeVisible()
  await report.getByRole('button', { name: 'Close' }).first().click()
  await dialog.getByRole('button', { name: 'Close' }).first().click()
  await expect(typed).toHaveValue('Baş dönmesi')
})
