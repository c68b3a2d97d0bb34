/*
 * Drives the risk register in a browser against the demo server and checks each outcome both on
 * the page and in what the server stored. A test usually prepares records through `server.store`,
 * signs in, works through the forms, then reads the store or a captured request. Rules added to
 * `server.control` delay or refuse chosen requests, which makes failed saves and late answers
 * repeatable. Waits for a request, response or download are set up before the click that causes
 * them, since an event that has already passed would be missed. The last tests come from a table
 * of scoring methods.
 */
import { readFile } from 'node:fs/promises'
import type { Locator, Page } from '@playwright/test'
import { sectorAssessmentId } from '../../demo-server/areas/risk/sectorAssessments.ts'
import type { Store, StoredRecord } from '../../demo-server/records/store.ts'
import { userRef } from '../../demo-server/seed/accounts.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import { plantId } from '../../demo-server/seed/tenants.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'
import { chooseWorkbook } from '../workbooks.ts'

// A single click, fill or check may wait up to 30 seconds for its element; the `expect` assertions
// keep their own timeout.
test.use({ actionTimeout: 30_000 })
type Scope = Page | Locator
const company = `/main#/company/${companyId('metal')}`
const templates = 'risk-assessment-print-template'
/**
 * Without `exact`, a name matches any part of a label, so "Convert" would also match "Convert into
 * risks" and the locator would be ambiguous.
 */
const button = (within: Scope, name: string) => within.getByRole('button', { name, exact: true })
const section = (within: Scope, name: string) => within.getByRole('region', { name, exact: true })
/**
 * The `!` only satisfies the compiler. With no match this returns undefined, which the conversion
 * test relies on to show that a risk was not created; with several matches the first one wins.
 */
const named = (store: Store, path: string, name: string) => store.all(path).find((one) => one.name === name)!
/**
 * `Object(...)` turns a missing reference into an empty object, so a risk without a company is
 * filtered out instead of throwing.
 */
const risksOfCompany = (store: Store) =>
  store.all('risk').filter(({ companyRef }) => Object(companyRef)._id === companyId('metal'))

/**
 * Chooses the same step on the first `scales` scales of a section. Steps count from 1 and radios
 * from 0, so step 4 checks the radio at index 3. On the two scales of a matrix that gives 4 × 4 =
 * 16.
 */
async function score(within: Locator, step: number, scales = 2): Promise<void> {
  for (let scale = 0; scale < scales; scale++)
    await within
      .locator('.score-scale')
      .nth(scale)
      .getByRole('radio')
      .nth(step - 1)
      .check()
}

/**
 * Types into a combobox, takes the first option that contains the name, and leaves the field so
 * that its list does not stay open over the next control.
 */
async function pick(page: Page, field: Locator, name: string): Promise<void> {
  await field.fill(name)
  await page.getByRole('option', { name }).first().click()
  await field.blur()
}

async function download(page: Page, trigger: Locator) {
  // The listener and the click start together; awaiting the click first could let the download
  // begin before anybody listens for it.
  const [file] = await Promise.all([page.waitForEvent('download'), trigger.click()])
  return { name: file.suggestedFilename(), bytes: await readFile(await file.path()) }
}

