/*
 * Covers the units of an organisation's chart and two kinds of contracts, those with contractors
 * and those for services. Each test starts signed in as admin, works through the page and then
 * compares the demo server's store with what was entered. Failures are planted as rules that hold
 * for one request, so the same step fails first and succeeds when repeated. The helpers only build
 * locators, which are resolved at each use and may therefore be made before the element exists.
 */
import type { Page } from '@playwright/test'
import type { StoredRecord } from '../../demo-server/records/store.ts'
import { newRecordId } from '../../demo-server/records/recordIds.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'
import { chooseWorkbook } from '../workbooks.ts'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const field = (page: Page, name: string) => page.getByRole('textbox', { name })
/**
 * Matches part of a name and ignores case, so the text has to single out one option of the open
 * list.
 */
const option = (page: Page, name: string) => page.getByRole('option', { name })

/**
 * Opens the whole list with the arrow key instead of typing, so what is offered isn't narrowed by
 * a search.
 */
async function choose(page: Page, label: string, name: string): Promise<void> {
  await page.getByRole('combobox', { name: label }).press('ArrowDown')
  await option(page, name).click()
}

test.beforeEach(({ page }) => signIn(page, 'admin'))

test('units of the chart are made, changed and deleted', async ({ page, server }) => {
  // Reads the store anew at each call and gives undefined while there is no such unit, which the
  // polling below relies on.
  const named = (name: string) =>
    server.store
      .all<StoredRecord & { childrenRefs?: { name: string }[] }>('organizational-unit')
      .find((unit) => unit.name === name)
  await page.goto('/main#/managing-entity//organizational-units')
  // The last dialog is the one on top. While a question lies over the editor this means the
  // question, and once that is closed it means the editor again.
  const dialog = page.getByRole('dialog').last()

  await button(page, 'Add a unit below Gebze Saha Ekibi').click()
  await expect(dialog.getByRole('button', { name: 'Save' })).toBeDisabled()
  await field(page, 'Name of the unit').fill('Kaynak')
  await expect(
    dialog.getByRole('heading', { name: 'Marmara Bölgesi -> Gebze Saha Ekibi -> Kaynak' }),
  ).toBeVisible()
  await page.getByRole('combobox', { name: 'Supervisor' }).fill('Defne')
  await option(page, 'Defne Yalınkaya').click()
  await dialog.getByRole('button', { name: 'Add', exact: true }).click()
  // Its answer is lost and the parent can't be told at first: the next save makes no second unit.
  server.control.addRule({
    path: 'tulan/organizational-unit',
    method: 'POST',
    done: true,
    vanish: true,
    times: 1,
  })
  // Both rules have the same path, and the method tells them apart: the POST that makes the unit
  // is carried out without an answer, while the PUT is refused.
  server.control.addRule({ path: 'tulan/organizational-unit', method: 'PUT', status: 500, times: 1 })
  await dialog.getByRole('button', { name: 'Save' }).click()
  // The page can't show that the unit was made, as the answer is lost, so the store itself is
  // polled. The save is repeated only once the button is enabled again.
  await expect.poll(() => named('Kaynak')).toBeDefined()
  await expect(dialog.getByRole('button', { name: 'Save' })).toBeEnabled()
  await dialog.getByRole('button', { name: 'Save' }).click()
  // The text has to begin with the name, which leaves out a card that merely contains it further
  // on. "Kaynak ve Montaj" begins the same way, so the locator still fits after the renaming.
  const card = page.getByRole('listitem').filter({ hasText: /^Kaynak/ })
  await expect(card).toContainText('Defne Yalınkaya')
  expect(server.store.all('organizational-unit').filter(({ name }) => name === 'Kaynak')).toHaveLength(1)

  await button(page, 'Edit Kaynak').click()
  await field(page, 'Name of the unit').fill('Kaynak ve Montaj')
  // Whoever is chosen counts without a click on "Add".
  await page.getByRole('combobox', { name: 'Supervisor' }).fill('Emre')
  await option(page, 'Emre Taşdelen').click()
  await dialog.getByRole('option', { name: 'Karasu Döküm Torbalı' }).click()
  await page.keyboard.press('Control+Enter')
  await expect(page.getByText('Kaynak ve Montaj')).toBeVisible()
  await expect(card).toContainText('Emre Taşdelen')
  expect(named('Kaynak ve Montaj')!.childrenRefs).toMatchObject([{ name: 'Karasu Döküm Torbalı' }])

  await button(page, 'Edit Marmara Bölgesi').click()
  // A colleague puts a unit below it meanwhile.
  const [region, team] = [named('Marmara Bölgesi')!, named('Gebze Saha Ekibi')!]
  // A copy of the team under an id of its own. The unit and the reference from its parent are
  // stored separately, so both have to be written for it to count as a child.
  const added = { ...team, _id: newRecordId(), name: 'Trakya Saha Ekibi', childrenRefs: [] }
  server.store.put('organizational-unit', added)
  server.store.put('organizational-unit', { ...region, childrenRefs: [...region.childrenRefs!, added] })
  await dialog.getByRole('button', { name: 'Delete' }).click()
  await expect(dialog).toContainText('The units below it move up one level.')
  // Counts the requests that change or delete something. The number is taken while the question is
  // open and again after cancelling, and has to be the same.
  const changes = () => server.control.requests.filter(({ method }) => /PUT|DELETE/.test(method)).length
  const before = changes()
  await dialog.getByRole('button', { name: 'Cancel' }).click()
  await expect(page.getByRole('dialog')).toHaveCount(1)
  expect(changes()).toBe(before)
  await dialog.getByRole('button', { name: 'Delete' }).click()
  // The editor and the question both have a "Delete" button. Without this wait the second click
  // could hit the one in the editor again.
  await dialog.getByText('The units below it move up one level.').waitFor()
  await dialog.getByRole('button', { name: 'Delete' }).click()
  await expect(button(page, 'Edit Marmara Bölgesi')).toHaveCount(0)
  await expect(button(page, 'Edit Gebze Saha Ekibi')).toBeVisible()
  // The second unit was added after the editor had been opened. It has to move up as well, so the
  // deletion can't rely on the children known at that time.
  expect([named('Gebze Saha Ekibi'), named('Trakya Saha Ekibi')]).toMatchObject([
    { root: true },
    { root: true },
  ])
})

