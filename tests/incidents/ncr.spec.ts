/*
 * Browser tests that drive the pages for findings against a demo server and compare what the page
 * shows with what the store holds and which requests arrived. Some tests put records straight into
 * the store before the page opens; others go through the form and read the newest record back with
 * `at(-1)`. Failures and delays are set with `control.addRule` shortly before the click they
 * should hit, so the order of rule and click matters. The helpers `score`, `assign` and
 * `takePhoto` fill in part of a form and leave the saving to the caller, while `describeChange`
 * confirms a dialog and waits until it is gone.
 */
import type { Locator, Page } from '@playwright/test'
import type { Store } from '../../demo-server/records/store.ts'
import { userRef } from '../../demo-server/seed/accounts.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import { samplePhoto } from '../../demo-server/seed/drawings.ts'
import type { SeenRequest } from '../../demo-server/testing/control.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'
import { chooseWorkbook } from '../workbooks.ts'

const metal = companyId('metal')
const photo = { name: 'pres.png', mimeType: 'image/png', buffer: samplePhoto(1) }
const phone = { width: 360, height: 740 }

/**
 * The exact match keeps 'Save' from also finding 'Save and send'; by default a name matches as a
 * part of the text, and a click on two matches throws.
 */
const button = (within: Page | Locator, name: string) => within.getByRole('button', { name, exact: true })
/**
 * Anchored at the start alone, so a title that goes on after the name still matches. The name goes
 * into the pattern unescaped, so characters with a meaning in a regular expression would act as
 * such.
 */
const section = (page: Page, name: string) => page.getByRole('region', { name: new RegExp(`^${name}`) })
const header = (page: Page) => page.locator('.record-header__title')
const description = (page: Page) => page.getByRole('textbox', { name: 'Description *' })
/**
 * Keeps the order of arrival and the repeats, so that a comparison shows which completion was sent
 * twice.
 */
const completions = (requests: SeenRequest[]) =>
  requests.map(({ path }) => path).filter((path) => path.endsWith('/complete'))

/**
 * Stores one finding for the company. Owner, class and company come from a finding that is already
 * stored for it; without one the destructuring throws. The `_id` is fixed, so a second call in one
 * test would use the same id again unless `fields` brings another.
 */
function addFinding(store: Store, fields: object = {}) {
  const { ownerId, _class, companyRef } = store
    .all('non-conformity')
    .find((one) => (one.companyRef as { _id: string })._id === metal)!
  // Months count from zero, so the creation date is 3 February 2020, local time. `fields` is
  // spread last and therefore wins over each default above it.
  return store.put('non-conformity', {
    _id: '5f0000000000000000000101',
    _class,
    ownerId,
    companyRef,
    name: 'Koruyucu sökülmüş',
    description: 'Presin koruyucusu sökülmüş',
    creationDate: new Date(2020, 1, 3).getTime(),
    createdByRef: userRef('safety'),
    ...fields,
  })
}

/** A finding with two open actions. */
function addPlannedFinding(store: Store) {
  // The finding and its actions point at each other. Fixed ids make that possible: the finding is
  // stored with references to actions that do not exist yet, and these then get its `_id`.
  const actions = ['5f0000000000000000000201', '5f0000000000000000000202']
  const stemmingEntityRefs = actions.map((_id) => ({ type: 'PREVENTIVE_ACTION', _id, name: 'Faaliyet' }))
  const { _id, ownerId, companyRef } = addFinding(store, { state: 'ActionPlanned', stemmingEntityRefs })
  // The first stored action supplies the fields that are not set here. Index 0 gives 'Faaliyet 1'
  // and 'DOF-1'; the tests look for these names in the dialogs.
  for (const [index, id] of actions.entries())
    store.put('preventive', {
      ...store.all('preventive')[0]!,
      _id: id,
      ownerId,
      companyRef,
      name: `Faaliyet ${index + 1}`,
      uniqueName: `DOF-${index + 1}`,
      state: 'Open',
      stemmingEntityRefs: [{ type: 'NCR', _id }],
    })
  return { _id, actions }
}

/**
 * Confirms the dialog that asks for a note on a change. The last button is taken as the one that
 * confirms, and the wait for a count of zero keeps the caller's next click from meeting the old
 * dialog.
 */
