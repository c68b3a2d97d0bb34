/*
 * Browser tests that work through risk assessments on the page and check the outcome twice, in
 * what the page shows and in the demo server's store, which the tests read and write directly. A
 * test usually prepares the store first, then signs in, opens the form by its address and acts
 * through the small locator helpers below. Rules added to `server.control` delay or fail chosen
 * requests, so they are set just before the step they should hit. Since saving runs on while the
 * page is used, stored results are mostly polled for, and read at once only where the page has
 * already shown that the save is over.
 */
import type { Locator, Page } from '@playwright/test'
import { largeAssessmentId } from '../../demo-server/areas/risk/assessmentSamples.ts'
import type { Store } from '../../demo-server/records/store.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

// Applies to actions such as click, fill and press. The waiting time of `expect` is a separate
// setting and is not changed by this.
test.use({ actionTimeout: 30_000 })
const large = `/main#/form/RSKDEG/${largeAssessmentId}`
/**
 * With this parameter changes are stored under the same id, so a test can go on reading
 * `largeAssessmentId`. Opened by `large` alone, saving first brings up the question about a new
 * revision, and the result lands in another record.
 */
const inPlace = `${large}?isRevisionBeingCreated=true`

/**
 * Names otherwise match in part and without regard to case: 'New row' would also find 'New row in
 * Ovens'.
 */
const button = (within: Page | Locator, name: string) => within.getByRole('button', { name, exact: true })
const lines = (page: Page) => page.locator('.form-row__line')
const line = (page: Page, text: string) => lines(page).filter({ hasText: text })
/**
 * Relies on at most one row being open. Playwright refuses to act on a locator that matches two
 * elements, so a second open row would fail the test at its next click or fill.
 */
const openRow = (page: Page) => page.locator('.row-details')
const field = (page: Page, name: string) => openRow(page).getByRole('textbox', { name })
/**
 * The group is searched first and the scale inside it, so a scale of the same name under another
 * score is not picked up.
 */
const scale = (page: Page, name: string, score = 'Current risk') =>
  page.getByRole('group', { name: score }).getByRole('radiogroup', { name })
/**
 * The value has to match exactly, as '2' would otherwise also fit a choice labelled '2 Major'.
 */
const choose = (page: Page, name: string, value: string, score?: string) =>
  scale(page, name, score).getByRole('radio', { name: value, exact: true }).check()

/**
 * `code` and `completed` are stored plainly; the other fields wrap their content in `value` and
 * may be absent. The content stays `unknown` because it differs by field: a score can be the
 * number 126 or the text '4C', and the people affected are a list.
 */
type Row = { code: string; completed: boolean } & Record<string, { value: unknown } | undefined>
/**
 * Collects rows at whatever depth of sections they lie. An object with a `completed` key is a row
 * and is not searched further; other objects and arrays are descended into, in their own order. In
 * { risks: { shop: { name: 'Shop', data: [a, b] } } } the text 'Shop' yields nothing and the array
 * yields a and b. The text '__DISABLED', which stands where a section was removed, likewise yields
 * no rows, and so does undefined.
 */
const rowsIn = (stored: unknown): Row[] =>
  typeof stored !== 'object'
    ? []
    : 'completed' in stored!
      ? [stored as Row]
      : Object.values(stored!).flatMap(rowsIn)
/**
 * Goes to the store anew at each call, which is what lets `expect.poll` see a save arrive.
 */
const largeRows = (store: Store) => rowsIn(store.get('form', largeAssessmentId)!.data)
/**
 * A new revision is a form of its own with a later creation date, so after one is made this
 * returns the revision and no longer the form it came from. `toSorted` leaves the array it is
 * given as it was.
 */
const newestForm = (store: Store) =>
  store.all('form').toSorted((a, b) => Number(b.creationDate) - Number(a.creationDate))[0]!

/** Leaves the large assessment its rows that have an action, and every twentieth. */
function shorten(store: Store): Row[] {
  // Place 0 is kept whatever it holds, so the first row is there for the tests that use it. Of 500
  // rows the second condition alone keeps 25: places 0, 20, 40 and so on up to 480.
  const data = largeRows(store).filter((row, place) => row.preventive || place % 20 === 0)
  // Puts the rows into a single section, whatever sections they came from; its name is the one in
  // 'New row in Shop' and 'More for Shop'. This has to happen before the page opens the form.
  store.put('form', {
    ...store.get('form', largeAssessmentId)!,
    data: { risks: { shop: { name: 'Shop', data } } },
  })
  // The order is that of the stored rows, so a position found in this array also serves for
  // `largeRows` and for the lines on the page.
  return data
}

async function nameSection(page: Page, name: string): Promise<void> {
  // The keyboard types into whatever has the focus, so the field must have it before the first key
  // or the name would go elsewhere.
  await expect(page.getByRole('textbox', { name: 'Section name' })).toBeFocused()
  await page.keyboard.type(name)
  await page.keyboard.press('Enter')
}

async function saveRow(page: Page): Promise<void> {
  await button(openRow(page), 'Save').click()
  // Several callers read the store right after this without polling. They depend on the row
  // closing only once its save has gone through.
  await expect(openRow(page)).toBeHidden()
}