test('a contract names a workplace of another tenant', async ({ page, server }) => {
  const { _id: clientId } = server.store
    .all('managing-entity')
    .find(({ name }) => name === 'Akçabük Petrokimya A.Ş.')!
  await page.goto(`/main#/company/${companyId('metal')}/contractor-contract-new`)
  // This name and this number are both refused, and one attempt to save has to mark both fields,
  // not just the first.
  await field(page, 'Name').fill('Vana')
  await page.getByLabel('Number of employees').fill('10000')
  await button(page, 'Save').click()
  await expect(field(page, 'Name')).toHaveAttribute('aria-invalid', 'true')
  await expect(page.getByLabel('Number of employees')).toHaveAttribute('aria-invalid', 'true')
  await field(page, 'Name').fill('Vana bakımı')
  await page.getByLabel('Number of employees').fill('14')
  // What could not be read is not taken for nothing.
  server.control.addRule({
    path: `tulan/contractor-contract/query-companies-for-other-entity/${clientId}`,
    status: 500,
    times: 1,
  })
  await choose(page, 'Client organisation', 'Akçabük Petrokimya A.Ş.')
  await expect(page.getByText('The workplaces of this organisation could not be read.')).toBeVisible()
  await button(page, 'Try again').click()
  await choose(page, "Client's workplace", 'Akçabük Aliağa Rafinerisi')
  await choose(page, "Client's department", 'Tank Sahası')
  await field(page, 'Start date').fill('01/02/2026')
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'The contract has been created' })).toBeVisible()
  const stored = server.store.all('contractor-contract').find(({ name }) => name === 'Vana bakımı')
  // The contract belongs to the company in the address, while its client is a tenant. The number
  // typed as text has to be stored as a number.
  expect(stored).toMatchObject({
    companyRef: { type: 'COMPANY', _id: companyId('metal') },
    contractingEntityRef: { type: 'MANAGING_ENTITY' },
    contractingDepartmentRef: { name: 'Tank Sahası' },
    numberOfEmployees: 14,
  })

  // Another client has other workplaces.
  await button(page, 'Edit').click()
  await choose(page, 'Client organisation', 'Brackwater Castings')
  await expect(page.getByRole('combobox', { name: "Client's workplace" })).toBeHidden()
  await button(page, 'Cancel').click()
  // Cancelling has to bring back the stored workplace, although the form had already dropped it
  // for the other client.
  await expect(page.getByText('Akçabük Aliağa Rafinerisi')).toBeVisible()

  await page.goto('/main#/list/contractor-contracts')
  await expect(page.getByRole('row').filter({ hasText: 'Vana bakımı' })).toContainText('Tank Sahası')

  const worker = server.store
    .all<StoredRecord & { companyRef: { _id: string } }>('employee')
    .find(({ companyRef }) => companyRef._id === companyId('metal'))!
  await page.goto(`/main#/employee/${worker._id}`)
  await button(page, 'Edit').click()
  await page.getByRole('combobox', { name: 'Contractor contract' }).press('ArrowDown')
  // The new contract is offered for this employee, but this one must not be.
  await expect(option(page, 'Akaryakıt Taşıma')).toBeHidden()
  await option(page, 'Vana bakımı').click()
  await button(page, 'Save').click()
  await expect(page.getByRole('link', { name: 'Vana bakımı' })).toBeVisible()
})

