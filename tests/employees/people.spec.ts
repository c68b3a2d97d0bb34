/*
 * Finds an employee of a large company in a combobox that offers only the first 50, and checks
 * that typing still works after a failed query.
 */
import { companyId } from '../../demo-server/seed/companies.ts'
import type { StoredRecord } from '../../demo-server/records/store.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

test('one of 300 employees is found by typing, also after a search that failed', async ({ page, server }) => {
  const colleagues = server.store
    .all<StoredRecord & { name: string; internalUniqueName: string }>('employee')
    .filter(({ companyRef }) => (companyRef as StoredRecord)._id === companyId('shipyard'))
    .toSorted((one, other) => one.name.localeCompare(other.name, 'tr'))
  // The last name in Turkish order is unlikely to be among the first 50, so typing has to bring it
  // up.
  const last = colleagues.at(-1)!

  await signIn(page, 'admin')
  await page.goto('/main#/redirect/tasks/%7B%7D/employee')
  await page.getByRole('combobox', { name: 'Company' }).fill('mavikum')
  await page.getByRole('option', { name: 'Mavikum Tersanecilik' }).click()
  const employee = page.getByRole('combobox', { name: 'Employee' })
  await employee.press('ArrowDown')
  await expect(page.getByText('First 50; type to find others')).toBeVisible()

  // Only one query fails, so the next text typed must send a new one.
  server.control.addRule({ path: 'tulan/employee/query', status: 500, times: 1 })
  await employee.fill(last.name.slice(0, 3))
  await expect(page.getByText('The list could not be read')).toBeVisible()
  // Turkish upper case turns i into İ, so the search has to cope with that pair.
  await employee.fill(last.name.toLocaleUpperCase('tr'))
  await page.getByRole('option', { name: last.internalUniqueName }).click()
  await expect(page).toHaveURL(/#\/tasks/)
})
