/*
 * Enters a penalty for an employee and a fine for a subcontractor through the screens, then
 * compares the demo server's store with what was entered. Names and departments are taken from the
 * store, so the first half doesn't depend on particular people in the seed. The second half does
 * count on two fines being there at the start: the list goes from two to three and, after the
 * deletion, back to two.
 */
import { companyId } from '../../demo-server/seed/companies.ts'
import type { StoredRecord } from '../../demo-server/records/store.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

test('an employee is penalised, and a firm fined for one of its jobs', async ({ page, server }) => {
  const { store } = server
  // Looks the record up anew at each call, so it shows the store as it is then. If nothing was
  // saved it gives undefined, and toMatchObject fails.
  const stored = (name: string) => store.all('incentive').find((one) => one.name === name)!
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${companyId('metal')}/incentive-new`)
  await page.getByRole('textbox', { name: 'What it is for' }).fill('Forklift hız sınırı')
  await page.getByRole('textbox', { name: 'Description' }).fill('Depoda hız sınırını aştı.')
  const employee = page.getByRole('combobox', { name: 'Employee' })
  await employee.click()
  const employees = store
    .all('employee')
    .filter((one) => (one.companyRef as { _id: string })._id === companyId('metal') && !one.archived)
  const departmentOf = (one: StoredRecord) => (one.departmentRef as { name: string }).name
  const [someone] = employees as [StoredRecord]
  const department = departmentOf(someone)
  // Somebody from another department is chosen first and then replaced, which shows that the
  // department follows the latest choice instead of keeping the first. The seed needs two
  // departments in this company for that.
  const mistaken = employees.find((one) => departmentOf(one) !== department)!
  for (const one of [mistaken, someone]) {
    await employee.fill(String(one.name))
    await page
      .getByRole('option', { name: String(one.name) })
      .first()
      .click()
    await expect(page.getByRole('combobox', { name: 'Department' })).toHaveValue(departmentOf(one))
  }
  await page.getByRole('button', { name: 'Save', exact: true }).click()
  await expect(page.getByText("The record has been saved. What's next?")).toBeVisible()
  expect(stored('Forklift hız sınırı')).toMatchObject({
    incentiveType: 'PUNISHMENT',
    employeeRef: { _id: someone._id },
    departmentRef: { name: department },
  })

  await page.goto(`/main#/employee/${someone._id}`)
  const ofEmployee = page.getByRole('region', { name: /^Rewards and penalties/ })
  await expect(ofEmployee.getByRole('link', { name: 'Forklift hız sınırı' })).toBeVisible()
  await ofEmployee.getByRole('button', { name: 'New reward or penalty' }).click()
  // A locator is resolved at each use, so the one made on the earlier form finds the field of this
  // new form, filled in from the employee's page.
  await expect(employee).toHaveValue(String(someone.name))

  await page.goto('/main#/list/subcontractor-fines')
  await expect(page.getByText('1–2 of 2')).toBeVisible()
  await page.getByRole('button', { name: 'New fine' }).click()
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('textbox', { name: 'What it is for' }).fill('İzinsiz giriş')
  await dialog.getByRole('textbox', { name: 'Description' }).fill('Kapalı alana girildi.')
  await dialog.getByRole('button', { name: 'Save' }).click()
  await expect(dialog.getByText('This field must be filled in').first()).toBeVisible()
  await dialog.getByRole('combobox', { name: 'Subcontractor' }).click()
  await page.getByRole('option', { name: 'Volta Elektrik Taahhüt' }).click()
  await dialog.getByRole('combobox', { name: 'Related job' }).click()
  // Only jobs of the chosen firm are offered. Waiting for one of them first matters, because an
  // option also counts as hidden while the list is still empty.
  await expect(page.getByRole('option', { name: 'Ocak panolarının yenilenmesi' })).toBeVisible()
  await expect(page.getByRole('option', { name: 'Üretim Holü A çatı takviyesi' })).toBeHidden()
  await page.getByRole('option', { name: 'Trafo bakımı' }).click()
  // Stored without an answer, it is found by the next save.
  server.control.addRule(
    { path: 'tulan/incentive', method: 'POST', done: true, vanish: true, times: 1 },
    { path: 'tulan/incentive/query', status: 504, times: 1 },
  )
  // The record is stored but its answer is lost, and the query that could find it fails too, so
  // the dialog can only say that it may have been stored.
  await dialog.getByRole('button', { name: 'Save' }).click()
  await expect(dialog.getByText('this record may have been stored')).toBeVisible()
  await dialog.getByRole('button', { name: 'Save' }).click()
  await expect(dialog).toBeHidden()
  // Two fines and the new one make three. Had the second save stored the record again, there would
  // be four.
  await expect(page.getByText('1–3 of 3')).toBeVisible()
  expect(stored('İzinsiz giriş')).toMatchObject({
    subcontractorRef: { name: 'Volta Elektrik Taahhüt' },
    subcontractorJobRef: { name: 'Trafo bakımı' },
  })

  await page.getByRole('link', { name: 'İzinsiz giriş' }).click()
  await page.getByRole('button', { name: 'Delete' }).click()
  await dialog.getByRole('button').last().click()
  await expect(page.getByRole('heading', { name: 'Subcontractor fines', level: 1 })).toBeVisible()
  await expect(page.getByText('1–2 of 2')).toBeVisible()
})