test('a risk gets its groups, a score, an action and the score after it', async ({ page, server }) => {
  const { store } = server
  // An action that a risk of this company already refers to is renamed and reopened, so that it
  // can be found by a name of its own and does not yet count as done.
  const action = store.get('preventive', Object(risksOfCompany(store)[0]!.riskResolverRefs)[0]._id)!
  store.put('preventive', { ...action, name: 'Fit a guard rail', state: 'Open' })
  await signIn(page, 'admin')
  await page.goto(`${company}/list/risks`)
  await button(page, 'New risk').click()
  await expect(page).toHaveURL(/risk\/new$/)
  await page.getByRole('textbox', { name: 'Hazard *', exact: true }).fill('Open roof edge')
  await page.getByRole('textbox', { name: 'Date found' }).fill('02/03/2020')
  await page.getByRole('radio', { name: 'Employee groups' }).check()
  // Saving with employee groups chosen as the kind but no group named only brings up a notice, so
  // the form is still open for the next step.
  await button(page, 'Save').click()
  await expect(page.locator('.record-notice')).toContainText('Chosen employee groups')
  await pick(page, page.getByRole('combobox', { name: 'Chosen employee groups' }), 'Yüksekte çalışanlar')

  const before = section(page, 'Score before additional actions')
  // The section for additional actions stays hidden until the risk has a score, hence the order:
  // method, score, action, score after the action.
  await expect(section(page, 'Additional actions')).toBeHidden()
  await before.getByRole('radio', { name: 'Matrix', exact: true }).check()
  await score(before, 4)
  await pick(page, section(page, 'Additional actions').getByRole('combobox').last(), 'Fit a guard rail')
  const after = section(page, 'Score after action')
  // The score after the action starts out equal to the one before it, and the hint goes once step
  // 2 is chosen on both scales: 2 × 2 = 4 against 16.
  await expect(after).toContainText('The score is the same')
  await score(after, 2)
  await expect(after).not.toContainText('The score is the same')
  await button(page, 'Save').click()

  await expect(page.getByRole('heading', { name: 'The risk has been created' })).toBeVisible()
  const group = named(store, 'custom-employee-group', 'Yüksekte çalışanlar')
  // `toMatchObject` ignores further properties of an object but compares arrays at full length, so
  // exactly one group and one score after an action must be stored.
  expect(named(store, 'risk', 'Open roof edge')).toMatchObject({
    riskAffected: { requirementStrategy: { dynamicGroupRefs: [{ _id: group._id }] } },
    riskScoring: { riskScore: 16 },
    riskScoringAfterActions: [{ relatedEntity: { _id: action._id }, riskScoring: { riskScore: 4 } }],
  })
  await expect(section(page, 'Current score')).toContainText('16')
  await expect(section(page, 'Diagram')).toContainText('Yüksekte çalışanlar')
  await expect(section(page, 'Diagram')).toContainText('Fit a guard rail')
  // Completing the action behind the page's back is what makes the score after it count: the
  // current score was 16 while the action was open and must no longer be so after the reload.
  store.put('preventive', { ...store.get('preventive', action._id)!, state: 'Completed' })
  await page.reload()
  await expect(page.locator('.record-header')).toContainText('Measures in place')
  await expect(section(page, 'Current score')).not.toContainText('16')

  // The print on the page of a group holds that group's risks alone.
  await page.goto(`/main#/custom-employee-group/${group._id}`)
  await button(page.getByRole('region', { name: /^Risk/ }).first(), 'Report').click()
  const asked = page.waitForRequest(/risk\/pdf-report/)
  await download(page, button(page.getByRole('dialog'), 'Download'))
  // The company has other risks too, so a list with this single id shows that the print was
  // narrowed to the group.
  expect((await asked).postDataJSON()).toMatchObject({
    entityId: group._id,
    entityQuery: { ids: [named(store, 'risk', 'Open roof edge')._id] },
  })
})

