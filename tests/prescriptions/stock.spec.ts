/*
 * Follows boxes of drugs through the browser: into stock by import, scanner or dialog, and out
 * again with a prescription or an examination. Each test prepares or picks stock entries in the
 * demo server's store, works on the page, and then compares the box counts there with what was
 * given out. The first test keeps one entry through several saves, some of them failing halfway,
 * so each count depends on the one before. The other two cover a drug that another company holds
 * and a company whose stock is empty.
 */
import type { Locator, Page, Route } from '@playwright/test'
import type { StoredRecord } from '../../demo-server/records/store.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'
import { chooseWorkbook } from '../workbooks.ts'

const company = companyId('metal')
const button = (within: Page | Locator, name: string) => within.getByRole('button', { name, exact: true })
const section = (page: Page, name: string) => page.getByRole('region', { name, exact: true }).first()
const idOf = (reference: unknown) => (reference as { _id?: string } | undefined)?._id

/**
 * Leaves the list as it is after the choice. Where it would stay open, as with diagnoses, the
 * caller presses Escape.
 */
async function choose(page: Page, field: Locator, text: string): Promise<void> {
  await field.fill(text)
  await page.getByRole('option', { name: text }).first().click()
}

test('drugs come into stock by import and scanner, and are given out once, also as routine medication', async ({
  page,
  server,
  pageErrors,
}) => {
  pageErrors.expect(/500/)
  const entries = () => server.store.all('stock-item')
  // The ids present before the test, taken once. Whatever is not among them later was added by the
  // test.
  const known = new Set(entries().map(({ _id }) => _id))
  const added = () => entries().filter(({ _id }) => !known.has(_id))
  const employee = server.store
    .all('employee')
    .find((one) => idOf(one.companyRef) === company && !one.archived)!
  const medications = () =>
    server.store.all('employee-health-record').filter((one) => idOf(one.employeeRef) === employee._id)
  // Only the difference to this count matters, as the employee may have health records already.
  const before = medications().length
  await signIn(page, 'doctor')

  await page.goto(`/main#/company/${company}/stock-item-import`)
  await chooseWorkbook(page, [
    ['Expiry date', 'Boxes', 'Name of the drug or serum'],
    ['30.11.2028', 7, 'Oral rehydration salts'],
  ])
  await button(page, 'Check the file').click()
  await expect(page.getByText('Oral rehydration salts')).toBeVisible()
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'The stock has been imported' })).toBeVisible()
  // The list must have exactly one entry, so the heading of the workbook wasn't taken for a drug.
  expect(added()).toMatchObject([{ name: 'Oral rehydration salts', boxAmount: 7, expired: false }])

  // The scanner types the code, and the user only how many boxes there are.
  await page.goto(`/main#/company/${company}/stock-item-new`)
  await page.getByRole('textbox', { name: /^Scan the code/ }).click()
  // The code holds the digits 8699500010024, by which the drug is recognised below, and the expiry
  // date whose year is checked is read from it too. Control+] is the key for the group separator,
  // a control character that can't be typed as text.
  await page.keyboard.type('010869950001002421A77')
  await page.keyboard.press('Control+]')
  await page.keyboard.type('1728113010LOT7')
  await page.keyboard.press('Enter')
  // Once the scan is read, the focus must move on, since the number is typed without clicking the
  // field.
  await expect(page.getByRole('textbox', { name: /^Boxes in stock/ })).toBeFocused()
  await page.keyboard.type('12')
  await page.keyboard.press('Control+Enter')
  await expect(page.getByRole('heading', { name: 'The stock entry has been saved' })).toBeVisible()
  // The 12 boxes tell this entry from the imported one, which has 7.
  const ibuprofen = added().find(({ boxAmount }) => boxAmount === 12)!
  expect(ibuprofen).toMatchObject({
    name: 'Ibuprofen 400 mg tablets',
    stockableRef: { _id: '8699500010024' },
  })
  expect(new Date(Number(ibuprofen.expirationDate)).getFullYear()).toBe(2028)

  await page.getByRole('link', { name: 'Go to the drug stock' }).click()
  // The list is narrowed by the entry's own unique name, since other entries may hold the same
  // drug.
  await page.getByRole('searchbox', { name: 'Search in this list' }).fill(String(ibuprofen.uniqueName))
  await button(page.getByRole('row', { name: String(ibuprofen.uniqueName) }), 'Prescribe').click()
  const whom = page.getByRole('dialog')
  await choose(page, whom.getByRole('combobox', { name: 'Employee' }), String(employee.name))

  const drugs = section(page, 'Drugs')
  // Coming from the stock, the prescription has this switched on already.
  await expect(drugs.getByRole('switch', { name: 'Give the drugs from stock' })).toBeChecked()
  const line = drugs.getByRole('group', { name: /^Ibuprofen/ })
  await line.getByRole('textbox', { name: /^Boxes from stock/ }).fill('2')
  await line.getByRole('checkbox', { name: 'Routine medication' }).check()

  // The prescription is stored, and the boxes only at the second try.
  server.control.addRule({ path: 'tulan/stock-item/remove', status: 500, times: 1 })
  await button(page, 'Save and complete').first().click()
  await expect(page.getByText(/“Drug stock” could not be saved/)).toBeVisible()
  await button(page, 'Try again').click()
  await expect(page.getByRole('heading', { name: 'The prescription has been saved' })).toBeVisible()
  await expect(page.getByRole('link', { name: 'Go to the drug stock' })).toBeVisible()
  const left = () => server.store.get('stock-item', ibuprofen._id)!.boxAmount
  // 12 boxes less the 2 given out. The failed first try must not have taken any.
  expect(left()).toBe(10)
  expect(medications()).toHaveLength(before + 1)
  // Finds prescriptions by the id of the stock entry anywhere in them. There must be one: trying
  // again finishes the save and doesn't create a second prescription.
  const written = server.store
    .all('prescription')
    .filter((one) => JSON.stringify(one).includes(ibuprofen._id))
  expect(written).toHaveLength(1)

  // What is saved again is not given out again.
  await button(page, 'Edit').click()
  await line.getByRole('checkbox', { name: 'Routine medication' }).uncheck()
  await line.getByRole('textbox', { name: /^Boxes from stock/ }).fill('3')
  // Only the answer is lost, and the stock can't be looked at either. Then the number is corrected.
  server.control.addRule(
    { path: 'tulan/stock-item/remove', done: true, vanish: true, times: 1 },
    { path: 'tulan/stock-item/query', times: 1 },
    { path: 'tulan/stock-item/query', status: 504, times: 1 },
  )
  await page.keyboard.press('Control+Enter')
  await expect(page.getByText(/“Drug stock” could not be saved/)).toBeVisible()
  // Going from 2 to 3 boxes takes one more, so 10 becomes 9. The page reports a failure although
  // the stock has already changed.
  expect(left()).toBe(9)
  await line.getByRole('textbox', { name: /^Boxes from stock/ }).fill('5')
  // What is typed while the prescription is sent goes with the next save.
  const typeOn = async (route: Route) => {
    await line.getByRole('textbox', { name: /^Boxes from stock/ }).fill('6')
    await route.fallback()
  }
  // Has to be in place before the save starts, and works for one request, so the last save isn't
  // disturbed.
  await page.route('**/tulan/prescription', typeOn, { times: 1 })
  await page.keyboard.press('Control+Enter')
  // 12 less 5. The box taken in the save that seemed to fail must not be taken again, and the 6
  // typed meanwhile must not count yet.
  await expect.poll(left).toBe(7)
  // The newer number is still unsaved, so the page must stay open for another save.
  await expect(button(page, 'Save').first()).toBeEnabled()
  await page.keyboard.press('Control+Enter')
  await expect(button(page, 'Edit')).toBeVisible()
  // 12 less 6: over all the saves, the stock has lost just what the prescription now says.
  expect(left()).toBe(6)
  // The routine medication was unticked, so the health record written by the first save is gone
  // again.
  expect(medications()).toHaveLength(before)
})