test('a new assessment gets its template, method, depth and fields, and rows that are scored and removed', async ({
  page,
  server,
}) => {
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${companyId('metal')}/form/RSKDEG/new`)
  await expect(page.getByText("Chosen by the company's NACE code")).toBeVisible()
  await expect(lines(page)).toHaveCount(0)
  // The template follows the company.
  await page.locator('.v-chip', { hasText: 'Yıldırak Metal' }).getByRole('button').click()
  await page.getByRole('combobox', { name: 'Company' }).fill('Derbent')
  await page.getByRole('option', { name: 'Derbent Makarna' }).click()
  await page.keyboard.press('Escape')
  await expect(page.getByRole('combobox', { name: 'Template', exact: true })).toHaveValue('Food production')
  // No rows are listed before a method is chosen, as the count of 0 above shows; the rows of the
  // food template come into view after this step.
  await page.getByRole('radio', { name: 'Matrix', exact: true }).check()
  await expect(line(page, 'Un tozunun birikmesi')).toBeVisible()

  const template = page.getByRole('combobox', { name: 'Template', exact: true })
  await template.fill('Blank')
  await page.getByRole('option', { name: 'Blank assessment' }).click()
  const depth = page.getByRole('textbox', { name: 'Levels of sections' })
  await depth.fill('3')
  await expect(page.getByText('A form has 0, 1 or 2 levels')).toBeVisible()
  await depth.fill('2')
  await page.getByRole('switch', { name: 'Row fields' }).check()
  for (const name of ['Hazard', 'Routine production', 'Likelihood']) {
    await page.getByRole('textbox', { name: 'Search: All fields' }).fill(name)
    await page.getByRole('listbox', { name: 'All fields' }).getByText(name, { exact: true }).click()
  }
  // Three fields were picked and four are expected: Severity appears without having been clicked.
  // Given an array, `toHaveText` also checks the number of entries and their order.
  await expect(page.getByRole('listbox', { name: 'Chosen fields' }).getByRole('option')).toHaveText([
    'Hazard',
    'Routine production',
    'Likelihood',
    'Severity',
  ])

  await button(page, 'New section').click()
  await nameSection(page, 'Bakery')
  await button(page, 'More for Bakery').click()
  await page.getByText('New subsection').click()
  await nameSection(page, 'Ovens')
  await button(page, 'New row in Ovens').click()
  // Leaving the empty field shows its message, which moves the scale below it.
  await field(page, 'Hazard').blur()
  await choose(page, 'Likelihood', '4')
  await choose(page, 'Severity', '3')
  // Choosing another template while there is a row asks first. Cancelling has to put the old
  // template's name back and leave the open row with its scores: severity 3 times likelihood 4 is
  // 12.
  await template.fill('Food')
  await page.getByRole('option', { name: 'Food production' }).click()
  await button(page.getByRole('dialog', { name: 'Change the template?' }), 'Cancel').click()
  await expect(template).toHaveValue('Blank assessment')
  await expect(openRow(page)).toContainText('3 / 4 : 12 (Medium)')
  // The hazard is still empty, so the row must stay open with the field marked, and Cancel must
  // remain usable.
  await button(openRow(page), 'Save').click()
  await expect(field(page, 'Hazard')).toHaveAttribute('aria-invalid', 'true')
  await expect(button(openRow(page), 'Cancel')).toBeEnabled()
  await field(page, 'Hazard').fill('Hot trays')
  await openRow(page).getByRole('radio', { name: 'No' }).check()
  await saveRow(page)
  await expect(line(page, 'Hot trays')).toBeFocused()

  await page.keyboard.press('Alt+n')
  await field(page, 'Hazard').fill('Gas leak')
  await page.keyboard.press('Control+Enter')
  await expect(line(page, 'Gas leak')).toBeFocused()
  // This third row is counted although nothing has been stored for it. As nothing is typed in it,
  // Escape drops it without a question.
  await page.keyboard.press('Alt+n')
  await expect(lines(page)).toHaveCount(3)
  await field(page, 'Hazard').press('Escape')
  await line(page, 'Gas leak').press('Delete')
  await button(page.getByRole('dialog'), 'Delete').click()
  // Removing a row leaves a marker in the stored data. The removal is saved in the background,
  // hence the poll.
  await expect.poll(() => JSON.stringify(newestForm(server.store).data)).toContain('__DISABLED')

  // The page was opened under the metal company, but the record must belong to the company picked
  // in the form.
  expect(newestForm(server.store)).toMatchObject({ entityRef: { _id: companyId('food') } })
  // The company's page around it is that of another one.
  await button(page.locator('.form-actions'), 'Save').click()
  await expect(page).toHaveURL(/main#\/form\/RSKDEG\/\w{24}\?/)
  await page.goto(`/main#/form/RSKDEG/${newestForm(server.store)._id}`)
  await expect(page.getByText('Form template: Blank assessment')).toBeVisible()
  await expect(lines(page)).toHaveText([/Hot trays\s*12\s*Medium/])
  await lines(page).click()
  await expect(openRow(page).getByRole('radio', { name: 'No' })).toBeChecked()
  // Of the four chosen fields Hazard alone is a text box; the others are answered by radio
  // buttons. One text box therefore shows that the assessment came back with its own choice of
  // fields.
  await expect(openRow(page).getByRole('textbox')).toHaveCount(1)

  await page.getByRole('switch', { name: 'Row fields' }).check()
  await page.getByRole('listbox', { name: 'All fields' }).getByRole('option').first().click()
  await expect(page.locator('.form-actions')).toContainText('Unsaved changes')
})