async function describeChange(page: Page, note = ''): Promise<void> {
  // `^` belongs to the first alternative and `$` to the second: the title either begins with the
  // question or ends in ': add a note'.
  const dialog = page.getByRole('dialog', { name: /^What are you changing|: add a note$/ })
  await dialog.getByRole('textbox').fill(note)
  await dialog.getByRole('button').last().click()
  await expect(dialog).toHaveCount(0)
}

/**
 * Scores 4 for both likelihood and severity in the matrix, which makes 4 x 4 = 16, the `riskScore`
 * that the tests expect in the store.
 */
async function score(scoring: Locator): Promise<void> {
  await scoring.getByRole('radio', { name: 'Matrix', exact: true }).check()
  for (const name of ['Likelihood', 'Severity'])
    await scoring.getByRole('radiogroup', { name }).getByRole('radio', { name: /^4/ }).check()
}

async function assign(page: Page): Promise<void> {
  await page.getByRole('combobox', { name: 'Person responsible' }).fill('Emre')
  await page.getByRole('option', { name: /Emre Taşdelen/ }).click()
}

/**
 * Picks the photo through the browser's file chooser. The wait has to start together with the
 * click, because the event could otherwise pass before anyone listens. `capture` set to
 * 'environment' asks a phone for the camera that faces away from the user.
 */
async function takePhoto(page: Page): Promise<void> {
  const [camera] = await Promise.all([page.waitForEvent('filechooser'), button(page, 'Take a photo').click()])
  expect(await camera.element().getAttribute('capture')).toBe('environment')
  await camera.setFiles(photo)
}