test('an action made from a risk becomes its additional action, unless that save fails', async ({
  page,
  server,
}) => {
  // Overwrites a seeded risk under its own id, with its actions and their scores emptied, so that
  // whatever is linked later comes from this test. Its own score stays, as the final check
  // compares against it.
  const risk = server.store.put<StoredRecord>('risk', {
    ...risksOfCompany(server.store)[0]!,
    state: 'IDENTIFIED',
    riskResolverRefs: [],
    riskScoringAfterActions: [],
  })
  // Creates a corrective action in the dialog opened from the risk. Saving it leads to a second
  // request that stores the risk with its new link, and the helper returns only after that one has
  // been answered, whether it succeeded or not.
  async function plan(name: string): Promise<void> {
    await page
      .locator('.related-records__new')
      .getByRole('button', { name: /Corrective/ })
      .click()
    const dialog = page.getByRole('dialog')
    await dialog.getByRole('textbox', { name: 'Corrective action *', exact: true }).fill(name)
    await pick(page, dialog.getByRole('combobox', { name: 'Person responsible' }), userRef('doctor').name!)
    const saved = page.waitForResponse(/tulan\/risk$/)
    await button(dialog, 'Save').click()
    await saved
    await expect(page.locator('.record-header')).toHaveCount(1)
  }
  await signIn(page, 'admin')
  await page.goto(`/main#/risk/${risk._id}`)
  // Refuses one PUT of the risk and is then used up: the first plan loses its link, the second one
  // gets through.
  server.control.addRule({ path: 'tulan/risk', method: 'PUT', status: 500, times: 1 })
  await plan('Lost on the way')
  await expect(page.locator('.record-header')).toContainText('Identified')
  await plan('Fence the pit')
  await expect(page.locator('.record-header')).toContainText('Measures defined')
  const { _id } = named(server.store, 'preventive', 'Fence the pit')
  // The array must hold the second action alone, so the one whose link was refused may not slip in
  // with the later save. The score of the new action starts as a copy of the risk's own score.
  expect(server.store.get('risk', risk._id)).toMatchObject({
    riskResolverRefs: [{ _id }],
    riskResolverScorings: { [_id]: risk.riskScoring },
  })

  await button(page, 'Edit').click()
  const before = section(page, 'Score before additional actions')
  await before.getByRole('radio', { name: 'Fine-Kinney' }).check()
  // This method has three scales where the matrix has two, so the count is passed explicitly; with
  // the default the last scale would stay unanswered.
  await score(before, 3, 3)
  await button(page, 'Save').click()
  await page.getByRole('dialog').getByRole('textbox').fill('Scored anew')
  // Saving must make the page read the risk again. The `$` ends the pattern at the id, so longer
  // addresses below it don't count.
  const readAgain = page.waitForRequest(new RegExp(`tulan/risk/${risk._id}$`))
  await button(page.getByRole('dialog'), 'Save').click()
  await readAgain
  await expect(section(page, 'Current score')).toContainText('Fine-Kinney')
})

test("a colleague's scores stay when somebody else saves the risk's name", async ({
  page,
  server: { store },
}) => {
  const risk = risksOfCompany(store).find((one) => Object(one.riskScoringAfterActions)[0])!
  const [after] = risk.riskScoringAfterActions as object[]
  // Builds both scores in the shape the store holds. The spreads keep the other fields of the
  // scoring and the link to the action, so only the numbers differ between two calls.
  const scores = (own: number, afterAction: number) => {
    const scored = (riskScore: number) => ({ ...Object(risk.riskScoring), riskScore })
    return {
      riskScoring: scored(own),
      riskScoringAfterActions: [{ ...after, riskScoring: scored(afterAction) }],
    }
  }
  store.put('risk', { ...risk, ...scores(12, 12) })
  await signIn(page, 'admin')
  await page.goto(`/main#/risk/${risk._id}`)
  await button(page, 'Edit').click()
  // Plays the colleague: the form was opened with a score of 12, and the store now holds 20. A
  // form that sent back everything it had loaded would reset it to 12.
  store.put('risk', { ...risk, ...scores(20, 12) })
  await page.getByRole('textbox', { name: 'Hazard *', exact: true }).fill('Open pit')
  await button(page, 'Save').click()
  await page.getByRole('dialog').getByRole('textbox').fill('Its name')
  await button(page.getByRole('dialog'), 'Save').click()
  // Nothing on the page is awaited after the last click, so the store is polled until the save has
  // arrived. The new name and the colleague's 20 must both be there.
  await expect.poll(() => store.get('risk', risk._id)).toMatchObject({ name: 'Open pit', ...scores(20, 12) })
})