test('500 rows are searched and worked through by keyboard; a failed save loses nothing', async ({
  page,
  server,
}) => {
  // Taken before the page changes anything, as the measure for the comparison at the end of the
  // test.
  const before = largeRows(server.store)
  await signIn(page, 'admin')
  await page.goto(inPlace)
  await expect(lines(page)).toHaveCount(500)
  await page
    .getByRole('navigation', { name: 'Sections' })
    .getByRole('button', { name: 'Perçin presi' })
    .click()
  await expect(line(page, 'Perçin presi: hareketli')).toBeInViewport()

  await page.getByRole('button', { name: /^Intolerable risk/ }).click()
  await expect(lines(page)).toHaveCount(
    before.filter(({ riskScore }) => Number(riskScore!.value) >= 400).length,
  )
  // Pressing the same button again lifts the filter, so the search that follows runs over the 500
  // rows.
  await page.getByRole('button', { name: /^Intolerable risk/ }).click()
  await page.getByRole('searchbox', { name: 'Search 500 rows' }).fill('cnc YANGIN')
  await expect(lines(page)).toHaveText([/pano kapağının/, /yağlı bez/])

  await lines(page).first().press('Enter')
  await expect(field(page, 'Hazard')).toBeFocused()
  await field(page, 'Measures').fill('')
  // A digit pressed on the checked radio moves the choice to that value, without a click.
  // Fine-Kinney multiplies the three factors: 6 × 3 × 7 = 126.
  for (const [name, digit] of Object.entries({ Likelihood: '6', Frequency: '3', Severity: '7' }))
    await scale(page, name).getByRole('radio', { checked: true }).press(digit)
  await expect(lines(page).first()).toContainText(/126\s*Substantial risk/)

  // Fails one save and lets the next one through, so the page's Save further down can store what
  // this one could not.
  server.control.addRule({ path: 'tulan/form', method: 'PUT', status: 500, times: 1 })
  // The wait starts before the key is pressed; started afterwards, it could miss a quick answer.
  const failure = page.waitForResponse((answer) => answer.status() === 500)
  // Saves the row and opens the next one. When the save fails, the next row must still be open and
  // the changed row must keep its 126 on the page until it is sent again.
  await page.keyboard.press('Alt+ArrowDown')
  await failure
  await expect(page.locator('.form-actions')).toContainText('Unsaved changes')
  await expect(lines(page).first()).toContainText('126')
  await expect(field(page, 'Hazard')).toHaveValue(/yağlı bez/)
  await field(page, 'Hazard').fill('Not meant')
  await page.keyboard.press('Escape')
  await button(page.getByRole('dialog'), 'Keep editing').click()
  await expect(field(page, 'Hazard')).toHaveValue('Not meant')
  await expect(page.getByRole('dialog')).toBeHidden()
  await field(page, 'Hazard').press('Escape')
  await button(page.getByRole('dialog'), 'Discard').click()
  await expect(line(page, 'yağlı bez')).toBeFocused()
  await button(page.locator('.form-actions'), 'Save').click()
  // The first line found by the search is the fifth row of the whole assessment, so its place in
  // the store is 4 and not 0.
  await expect
    .poll(() => largeRows(server.store)[4])
    .toMatchObject({ code: before[4]!.code, riskScore: { value: 126 } })
  await expect(page.locator('.form-actions')).not.toContainText('Unsaved changes')

  const after = largeRows(server.store)
  // The measures were emptied, and an emptied field is left out of the stored row instead of being
  // kept as an empty text.
  expect(after[4]!.precautions).toBeUndefined()
  // With the fifth row taken out on both sides the rest must be equal, which also proves that the
  // discarded 'Not meant' was not stored.
  expect(after.toSpliced(4, 1)).toEqual(before.toSpliced(4, 1))
})

test('a new row takes what is typed while the one before it, and its photo, are on their way', async ({
  page,
  server,
}) => {
  shorten(server.store)
  await signIn(page, 'admin')
  await page.goto(inPlace)
  await button(page, 'New row in Shop').click()
  await field(page, 'Hazard').fill('Wind')
  // The upload takes the longest, so the row with the photo is still being saved while the next
  // one is opened and typed in.
  server.control.addRule({ path: 'tulan/resource/binary-resource', delay: 1500 })
  server.control.addRule({ path: 'tulan/form/*', delay: 500 })
  server.control.addRule({ path: 'tulan/form', method: 'PUT', delay: 500 })
  await openRow(page).locator('input[type=file]').setInputFiles('public/asset/images/site/avatar_male_l.png')
  await button(openRow(page), 'Save').click()
  await button(page, 'New row in Shop').click()
  // Typed on the keyboard and not filled in, so the text arrives only if the new row takes the
  // focus by itself.
  await page.keyboard.type('Night')
  // A new row goes to the top of its section, which puts the later 'Night' before 'Wind'.
  await expect(lines(page).nth(0)).toContainText('Night')
  await expect(lines(page).nth(1)).toContainText('Wind')
  await page.keyboard.press('Control+Enter')
  await expect(line(page, 'Night')).toBeFocused()
  // The photo has to reach the row it was chosen in, not the one that is open when the upload
  // ends.
  await expect
    .poll(() => largeRows(server.store).slice(0, 2))
    .toMatchObject([
      { dangers: { value: 'Night' } },
      { dangers: { value: 'Wind' }, photo: expect.anything() },
    ])
})

