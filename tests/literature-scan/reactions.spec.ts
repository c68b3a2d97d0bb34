/*
 * Follows adverse reactions from entry to search, and the import of products from a sheet. The
 * first test records a reaction from a product's page, edits it while the stored record changes
 * underneath, and looks it up by its coded term and by date. The second hands over a workbook with
 * one faulty row and checks which products and forms come out of it. Both compare the page with
 * the demo server's store.
 */
import type { Page } from '@playwright/test'
import { drugRef } from '../../demo-server/areas/literature-scan/drugs.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'
import { chooseWorkbook } from '../workbooks.ts'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

test('a reaction to a product is coded, reported, and found by its term', async ({ page, server }) => {
  await signIn(page, 'pharma')
  await page.goto(`/main#/drug/${drugRef('lakrisol')._id}`)
  const reactions = page.getByRole('region', { name: 'Adverse reactions' })
  await reactions.getByRole('button', { name: 'New adverse reaction' }).first().click()
  const suspected = page.getByRole('group', { name: 'Suspected medicines' })
  // Opened from the product's page, the form already names that product as the suspected medicine.
  await expect(suspected.getByRole('textbox', { name: 'Name' })).toHaveValue('Lakrisol')

  await button(page, 'Save').click()
  await expect(page.getByText('This field must be filled in')).toBeVisible()
  const terms = page.getByRole('combobox', { name: 'Reactions (MedDRA)' })
  await terms.fill('blurred')
  await page.getByRole('option', { name: 'Blurred vision' }).click()
  await page.getByLabel('Serious', { exact: true }).check()
  await page.getByRole('textbox', { name: 'Reported on' }).fill('01/12/2020')
  // A serious reaction is due fifteen days after it was reported: 1 December plus 15 gives 16
  // December 2020.
  await expect(page.getByText('Overdue since 16/12/2020')).toBeVisible()
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'Lakrisol: Blurred vision', level: 1 })).toBeVisible()

  const stored = server.store
    .all('pharma/adverse-reaction')
    .find(({ name }) => name === 'Lakrisol: Blurred vision')!
  // The record's name is put together from the medicine and the reaction. It is late because
  // nothing was entered as passed on and the due day is long past.
  expect(stored).toMatchObject({
    state: 'INITIAL',
    companyRef: { type: 'PHARMACOMPANY' },
    reactions: [{ meddraItem: { name: 'Blurred vision' } }],
    dateCheck: { isLate: true },
  })
  expect(stored).not.toHaveProperty('beingEdited')

  // Whether it was late depends on what a colleague enters meanwhile.
  await button(page, 'Edit').click()
  await page.getByRole('textbox', { name: 'Passed on to the authority on' }).fill('20/12/2020')
  // Writes to the store directly while the form is open, standing for the colleague. The form was
  // loaded with a serious reaction, so sending all of it back would undo this change.
  server.store.put('pharma/adverse-reaction', {
    ...stored,
    adverseReactionEffect: { seriousness: 'NOT_SERIOUS' },
  })
  await button(page, 'Save').click()
  await expect(button(page, 'Edit')).toBeVisible()
  // For a serious reaction 20 December would be past the limit of 16 December. The result is not
  // late, so it has to be worked out from the colleague's seriousness together with the date
  // entered here.
  expect(server.store.get('pharma/adverse-reaction', stored._id)).toMatchObject({
    adverseReactionEffect: { seriousness: 'NOT_SERIOUS' },
    dateCheck: { isLate: false },
  })

  await page.getByRole('link', { name: 'Blurred vision', exact: true }).click()
  await expect(page.getByText(/^90000034: Blurred vision/)).toBeVisible()
  // The list for a term opens with a date filter in place; the reaction appears once this button
  // has been clicked.
  await page.getByRole('button', { name: /Date: .* and later/ }).click()
  await expect(page.getByRole('link', { name: 'Lakrisol: Blurred vision' })).toBeVisible()

  await page.getByRole('link', { name: 'Adverse reactions' }).first().click()
  // The general list must not keep the term that the previous one was narrowed to.
  await expect(page.getByText(/^90000034/)).toBeHidden()
  await page.getByRole('button', { name: 'Add filter' }).click()
  await button(page, 'Date').click()
  await page.getByText('Last 7 days').click()
  await expect(page.getByText(/^Date: .* - /)).toBeVisible()
  // The chosen range has a start and an end and takes the place of the open-ended filter; both at
  // once would be wrong.
  await expect(page.getByText(/^Date: .* and later/)).toBeHidden()
})

test('products are imported from a sheet, several forms of one together', async ({ page, server }) => {
  await signIn(page, 'pharma')
  await page.goto('/main#/drug-import')
  // The cells follow the order of the headings below, so a column added there needs its value at
  // the same place here.
  const row = (form: string, barcode: string, amount: number, company = 'Narvel Sağlık Ürünleri') => [
    'Zalor',
    form,
    'N02BE01',
    company,
    'Generic',
    barcode,
    amount,
    'mg',
    'Oral',
    'Yes',
  ]
  await chooseWorkbook(page, [
    [
      'Product name',
      'Name of the form',
      'Main ATC code',
      'Company',
      'Product type',
      'Barcode',
      'Dose of the form',
      'Unit of the dose',
      'Route 1',
      'Authorised in Türkiye?',
    ],
    row('Zalor 500 mg tablet', '8690000000017', 500),
    row('Zalor 1000 mg tablet', '8690000000024', 1000),
    row('Zalor 250 mg tablet', '8690000000031', 250, 'Nobody'),
  ])
  await button(page, 'Check the file').click()
  // One unknown company does not stop the check: the good rows are still listed, with the
  // substance's name found for the code N02BE01.
  await expect(page.getByText('You have no company named “Nobody”.')).toBeVisible()
  await expect(page.getByRole('row', { name: /Zalor N02BE01 \(Parasetamol\).*Generic.*500/ })).toBeVisible()
  server.control.addRule({
    path: 'tulan/pharma/drug/drug-import-complete',
    done: true,
    vanish: true,
    times: 1,
  })
  await button(page, 'Save').click()
  // As one row is faulty, saving asks once more. That row, the form of 250 mg, is then left out.
  await button(page, 'Save anyway').click()
  await expect(page).toHaveURL(/list\/drugs/)
  await page.getByPlaceholder('Search in this list').fill('Zalor')
  // Two good rows share a product name and make one product with two forms, so a single link is
  // expected.
  await expect(page.getByRole('link', { name: 'Zalor' })).toHaveCount(1)
  const drug = server.store.all('pharma/drug').find(({ name }) => name === 'Zalor')
  // The array of forms must match in length, which also proves that the form of 250 mg was not
  // stored. The barcode of a row becomes the id of its form's reference.
  expect(drug).toMatchObject({
    companyRef: { name: 'Narvel Sağlık Ürünleri', type: 'PHARMACOMPANY' },
    drugType: 'GENERIC',
    drugForms: [
      { drugRelationRef: { _id: '8690000000017' }, amount: 500, localLicensePresent: true },
      { amount: 1000, routes: [{ _id: 'O' }] },
    ],
  })
})