// Follows one finding through two users: the employee reports it, the second user approves it with
// a score, plans an action, completes its two steps and then the action, and agrees to close the
// finding as well.
test("an employee's finding is approved, answered by an action in steps, and closed with it", async ({
  page,
  server,
}) => {
  // Triples the time limit, as this test goes through two sign-ins and many saves.
  test.slow()
  const { store } = server
  // Stored for the owner of the company before the first page loads; further down the test chooses
  // 'Process with action items' for the action.
  store.put('managing-entity-config-strategy', {
    _id: '5f0000000000000000000301',
    _class: 'com.halvestor.tulan.model.managingentity.config.CapaBehaviourManagingEntityConfigStrategy',
    ownerId: store.get('company', metal)!.ownerId,
    processBehaviourEnabled: true,
  })
  await signIn(page, 'employee')
  await page.setViewportSize(phone)
  await page.goto(`/main#/company/${metal}/ncr/new`)
  // With nothing filled in, sending is blocked. The employee's form also lacks the short
  // description that the other user's form has in the next test.
  await expect(button(page, 'Save and send')).toBeDisabled()
  await expect(page.getByRole('textbox', { name: 'Short description' })).toHaveCount(0)
  await takePhoto(page)
  await description(page).fill('Presin koruyucusu sökülmüş')
  await button(page, 'Save and send').click()
  await expect(page.getByText('Your report has been sent.')).toBeVisible()
  await expect(page.locator('.photo-carousel').getByRole('img', { name: 'pres.png' })).toBeVisible()
  await expect(header(page)).toContainText('Awaiting approval')
  await expect(section(page, 'Documents')).toContainText('pres.png')
  // The employee gets no buttons in the header of the sent finding, so neither approval nor
  // editing is offered there.
  await expect(page.locator('.record-header').getByRole('button')).toHaveCount(0)
  await expect(page.getByRole('dialog')).toHaveCount(0)
  // Relies on the store listing the newest record last. The second user opens the finding by this
  // id.
  const { _id } = store.all('non-conformity').at(-1)!

  // Unloads the employee's page before the session changes. The addresses of the app differ after
  // the `#`, and going from one such address to another would not load the document again.
  await page.goto('about:blank')
  await signIn(page, 'safety')
  await page.setViewportSize({ width: 1440, height: 900 })
  await page.goto(`/main#/non-conformity/${_id}`)
  // Approve does not finish the approval by itself here: the score has to be filled in and saved
  // before the header reads 'Open'.
  await button(page, 'Approve').click()
  await score(section(page, 'Prioritization'))
  await button(page, 'Save').click()
  await describeChange(page)
  await expect(header(page)).toContainText('Open')

  // A locator is looked up anew at each use, so this one constant serves all the dialogs that open
  // one after the other below.
  const dialog = page.getByRole('dialog')
  await section(page, 'Related records')
    .getByRole('button', { name: /Corrective action/ })
    .click()
  await dialog.getByRole('textbox', { name: 'Corrective action *' }).fill('Koruyucunun takılması')
  await dialog.getByRole('radio', { name: 'Corrective', exact: true }).check()
  await dialog.getByRole('radio', { name: 'Process with action items' }).check()
  await assign(page)
  await button(dialog, 'Save').click()
  await expect(header(page)).toContainText('Action planned')
  await expect(section(page, 'Related records').getByRole('link')).toBeInViewport()
  // Nobody scored the action. It carries the 16 of its finding, and it refers back to that finding
  // as its origin.
  expect(store.all('preventive').at(-1)).toMatchObject({
    riskScoring: { riskScore: 16 },
    stemmingEntityRefs: [{ type: 'NCR', _id }],
  })

  await page.getByRole('link', { name: /Koruyucunun takılması/ }).click()
  const steps = ['Parça siparişi', 'Montaj']
  // The dialog must be gone before the next round, or the second step could be typed into the
  // dialog of the first.
  for (const step of steps) {
    await section(page, 'Action items')
      .getByRole('button', { name: /action item/ })
      .click()
    await dialog.getByRole('textbox', { name: 'Action item *' }).fill(step)
    await assign(page)
    await button(dialog, 'Save').click()
    await expect(dialog).toHaveCount(0)
  }
  for (const step of steps) {
    await section(page, 'Action items').getByRole('link', { name: step }).click()
    await expect(header(page)).toContainText(step)
    await button(page, 'Complete').click()
    await describeChange(page, 'Yapıldı')
    // An enabled 'Reopen' shows that the step is completed before the test moves back to the
    // action through its link.
    await expect(button(page, 'Reopen')).toBeEnabled()
    await page
      .getByRole('link', { name: /Koruyucunun takılması/ })
      .first()
      .click()
  }
  await expect(header(page)).toContainText('Koruyucunun takılması')
  await button(page, 'Complete').click()
  await describeChange(page, 'Koruyucu takıldı')
  // Completing the action raises the question whether its finding should be closed too, and the
  // dialog quotes the finding. 'Yes' leads to the state 'Completed', which the header shows as
  // 'Closed'.
  await expect(dialog).toContainText('Presin koruyucusu sökülmüş')
  await button(dialog, 'Yes').click()
  // The store is read by polling, because a plain read right after the click could come before the
  // request has arrived.
  await expect.poll(() => store.get('non-conformity', _id)!.state).toBe('Completed')
  await section(page, 'Related records')
    .getByRole('link', { name: /Presin koruyucusu/ })
    .click()
  await expect(header(page)).toContainText('Closed')
  await expect(section(page, 'General information')).toContainText(/Closed by\s*Emre Taşdelen/)
})

test('a finding is entered on a phone, camera first, and keeps what was typed when the save fails', async ({
  page,
  server,
}) => {
  await signIn(page, 'safety')
  await page.setViewportSize(phone)
  await page.goto(`/main#/company/${metal}/list/ncrs`)
  await button(page, 'New non-conformity').click()
  // The camera button has to be in view as a whole, while for the description it is enough that a
  // part of it shows.
  await expect(button(page, 'Take a photo')).toBeInViewport({ ratio: 1 })
  await expect(description(page)).toBeInViewport()
  await takePhoto(page)
  await description(page).fill('Acil çıkış kapalı')
  await score(section(page, 'Prioritization'))
  // Fails the first POST of the finding; the rule is then used up and the second 'Save' gets
  // through.
  server.control.addRule({ path: 'tulan/non-conformity', method: 'POST', status: 500, times: 1 })
  await button(page, 'Save').click()
  await expect(page.getByText('could not complete the request')).toBeVisible()
  // The stored finding takes its name from the description. After a failed save that derived name
  // must not turn up in the field that the user left empty.
  await expect(page.getByRole('textbox', { name: 'Short description' })).toHaveValue('')
  await button(page, 'Save').click()

  await expect(page.getByRole('heading', { name: 'The non-conformity has been recorded.' })).toBeVisible()
  const saved = server.store.all('non-conformity').at(-1)!
  expect(saved).toMatchObject({
    name: 'Acil çıkış kapalı',
    state: 'Open',
    channel: 'WEB',
    riskScoring: { riskScore: 16 },
  })
  // `findLast` picks the successful second request. Its header holds the same id as the stored
  // record, so the id was settled before the server answered.
  const sent = server.control.requests.findLast(({ path }) => path === 'tulan/non-conformity')!
  expect(sent.headers).toMatchObject({ 'x-offline-enabled': 'true', 'x-entity-id': saved._id })
  expect(server.store.all('resource/managed-resource').at(-1)).toMatchObject({
    ownerEntityRefs: [{ type: 'NCR', _id: saved._id }],
    resourceCategoryRef: { _id: 'RC10' },
  })
})