test('an action is made from a row, completed back onto it, and leads to it', async ({ page, server }) => {
  // Looks for a row that is still open and has no action yet. `shorten` keeps the order, so the
  // same place finds the row in the store for the rest of the test.
  const place = shorten(server.store).findLastIndex((row) => !row.completed && !row.preventive)
  const row = () => largeRows(server.store)[place]!
  const hazard = String(row().dangers!.value)
  await signIn(page, 'admin')
  await page.goto(inPlace)
  await line(page, hazard).click()
  await button(page, 'Plan an action').click()
  await button(page.getByRole('dialog'), 'Save').click()
  await expect.poll(() => row().preventive).toBeTruthy()
  const action = server.store.get('preventive', String(row().preventive!.value))!
  // The action takes its name from the row's measures and its score from the row, and refers back
  // to both the assessment and the row. These two references are what lead from the action to the
  // row later on.
  expect(action).toMatchObject({
    name: row().precautions!.value,
    riskScoring: { _class: '.FineKinneyRiskScoring', riskScore: row().riskScore!.value },
    stemmingEntityRefs: [{ _id: largeAssessmentId }, { _id: row().code, name: hazard }],
  })
  await expect(button(openRow(page), String(action.name))).toBeVisible()

  await openRow(page).locator('input[type=file]').setInputFiles('public/asset/images/site/avatar_male_l.png')
  await expect(openRow(page).getByRole('img', { name: 'Photo' })).toBeVisible()
  // The photo is stored without the row's Save being pressed, so Cancel afterwards closes the row
  // and the photo stays.
  await expect.poll(() => row().photo).toBeTruthy()
  await button(openRow(page), 'Cancel').click()

  await page.goto(`/main#/preventive/${action._id}`)
  await button(page, 'Complete').click()
  const note = page.getByRole('dialog', { name: 'Complete: add a note' })
  await note.getByRole('textbox').fill('Seen on site')
  await button(note, 'Complete').click()
  // Completing the action does not complete the row by itself: a second dialog, which names the
  // hazard, asks for that.
  await button(page.getByRole('dialog').filter({ hasText: hazard }), 'Yes').click()
  await expect.poll(() => row().completed).toBe(true)

  await page
    .getByRole('link', { name: hazard.slice(0, 20) })
    .last()
    .click()
  await expect(line(page, hazard)).toBeFocused()
  await expect(line(page, hazard).getByRole('img', { name: 'Completed' })).toBeInViewport()

  // Leaves the form first. A change after the # does not reload the document, so going straight to
  // the next address could leave the form as it stands, with the row already in view.
  await page.goto('/main#/list/forms')
  await page.goto(`${large}?formInputItemFocus=true&entityId=${action._id}`)
  await expect(page.locator(`[target-preventive='${action._id}']`)).toBeInViewport()
})

test('work goes on at the same row in a new revision, and a link to the old one leads there', async ({
  page,
  server,
}) => {
  // A row far down the list, so that being in view later means the page has scrolled to it. Its
  // code is what the link to the old revision carries.
  const { code } = largeRows(server.store)[310]!
  await signIn(page, 'admin')
  await page.goto(large)
  await expect(lines(page)).toHaveCount(500)
  await lines(page).nth(310).click()
  await field(page, 'Hazard').fill('Reworded hazard')
  await button(page.locator('.form-actions'), 'Save').click()
  await button(page.getByRole('dialog'), 'Create a new revision').click()
  await expect(page).toHaveURL(/isRevisionBeingCreated=true/)
  await expect(line(page, 'Reworded hazard')).toBeFocused()
  await expect(line(page, 'Reworded hazard')).toBeInViewport()

  await page.goto(`${large}?formInputItemFocus=${code}`)
  await button(page.getByRole('dialog'), 'Open the latest revision').click()
  await expect(line(page, 'Reworded hazard')).toBeInViewport()
})

test('the name saves by itself while a row is typed, and holds up no row when it is missing', async ({
  page,
  server,
}) => {
  const { store } = server
  shorten(store)
  const name = page.getByRole('textbox', { name: 'Name *', exact: true })
  const bar = page.locator('.form-actions')
  const measures = field(page, 'Measures')
  // Follows `newestForm`, so once the revision exists this reads the revision's first row.
  const firstRow = () => rowsIn(newestForm(store).data)[0]!
  await signIn(page, 'admin')
  await page.goto(large)
  await name.fill('Corrected')
  await lines(page).first().click()
  await measures.fill('')
  // 23 characters at 100 ms take about 2.3 seconds, time enough for the name to start saving by
  // itself while the typing goes on.
  await measures.pressSequentially('Fence and light barrier', { delay: 100 })
  // `count()` looks once and does not wait. The question about a revision must not have come up
  // during the typing; the click below then waits for it to appear.
  expect(await page.getByRole('dialog').count()).toBe(0)
  // Keeps the revision under way while more is typed into the measures. The stored text must
  // contain both halves, the one from before the question and the one from after it.
  server.control.addRule({ path: 'tulan/form/revision', delay: 1500 })
  await button(page.getByRole('dialog'), 'Create a new revision').click()
  await measures.press('End')
  await page.keyboard.type(' at each door')
  await expect(page).toHaveURL(/isRevisionBeingCreated=true/)
  expect(newestForm(store).name).toBe('Corrected')
  expect(firstRow().precautions!.value).toBe('Fence and light barrier at each door')

  // A missing name must not stop a row from being saved. The name itself stays unsaved, the page's
  // Save leads to its field, and the store keeps 'Corrected'.
  await name.fill('')
  await lines(page).first().click()
  await measures.fill('Wall')
  await saveRow(page)
  expect(firstRow().precautions!.value).toBe('Wall')
  await expect(bar).toContainText('Unsaved changes')
  await button(bar, 'Save').click()
  await expect(name).toBeFocused()
  expect(newestForm(store).name).toBe('Corrected')
})