test('a drug that only another company has is left to the pharmacy; copied ones come from the own stock', async ({
  page,
  server,
}) => {
  const { store } = server
  const [ibuprofen, ointment] = ['8699500010024', 'Ointment of the other company']
  // Takes the first stock entry of the company, of a certain drug if one is given. Without a match
  // the spread below would yield an entry with no id or company.
  const item = (companyKey: string, drugId?: string) =>
    store
      .all('stock-item')
      .find(
        (one) =>
          idOf(one.companyRef) === companyId(companyKey) && (!drugId || idOf(one.stockableRef) === drugId),
      )!
  // Writes over an existing entry, which keeps its id and company. The reference has a name but no
  // id, so no drug of the own stock can match it.
  const others = store.put('stock-item', {
    ...item('food'),
    stockableRef: { name: ointment },
    name: ointment,
    boxAmount: 4,
    expired: false,
  })
  const own = store.put('stock-item', { ...item('metal', ibuprofen), boxAmount: 9 })
  // A prescription to copy later: one of the company that contains the same drug as the own entry.
  const earlier = store
    .all('prescription')
    .find((one) => idOf(one.companyRef) === company && JSON.stringify(one.items).includes(ibuprofen))!
  const employee = store.get('employee', idOf(earlier.employeeRef)!)!

  await signIn(page, 'doctor')
  await page.goto('/main#/list/stock-items')
  await page.getByRole('searchbox', { name: 'Search in this list' }).fill(ointment)
  await button(page.getByRole('row', { name: ointment }), 'Prescribe').click()
  const whom = page.getByRole('dialog')
  // The company of the stock entry is filled in at first. Changing it is what separates the drug
  // from its stock.
  await expect(whom.getByRole('combobox', { name: 'Company' })).toHaveValue(/^Derbent/)
  await choose(page, whom.getByRole('combobox', { name: 'Company' }), 'Yıldırak Metal')
  await choose(page, whom.getByRole('combobox', { name: 'Employee' }), String(employee.name))
  const drugs = section(page, 'Drugs')
  await expect(drugs.getByText(`because not in stock: ${ointment}`)).toBeVisible()

  await button(page, 'Copy an earlier prescription').click()
  const before = page.getByRole('dialog', { name: 'Earlier prescriptions' })
  await button(before.getByRole('row', { name: /İbuprofen/ }).first(), 'Choose').click()
  await drugs
    .getByRole('group', { name: /^İbuprofen/ })
    .getByRole('textbox', { name: /^Boxes from stock/ })
    .fill('2')
  // Copying adds lines and must not push out the drug that the pharmacy is to give.
  await expect(drugs.getByRole('group', { name: ointment })).toBeVisible()
  await page.keyboard.press('Control+Enter')
  await expect(page.getByRole('heading', { name: 'The prescription has been saved' })).toBeVisible()
  // 9 boxes less 2 in the own stock, while the other company keeps its 4 although its entry was
  // the starting point.
  expect(store.get('stock-item', own._id)?.boxAmount).toBe(7)
  expect(store.get('stock-item', others._id)?.boxAmount).toBe(4)
})