test('an approval that waits for its score ends with the edit, and a rejection leads to the list', async ({
  page,
  server,
}) => {
  // A score of 0 counts as not scored yet, so 'Approve' opens the form for the score.
  const riskScoring = { _class: '.MatrixRiskScoring', riskScore: 0 }
  const { _id } = addFinding(server.store, { state: 'AwaitingApproval', riskScoring })
  await signIn(page, 'safety')
  await page.goto(`/main#/non-conformity/${_id}`)
  await button(page, 'Approve').click()
  await expect(page.getByText('Saving the score approves')).toBeInViewport()
  // Saving without a score is stopped with a notice. 'Cancel' must then drop the pending approval
  // along with the edit, or the ordinary save below would approve the finding by accident.
  await button(page, 'Save').click()
  await expect(page.locator('.record-notice')).toContainText('Risk score')
  await button(page, 'Cancel').click()

  await button(page, 'Edit').click()
  await page.getByRole('textbox', { name: 'Immediate correction' }).fill('Pres durduruldu')
  await button(page, 'Save').click()
  await describeChange(page)
  await expect(section(page, 'General information')).toContainText('Pres durduruldu')
  // The page has already shown the new text, so the save is through and a plain read of the store
  // is enough: the edit left the state alone.
  expect(server.store.get('non-conformity', _id)!.state).toBe('AwaitingApproval')
  // The first PUT is the plain edit. Unlike the creation of a finding, it does not carry the
  // header `x-offline-enabled`.
  const update = server.control.requests.find(({ method }) => method === 'PUT')!
  expect(update.headers).not.toHaveProperty('x-offline-enabled')

  // The first rejection meets the error and has to leave the finding waiting. The second one, with
  // a note, leads to the list, and its note ends up in the history.
  server.control.addRule({ path: 'tulan/non-conformity', method: 'PUT', status: 500, times: 1 })
  await page.locator('[data-test-id=reject-button]').click()
  await describeChange(page)
  await expect(page.getByText('could not complete the request')).toBeVisible()
  await expect(header(page)).toContainText('Awaiting approval')
  await page.locator('[data-test-id=reject-button]').click()
  await describeChange(page, 'Mükerrer')
  await expect(page).toHaveURL(new RegExp(`company/${metal}/list/ncrs$`))
  expect(server.store.get('non-conformity', _id)!.state).toBe('Refused')
  expect(server.store.all('entity-history').map(({ note }) => note)).toContain('Mükerrer')
})

test('completing asks about open actions; Escape and a refusal leave the finding as it was', async ({
  page,
  server,
}) => {
  const { _id, actions } = addPlannedFinding(server.store)
  // Both paths are in the order of the actions; the second one is made to fail below.
  const [first, second] = actions.map((id) => `tulan/preventive/${id}/complete`)
  const question = page.getByRole('dialog', { name: 'Corrective actions are still open' })
  await signIn(page, 'safety')
  await page.goto(`/main#/non-conformity/${_id}`)
  await button(page, 'Complete').click()
  await expect(question).toContainText('Faaliyet 1, Faaliyet 2')
  // Escape counts as a no: the question closes and nothing is completed, as the list of requests
  // at the end confirms.
  await page.keyboard.press('Escape')
  await expect(header(page)).toContainText('Action planned')

  server.control.addRule({ path: second!, status: 500, times: 1 })
  await button(page, 'Complete').click()
  await button(question, 'Yes').click()
  await describeChange(page)
  await expect(page.getByText('could not complete the request')).toBeVisible()
  await expect(header(page)).toContainText('Action planned')

  await button(page, 'Complete').click()
  await button(question, 'Yes').click()
  await describeChange(page, 'Yerinde görüldü')
  await expect(section(page, 'General information')).toContainText('Date closed')
  await expect(page.getByText('Yerinde görüldü')).toBeVisible()
  // The first attempt completes action one and fails at action two, so the finding itself is not
  // sent. The second attempt leaves out action one, repeats action two and then completes the
  // finding, which makes four requests.
  expect(completions(server.control.requests)).toEqual([
    first,
    second,
    second,
    `tulan/non-conformity/${_id}/complete`,
  ])

  await button(page, 'Reopen').click()
  await describeChange(page)
  // Waiting for the enabled button comes first, because the read of the store after it is done
  // once and not repeated. Reopening leads to 'Open', although the finding was 'ActionPlanned'
  // before.
  await expect(button(page, 'Complete')).toBeEnabled()
  expect(server.store.get('non-conformity', _id)!.state).toBe('Open')
})

