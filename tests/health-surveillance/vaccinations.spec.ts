/*
 * Follows vaccinations from the form and from a workbook into the store, and checks what they do
 * to the stock and to immunity. The first test saves, edits and deletes one vaccination and
 * compares the stock after each save. The second records refusals, which must leave the stock as
 * it was. The third creates an immunisation programme and shows that an imported immunity lowers
 * its number of missing employees. Amounts are compared with values read at the start, so the
 * seeded figures may change.
 */
import type { Page, Route } from '@playwright/test'
import type { StoredRecord } from '../../demo-server/records/store.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'
import { chooseWorkbook } from '../workbooks.ts'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const idOf = (reference: unknown) => (reference as { _id?: string } | undefined)?._id
const company = companyId('metal')
/**
 * Serves employees and stock items alike, since both carry companyRef and archived.
 */
const isOfCompany = ({ companyRef, archived }: StoredRecord) => idOf(companyRef) === company && !archived

test('a vaccination takes its dose from the stock once, and makes the employee immune', async ({
  page,
  server,
}) => {
  const employee = server.store.all('employee').find(isOfCompany)!
  const isHers = ({ employeeRef }: StoredRecord) => idOf(employeeRef) === employee._id
  const box = server.store
    .all('stock-item')
    .find((item) => isOfCompany(item) && idOf(item.stockableRef) === 'HBV')!
  // Reads the store at each call, whereas before keeps the amount from the start; the comparisons
  // below need both.
  const boxes = () => Number(server.store.get('stock-item', box._id)!.boxAmount)
  const before = boxes()
  const immunities = () =>
    server.store.all('immunity').filter((one) => isHers(one) && idOf(one.immunizationRef) === 'HEPATITIS_B')
  const earlier = immunities().length

  await signIn(page, 'doctor')
  await page.goto(`/main#/employee/${employee._id}`)
  await button(page, 'New vaccination').click()
  await page.getByRole('switch', { name: 'Take the dose from stock' }).click()
  const vaccine = page.getByRole('combobox', { name: /^Vaccine/ })
  await vaccine.fill('Hepatit B')
  // The option is found by the amount in its name, for instance "(20 - " when 20 are left, which
  // ties the choice to the box picked above.
  await page.getByRole('option', { name: `(${before} - ` }).click()
  await expect(page.getByText('J07BC01')).toBeVisible()
  const doses = page.getByRole('textbox', { name: /^Doses/ })
  await expect(doses).toHaveValue('1')
  // One dose more than there are: with 20 in stock, 21 must bring the warning.
  await doses.fill(String(before + 1))
  await expect(page.getByText(`There are only ${before} in stock.`).first()).toBeVisible()
  await doses.fill('2')
  await page.getByRole('textbox', { name: /^Code on the package/ }).fill('869012345678')
  const leftArm = page.getByRole('radio', { name: 'Left arm' })
  // The arm belongs to the intramuscular route. The nasal one takes the choice away, and switching
  // back has to offer it again before it can be clicked.
  await page.getByRole('radio', { name: 'Nasal (NAS)' }).click()
  await expect(leftArm).toBeHidden()
  await page.getByRole('radio', { name: 'Intramuscular (IM)' }).click()
  await leftArm.click()
  const date = page.getByRole('textbox', { name: /^Vaccinated on/ })
  await date.fill('01/12/2026')
  await date.press('Tab')
  await page.keyboard.press('Control+Enter')
  await expect(page).toHaveURL(new RegExp(`employee/${employee._id}/vaccination/[0-9a-f]{24}`))
  await expect(button(page, 'Edit')).toBeVisible()
  await expect(page.getByText('The vaccination has been saved.')).toBeVisible()
  // The stock has its Turkish name.
  const inEnglish = 'Hepatitis B vaccine (recombinant)'
  await expect(page.getByRole('region', { name: 'Vaccine', exact: true })).toContainText(inEnglish)
  // Two doses leave the stock, 20 becoming 18, but they make a single immunity.
  expect(boxes()).toBe(before - 2)
  expect(immunities()).toHaveLength(earlier + 1)

  await button(page, 'Edit').click()
  await page.getByRole('textbox', { name: 'Batch number' }).fill('L-77')
  // What is typed while the vaccination is sent goes with the next save.
  const typeOn = async (route: Route) => {
    await doses.fill('3')
    await route.fallback()
  }
  // Intercepts one request, so the second save passes without another change to the form.
  await page.route('**/tulan/vaccination', typeOn, { times: 1 })
  // The wait and the click start together; a wait begun after the click could miss the answer.
  await Promise.all([page.waitForResponse(/tulan\/vaccination$/), button(page, 'Save').click()])
  // Save must be offered again, as the third dose is still unsaved. The stock therefore stays at
  // two doses less.
  await expect(button(page, 'Save')).toBeEnabled()
  expect(boxes()).toBe(before - 2)
  await button(page, 'Save').click()
  await expect(button(page, 'Edit')).toBeVisible()
  expect(server.store.all('vaccination').find(({ lotNumber }) => lotNumber === 'L-77')).toMatchObject({
    vaccineRef: { _id: 'HBV' },
    stockId: box._id,
    vaccinationBodyArea: 'LA',
  })
  // The second save takes just the difference. From 20 the stock went to 18 and now to 17, not to
  // 15.
  expect(boxes()).toBe(before - 3)
  // The consent form is addressed by the vaccination's id, the last part of the page's address;
  // the card by the employee's id.
  for (const [name, id] of [
    ['approveformpdf', page.url().split('/').at(-1)],
    ['vaccinecardpdf', employee._id],
  ])
    expect((await page.request.get(`/rest/tulan/vaccination/${name}/${id}`)).headers()).toMatchObject({
      'content-type': 'application/pdf',
    })

  await button(page, 'Health history').click()
  const history = page.getByRole('dialog', { name: 'Health history' })
  await expect(history.getByRole('listitem').filter({ hasText: inEnglish }).first()).toBeVisible()
  await history.getByRole('button', { name: 'Close' }).click()
  await expect(history).toHaveCount(0)

  await expect(button(page, 'Vaccine card')).toBeVisible()
  await button(page, 'Delete').click()
  await page.getByRole('dialog').getByRole('button', { name: 'Delete', exact: true }).click()
  // Deleting asks twice, first about the vaccination and then about the immunity that came from
  // it. After both answers the number of immunities is the initial one.
  const question = page.getByRole('dialog', { name: 'Delete the immunity too?' })
  await question.getByRole('button', { name: 'Delete', exact: true }).click()
  await expect(page).toHaveURL(new RegExp(`employee/${employee._id}$`))
  expect(immunities()).toHaveLength(earlier)
})

