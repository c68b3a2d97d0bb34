/*
 * Follows past mandatory examinations from a sheet into the store. A doctor uploads two rows for
 * one employee, corrects the one whose kind is unknown and saves, then finds the other in the
 * company's list and edits it. The pages are checked along the way, and the store is read at the
 * end to see what the edit left there.
 */
import type { Page } from '@playwright/test'
import type { StoredRecord } from '../../demo-server/records/store.ts'
import { userRef } from '../../demo-server/seed/accounts.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'
import { chooseWorkbook } from '../workbooks.ts'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const idOf = (reference: unknown) => (reference as { _id?: string } | undefined)?._id

test('past examinations are imported, and stand in the list of their company', async ({ page, server }) => {
  // The sheet identifies people by number, so it needs an unarchived employee of the very company
  // whose import page is opened.
  const employee = server.store
    .all('employee')
    .find(({ companyRef, archived }) => idOf(companyRef) === companyId('metal') && !archived)!
  await signIn(page, 'doctor')
  await page.goto(`/main#/company/${companyId('metal')}/mandatory-examination-import`)
  const doctor = userRef('doctor').name
  await chooseWorkbook(page, [
    [
      "Employee's identity no.",
      'Kind of examination',
      "Physician's full name",
      'Date of the examination',
      'Result',
    ],
    [employee.internalUniqueName, 'Periodic', doctor, '14.03.2025', 'Fit for work'],
    [employee.internalUniqueName, 'Yearly', doctor, '14.03.2024', 'Fit for work'],
  ])
  await button(page, 'Check the file').click()
  await expect(page.getByText('“Yearly” is unknown. Accepted are: Periodic, Pre-employment.')).toBeVisible()
  // The headings count as row 1, so the second data row, with "Yearly", is row 3.
  await page.getByRole('textbox', { name: 'Row 3' }).fill('Pre-employment')
  await page.keyboard.press('Enter')
  await button(page, 'Check again').click()
  await expect(page.getByRole('row', { name: `${employee.name} Pre-employment` })).toBeVisible()
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'The examinations have been imported' })).toBeVisible()

  await page.goto(`/main#/company/${companyId('metal')}/list/examinations-mandatory`)
  // The list writes days with slashes, where the sheet had dots.
  await page.getByRole('searchbox', { name: 'Search in this list' }).fill('14/03/2025')
  const row = page.getByRole('row', { name: /14\/03\/2025/ })
  await expect(row).toContainText('Periodic examination')
  await row.getByRole('link', { name: /^EXA-/ }).click()
  await expect(page).toHaveURL(/\/periodic/)

  // It came without the exposure at work, which its first change stores.
  await button(page, 'Edit').click()
  await page.getByRole('radio', { name: 'Fit with restrictions' }).check()
  await page.keyboard.press('Control+Enter')
  await expect(button(page, 'Edit')).toBeVisible()
  await expect(
    page.getByRole('region', { name: 'Result' }).getByText('Fit with restrictions', { exact: true }),
  ).toBeVisible()
  // The Turkish locale writes the day as 14.03.2025. Asking for the new result as well shows that
  // the edit reached the imported examination.
  const examination = server.store.all('examination').find(({ result, startTime }) => {
    const day = new Date(Number(startTime)).toLocaleDateString('tr')
    return result === 'RESTRICTED' && day === '14.03.2025'
  })
  const ofExamination = ({ stemmingEntityRefs }: StoredRecord) =>
    idOf((stemmingEntityRefs as unknown[])[0]) === examination!._id
  // A length of one shows that the exposure was stored, and not twice.
  expect(server.store.all('employee-owned-job-risks').filter(ofExamination)).toHaveLength(1)
})