test('a walk-in examination without anything in stock: a drug is added to it and given out', async ({
  page,
  server,
}) => {
  const entries = (): StoredRecord[] =>
    server.store.all('stock-item').filter((one) => idOf(one.companyRef) === company)
  // The entries stay and merely have no boxes left, which must count as nothing in stock.
  for (const entry of entries()) server.store.put('stock-item', { ...entry, boxAmount: 0 })
  const employee = server.store
    .all('employee')
    .find((one) => idOf(one.companyRef) === company && !one.archived)!
  await signIn(page, 'doctor')
  await page.goto(`/main#/employee/${employee._id}/examination//policlinic`)
  await choose(page, page.getByRole('combobox', { name: /^Diagnosis/ }), 'R51')
  await page.keyboard.press('Escape')
  const prescription = section(page, 'Prescription')
  await prescription.getByRole('switch').first().click()
  await prescription.getByRole('switch', { name: 'Give the drugs from stock' }).click()
  // The missing drug is added from within the examination, so what was entered there isn't lost.
  await button(page.getByRole('dialog', { name: 'Nothing in stock' }), 'Add a drug to stock').click()
  const form = page.getByRole('dialog', { name: 'Add a drug to stock' })
  await choose(page, form.getByRole('combobox', { name: /^Drug or serum/ }), 'Paracetamol')
  await form.getByRole('textbox', { name: /^Boxes in stock/ }).fill('5')
  await button(form, 'Save').click()

  await expect(prescription.getByRole('group', { name: /^Paracetamol/ })).toBeVisible()
  await page.keyboard.press('Control+Enter')
  await expect(page.getByRole('heading', { name: 'The examination has been saved' })).toBeVisible()
  // The emptied entries are filtered out, as 0 counts as false. What is left is the new entry,
  // with 5 boxes less the one given out, a number the test never typed.
  expect(entries().filter(({ boxAmount }) => boxAmount)).toMatchObject([{ boxAmount: 4 }])
})
