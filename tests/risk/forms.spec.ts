/*
 * Drives the form, template and report pages in a browser against the demo server, then compares
 * what the page shows with what the server holds. Record ids are computed by the same helpers that
 * the demo server exports, so a test can open a seeded form without searching for it. Locators are
 * lazy and shared through small helpers, while the store and the log of requests are read straight
 * from the server object. Expectations on whole collections, such as no templates being left, need
 * a store that starts from the seed. Changes put into the store by hand come before the page that
 * reads them is opened.
 */
import type { Locator, Page } from '@playwright/test'
import { sectorAssessmentId } from '../../demo-server/areas/risk/sectorAssessments.ts'
import type { RunningServer } from '../../demo-server/server.ts'
import { userRef } from '../../demo-server/seed/accounts.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'
import { chooseWorkbook } from '../workbooks.ts'

// This limit covers actions such as click and fill; the retrying expectations keep their own
// timeout.
test.use({ actionTimeout: 30_000 })
const company = `/main#/company/${companyId('metal')}`
const revision = (number: number) => sectorAssessmentId('metal', number)
const pageOf = (id: string) => `/main#/form/RSKDEG/${id}`

/**
 * Exact matching keeps "Save" from also finding "Save As Template". Passing a locator narrows the
 * search, which is needed because the bar, an open row and a dialog can each have a Save.
 */
const button = (within: Page | Locator, name: string) => within.getByRole('button', { name, exact: true })
const bar = (page: Page) => page.locator('.form-actions')
/**
 * Without a name this matches whichever dialog is open, so an action through it fails if two are
 * open at once.
 */
const dialog = (page: Page, name?: string) => page.getByRole('dialog', { name })
const nameField = (page: Page) => page.getByRole('textbox', { name: 'Name *', exact: true })
const line = (page: Page, text: string) => page.locator('.form-row__line').filter({ hasText: text })
const openRow = (page: Page) => page.locator('.row-details')
/**
 * Archived forms are included and the name must match in full. The result stays a list, so a test
 * can also notice a duplicate.
 */
const named = ({ store }: RunningServer, name: string) => store.all('form').filter((one) => one.name === name)
/**
 * Bodies come back in the order of the log, so at(-1) is the latest one. The call is written as
 * method, space and path without a leading slash.
 */
const sent = (server: RunningServer, call: string) =>
  server.control!.requests.filter(({ method, path }) => `${method} ${path}` === call).map(({ body }) => body)

/**
 * Typing the text first brings up the options to click. The option name may match in part, but
 * must fit just one option. The list is not closed here, so callers press Escape where it stays
 * open.
 */
async function choose(page: Page, field: string, option: string): Promise<void> {
  await page.getByRole('combobox', { name: field, exact: true }).fill(option)
  await page.getByRole('option', { name: option }).click()
}

/**
 * Tab leaves the field, and that is what commits the name: afterwards the tests find it in the
 * store, or a question about a revision, without pressing Save.
 */
async function rename(page: Page, name: string): Promise<void> {
  await nameField(page).fill(name)
  await nameField(page).press('Tab')
}

