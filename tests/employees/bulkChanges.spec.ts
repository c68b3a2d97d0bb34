/*
 * Imports, renumbers and transfers employees in bulk, and checks the stored records after each
 * round. The import tests share one course: a workbook is chosen, checked, and only then saved,
 * with refused rows or requests in between. Expected numbers are derived from the staff the store
 * holds at the start, read through staffOf, so they don't depend on the size of the sample data.
 * Rules that fail once are added directly before the step they should hit.
 */
import type { Page } from '@playwright/test'
import { companyId, sampleCompanies } from '../../demo-server/seed/companies.ts'
import type { Employee } from '../../demo-server/seed/employees.ts'
import type { RunningServer } from '../../demo-server/server.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'
import { chooseWorkbook, identityNumber } from '../workbooks.ts'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const heading = (page: Page, name: string) => page.getByRole('heading', { name })
const nameOf = (key: string) => sampleCompanies.find((one) => one.key === key)!.name
/**
 * Archived employees are included, and the store is read at each call, so results taken before and
 * after a change can be compared.
 */
const staffOf = ({ store }: RunningServer, key: string) =>
  store.all<Employee>('employee').filter(({ companyRef }) => companyRef._id === companyId(key))

test('of 200 employees five faulty rows are named; two are mended and three left out', async ({
  page,
  server,
}) => {
  const before = staffOf(server, 'metal')
  const rows = Array.from({ length: 200 }, (_, place): unknown[] => [
    `Ada ${place}`,
    'Imported',
    Number(identityNumber(place)),
    place % 2 ? 'Female' : 'Male',
    '04.05.1990',
    'Kaynak',
    'Kaynakçı',
  ])
  // The headings take row 1, so place 10 is row 12 of the sheet and place 199 is row 201. The five
  // faults are a missing surname, an identity number that is turned down, one that an employee
  // already holds, a 30 February and a department that is not accepted.
  rows[10]![1] = null
  rows[20]![2] = '12345678901'
  rows[30]![2] = before[0]!.uniqueName
  rows[40]![4] = '30.02.1990'
  rows[199]![5] = 'Dokuma'
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${companyId('metal')}/employee-bulk`)
  await chooseWorkbook(page, [
    ['Name', 'Surname', 'National identity no.', 'Gender', 'Date of birth', 'Department', 'Occupation'],
    ...rows,
  ])
  await expect(page.getByText('200 rows to read')).toBeVisible()
  await button(page, 'Check the file').click()
  await expect(heading(page, 'To be corrected (5)')).toBeVisible()
  await expect(heading(page, 'Records to create (195)')).toBeVisible()
  // Checking alone must not store anything.
  expect(staffOf(server, 'metal')).toHaveLength(before.length)

  for (const [row, text] of [
    ['Row 12,', 'Imported'],
    ['Row 201,', 'Bakım'],
  ] as const) {
    // Names are matched by part, so the comma in 'Row 12,' matters: without it, 'Row 120' would
    // fit as well.
    await page.getByRole('textbox', { name: row }).fill(text)
    await page.keyboard.press('Enter')
  }
  await button(page, 'Check again').click()
  await expect(heading(page, 'To be corrected (3)')).toBeVisible()
  // The three rows still faulty are left out after a confirmation: 195 good rows and the 2 mended
  // ones make 197.
  await button(page, 'Save').click()
  await button(page, 'Save anyway').click()
  await expect(page.getByText('197 records were created.')).toBeVisible()
  const after = staffOf(server, 'metal')
  expect(after).toHaveLength(before.length + 197)
  // Place 199 is odd, hence female, and its department is the mended one. Months count from zero
  // in Date, so 04.05.1990 is month 4.
  expect(after.find(({ name }) => name === 'Ada 199 Imported')).toMatchObject({
    uniqueName: identityNumber(199),
    gender: 'FEMALE',
    dateOfBirth: new Date(1990, 4, 4).getTime(),
    departmentRef: { name: 'Bakım' },
  })
})

test('a sheet for two companies is stored once, also when the second request fails', async ({
  page,
  server,
}) => {
  await signIn(page, 'admin')
  await page.goto('/main#/employee-bulk')
  await chooseWorkbook(page, [
    ['Company', 'Name', 'Surname'],
    [nameOf('metal'), 'Ali', 'Imported'],
    [nameOf('food'), 'Ece', 'Imported'],
    [nameOf('metal'), 'Can', 'Imported'],
  ])
  await button(page, 'Check the file').click()
  // Only the request for the food company fails, and only once, while the two rows of the metal
  // company go through.
  server.control.addRule({ path: `tulan/company/${companyId('food')}/employees`, status: 500, times: 1 })
  await button(page, 'Save').click()
  await expect(page.getByText('2 of 3 employees have been saved.')).toBeVisible()
  await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  // The second save may send only the row still missing. Sending the whole sheet again would store
  // Ali and Can twice, which the exact lists below would show.
  await button(page, 'Save').click()
  await expect(heading(page, 'The employees have been imported')).toBeVisible()
  const imported = (key: string) =>
    staffOf(server, key).flatMap(({ givenName, surname }) => (surname === 'Imported' ? givenName : []))
  expect([imported('metal').toSorted(), imported('food')]).toEqual([['Ali', 'Can'], ['Ece']])
})

test('identity numbers are changed by what the last check found', async ({ page, server }) => {
  const people = staffOf(server, 'metal').slice(0, 12)
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${companyId('metal')}/employee-bulk`)
  await page.getByRole('link', { name: 'Change the identity numbers' }).click()
  await expect(heading(page, 'Change identity numbers in bulk')).toBeVisible()
  // The new number stands before the old one, with an unneeded column between them. The last row
  // names an employee of another company, so 12 of the 13 rows can be used.
  await chooseWorkbook(page, [
    ['New identity number', 'Note', 'Old identity number'],
    ...people.map(({ uniqueName }, place) => [identityNumber(place), null, uniqueName]),
    [identityNumber(99), null, staffOf(server, 'food')[0]!.uniqueName],
  ])
  const errors = [{ _class: '.UserPresentedExcelImportRowException', rowIndex: 2, message: 'Unusable row' }]
  server.control.addRule({ path: '*/tckimlik-import-populate/*', status: 400, body: { errors }, times: 1 })
  await button(page, 'Check the file').click()
  await expect(page.getByText('Unusable row')).toBeVisible()
  await expect(button(page, 'Save')).toBeDisabled()

  // The refusal was for one request only. A new check must replace the old errors, not add to
  // them.
  await button(page, 'Back to the columns').click()
  await button(page, 'Check the file').click()
  await expect(heading(page, 'Records to update (12)')).toBeVisible()
  await expect(page.getByText("nobody's number in this company")).toBeVisible()
  await expect(page.getByRole('row', { name: identityNumber(0) })).toContainText(people[0]!.name)
  await button(page, 'Save').click()
  await button(page, 'Save anyway').click()
  await expect(page.getByText('Identity numbers changed: 12')).toBeVisible()
  await expect(page).not.toHaveURL(/employee-uniquename/)
  // Both lists follow the order of people, so each person must have received the number from the
  // own row.
  expect(people.map(({ _id }) => server.store.get('employee', _id)!.uniqueName)).toEqual(
    people.map((_, place) => identityNumber(place)),
  )
})