test('the page is read anew only after a slow analysis is stored', async ({ page, server }) => {
  const { _id } = addFinding(server.store, { rootCauseIsRequired: true })
  await signIn(page, 'safety')
  await page.goto(`/main#/non-conformity/${_id}`)
  await button(page, 'Analyse root causes').click()
  await page.getByRole('combobox', { name: 'Analysis method' }).click()
  await page.getByRole('option', { name: 'Cause tree' }).click()
  await page.getByRole('textbox', { name: /^Cause/ }).fill('Bakımdan sonra takılmadı')
  await page.keyboard.press('Enter')
  // Without a status the rule just delays the answer by 600 ms, long enough for a page that does
  // not wait to read the finding too early. Emptying the array on the next step discards the calls
  // made so far.
  server.control.addRule({ path: 'tulan/root-cause', method: 'POST', delay: 600 })
  server.control.requests.length = 0
  await button(page.locator('.record-header'), 'Save').click()
  await describeChange(page)

  // Reduces the requests to method and kind. An optional id of 24 characters is accepted and then
  // dropped, so a PUT to one finding becomes 'PUT non-conformity', while longer paths such as
  // those ending in `/complete` are left out.
  const calls = () =>
    server.control.requests
      .filter(({ path }) => /^tulan\/(root-cause|non-conformity(\/\w{24})?)$/.test(path))
      .map(({ method, path }) => `${method} ${path.split('/')[1]}`)
  // The last GET must follow the stored analysis and the second PUT. Polling repeats until the
  // whole list matches, so a read in the wrong place makes the test fail.
  await expect
    .poll(calls)
    .toEqual([
      'GET non-conformity',
      'PUT non-conformity',
      'POST root-cause',
      'PUT non-conformity',
      'GET non-conformity',
    ])
  await expect(section(page, 'Root cause analysis')).toContainText('Bakımdan sonra takılmadı')
})

/** In the short form of a new set, up to the save. */
async function enterFindingWithAction(page: Page): Promise<Locator> {
  const form = section(page, 'Report a non-conformity')
  await signIn(page, 'safety')
  await page.setViewportSize(phone)
  await page.goto(`/main#/company/${metal}/ncr-set/new`)
  await takePhoto(page)
  await form.getByRole('textbox', { name: 'Short description' }).fill('Kablo ezilmiş')
  await form.getByRole('radio', { name: 'Unsafe condition' }).check()
  await score(form)
  await button(form, 'Add a corrective action').click()
  // The action takes its text from the short description, so that field has to be filled before
  // the action is added.
  await expect(form.getByRole('textbox', { name: 'Corrective action *' })).toHaveValue('Kablo ezilmiş')
  await assign(page)
  return form
}

