/*
 * Covers the care of pharma products: setting up a company, adding a product from a reference
 * drug, changing its ATC code, naming substances by hand and deleting a product. Forms are filled
 * in through small helpers that find fields by their accessible names. After saving, the demo
 * server's store is read to check derived values and fields that must be absent. Rules on the
 * server delay or fail single answers, to see what the forms do meanwhile.
 */
import type { Page } from '@playwright/test'
import { drugRef } from '../../demo-server/areas/literature-scan/drugs.ts'
import { pharmaId } from '../../demo-server/seed/tenants.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const field = (page: Page, name: string) => page.getByRole('textbox', { name })
const section = (page: Page, name: string | RegExp) => page.getByRole('region', { name })
/**
 * Found by its attribute, so one locator serves successive steps whatever the button says there.
 */
const next = (page: Page) => page.locator('[data-save-button]')
async function choose(page: Page, name: string, option: string): Promise<void> {
  // Typing narrows the options. The option's name may be longer than the text typed, so a bare
  // code such as M01AE01 is enough to pick it.
  await page.getByRole('combobox', { name }).fill(option)
  await page.getByRole('option', { name: option }).click()
}

test('a pharma company is set up, and its first product filled in from a reference drug', async ({
  page,
  server,
}) => {
  await signIn(page, 'pharma')
  await page.goto('/main#/companies')
  await page.getByRole('button', { name: 'New company' }).click()
  await field(page, 'Company name').fill('Ilgaz İlaç')
  await choose(page, 'Province', 'Ankara')
  await field(page, 'Address').fill('Bilkent Yolu No: 4')
  await next(page).click()
  await page.getByLabel('Pharmacovigilance').check()
  await next(page).click()
  await button(page, 'Go to the company').click()
  const company = server.store.all('company').find(({ name }) => name === 'Ilgaz İlaç')!
  expect(company).toMatchObject({
    _class: 'com.halvestor.tulan.model.company.PharmaCompany',
    ownerId: pharmaId,
  })

  await section(page, 'Products').getByRole('button', { name: 'New product' }).first().click()
  await choose(page, 'Choose the drug', 'Paracetamol 500 mg tablets')
  // Neither value was typed: choosing the reference drug fills in the class and the keywords.
  await expect(field(page, 'Therapeutic class')).toHaveValue('N02 : Analgesics')
  await expect(field(page, 'Product keywords')).toHaveValue('Paracetamol')
  await field(page, 'Name').first().fill('Ilgazol')
  await button(page, 'Save').click()
  // The product type is the one thing still missing, as the same Save goes through once Originator
  // is ticked.
  await expect(page.getByText('This field must be filled in')).toBeVisible()
  await page.getByLabel('Originator').check()
  await button(page, 'Save').click()

  await expect(page.getByRole('heading', { name: 'Ilgazol', level: 1 })).toBeVisible()
  const forms = section(page, /^Doses and forms/)
  await expect(forms).toContainText('500 mg')
  await expect(forms).toContainText('Oral')
  const drug = server.store.all('pharma/drug').find(({ name }) => name === 'Ilgazol')!
  // The substance comes from the drug's ATC code, which fromAtcCodes records, and the route shown
  // as Oral is stored under the id O.
  expect(drug).toMatchObject({
    companyRef: { _id: company._id, type: 'PHARMACOMPANY' },
    ingredients: [{ name: 'Paracetamol', fromAtcCodes: true, atcCode: 'N02BE01' }],
    drugForms: [{ amount: 500, unit: 'mg', routes: [{ _id: 'O' }] }],
  })
  expect(drug).not.toHaveProperty('beingEdited')

  // Saved at once, it has the substance of a new code too.
  server.control.addRule({ path: 'tulan/pharma/atc/describe', delay: 1500 })
  await button(page, 'Edit').click()
  await choose(page, 'ATC code', 'M01AE01')
  // The description of the new code takes 1500 ms, so Save is clicked before it is there. Unless
  // saving waits for it, the substance of M01AE01 is missing from the record.
  await button(page, 'Save').click()
  await expect(section(page, 'ATC code and active substance')).toContainText('(M01AE01)')
  // The first substance stays and the one of the new code joins it, which makes two.
  expect(server.store.get('pharma/drug', drug._id)!.ingredients).toHaveLength(2)
})

test('words of an ATC code are stored at once, and a drug without a code names its substances', async ({
  page,
  server,
}) => {
  await signIn(page, 'pharma')
  const { _id } = drugRef('fervanol')
  await page.goto('/main#/drug/')
  await page.getByRole('option', { name: 'Fervanol Tuvana' }).click()
  await button(page, 'Edit').click()
  await field(page, 'Keywords of the active substance').fill('paracetamol, APAP')
  await field(page, 'Keywords of the active substance').blur()
  // No Save is clicked here: leaving the field is enough. The store is polled because the page
  // gives no sign to wait for.
  await expect.poll(() => JSON.stringify(server.store.all('#atc'))).toContain('APAP')

  server.control.addRule({ path: 'tulan/pharma/atc', status: 500, times: 1 })
  const isSearched = page.getByLabel(/^Search for the ATC name/)
  // The first click meets the failing answer, so the box must return to checked. The second click
  // is stored as false and the box stays unchecked.
  await isSearched.click()
  await expect(isSearched).toBeChecked()
  await isSearched.click()
  await expect
    .poll(() => JSON.stringify(server.store.all('#atc')))
    .toContain('"includeNameInKeywordSearch":false')
  await expect(isSearched).not.toBeChecked()

  await page.getByLabel('Choose from the ATC list').uncheck()
  await expect(page.getByText('Nervous system')).toBeHidden()
  await button(page, 'Add a substance').click()
  await field(page, 'Active substance').last().fill('Kafein')
  await field(page, 'Placed on the market on').fill('')
  await button(page, 'Save').click()
  await expect(section(page, 'ATC code and active substance')).toContainText('Kafein')
  const stored = server.store.get('pharma/drug', _id)
  // The dots are read as a path into the record. A value that was cleared must be absent from the
  // stored drug, not kept as an empty text or null.
  expect(stored).not.toHaveProperty('atcCodeRef._id')
  expect(stored).not.toHaveProperty('drugForms[0].marketingDate')

  await button(page, 'Delete').click()
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click()
  await expect(page.getByRole('heading', { name: 'Products', level: 1 })).toBeVisible()
  await expect(page.getByRole('link', { name: 'Fervanol Forte' })).toBeVisible()
  // Exact matters: without it the name would also match Fervanol Forte, which has to survive the
  // deletion.
  await expect(page.getByRole('link', { name: 'Fervanol', exact: true })).toBeHidden()
})