test('a save that comes by itself leaves a zone alone whose name is being typed', async ({
  page,
  server,
}) => {
  shorten(server.store)
  await signIn(page, 'admin')
  await page.goto(inPlace)
  const zone = page.getByRole('combobox', { name: 'Related zones' })
  await zone.click()
  // Waits until the zones are loaded, so the typing further down meets a list that is already
  // there.
  await expect(page.getByRole('option', { name: /^Hat 1/ })).toBeVisible()
  // Holds the save of the two fields back by 700 ms, so that its answer comes in while the zone's
  // name is being typed. No Save is pressed in this test.
  server.control.addRule({ path: 'tulan/form', delay: 700 })
  await page.getByRole('textbox', { name: 'Name *', exact: true }).fill('Corrected')
  await page.getByRole('textbox', { name: 'Document no.' }).fill('DOC-1')
  await zone.click()
  await page.keyboard.type('Hat 1')
  await expect.poll(() => server.store.get('form', largeAssessmentId)!.uniqueName).toBe('DOC-1')
  await expect(zone).toHaveValue('Hat 1')
})

test("a row's photo is one of the documents, and can be removed also when it is gone there", async ({
  page,
  server,
}) => {
  const { store } = server
  shorten(store)
  const photo = openRow(page).getByRole('group', { name: 'Photo' })
  const storedId = () => largeRows(store)[0]!.photo?.value as string | undefined
  await signIn(page, 'admin')
  await page.goto(inPlace)
  await lines(page).first().click()
  // The first pass removes a photo that still exists, the second one whose document has been
  // deleted behind the page's back. The row stays open throughout, and each pass ends with no
  // documents, as the next one needs.
  for (const isGone of [false, true]) {
    await photo.locator('input').setInputFiles('public/asset/images/site/avatar_male_l.png')
    await expect(page.getByRole('heading', { name: 'Documents (1)' })).toBeVisible()
    await expect.poll(storedId).toBeTruthy()
    await expect(button(openRow(page), 'Cancel')).toBeEnabled()
    // `page.request` shares the cookies of the page, so the request is made as the user signed in
    // there.
    if (isGone) await page.request.delete(`/rest/tulan/resource/managed-resource/${storedId()}`)
    await button(photo, 'Remove').click()
    await button(page.getByRole('dialog'), 'Delete').click()
    await expect.poll(storedId).toBeUndefined()
    await expect(page.getByRole('heading', { name: 'Documents (0)' })).toBeVisible()
    await expect(button(openRow(page), 'Cancel')).toBeEnabled()
  }
})

test("a section is renamed and removed, and the page's Save checks what is open", async ({
  page,
  server,
}) => {
  const { store } = server
  const { length } = shorten(store)
  const bar = page.locator('.form-actions')
  // `Object()` returns an object unchanged but typed as any, which allows reading into the
  // `unknown` data.
  const sections = () => Object(store.get('form', largeAssessmentId)!.data).risks
  await signIn(page, 'admin')
  await page.goto(inPlace)
  await button(page, 'More for Shop').click()
  await page.getByText('Rename').click()
  await page.getByRole('textbox', { name: 'Section name' }).fill('')
  await button(bar, 'Save').click()
  await expect(page.getByText('Give the section a name')).toBeVisible()
  // Save has been refused for the empty name. The focus is put back because `nameSection` expects
  // it in the field.
  await page.getByRole('textbox', { name: 'Section name' }).focus()
  await nameSection(page, 'Press shop')
  await expect(bar).toContainText('Unsaved changes')
  // Read without waiting: Enter takes the new name over on the page only, and the save comes with
  // Control+Enter.
  expect(sections().shop.name).toBe('Shop')
  await page.keyboard.press('Control+Enter')
  await expect.poll(() => sections().shop.name).toBe('Press shop')
  // Lets the save of the name finish before the section is removed.
  await expect(button(bar, 'Save')).not.toHaveAttribute('aria-busy', 'true')

  await page.getByRole('heading', { name: 'Press shop' }).getByRole('button').press('Delete')
  await expect(page.getByRole('dialog')).toContainText(`“Press shop” (rows: ${length})`)
  await button(page.getByRole('dialog'), 'Delete').click()
  // The whole section gives way to the marker, so its rows are gone from the data with it.
  await expect.poll(sections).toEqual({ shop: '__DISABLED' })
})