test('contracts are imported from a sheet', async ({ page, server }) => {
  await page.goto(`/main#/company/${companyId('metal')}/contractor-contract-import`)
  // Shared by both rows. The second keeps the workplace and department but replaces the
  // organisation with a name that doesn't exist.
  const client = ['Akçabük Petrokimya A.Ş.', 'Akçabük Yarımca Terminali', 'Dolum']
  await chooseWorkbook(page, [
    [
      'Reference no.',
      'Name',
      'Client organisation',
      "Client's workplace",
      "Client's department",
      'Start date',
      'End date',
      'Number of employees',
    ],
    ['S-1', 'Boya işleri', ...client, '01.03.2026', '01.03.2027', '12'],
    ['S-2', 'Kazı işleri', 'Nowhere', ...client.slice(1), '01.03.2026', '', '4'],
  ])
  await button(page, 'Check the file').click()
  await expect(page.getByText(/There is no record named “Nowhere”/)).toBeVisible()
  // Both rows of the sheet name this workplace, yet one row of the page has to show it.
  await expect(page.getByRole('row').filter({ hasText: 'Akçabük Yarımca Terminali' })).toHaveCount(1)
  // A sheet with an open problem needs a second confirmation. The exact match of `button` keeps
  // "Save" from also meaning "Save anyway".
  await button(page, 'Save').click()
  await button(page, 'Save anyway').click()
  await expect(page.getByRole('heading', { name: 'The contracts have been imported' })).toBeVisible()
  const imported = server.store.all('contractor-contract').find(({ uniqueName }) => uniqueName === 'S-1')
  // The reference number of the sheet is kept as `uniqueName`, and the text "12" becomes a number.
  // The company comes from the address of the page, as no column names it.
  expect(imported).toMatchObject({ numberOfEmployees: 12, companyRef: { _id: companyId('metal') } })
})

test('a service contract is corrected and deleted', async ({ page, server }) => {
  const [indenture] = server.store.all('indenture')
  await page.goto(`/main#/indenture/${indenture!._id}`)
  const weight = page.getByLabel('Weight (%)').first()
  await button(page, 'Edit').click()
  // A weight of 101 is refused and 100 is accepted, so the limit itself is allowed.
  await weight.fill('101')
  await button(page, 'Save').click()
  await expect(weight).toHaveAttribute('aria-invalid', 'true')
  await weight.fill('100')
  await field(page, 'End date').fill('31/12/2027')
  await page.getByRole('radio', { name: 'Single payment' }).check()
  await button(page, 'Save').click()
  await expect(page.getByText('31/12/2027')).toBeVisible()
  // Any amount made of digits, commas and dots will do, such as 1,234.50, as long as nothing else
  // stands around it.
  await expect(page.getByText(/^Single payment: [\d,.]+ TL$/)).toBeVisible()
  // The list has to match in length too. One POST means that the refused attempt with 101 never
  // reached the server.
  expect(server.control.requests.filter(({ path }) => path === 'tulan/indenture')).toMatchObject([
    { method: 'POST' },
  ])
  await button(page, 'Delete').click()
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click()
  // Waiting for the list makes sure the deletion is over before the store is read.
  await expect(page).toHaveURL(/list\/indentures$/)
  expect(server.store.get('indenture', indenture!._id)).toBeUndefined()
})