test('refusals keep their reason, by hand and from a sheet, and take nothing from the stock', async ({
  page,
  server,
}) => {
  const employee = server.store.all('employee').find(isOfCompany)!
  // Takes the amounts of the whole stock, so a dose taken from any box would be noticed.
  const stock = () => server.store.all('stock-item').map(({ boxAmount }) => boxAmount)
  const before = stock()
  await signIn(page, 'doctor')
  // The form has to remain usable and the refusal has to be saved although this address answers
  // with an error.
  server.control.addRule({ path: 'tulan/vaccination/dummy', status: 500 })
  await page.goto(`/main#/employee/${employee._id}/new-vaccination`)
  await page.getByRole('switch', { name: 'Take the dose from stock' }).click()
  await page.getByRole('combobox', { name: /^Vaccine/ }).fill('grip')
  await page.getByRole('option').first().click()
  await page.getByRole('textbox', { name: /^Code on the package/ }).fill('869012345678')
  const date = page.getByRole('textbox', { name: /^Vaccinated on/ })
  await date.fill('01/12/2026')
  await date.press('Tab')
  // Stock, package code and date were entered before the refusal. The stored record must
  // nevertheless have no vaccination date, and no dose may be taken.
  await page.getByRole('switch', { name: /^The employee agrees/ }).click()
  await page.getByRole('combobox', { name: 'Reason' }).click()
  await page.getByRole('option', { name: 'Already immune' }).click()
  await expect(page.getByRole('textbox', { name: 'Statement of refusal' })).toHaveValue(/is immune already/)
  await button(page, 'Save').click()
  await expect(page).toHaveURL(/\/vaccination\/[0-9a-f]{24}/)
  const refused = server.store.all('vaccination').find(({ _id }) => page.url().endsWith(_id))
  // The reason is compared letter for letter with the stored code, so its spelling here has to
  // stay as it is.
  expect(refused).toMatchObject({
    approve: false,
    reasonForVaccinationRefuse: 'ALLREADY_HAS_IMMUNITE',
    ownerId: employee.ownerId,
  })
  expect(refused).not.toHaveProperty('vaccinationDate')
  expect(stock()).toEqual(before)

  await page.goto(`/main#/company/${company}/vaccination-bulk`)
  // The page of the employee before it takes files too.
  await expect(page.getByRole('heading', { name: 'Import vaccinations' })).toBeVisible()
  const [number, vaccine] = [employee.internalUniqueName, 'Hepatit A aşısı']
  // Two rows for the same employee and vaccine: the first was not given and carries a reason, the
  // second was given a week later.
  await chooseWorkbook(page, [
    [
      'Registry or identity no.',
      'Vaccine',
      'Vaccination date',
      'Next dose due',
      'Given',
      'Reason if not given',
    ],
    [number, vaccine, '01.12.2026', '01.12.2027', 'No', 'On leave'],
    [number, vaccine, '08.12.2026', '08.12.2027', 'Yes', ''],
  ])
  await button(page, 'Check the file').click()
  await expect(page.getByRole('cell', { name: vaccine }).first()).toBeVisible()
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'The vaccinations have been imported' })).toBeVisible()
  const imported = server.store.all('vaccination').filter(({ vaccineRef }) => idOf(vaccineRef) === 'HAV')
  // New records stand at the end of the store in the order of the rows, so the last two are the
  // refusal and then the vaccination.
  expect(imported.slice(-2)).toMatchObject([{ approve: false, refuseText: 'On leave' }, { approve: true }])
})