test('questions outside rows are answered one after the other, and nothing typed is dropped', async ({
  page,
  server,
}) => {
  const question = (name: string, valueType: string, more?: object) => ({
    _class: '.FormInputItem',
    code: name,
    name,
    valueType,
    ...more,
  })
  const children = [
    question('Checked on', 'DATE'),
    question('Present', 'TEXT', { multipleValues: true }),
    question('Certificate', 'FILE'),
  ]
  const { _id } = server.store.put('form-templates', {
    _id: 'c'.repeat(24),
    ownerId: server.store.get('form', largeAssessmentId)!.ownerId,
    name: 'Round',
    type: 'FORM_TEMPLATE_GENERIC',
    elements: [{ _class: '.NamedFormElement', code: 'fire', name: 'Fire', children }],
  })
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${companyId('metal')}/form/${_id}/new`)
  await expect(page.getByRole('heading', { name: 'Fire 3' })).toBeVisible()
  await lines(page).first().click()
  // February 2041 has 28 days, so this is no date. Going on to the next question must be refused
  // and the field marked.
  await field(page, 'Checked on').fill('31/02/2041')
  await page.keyboard.press('Alt+ArrowDown')
  await expect(field(page, 'Checked on')).toHaveAttribute('aria-invalid', 'true')
  await field(page, 'Checked on').fill('03/02/2041')
  await page.keyboard.press('Alt+ArrowDown')
  await openRow(page).getByRole('combobox', { name: 'Present', exact: true }).fill('Night shift')
  await page.keyboard.press('Alt+ArrowDown')
  await openRow(page).locator('input[type=file]').setInputFiles('public/asset/images/site/avatar_male_l.png')
  await expect.poll(() => JSON.stringify(newestForm(server.store).data)).toContain('Certificate')
  // Waits until the row is free again, since reloading earlier could cut off its save.
  await expect(button(openRow(page), 'Cancel')).toBeEnabled()
  await page.reload()
  await expect(lines(page)).toHaveText([/03\/02\/2041/, /Night shift/, /Attached/])
})

// `stored` is matched in part against the saved row. PEAR multiplies 3 × 3 to 9 and also has a
// kind of consequence ticked; the simplified method takes one choice, '2 Major', stored as 2.
for (const { method, scores, shown, stored } of [
  {
    method: 'PEAR',
    scores: { Likelihood: '3', Severity: '3' },
    shown: /9\s*Notable/,
    stored: { riskScore: { value: 9 }, consequenceTaxonomy: { value: ['ASSETS'] } },
  },
  { method: 'Simplified', scores: { Score: '2 Major' }, shown: /Major/, stored: { riskScore: { value: 2 } } },
])
  test(`a row is scored by the method ${method}`, async ({ page, server }) => {
    await signIn(page, 'plant')
    await page.goto('/main#/list/forms')
    await button(page, 'New risk assessment').click()
    await page.getByRole('radio', { name: method }).check()
    // Without sections the button is called just 'New row', with no section name after it.
    await page.getByRole('textbox', { name: 'Levels of sections' }).fill('0')
    await button(page, 'New row').click()
    await field(page, 'Hazard').fill('Molten metal')
    for (const [name, value] of Object.entries(scores)) await choose(page, name, value)
    if (stored.consequenceTaxonomy) await page.getByRole('checkbox', { name: 'Assets' }).first().check()
    await saveRow(page)
    expect(rowsIn(newestForm(server.store).data)).toMatchObject([stored])
    await page.reload()
    await expect(line(page, 'Molten metal')).toContainText(shown)
  })

test('another scoring method asks first, and leaves the rows unscored', async ({ page, server }) => {
  const { length } = shorten(server.store)
  await signIn(page, 'admin')
  await page.goto(inPlace)
  const method = (name: string) => page.getByRole('radio', { name, exact: true })
  const question = page.getByRole('dialog', { name: 'Change the method to Matrix?' })
  // A plain click, because `check()` fails when the radio is not checked right afterwards, and
  // here a question comes first.
  await method('Matrix').click()
  await expect(question).toContainText(`lose their score: ${length}.`)
  await button(question, 'Cancel').click()
  await expect(method('Fine-Kinney')).toBeChecked()
  await expect(page.getByText('Intolerable').first()).toBeVisible()

  await method('Matrix').click()
  await button(question, 'Change').click()
  await expect(method('Matrix')).toBeChecked()
  await expect(page.getByText('Intolerable')).toHaveCount(0)
  await button(page.locator('.form-actions'), 'Save').click()
  await expect
    .poll(() => server.store.get('form', largeAssessmentId)!.properties)
    .toEqual({ method: 'MATRIX' })
  // Keeps the rows that still have a severity or, failing that, a probability. None may be left.
  expect(largeRows(server.store).filter(({ severity, probability }) => severity ?? probability)).toEqual([])
})

test('a row completes its action, and takes it along when removed unless another record needs it', async ({
  page,
  server,
}) => {
  const { store } = server
  const rows = shorten(store)
  // Takes the first three rows with an open action, so the shortened assessment must have at least
  // that many. Each plays one part: completed, removed together with its action, and removed while
  // the action stays.
  const [done, alone, shared] = rows
    .filter((row) => row.preventive && !row.completed)
    .map((row) => ({
      text: String(row.dangers!.value),
      action: store.get('preventive', String(row.preventive!.value))!,
    }))
  const finding = { _id: store.all('non-conformity')[0]!._id, type: 'NCR' }
  // A second origin outside the assessment is what makes this action needed elsewhere. It has to
  // be stored before the page reads the action.
  store.put('preventive', {
    ...shared!.action,
    stemmingEntityRefs: [...(shared!.action.stemmingEntityRefs as object[]), finding],
  })
  await signIn(page, 'admin')
  await page.goto(inPlace)

  await line(page, done!.text).click()
  // The first attempt to complete fails. The row must stay open and not be shown as completed, and
  // pressing again has to work.
  server.control.addRule({ path: 'tulan/preventive/*/complete', status: 500, times: 1 })
  const failure = page.waitForResponse((answer) => answer.status() === 500)
  await button(openRow(page), 'Complete').click()
  await failure
  await expect(button(openRow(page), 'Cancel')).toBeEnabled()
  await expect(line(page, done!.text).getByRole('img', { name: 'Completed' })).toBeHidden()
  await button(openRow(page), 'Complete').click()
  await expect(openRow(page)).toBeHidden()
  expect(store.get('preventive', done!.action._id)!.state).toBe('Completed')

  for (const [{ text, action }, fate] of [
    [alone!, 'will be deleted too'],
    [shared!, 'stays'],
  ] as const) {
    await line(page, text).click()
    await button(openRow(page), 'Remove').click()
    await expect(page.getByRole('dialog')).toContainText(`“${String(action.name)}” ${fate}`)
    await button(page.getByRole('dialog'), 'Delete').click()
    await expect(line(page, text)).toBeHidden()
  }
  await expect.poll(() => largeRows(store).length).toBe(rows.length - 2)
  // The action that belonged to its row alone is deleted with it; the one that also stems from the
  // non-conformity remains.
  expect([alone, shared].map((one) => !!store.get('preventive', one!.action._id))).toEqual([false, true])

  await page.getByRole('checkbox', { name: 'Show removed' }).check()
  await line(page, shared!.text).click()
  await button(page, 'Restore').click()
  // Two rows were removed and one is restored, so the count is one below where it started.
  await expect.poll(() => largeRows(store).length).toBe(rows.length - 1)
})

test('the only method is applied by itself, also to the rows of a custom template', async ({
  page,
  server,
}) => {
  const { store } = server
  shorten(store)
  // Leaves the owner a single method to choose from. It is stored before signing in, so the page
  // finds it from the start.
  store.put('managing-entity-config-strategy', {
    _id: 'a'.repeat(24),
    _class: 'com.halvestor.tulan.model.managingentity.config.RiskScoringMethodPolicyConfigStrategy',
    ownerId: store.get('form', largeAssessmentId)!.ownerId,
    applicableRiskScoringMethods: ['KESTRA'],
  })
  await signIn(page, 'admin')
  const data = { risks: [{ completed: false, dangers: { name: 'Hazard', value: 'Loose cables' } }] }
  await page.request.post('/rest/tulan/form-templates/import-from-filled', {
    data: { filledForm: { data }, basedOnTemplate: 'RSKDEG', templateName: 'Our offices' },
  })
  await page.goto(large)
  const methods = page.getByRole('radiogroup', { name: 'Method' })
  // The existing assessment keeps its own method on offer beside the one still allowed, which
  // makes two.
  await expect(methods.getByRole('radio')).toHaveCount(2)
  await expect(methods.getByRole('radio', { name: 'Fine-Kinney' })).toBeChecked()

  // Fails the first request for the fields of the method that is applied by itself. Choosing the
  // method by hand then has to ask for them again.
  server.control.addRule({ path: 'tulan/form/fields/method/KESTRA', status: 500, times: 1 })
  await page.goto(`/main#/company/${companyId('software')}/form/RSKDEG/new`)
  await expect(page.getByText('The server could not complete the request')).toBeVisible()
  await methods.getByRole('radio', { name: 'Kestra' }).check()
  await expect(page.getByRole('heading', { name: 'Rows' })).toBeVisible()
  await page.getByRole('radio', { name: 'Custom' }).check()
  await page.getByRole('combobox', { name: 'Template', exact: true }).fill('Our off')
  // Set up before the option is clicked. The custom template's row gets its scales from this
  // answer, so the row is opened only after it.
  const fields = page.waitForResponse('**/fields/method/KESTRA')
  await page.getByRole('option', { name: 'Our offices' }).click()
  await fields
  await line(page, 'Loose cables').click()
  const factors = ['Likelihood', 'Past incidents', 'Technical controls', 'Training', 'Protective equipment']
  for (const name of [...factors, 'Legal compliance', 'Severity', 'Extent']) await choose(page, name, '2')
  await expect(openRow(page)).toContainText('4C (Medium)')
  await saveRow(page)
  expect(rowsIn(newestForm(store).data)).toMatchObject([
    { riskScore: { value: '4C' }, probabilityLetter: { value: 'C' }, ppe_score: { value: 2 } },
  ])
})