test('mixed methods refuse the print and warn of the spreadsheet; one method prints signed', async ({
  page,
  server,
}) => {
  const [risk] = risksOfCompany(server.store)
  // One risk scored by another method than the rest is enough to mix the list. The spread makes a
  // new object, so `risk` keeps the original for putting back later.
  server.store.put('risk', { ...risk!, riskScoring: { _class: '.FineKinneyRiskScoring', riskScore: 90 } })
  await signIn(page, 'admin')
  await page.goto(`${company}/list/risks`)
  // A locator is looked up anew at each use, so this one serves every dialog the test opens, one
  // after another.
  const dialog = page.getByRole('dialog')
  await button(page, 'Report').click()
  await expect(dialog).toContainText("can't be printed together")
  await button(dialog, 'Cancel').click()
  await page.getByRole('button', { name: 'Export' }).first().click()
  await page.getByText('Detailed Excel', { exact: true }).click()
  expect((await download(page, button(dialog, 'Download'))).name).toMatch(/^Detailed Risk Report.*\.xlsx$/)

  // Puts the original risk back, which leaves one method in the list; the reload makes the page
  // read it.
  server.store.put('risk', risk!)
  await page.reload()
  await button(page, 'Report').click()
  await expect(dialog).toContainText('Standard report')
  await dialog.getByRole('checkbox').first().check()
  await dialog.getByText(userRef('doctor').name!).click()
  await button(dialog, 'Change').click()
  const asked = page.waitForRequest(/risk\/pdf-report/)
  const { bytes } = await download(
    page,
    button(dialog.getByRole('row', { name: 'Standard report' }), 'Download'),
  )
  // Latin-1 maps each byte to one character, so the PDF can be searched as text. The parentheses
  // are how PDF marks a literal string, and the number must equal the company's risks.
  expect(bytes.toString('latin1')).toContain(`(Risks: ${risksOfCompany(server.store).length})`)
  const { searchParams } = new URL((await asked).url())
  // The template travels as a 24-character id, and the signatures chosen in the dialog go along in
  // the address.
  expect(searchParams.get('printTemplateId')).toMatch(/^\w{24}$/)
  expect(searchParams.get('signatureFieldsInfo')).toContain(userRef('doctor').name)

  // The page of an employee has the spreadsheet of that employee's risks.
  const { _id } = server.store
    .all('employee')
    .find(({ companyRef }) => Object(companyRef)._id === companyId('metal'))!
  await page.goto(`/main#/employee/${_id}`)
  await page
    .getByRole('region', { name: /^Risks/ })
    .getByRole('button', { name: 'Export' })
    .click()
  // The employee's id is part of the address, which tells this spreadsheet from the one for the
  // whole company.
  const sheet = page.waitForRequest(new RegExp(`risk/${_id}/excel-report`))
  await download(page, page.getByText('Detailed Excel', { exact: true }))
  await sheet
})

