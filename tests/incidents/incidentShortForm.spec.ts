/*
 * Checks two ways of reporting an incident from an employee's examination page: a short form in a
 * dialog, and the full form with the employee already filled in. Both tests take an employee from
 * the demo server's store and compare what the page shows with that record.
 */
import { companyId } from '../../demo-server/seed/companies.ts'
import { expect } from '../fixtures.ts'
import { test } from '../samples/sampleClient.ts'
import { signIn } from '../session.ts'

test('a physician reports an accident in the short form, and lands on its page', async ({ page, server }) => {
  // Takes the company's first employee in the store. The name and id used below come from this
  // record, so no particular person is assumed.
  const employee = server.store
    .all('employee')
    .find(({ companyRef }) => (companyRef as { _id: string })._id === companyId('metal'))!
  await signIn(page, 'doctor')
  await page.goto(`/main#/accident-examination/${employee._id}`)
  await page.getByRole('button', { name: 'Kaza bildir' }).click()

  const dialog = page.getByRole('dialog')
  await expect(dialog.getByRole('link', { name: String(employee.name) })).toBeVisible()
  // The employee is given by the page the form was opened from and can't be taken out.
  await expect(dialog.getByRole('button', { name: 'Remove', exact: true })).toBeHidden()
  await expect(dialog.getByText(/Witnesses|Investigation|Photos/)).toHaveCount(0)
  await dialog.getByRole('textbox', { name: /^Description \*/ }).fill('Slipped on the stairs')
  // Part of a name is enough to bring up the full entry, "Closed fracture".
  await dialog.getByRole('combobox', { name: 'Type of injury' }).fill('Closed')
  await page.getByRole('option', { name: 'Closed fracture' }).click()
  await dialog.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByText('Bağlandı: 4 gün')).toBeVisible()
  await expect(page.getByRole('heading', { name: 'Slipped on the stairs', level: 1 })).toBeVisible()

  // Physicians may edit it, although they may neither list machines nor plan investigations.
  await page.getByRole('button', { name: 'Edit', exact: true }).click()
  await expect(page.getByRole('switch', { name: 'There are witnesses' })).toBeVisible()
  // The switch for witnesses is awaited first, so the form is known to be open when these are
  // found missing.
  await expect(page.getByRole('radiogroup', { name: 'Investigation needed' })).toHaveCount(0)
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('a new incident starts with the employee and the job that its link names', async ({ page, server }) => {
  // Employees and subcontractor jobs both refer to their company in the same way, so one test
  // serves for both.
  const isOfMetal = ({ companyRef }: Record<string, unknown>) =>
    (companyRef as { _id: string })._id === companyId('metal')
  const employee = server.store.all('employee').find(isOfMetal)!
  await signIn(page, 'admin')
  await page.goto(`/main#/accident-examination/${employee._id}`)
  await page.getByRole('button', { name: 'Olay formu' }).click()
  await expect(page.getByRole('radio', { name: 'Employee' })).toBeChecked()
  await expect(page.getByRole('link', { name: String(employee.name) })).toBeVisible()

  await page.getByRole('radio', { name: 'Subcontractor' }).check()
  const job = server.store.all('subcontractor-job').find(isOfMetal)!
  // The job is filled in without being chosen, and it is the company's first one in the store. The
  // person remains to be picked.
  await expect(page.getByRole('region', { name: 'Effect on people' })).toContainText(String(job.name))
  await expect(page.getByRole('combobox', { name: 'Person affected' })).toBeVisible()
})