test('three people are transferred, after a refusal that changes nothing', async ({ page, server }) => {
  const staff = staffOf(server, 'metal')
  // A name contained in another one is left out, since a search for it would find two people: 'Ali
  // Kaya' would also match 'Ali Kayalar'.
  const people = staff
    .filter((one) => !one.archived && !staff.some((other) => other !== one && other.name.includes(one.name)))
    .slice(0, 3)
  const choose = async (label: string, key: string) => {
    await page.getByRole('combobox', { name: label }).fill(nameOf(key))
    await page.getByRole('option', { name: nameOf(key) }).click()
  }
  const lists = page.locator('.choose-with-list > *')
  const search = lists.first().getByRole('textbox')
  const save = async () => {
    await button(page, 'Save').click()
    await page
      .getByRole('dialog')
      .getByRole('button', { name: /^(Yes|OK|Continue)$/ })
      .click()
  }
  await signIn(page, 'admin')
  await page.goto('/main#/employees-transfer')
  // Somebody of another company is chosen first. Changing the current company has to drop that
  // choice, or four people would be moved and not three.
  await choose('Current company', 'textile')
  await lists.first().getByRole('option').first().click()
  await choose('Current company', 'metal')
  for (const { name } of people) {
    await search.fill(name)
    await lists.first().getByText(name).click()
  }
  await expect(button(page, 'Save')).toBeDisabled()
  await choose('Target company', 'food')

  server.control.addRule({ path: 'tulan/employee/companyref', status: 500, times: 1 })
  // The wait for the answer is listed before save(), so it is already listening when the request
  // goes out.
  await Promise.all([page.waitForResponse(/companyref/), save()])
  // After the refusal the three people and the target are still chosen, and saving can be repeated
  // without choosing again.
  await expect(page.getByText(`Moving to ${nameOf('food')}: 3`)).toBeVisible()
  // This time the transfer is carried out but the answer is lost. The page must still find out
  // that it succeeded.
  server.control.addRule({ path: 'tulan/employee/companyref', done: true, vanish: true, times: 1 })
  await save()
  await expect(page.getByText('The employees have been transferred')).toBeVisible()
  for (const { _id, name } of people) {
    await search.fill(name)
    await expect(lists.first().getByText('Nothing')).toBeVisible()
    // The name may be left neither among the people to choose from nor among those chosen.
    await expect(lists.getByText(name)).toHaveCount(0)
    const stored = server.store.get('employee', _id)
    expect(stored).toMatchObject({ name, companyRef: { _id: companyId('food') } })
    // The department belonged to the old company, so the reference must not move along.
    expect(stored).not.toHaveProperty('departmentRef')
  }
  expect(staffOf(server, 'metal')).toHaveLength(staff.length - 3)
  await expect(page.getByRole('combobox', { name: 'Target company' })).toHaveValue('')
})