test('an own print template is made, edited in place, made the default and deleted', async ({
  page,
  server,
}) => {
  await signIn(page, 'admin')
  await page.goto(`/main#/form/RSKDEG/${sectorAssessmentId('metal', 3)}`)
  // The chooser and the editor are both dialogs, so the chooser is told apart by its "Change" text
  // and the editor by its name.
  const chooser = page.getByRole('dialog').filter({ hasText: 'Change' })
  const row = (name: string) => chooser.getByRole('row', { name })
  async function listTemplates(): Promise<void> {
    await button(page, 'Report').click()
    await button(chooser, 'Change').click()
  }
  await listTemplates()
  // Given an array, `toHaveText` checks number and order as well: the standard report offers these
  // two buttons and neither "Edit" nor "Delete".
  await expect(row('Standard report').getByRole('button')).toHaveText(['Download', 'Duplicate'])
  await button(row('Pano özeti'), 'Duplicate').click()

  const editor = page.getByRole('dialog', { name: /print template/ })
  const columns = editor.getByRole('region', { name: /^Columns/ }).getByRole('listitem')
  await editor.getByRole('textbox', { name: 'Template name' }).fill('Wall chart')
  // Takes a column out, then adds two from the removed items, the last of them first. Each
  // `first()` and `last()` is resolved at its click, after the lists have changed.
  await button(columns.first(), 'Remove').click()
  await button(editor, 'Show removed items').click()
  const available = editor.getByRole('region', { name: /^Removed items/ }).getByRole('listitem')
  await button(available.last(), 'Add').click()
  await button(available.first(), 'Add').click()
  // Saving stays blocked until the last column has been given a width.
  await expect(button(editor, 'Save')).toBeDisabled()
  await columns.last().getByLabel('Width').fill('20')
  await button(columns.last(), 'Move up').click()
  await button(editor, 'Save').click()

  await button(row('Wall chart'), 'Make default').click()
  await expect(chooser.locator('.print-template-choice')).toContainText('Wall chart')
  const made = named(server.store, templates, 'Wall chart')
  // The stored order follows the columns of the editor and counts from 1: `riskScore` is 1 and
  // `dangers` is 4. The length of the array also rules out a leftover of the removed column.
  expect(made).toMatchObject({
    publicConfig: false,
    orderedRiskEvaluationFields: ['riskScore', 'precautions', 'risks', 'dangers'].map((field, index) => ({
      field,
      order: index + 1,
    })),
  })

  // Editing must overwrite the template: the number of records stays the same, and the new name is
  // found under the old id.
  const count = server.store.all(templates).length
  await button(row('Wall chart'), 'Edit').click()
  await editor.getByRole('textbox', { name: 'Template name' }).fill('Notice board')
  await button(editor, 'Save').click()
  await expect(editor).toBeHidden()
  expect(server.store.all(templates)).toHaveLength(count)
  expect(server.store.get(templates, made._id)!.name).toBe('Notice board')

  await listTemplates()
  // Listening on the context also catches a request made by another tab, which the page's own
  // events would not report.
  const asked = page.context().waitForEvent('request', (request) => request.url().includes('form/pdf'))
  await button(row('Notice board'), 'Download').click()
  const address = (await asked).url()
  expect(address).toContain(`printTemplateId=${made._id}`)
  // Asks for the same address once more to see its content type; `page.request` shares the cookies
  // of the browser, so it is still signed in.
  expect((await page.request.get(address)).headers()['content-type']).toBe('application/pdf')

  await listTemplates()
  await button(row('Notice board'), 'Delete').click()
  await button(page.getByRole('dialog').filter({ hasText: 'Delete the print template' }), 'Delete').click()
  await expect(row('Notice board')).toBeHidden()
  expect(server.store.get(templates, made._id)).toBeUndefined()
})