test('a row links a record and lets go of it, and its action is changed from it', async ({
  page,
  server,
}) => {
  const { store } = server
  const row = shorten(store).find(({ preventive, completed }) => preventive && !completed)!
  // The spread brings the record's `_id` along, so an existing non-conformity is stored again
  // under a new name and without origins.
  const { _id } = store.put('non-conformity', {
    ...store.all('non-conformity')[0]!,
    name: 'Earthing strap torn off',
    stemmingEntityRefs: [],
  })
  const origins = () => store.get('non-conformity', _id)!.stemmingEntityRefs
  await signIn(page, 'admin')
  await page.goto(inPlace)
  await line(page, String(row.dangers!.value)).click()
  const related = openRow(page).getByRole('combobox', { name: 'Related records' })
  await related.fill('Earthing strap')
  await page.getByRole('option', { name: 'Earthing strap torn off' }).click()
  await field(page, 'Hazard').press('Control+Enter')
  await expect(openRow(page)).toBeHidden()
  // The link is kept on the linked record, as one reference to the assessment and one to the row
  // with the assessment as its parent.
  expect(origins()).toMatchObject([
    { _id: largeAssessmentId },
    { _id: row.code, parentId: largeAssessmentId },
  ])

  // Reopens the row by key alone, which works because the focus returns to its line when it
  // closes.
  await page.keyboard.press('Enter')
  await button(openRow(page), String(store.get('preventive', String(row.preventive!.value))!.name)).click()
  await page.getByRole('dialog').getByRole('textbox', { name: 'Corrective action *' }).fill('Renew the strap')
  await button(page.getByRole('dialog'), 'Save').click()
  const note = page.getByRole('dialog', { name: 'What are you changing' })
  await note.getByRole('textbox').fill('Said more plainly')
  await button(note, 'Save').click()
  await expect(button(openRow(page), 'Renew the strap')).toBeVisible()

  await openRow(page).locator('.v-chip', { hasText: 'Earthing strap' }).locator('.v-chip__close').click()
  await saveRow(page)
  // Taking the link away must remove both references, the row's and the assessment's.
  expect(origins()).toEqual([])
})