test('an assessment is started, filled in, revised and printed', async ({ page, server }) => {
  await signIn(page, 'admin')
  await page.goto(`${company}/list/form`)
  await button(page, 'New risk assessment').click()
  await expect(nameField(page)).toHaveValue('Risk assessment-')
  await page.getByRole('radio', { name: 'Matrix', exact: true }).check()
  // With the name emptied, Save must send the focus back to the field. The check for twins further
  // down also proves that this attempt stored nothing under the later name.
  await nameField(page).fill('')
  await button(bar(page), 'Save').click()
  await expect(nameField(page)).toBeFocused()
  await nameField(page).fill('Press shop')
  // Tab commits the date, and the next due date follows from it: 15/03/2041 gives 15/03/2043, two
  // years on.
  await page.getByRole('textbox', { name: 'Revision date' }).fill('15/03/2041')
  await page.keyboard.press('Tab')
  await expect(page.getByRole('textbox', { name: 'Next assessment due' })).toHaveValue('15/03/2043')
  await choose(page, 'Related operations', 'Puntalama')
  await page.keyboard.press('Escape')

  await button(page, 'New row in Kaynak').click()
  await openRow(page).getByRole('textbox', { name: 'Hazard' }).fill('Hot slag')
  await openRow(page).getByRole('textbox', { name: 'Measures' }).fill('Hang welding curtains')
  await button(openRow(page), 'Save').click()
  // The number shows that the form is stored by now, although its own Save was last pressed while
  // the name was empty. Saving the row was enough.
  await expect(page.getByRole('textbox', { name: 'Document no.' })).toHaveValue(/^RIS-/)
  await line(page, 'Hot slag').click()
  await button(page, 'Plan an action').click()
  await button(dialog(page), 'Save').click()
  // Nothing was typed in the dialog, so the action has taken its name from the Measures text of
  // the row.
  await expect(button(openRow(page), 'Hang welding curtains')).toBeVisible()
  await button(openRow(page), 'Cancel').click()
  // Any second form of that name would land in twins, so an empty list proves that the row's Save
  // and the planned action worked on one form.
  const [first, ...twins] = named(server, 'Press shop')
  expect(twins).toEqual([])
  // Extra fields are allowed here, but the lists must have the same length: exactly one company
  // and one operation.
  expect(first).toMatchObject({
    subTemplateId: 'metal',
    companyRefs: [{ _id: companyId('metal') }],
    entityRef: { _id: companyId('metal') },
    properties: { method: 'MATRIX' },
    operationReferences: [{ operationRef: { name: 'Blok montajı' } }],
  })
  await expect(page).toHaveURL(`${company}/form/RSKDEG/${first!._id}`)

  await button(page, 'New revision').click()
  await button(dialog(page), 'Create').click()
  await expect(page).toHaveURL(/#\/form\/RSKDEG\/\w{24}\?isRevisionBeingCreated=true$/)
  await expect(line(page, 'Hot slag').getByRole('img')).toHaveAttribute('title', 'Hang welding curtains')
  await rename(page, 'Press shop 2')
  // The save runs after the field is left, so the store is polled. Once revision 2 is there, the
  // first one must already be archived.
  await expect
    .poll(() => named(server, 'Press shop 2'))
    .toMatchObject([{ revisionNumber: 2, originalEntityId: first!._id, archived: false }])
  expect(named(server, 'Press shop')).toMatchObject([{ _id: first!._id, archived: true }])

  await button(page, 'Report').click()
  // The wait starts before the click, since a response that arrives earlier would be missed. It is
  // awaited twice below, which gives the same response both times.
  const printed = page.context().waitForEvent('response', (answer) => answer.url().includes('/form/pdf/'))
  await button(dialog(page).locator('footer'), 'Download').click()
  expect((await printed).url()).toContain(named(server, 'Press shop 2')[0]!._id)
  expect((await printed).headers()['content-type']).toContain('pdf')
})

test('an assessment becomes a template, which can be deleted once nothing uses it', async ({
  page,
  server,
}) => {
  await signIn(page, 'admin')
  await page.goto(pageOf(revision(3)))
  await button(page, 'Save As Template').click()
  await expect(button(dialog(page), 'Create')).toBeDisabled()
  await page.getByRole('textbox', { name: 'Template name' }).fill('Our presses')
  await button(dialog(page), 'Create').click()
  await expect(button(page, 'Save As Template')).toBeHidden()

  await page.goto(`${company}/form/RSKDEG/new`)
  await page.getByRole('radio', { name: 'Custom' }).check()
  await choose(page, 'Template', 'Our presses')
  // The name of the template replaces the default start of the form name, with the same trailing
  // dash as in "Risk assessment-".
  await expect(nameField(page)).toHaveValue('Our presses-')
  await page.getByRole('radio', { name: 'Matrix', exact: true }).check()
  await expect(line(page, 'Pres gürültüsü')).toBeVisible()
  await button(bar(page), 'Save').click()
  // Delete appears once the form is stored. Reading the address before that could give the one for
  // a new form, which is useless for coming back.
  await expect(button(bar(page), 'Delete')).toBeVisible()
  const formAddress = page.url()

  await page.goto('/main#/template')
  const row = page.getByRole('row', { name: /Our presses/ })
  await expect(row.getByRole('link', { name: 'Our presses-' })).toBeVisible()
  await row.getByRole('button', { name: /^Delete/ }).click()
  // The template is still used by the form, so the dialog only informs and the template stays. The
  // form has to go first.
  await button(dialog(page, 'in use'), 'OK').click()
  await page.goto(formAddress)
  await button(bar(page), 'Delete').click()
  await dialog(page).getByRole('button').last().click()
  await expect(page).toHaveURL(/list\/forms$/)
  // Back passes over the page of what is gone.
  await page.goBack()
  // The row locator is looked up afresh on this page. With the form gone, the same button deletes
  // the template without a dialog to answer.
  await row.getByRole('button', { name: /^Delete/ }).click()
  await expect.poll(() => server.store.all('form-templates')).toEqual([])
  await expect(row).toBeHidden()
})

test('the first change of a stored form asks about a revision, and a failed save loses nothing', async ({
  page,
  server,
}) => {
  // Reads the store anew on each call, so later checks see the current record, while data below
  // keeps the rows from before the edits.
  const stored = () => server.store.get('form', revision(3))!
  const { data } = stored()
  // The extra source property is one the test never edits; it must still be there after the save.
  server.store.put('form', {
    ...stored(),
    properties: { method: 'MATRIX', source: 'import' },
  })
  const other = server.store.get('company', companyId('food'))!
  await signIn(page, 'admin')
  await page.goto(pageOf(revision(3)))
  await nameField(page).press('Tab')
  await choose(page, 'Company *', String(other.name))
  await page.keyboard.press('Escape')
  // Leaving the name unchanged and adding a company have not brought up the question; the rename
  // below does.
  await expect(dialog(page)).toBeHidden()

  // Only the first PUT fails. The second attempt, through Save, reaches the server.
  server.control.addRule({ path: 'tulan/form', method: 'PUT', status: 500, times: 1 })
  await rename(page, 'Both plants')
  // Escape dismisses the question without a new revision, so the changes stay with revision 3 and
  // its save runs into the failure.
  await button(dialog(page), 'Create a new revision').press('Escape')
  await expect(bar(page)).toContainText('Unsaved changes')
  const trail = page.getByRole('navigation', { name: 'You are here' })
  // Leaving with unsaved changes asks first, and Cancel must keep both the page and the typed
  // values for the next Save.
  await trail.getByRole('link', { name: 'Risk assessments' }).click()
  await button(dialog(page), 'Cancel').click()
  await button(bar(page), 'Save').click()
  await expect.poll(() => stored().name).toBe('Both plants')
  expect(stored()).toMatchObject({
    revisionNumber: 3,
    properties: { method: 'MATRIX', source: 'import' },
    companyRefs: [{ _id: companyId('metal') }, { _id: other._id }],
  })
  expect(stored().data).toEqual(data)
  await expect(bar(page)).not.toContainText('Unsaved changes')

  await page.reload()
  // After a reload the first change asks again. This time the typed name goes to revision 4, while
  // revision 3 keeps "Both plants" and is archived.
  await rename(page, 'Fourth')
  await button(dialog(page), 'Create a new revision').click()
  await expect(page).toHaveURL(/isRevisionBeingCreated=true$/)
  expect(named(server, 'Fourth')).toMatchObject([{ revisionNumber: 4 }])
  expect(stored()).toMatchObject({ name: 'Both plants', archived: true })
})

test('an earlier revision leads to the latest; with that deleted it can be restored', async ({
  page,
  server,
}) => {
  await signIn(page, 'admin')
  await page.goto(pageOf(revision(2)))
  await button(dialog(page), 'Stay on this one').click()
  await expect(page.getByText('This revision is archived.')).toBeVisible()
  // A list of one text demands exactly one button, so an archived revision offers neither Delete
  // nor New revision.
  await expect(bar(page).getByRole('button')).toHaveText(['Save'])
  await nameField(page).fill('Typed in the second')
  await button(page.locator('.filled-form'), 'Open the latest revision').click()
  // The text typed in revision 2 is carried over and saved in revision 3, as the name field shows
  // below.
  await button(dialog(page), 'Save in revision 3').click()

  await button(page, 'Show all revisions').click()
  await expect(page.getByRole('heading', { name: 'Revisions (3)' })).toBeVisible()
  await expect(nameField(page)).toHaveValue('Typed in the second')
  await expect(button(page, 'New risk assessment')).toBeHidden()
  // Documents are asked for under the id of the first revision, although the third is open, so all
  // revisions share them.
  expect(sent(server, 'POST tulan/resource/managed-resource/query').at(-1)).toMatchObject({
    entityRef: { _id: revision(1), type: 'FILLED_FORM' },
  })
  await button(bar(page), 'Delete').click()
  await dialog(page).getByRole('button').last().click()
  await expect(page).toHaveURL(/list\/forms$/)

  await page.goto(pageOf(revision(2)))
  // Revision 3 is deleted, which makes this the latest one left. It can be restored, but shows no
  // name field until then.
  const restore = button(page, 'Take out of the archive')
  await expect(restore).toBeVisible()
  await expect(nameField(page)).toBeHidden()
  await restore.click()
  await expect(button(bar(page), 'New revision')).toBeVisible()
  expect(server.store.get('form', revision(2))!.archived).toBe(false)
})

test('a form that has a later revision is not deleted', async ({ page, server }) => {
  // An archived revision has no Delete button, so the flag is cleared by hand while revision 3
  // still exists.
  server.store.put('form', { ...server.store.get('form', revision(2))!, archived: false })
  await signIn(page, 'admin')
  await page.goto(pageOf(revision(2)))
  await button(page, 'Show all revisions').click()
  await page.getByRole('heading', { name: 'Revisions (3)' }).waitFor()
  await button(bar(page), 'Delete').click()
  await expect(page.getByText('Only the latest revision can be deleted.')).toBeVisible()
  expect(server.store.get('form', revision(2))).toBeDefined()
})

test("a task's step saves one form, however often the user comes back to it", async ({ page, server }) => {
  // Object() turns a missing assignee list into an empty object, so such a task is passed over
  // instead of throwing. The assignee must be the user who signs in below.
  const open = server.store
    .all('simple-task')
    .find((one) => one.state === 'Open' && Object(one.assigneeRefs)[0]?._id === userRef('safety')._id)!
  const task = server.store.put('simple-task', { ...open, taskFormKey: 'RSKDEG' })
  const next = button(page, 'Complete step and continue')
  await signIn(page, 'safety')
  await page.goto(`/main#/task/${task._id}/wiz/form`)
  await nameField(page).fill('From the task')
  await page.getByRole('radio', { name: 'Matrix', exact: true }).check()
  await button(bar(page), 'Save').click()
  // Left before the step is completed.
  await expect.poll(() => server.store.get('simple-task', task._id)!.formContent).toBeTruthy()
  await page.reload()
  await expect(nameField(page)).toHaveValue('From the task')
  await next.click()
  await expect(page).toHaveURL(/wiz\/resource/)
  await page.goto(`/main#/task/${task._id}/wiz/form`)
  // Going to an address that differs only after the hash does not load the page again. The reload
  // does, so the name must come from the server.
  await page.reload()
  await expect(nameField(page)).toHaveValue('From the task')
  // Waiting for each address keeps the next click from landing on the step before. The first click
  // completes the form step a second time, which must not add a form.
  for (const step of [/wiz\/resource/, /wiz\/preventive/, /wiz\/complete/]) {
    await next.click()
    await expect(page).toHaveURL(step)
  }
  const forms = named(server, 'From the task')
  expect(forms).toMatchObject([
    { taskRef: { _id: task._id }, companyRefs: [{ _id: Object(open.companyRef)._id }] },
  ])
  // Each request carries a list of variables; flat() joins them, so it does not matter which
  // request brought the form id.
  await expect
    .poll(() => sent(server, `PUT tulan/simple-task/${task._id}/update-variables`).flat())
    .toContainEqual({ name: 'formId', value: forms[0]!._id, scope: 'TASK' })
})

test('a workbook of questions becomes a template, which is filled in', async ({ page, server }) => {
  const upload = button(page, 'Upload the checklist')
  const letter = page.getByRole('group', { name: 'Question' }).getByRole('textbox')
  // The first sheet row holds titles, so data starts in row 2. The question is in column c, and
  // column b belongs to no chosen field.
  const rows = [
    ['Heading', '', 'Question'],
    ['Fire', 'Not read', 'Are the exits free?'],
  ]
  await signIn(page, 'admin')
  await page.goto('/main#/template')
  await page.getByRole('link', { name: 'Upload a template' }).click()
  await nameField(page).fill('Weekly round')
  await expect(upload).toBeDisabled()
  await page.getByRole('radio', { name: 'Yes / No' }).check()
  await page.getByRole('textbox', { name: 'First row with data' }).fill('2')
  // Column a is already taken by another field, so the upload is refused until the letter becomes
  // c.
  await letter.fill('a')
  await upload.click()
  await expect(page.getByText('The same column is chosen for several fields.')).toBeVisible()
  await letter.fill('c')

  // The added row is row 3 of the sheet and ends before column c, hence the message about an empty
  // question.
  await chooseWorkbook(page, [...rows, ['Fire']])
  await expect(page.getByRole('row', { name: /3.*The question can't be empty/ })).toBeVisible()
  // Answers one import in place of the server, with an error the page has no words for. The next
  // upload goes through.
  await page.route(
    '**/form-templates/import',
    (route) => route.fulfill({ json: { errors: [{ _class: '.X' }] } }),
    { times: 1 },
  )
  await chooseWorkbook(page, rows)
  await expect(page.getByText('the server does not say why')).toBeVisible()
  await chooseWorkbook(page, rows)
  await expect(page.getByRole('heading', { name: 'The template has been created' })).toBeVisible()
  expect(server.store.all('form-templates')).toMatchObject([
    {
      name: 'Weekly round',
      elements: [{ name: 'Fire', children: [{ name: 'Are the exits free?', valueType: 'BOOLEAN' }] }],
    },
  ])

  await page.getByRole('link', { name: 'Fill it in now' }).click()
  await choose(page, 'Company', 'Mavikum')
  await line(page, 'Are the exits free?').click()
  await openRow(page).getByRole('radio', { name: 'Yes' }).check()
  await button(openRow(page), 'Save').click()
  await expect.poll(() => JSON.stringify(named(server, 'Weekly round-')[0]?.data)).toContain('"value":true')
})

test('of the documents of no company, only templates are listed and added', async ({ page, server }) => {
  const documents = 'resource/managed-resource'
  const { ownerId } = server.store.get('company', companyId('metal'))!
  const resourceCategoryRef = { _id: 'RC10' }
  // This document has the company's owner but names no company and is no template, so it must stay
  // out of the list.
  server.store.put(documents, { _id: 'd'.repeat(24), name: 'Lease', ownerId, resourceCategoryRef })
  await signIn(page, 'admin')
  await page.goto('/main#/templateNewDocument')
  await chooseWorkbook(page, [['Visitor log']])
  await button(dialog(page), 'Upload').click()
  const section = page.getByRole('region', { name: 'Document templates' })
  // One pattern in the list means exactly one row: the uploaded workbook, without the lease.
  await expect(section.locator('tbody tr')).toHaveText([/calisanlar/])
})

test('the consolidated report is narrowed by its charts, and tells the companies of a row', async ({
  page,
  server,
}) => {
  const shipyard = String(server.store.get('company', companyId('shipyard'))!.name)
  const row = page.getByRole('row', { name: /Pres gürültüsü/ })
  const shipyardBar = page
    .getByRole('figure', { name: 'Companies' })
    .getByRole('row', { name: shipyard })
    .getByRole('button')
  // Adds the three cells before the last one: counts of 1, 2 and 0 would give 3. While the row is
  // missing the sum is 0, so polling goes on.
  const companiesCounted = async () =>
    (await row.getByRole('cell').allInnerTexts()).slice(-4, -1).reduce((sum, count) => sum + Number(count), 0)
  await signIn(page, 'admin')
  await page.goto('/main#/form-consolidates')
  await page
    .getByRole('row', { name: /Metalworking\s+3/ })
    .getByRole('button')
    .click()
  await expect.poll(companiesCounted).toBe(3)

  server.control.addRule({ path: 'tulan/form/report', status: 500, times: 1 })
  const refused = page.waitForResponse((answer) => answer.status() === 500)
  await shipyardBar.press('Enter')
  await refused
  // A refused request must leave the earlier figures standing. The filter is not kept either: the
  // next press applies it rather than lifting it.
  expect(await companiesCounted()).toBe(3)
  await shipyardBar.press('Enter')
  await expect.poll(companiesCounted).toBe(1)
  expect(sent(server, 'POST tulan/form/report').at(-1)).toEqual({
    includedTemplateIds: ['RSKDEG'],
    includedTemplateSubIds: ['metal'],
    companyIds: [companyId('shipyard')],
  })

  await row.getByRole('button').click()
  await expect(page.getByRole('heading', { name: 'Pres ve kesim - Pres gürültüsü' })).toBeFocused()
  await expect(page.locator('.consolidated-report__companies').getByRole('link')).toContainText([shipyard])
  // Lifting the company filter brings all three companies back without leaving the row. The risk
  // chart then narrows them to one, and that filter still holds in the list.
  await page.getByRole('button', { name: /^Remove the filter/ }).click()
  const companies = page.locator('.consolidated-report__companies').getByRole('link')
  await expect(companies).toHaveCount(3)
  await page
    .getByRole('figure', { name: 'Risk value' })
    .getByRole('row')
    .last()
    .getByRole('button')
    .press('Enter')
  await expect(companies).toHaveCount(1)
  await button(page, 'Back to the list').click()
  await expect.poll(companiesCounted).toBe(1)
})