test('an assessment is converted without the risks that were moved out', async ({ page, server }) => {
  await signIn(page, 'admin')
  await page.goto(`/main#/form/RSKDEG/${sectorAssessmentId('metal', 3)}`)
  // Holds back the calculated next date for 700 ms, so the conversion is started while that answer
  // is still on its way.
  server.control.addRule({ path: 'tulan/form/next-mandatory-date/*', delay: 700 })
  await page.getByRole('textbox', { name: 'Revision date' }).fill('15/03/2041')
  await page.keyboard.press('Tab')
  await button(page, 'Convert into risks').click()
  await button(page.getByRole('dialog'), 'Update this revision').click()
  const dialog = page.getByRole('dialog', { name: 'Convert into risks' })
  await button(dialog, 'Convert').click()
  const { nextMandatoryDate } = server.store.get('form', sectorAssessmentId('metal', 3))!
  // The revision in March 2041 leads to a date in 2043. Finding it in the store shows that the
  // save did not go ahead without the late answer.
  expect(new Date(Number(nextMandatoryDate)).getUTCFullYear()).toBe(2043)
  const toAdd = section(dialog, 'Risks to add')
  const firstRow = (within: Locator) => within.locator('tbody tr').first()
  // The second cell of the row holds the name. It is read before the row moves, because
  // `firstRow(toAdd)` means another risk afterwards.
  const name = await firstRow(toAdd).getByRole('cell').nth(1).innerText()
  await firstRow(toAdd).getByRole('checkbox').check()
  await button(toAdd, 'Remove').click()
  await expect(firstRow(section(dialog, 'Risks left out'))).toContainText(name)
  await expect(toAdd.getByRole('columnheader', { name: 'Location' })).toBeHidden()

  const before = server.store.all('risk').length
  // Refuses the first attempt only. The dialog has to stay open with its choices, as the second
  // click on "Create" sends them again.
  server.control.addRule({ path: 'tulan/risk/import/convert', status: 500, times: 1 })
  const refused = page.waitForResponse(/import\/convert$/)
  await button(dialog, 'Create').click()
  // The body of the refused request tells how many risks the dialog wants to create, so the test
  // needs no number from the seed.
  const { risks, excludedRisks } = (await refused).request().postDataJSON()
  expect(excludedRisks[0].name).toBe(name)
  await button(dialog, 'Create').click()
  await expect(page.getByText(`Risks added to the register: ${risks.length}`)).toBeVisible()
  // The total grows by one set of risks, so the refused attempt may not have stored any of its
  // own.
  expect(server.store.all('risk')).toHaveLength(before + risks.length)
  expect(named(server.store, 'risk', name)).toBeUndefined()
  expect(named(server.store, 'risk', risks[0].name)).toMatchObject({
    currentRiskScoring: { riskScore: expect.any(Number) },
    stemmingEntityRefs: [{ _id: sectorAssessmentId('metal', 3) }],
  })
  await button(page, 'Show the risks').click()
  await expect(page).toHaveURL(/list\/risks$/)
})

test('risks are imported with an action, and the edited description is stored', async ({ page, server }) => {
  await signIn(page, 'admin')
  await page.goto(`${company}/risk-import`)
  await page.getByRole('radio', { name: 'Matrix', exact: true }).check()
  // The first row fills every column, with a score before and after its action. The second one
  // stops after the date, which leaves it without a score.
  await chooseWorkbook(page, [
    [
      'Name',
      'Date identified',
      'People affected',
      'Severity',
      'Likelihood',
      'Corrective action',
      'Severity after action',
      'Likelihood after action',
    ],
    ['Loose grating', '03.02.2020', 'Visitors', 4, 3, 'Bolt the grating', 4, 1],
    ['Dark stairs', '03.02.2020'],
  ])
  await button(page, 'Check the file').click()
  await expect(page.getByRole('row', { name: 'Dark stairs' }).getByRole('cell').last()).toHaveText('Missing')
  const row = page.getByRole('row', { name: 'Loose grating' })
  await expect(row).toContainText('Described people')
  await row.getByRole('button', { name: /^Description/ }).click()
  await row.getByRole('textbox').fill('At the gate')
  await button(page, 'Save').click()
  await page.getByRole('dialog').getByRole('button').last().click()
  await expect(page.getByRole('heading', { name: 'The risks have been imported' })).toBeVisible()
  // The scores are products of the imported cells: 4 × 3 = 12 before the action and 4 × 1 = 4
  // after it. The definition comes from the edit in the table, not from the workbook.
  expect(named(server.store, 'risk', 'Loose grating')).toMatchObject({
    definition: 'At the gate',
    riskAffected: { description: 'Visitors' },
    riskScoring: { riskScore: 12 },
    riskScoringAfterActions: [{ relatedEntity: { name: 'Bolt the grating' }, riskScoring: { riskScore: 4 } }],
  })
})