test('a programme shows who is not immune; imported immunities count', async ({ page, server }) => {
  await signIn(page, 'admin')
  await page.goto('/main#/list/immunization-programs')
  await page.getByTestId('create-button').click()
  await page.getByRole('combobox', { name: /^Immune against/ }).fill('Meas')
  await page.getByRole('option', { name: 'Measles' }).click()
  await page.getByRole('radio', { name: 'Employee groups' }).click()
  const groups = page.getByRole('combobox', { name: /^Chosen employee groups/ })
  await groups.fill('Yüksekte')
  await page.getByRole('option', { name: 'Yüksekte çalışanlar' }).click()
  await page.keyboard.press('Escape')
  await button(page, 'Save').click()
  await expect(page.getByText('The immunisation programme has been saved')).toBeVisible()
  const missing = page.getByTestId('coverage-missing')
  // innerText reads once and doesn't wait for a number, so a digit is awaited first.
  await expect(missing).toContainText(/\d/)
  const count = Number(/\d+/.exec(await missing.innerText())![0])
  expect(count).toBeGreaterThan(0)
  // The address is kept for later, which makes sense once it names the saved programme and no
  // longer the form for a new one.
  await expect(page).not.toHaveURL(/new/i)
  const programme = page.url()
  await button(page, 'Show only the missing').click()
  const shown = await page.getByRole('row').nth(1).getByRole('link').first().innerText()

  // The link shows number and name with a space between them; the same text is put together here
  // to find the employee's record.
  const employee = server.store
    .all('employee')
    .find(({ internalUniqueName, name }) => `${String(internalUniqueName)} ${String(name)}` === shown)!
  await page.goto(`/main#/company/${idOf(employee.companyRef)}/immunization-bulk`)
  await chooseWorkbook(page, [
    ['Registry or identity no.', 'Immune against', 'Vaccination date', 'Next dose due'],
    [employee.internalUniqueName, 'Measles', '01.12.2026', '01.12.2036'],
  ])
  await button(page, 'Check the file').click()
  await expect(page.getByRole('cell', { name: String(employee.name) })).toBeVisible()
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'The immunities have been imported' })).toBeVisible()

  await page.goto(programme)
  // One imported immunity takes one person off the list: 7 missing become 6.
  await expect(missing).toContainText(String(count - 1))
})