test('the short form saves its action after the finding, and a second try repeats nothing', async ({
  page,
  server,
}) => {
  const { store, control } = server
  const form = await enterFindingWithAction(page)
  // The finding is stored by the time its action fails, so 'Try again' has to send the action
  // alone.
  control.addRule({ path: 'tulan/preventive', method: 'POST', status: 500, times: 1 })
  await button(form, 'Save').click()
  await button(form, 'Try again').click()
  // The emptied field is the sign that everything is stored; the requests and records below are
  // read once, without waiting.
  await expect(form.getByRole('textbox', { name: 'Short description' })).toHaveValue('')

  expect(control.requests.filter(({ path }) => path === 'tulan/non-conformity')).toHaveLength(1)
  const [set, finding, action, picture] = [
    'non-conformity-set',
    'non-conformity',
    'preventive',
    'resource/managed-resource',
  ].map((path) => store.all(path).at(-1)!)
  // The action must refer to the set and then to the finding, and the photo to both and to the
  // action. `toMatchObject` compares arrays by length and order, so a missing or additional owner
  // fails the test.
  const origins = [{ _id: set!._id }, { _id: finding!._id, type: 'NCR' }]
  expect(action).toMatchObject({ stemmingEntityRefs: origins, riskScoring: { riskScore: 16 } })
  expect(picture!.ownerEntityRefs).toMatchObject([
    ...origins,
    { _id: action!._id, type: 'PREVENTIVE_ACTION' },
  ])
})

// Runs once for each way out of the failed save; the label in the title keeps the two tests apart.
for (const wayOut of ['Leave out the action', 'Cancel'])
  test(`a stored finding joins its set, with its photo, when its action fails: "${wayOut}"`, async ({
    page,
    server,
  }) => {
    const { store, control } = server
    const form = await enterFindingWithAction(page)
    // The rule has no `times`, unlike the ones that fail a single request, as the action is not to
    // be stored in this test.
    control.addRule({ path: 'tulan/preventive', method: 'POST', status: 500 })
    await button(form, 'Save').click()
    await expect(button(form, 'Try again')).toBeInViewport()
    await button(page, wayOut).click()

    const row = page.locator('.finding-table tbody tr')
    await expect(row).toContainText('Kablo ezilmiş')
    await expect(row.locator('img')).toHaveCount(1)
    await expect
      .poll(() => store.all('non-conformity-set').at(-1)!.ncrRefs)
      .toMatchObject([{ name: 'Kablo ezilmiş' }])
    // 'Cancel' closes the form, while leaving out the action keeps it open for the next finding.
    // In both cases the finding is in the set already.
    await expect(form).toHaveCount(wayOut === 'Cancel' ? 0 : 1)
  })

test('a finding is made from another record in a dialog, and the page stays', async ({ page, server }) => {
  const nearMiss = server.store.all('near-miss').find(({ state }) => state === 'Open')!
  await signIn(page, 'admin')
  await page.goto(`/main#/near-miss/${nearMiss._id}`)
  await section(page, 'Related records')
    .getByRole('button', { name: /Non-conformit/ })
    .click()
  await page.getByRole('dialog').getByRole('textbox', { name: 'Description *' }).fill('Raf sabitlenmemiş')
  await button(page.getByRole('dialog'), 'Save').click()
  await expect(
    section(page, 'Related records').getByRole('link', { name: /Raf sabitlenmemiş/ }),
  ).toBeVisible()
  // The address is still that of the near miss, so saving in the dialog did not lead away to the
  // new finding.
  await expect(page).toHaveURL(new RegExp(`near-miss/${nearMiss._id}`))
})

test('a technician has to see to the actions first', async ({ page, server }) => {
  const { _id } = addPlannedFinding(server.store)
  // Gives the user another role before signing in. The role stands in two places, `managingRoles`
  // and the account, and both are changed. The old fields are spread in because the records are
  // written back whole.
  const user = server.store.get('user', userRef('safety')._id)!
  const account = { ...(user.account as object), roleRefs: [{ _id: 'TECHNICIAN' }] }
  server.store.put('user', { ...user, managingRoles: ['TECHNICIAN'], account })
  const tenant = server.store.get('managing-entity', (user.ownerIds as string[])[0]!)!
  const activeModules = [...(tenant.activeModules as object[]), { _id: 'PREVENTIVE_APPROVAL' }]
  server.store.put('managing-entity', { ...tenant, activeModules })
  await signIn(page, 'safety')
  await page.goto(`/main#/non-conformity/${_id}`)
  await button(page, 'Complete').click()
  // The dialog names the open actions and offers no way past them: after 'OK' no completion may
  // have been sent, neither for an action nor for the finding.
  await expect(page.getByRole('dialog')).toContainText('first: Faaliyet 1, Faaliyet 2')
  await button(page, 'OK').click()
  await expect(button(page, 'Complete')).toBeEnabled()
  expect(completions(server.control.requests)).toEqual([])
})