test('an assessment is imported whole, and the next import has its columns', async ({ page, server }) => {
  await signIn(page, 'admin')
  await page.goto(`${company}/risk-assessment-import`)
  await page.getByRole('textbox', { name: 'Name of the assessment' }).fill('Paint shop')
  const createdOn = page.getByRole('textbox', { name: 'Created on' })
  // The date offered by default is kept for the end of the test, where the next import must offer
  // it again instead of the one typed here.
  const today = await createdOn.inputValue()
  await createdOn.fill('15/03/2020')
  await page.getByRole('radio', { name: 'Matrix', exact: true }).check()
  // A limit of 2 is entered and switched off again. If it still applied, the later rows of the
  // workbook would not turn up in the check below.
  const limit = page.getByRole('switch', { name: /^Last row/ })
  await limit.check()
  await page.getByLabel('Last row', { exact: true }).fill('2')
  await limit.uncheck()
  // Empty section cells continue the row above, so "Static discharge" belongs to "Spraying". A new
  // section starts without a subsection. The likelihood of 9 lies outside the scale of 1 to 5 and
  // has to be corrected before the import.
  await chooseWorkbook(page, [
    ['Section', 'Subsection', 'Hazard', 'Severity', 'Likelihood', 'Corrective action'],
    ['Booth', 'Spraying', 'Solvent vapour', 4, 3, 'Renew the filters'],
    [null, null, 'Static discharge', 5, 9, null],
    ['Store', null, 'Leaking drums', 3, 2, null],
  ])
  await button(page, 'Check the file').click()
  await page.getByRole('row', { name: 'The scale goes from 1 to 5.' }).getByRole('textbox').fill('2')
  await page.keyboard.press('Enter')
  await button(page, 'Check again').click()
  await expect(page.getByRole('row', { name: 'Solvent vapour' })).toContainText('Renew the filters')
  await expect(page.getByRole('row', { name: 'Static discharge' })).toContainText('Spraying')
  await expect(page.getByRole('row', { name: 'Leaking drums' })).toContainText('Store')
  await button(page, 'Save').click()
  await page.getByText('Open the assessment').click()

  const form = named(server.store, 'form', 'Paint shop')
  await expect(page).toHaveURL(new RegExp(`form/RSKDEG/${form._id}`))
  await expect(page.getByText('Static discharge').first()).toBeVisible()
  // The action from the workbook must name the new assessment as the record it stems from.
  expect(Object(named(server.store, 'preventive', 'Renew the filters').stemmingEntityRefs)[0]._id).toBe(
    form._id,
  )

  await page.goto(`${company}/risk-assessment-import`)
  // The method is remembered from the last import, and a click on the method already chosen must
  // not clear it.
  const method = page.getByRole('radio', { name: 'Matrix', exact: true })
  await expect(method).toBeChecked()
  await page.getByText('Matrix', { exact: true }).click()
  await expect(method).toBeChecked()
  await expect(page.locator('.import-known')).not.toContainText('Frequency')
  await expect(createdOn).toHaveValue(today)
})

test('a risk is made in a dialog from a finding, and stems from it', async ({ page, server }) => {
  // Takes an open finding with the same owner as the company's risks.
  const finding = server.store
    .all('non-conformity')
    .find(({ state, ownerId }) => state === 'Open' && ownerId === risksOfCompany(server.store)[0]!.ownerId)!
  await signIn(page, 'admin')
  await page.goto(`/main#/non-conformity/${finding._id}`)
  await page.locator('.related-records__new').getByRole('button', { name: /^Risk/ }).click()
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('textbox', { name: 'Hazard *', exact: true }).fill('Missing guard')
  await dialog.getByRole('textbox', { name: 'Date found' }).fill('02/03/2020')
  await dialog.getByRole('radio', { name: 'Matrix', exact: true }).check()
  await button(dialog, 'Save').click()
  await expect(dialog).toBeHidden()
  await expect(page.locator('.related-records')).toContainText('Missing guard')
  // The method was chosen but no step of its scales, so the risk must be stored without a scoring
  // class.
  expect(named(server.store, 'risk', 'Missing guard')).not.toHaveProperty('riskScoring._class')
})