test('without the right to change it, an assessment is read, and a row leads to its action', async ({
  page,
  server,
}) => {
  const row = shorten(server.store).find(({ preventive }) => preventive)!
  // Rewrites the account's answer on its way to the page, turning the rights that start with
  // RISKASSESSMENT_MODIFY from true to false. It is set before signing in, so the page does not
  // get to see the real ones.
  await page.route('**/rest/account', async (route) => {
    const response = await route.fetch()
    const body = (await response.text()).replaceAll(/("RISKASSESSMENT_MODIFY\w*":)true/g, '$1false')
    await route.fulfill({ response, body })
  })
  await signIn(page, 'admin')
  await page.goto(large)
  await line(page, String(row.dangers!.value)).click()
  await expect(openRow(page)).toContainText(String(row.currentSituation!.value))
  await expect(openRow(page).locator('input, textarea, button')).toHaveCount(0)
  await expect(page.getByRole('button', { name: /^New (row|section)/ })).toHaveCount(0)
  await openRow(page).getByRole('link').click()
  await expect(page).toHaveURL(new RegExp(`/preventive/${String(row.preventive!.value)}`))
})

test('Escape gives up what is typed in a field before the row, and only a whole choice stands for itself', async ({
  page,
  server,
}) => {
  const [row] = shorten(server.store)
  await signIn(page, 'admin')
  await page.goto(inPlace)
  await lines(page).first().click()
  const affected = openRow(page).getByRole('combobox', { name: 'People affected' })
  await affected.fill('operators')
  await affected.press('Tab')
  await expect(openRow(page)).toContainText('Operators')
  // Text that is not one of the choices in full is kept as typed and not completed to a similar
  // one, whereas 'operators' above became the choice 'Operators'.
  await affected.fill('Contractor')
  await affected.press('Tab')
  await affected.fill('nobody')
  await affected.press('Escape')
  await expect(affected).toHaveValue('')
  await expect(affected).toHaveAttribute('aria-expanded', 'false')
  await affected.fill('visit')
  await page.getByRole('option', { name: 'Visitors' }).click()
  // The list stays open after a pick, so the first Escape closes the list and neither the row nor
  // the choice.
  await expect(affected).toHaveAttribute('aria-expanded', 'true')
  await affected.press('Escape')
  await expect(affected).toHaveAttribute('aria-expanded', 'false')
  const related = openRow(page).getByRole('combobox', { name: 'Related records' })
  await related.fill('nothing like it')
  await related.press('Tab')
  // Unlike the people affected, this field takes existing records only. Unmatched text is marked,
  // and Escape clears it without asking about the row.
  await expect(related).toHaveAttribute('aria-invalid', 'true')
  await related.press('Escape')
  await expect(related).toHaveValue('')
  await expect(page.getByRole('dialog')).toBeHidden()
  await saveRow(page)
  const known = row!.affecteds!.value as string[]
  // New entries follow the known ones in the order they were made; 'nobody', given up with Escape,
  // is not among them.
  expect(largeRows(server.store)[0]!.affecteds!.value).toEqual([
    ...known,
    'Operators',
    'Contractor',
    'Visitors',
  ])
})

test('whoever goes on to the next row at once keeps what was pressed, typed and photographed', async ({
  page,
  server,
}) => {
  const rows = shorten(server.store)
  const place = rows.findIndex((row) => row.preventive && !row.completed)
  const stored = (row: number) => largeRows(server.store)[row]!
  // A colleague of whoever has made it.
  await signIn(page, 'doctor')
  await page.goto(inPlace)
  // Each rule works once: the first save is slow, the upload fails after 700 ms, and reading the
  // action takes as long. The later save and upload then go through.
  server.control.addRule(
    { path: 'tulan/form', method: 'PUT', delay: 1500, times: 1 },
    { path: 'tulan/resource/binary-resource', delay: 700, status: 500, times: 1 },
    { path: 'tulan/preventive/query', delay: 700, times: 1 },
  )
  // Goes on to the next row and types key by key, so that late answers fall into the typing. The
  // first text has 62 characters, about 3.1 seconds at 50 ms each, longer than the delays above.
  const typeInNext = async (text: string) => {
    await page.keyboard.press('Alt+ArrowDown')
    await field(page, 'Hazard').fill('')
    await page.keyboard.type(text, { delay: 50 })
  }

  await lines(page).nth(place).click()
  // Asks for the action and moves on before it has been read. Its dialog must then not open, or it
  // would take the keys meant for the next row.
  await button(
    openRow(page),
    String(server.store.get('preventive', String(rows[place]!.preventive!.value))!.name),
  ).click()
  await typeInNext('This is typed while the action is read, and no dialog takes it')
  await expect(field(page, 'Hazard')).toHaveValue(/takes it$/)

  await openRow(page).locator('input[type=file]').setInputFiles('public/asset/images/site/avatar_male_l.png')
  await typeInNext('Stored by a press')
  // The row is still open here, so the page's Save has to store what is being typed in it as well.
  await button(page.locator('.form-actions'), 'Save').click()
  await expect.poll(() => stored(place + 2).dangers!.value).toBe('Stored by a press')

  await lines(page).filter({ hasText: 'Not uploaded: avatar_male_l.png' }).click()
  // Sends the same file again without choosing it anew; it must end up in the row it was chosen
  // for, one after `place`.
  await button(openRow(page), 'Try again').click()
  await expect.poll(() => stored(place + 1).photo).toBeTruthy()
  await expect(page.getByText('Not uploaded')).toBeHidden()
})