test('the list opens with recent findings when there are many, and with all when they cannot be counted', async ({
  page,
  server,
}) => {
  // Looks up the newest list query at the moment of the call, so the same function serves before
  // and after the reload. It gives undefined while there is no such request.
  const lastQuery = () =>
    server.control.requests.findLast(({ path }) => path.endsWith('non-conformity/query/report'))?.body
  await signIn(page, 'admin')
  // When the count fails, the list falls back to all findings, so its query has no start date.
  server.control.addRule({ path: 'tulan/non-conformity/count', status: 500, times: 1 })
  await page.goto('/main#/list/nonConformities')
  await expect(page.locator('.data-table tbody tr')).toHaveCount(10)
  expect(lastQuery()).not.toHaveProperty('creationDateFrom')
  await button(page, 'Export').click()
  // The wait begins before the click that starts the download and is awaited afterwards, so the
  // event cannot be missed.
  const download = page.waitForEvent('download')
  await page.getByText('Detailed Excel with photos').click()
  expect((await download).suggestedFilename()).toMatch(/^Detailed Non-conformity Report.*\.xlsx$/)

  // A count of 10,001 makes the list limit itself to recent findings. The body is made up by the
  // rule, so the store does not need that many records.
  server.control.addRule({ path: 'tulan/non-conformity/count', status: 200, body: { count: 10_001 } })
  await page.reload()
  await expect(page.getByText(/and later/)).toBeVisible()
  await expect.poll(lastQuery).toHaveProperty('creationDateFrom')
})

test('findings are imported with their scores and actions', async ({ page, server }) => {
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${metal}/non-conformity-import`)
  await page.getByText('Matrix', { exact: true }).click()
  // The reference number is left empty, which the check has to ask about. Severity 5 and
  // likelihood 3 give the score 15, and the text in the last column becomes an action.
  await chooseWorkbook(page, [
    [
      'Name',
      'Reference no.',
      'Description',
      'Type of non-conformity',
      'Severity',
      'Likelihood',
      'Date found',
      'Hour',
      'Corrective action',
    ],
    [
      'Korkuluk eksik',
      null,
      'Platformda korkuluk yok',
      'Unsafe condition',
      5,
      3,
      '03.02.2020',
      '14:30',
      'Korkuluk takılması',
    ],
  ])
  await button(page, 'Check the file').click()
  await expect(page.getByText('Korkuluk takılması')).toBeVisible()
  const praise = page.getByText('No problems were found in the file.')
  // The good result must stay hidden while the number is missing and appear once 'U-1' is filled
  // in.
  await expect(praise).toBeHidden()
  await button(page, 'Reference no.: Missing').click()
  await page.getByRole('textbox', { name: 'Reference no.' }).fill('U-1')
  await expect(praise).toBeVisible()
  await button(page, 'Save').click()
  await expect(page.getByText('The non-conformities have been imported.')).toBeVisible()
  // Date and hour come from two columns and end up in one time: '03.02.2020' with '14:30' is 3
  // February, day first, month index 1. The imported action puts the finding in the state
  // 'ActionPlanned'.
  expect(server.store.all('non-conformity').find(({ uniqueName }) => uniqueName === 'U-1')).toMatchObject({
    ncrType: 'UNSAFE_CONDITION',
    state: 'ActionPlanned',
    findingDate: new Date(2020, 1, 3, 14, 30).getTime(),
    riskScoring: { _class: '.MatrixRiskScoring', riskScore: 15 },
    stemmingEntityRefs: [{ type: 'PREVENTIVE_ACTION', name: 'Korkuluk takılması' }],
  })
})

test('findings without reference numbers are imported without a question', async ({ page, server }) => {
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${metal}/non-conformity-import`)
  // Here the column for the reference number is absent altogether. Unlike an empty cell in an
  // existing column, as in the test above, that raises no question, and 'Save' can follow the
  // check directly.
  await chooseWorkbook(page, [
    ['Name', 'Description'],
    ['Korkuluk eksik', 'Platformda korkuluk yok'],
  ])
  await button(page, 'Check the file').click()
  await button(page, 'Save').click()
  await expect(page.getByText('The non-conformities have been imported.')).toBeVisible()
  expect(server.store.all('non-conformity').map(({ name }) => name)).toContain('Korkuluk eksik')
})