test('the gravest risks come first, and their score is in sight without scrolling', async ({ page }) => {
  await page.setViewportSize({ width: 1280, height: 900 })
  await signIn(page, 'admin')
  await page.goto('/main#/list/risks')
  const first = page.getByRole('table', { name: 'Risks' }).locator('tbody tr').first()
  await expect(first).toContainText('Çatı ışıklıklarından düşme')
  // Requires at least 99 percent of the cell inside the window of 1280 by 900; being present in
  // the table is not enough.
  await expect(first.getByRole('cell', { name: 'High', exact: true })).toBeInViewport({ ratio: 0.99 })
})

test('a reader is offered neither the conversion nor a copy of a print template', async ({
  page,
  server,
}) => {
  // The roles are replaced before the sign-in, so the client never sees the account with its
  // former rights.
  const reader = server.store.get('user', userRef('safety')._id)!
  server.store.put('user', { ...reader, managingRoles: ['LIMITED_USER'] })
  await signIn(page, 'safety')
  await page.goto(`/main#/form/RSKDEG/${sectorAssessmentId('metal', 3)}`)
  await button(page, 'Report').click()
  await button(page.getByRole('dialog'), 'Change').click()
  await expect(page.getByRole('row', { name: 'Standard report' }).getByRole('button')).toHaveText([
    'Download',
  ])
  // Comes last on purpose: a count of zero would also hold on a page that has not been drawn yet,
  // and the rows above prove that it has.
  await expect(page.getByText('Convert into risks')).toHaveCount(0)
})

/**
 * Each entry pairs the cells of one workbook row with the text the check shows and the score
 * stored in the end. In the first, 3 + 2 gives the 5 of "5C", and the small "c" is accepted as
 * "C". In the second, 4 × 3 gives 12, and the category is stored in capitals.
 */
const otherMethods = [
  {
    method: /^Kestra/i,
    cells: {
      Hazards: 'Wet scrap',
      Severity: 3,
      Extent: 2,
      'Likelihood total': 12,
      Likelihood: 'c',
      Training: 2,
    },
    shown: 'C',
    riskScoring: { _class: '.KestraRiskScoring', riskScore: '5C', training: 2 },
  },
  {
    method: /PEAR/,
    cells: { Hazard: 'Wet scrap', Severity: 4, Likelihood: 3, 'Consequence category': 'Environment' },
    shown: 'Environment',
    riskScoring: { riskScore: 12, consequenceTaxonomies: ['ENVIRONMENT'] },
  },
]
for (const { method, cells, shown, riskScoring } of otherMethods)
  test(`the score of a row imported under ${method} reaches the register`, async ({ page, server }) => {
    const plant = server.store.all('company').find(({ ownerId }) => ownerId === plantId)!
    await signIn(page, 'plant')
    await page.goto(`/main#/company/${plant._id}/risk-assessment-import`)
    await page.getByRole('radio', { name: method }).check()
    // Keys and values of an object come in the same order, so each heading stands above its own
    // cell.
    await chooseWorkbook(page, [
      ['Section', ...Object.keys(cells)],
      ['Melt shop', ...Object.values(cells)],
    ])
    await button(page, 'Check the file').click()
    const row = page.getByRole('row', { name: 'Wet scrap' })
    await expect(row.getByRole('cell', { name: shown, exact: true })).toBeVisible()
    await button(page, 'Save').click()
    await page.getByText('Open the assessment').click()
    await button(page, 'Convert into risks').click()
    await button(page.getByRole('dialog'), 'Convert').click()
    await button(page.getByRole('dialog'), 'Create').click()
    await expect(page.getByText('Risks added to the register: 1')).toBeVisible()
    // The score has passed through the import, the assessment and the conversion by now, so a loss
    // at any of these steps shows here.
    expect(named(server.store, 'risk', 'Wet scrap')).toMatchObject({ riskScoring })
  })
