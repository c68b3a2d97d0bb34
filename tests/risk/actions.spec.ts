/*
 * Covers corrective actions from creation to completion: items, origins, root-cause analysis,
 * settings, tasks and imports. Helpers put copies of seeded records into the server's store before
 * the page is opened, so a test starts from a known state, and the store is read again at the end
 * to see what was really written. Steps that change a record go through a dialog that asks for a
 * note, and completing an action may ask in a second dialog whether its origins are to be
 * completed as well. That order, first the action and then its origins, is what several tests rely
 * on.
 */
import type { Locator, Page } from '@playwright/test'
import { largeAssessmentId } from '../../demo-server/areas/risk/assessmentSamples.ts'
import type { Store, StoredRecord } from '../../demo-server/records/store.ts'
import { userRef } from '../../demo-server/seed/accounts.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import { expect, test } from '../fixtures.ts'
import { reopenAs, signIn } from '../session.ts'
import { chooseWorkbook } from '../workbooks.ts'

const company = `/main#/company/${companyId('metal')}`
const doctor = userRef('doctor')
const button = (within: Page | Locator, name: string) => within.getByRole('button', { name, exact: true })
/**
 * Required fields carry a star in their accessible name, so this helper finds only those. The
 * exact match keeps one label from fitting a longer one.
 */
const input = (within: Page | Locator, name: string) =>
  within.getByRole('textbox', { name: `${name} *`, exact: true })
/**
 * Throws nothing when the name is missing: the exclamation mark only quiets the type checker, and
 * the result is then undefined.
 */
const named = (store: Store, path: string, name: string) => store.all(path).find((one) => one.name === name)!
const state = (page: Page) => page.locator('.record-header__title')

/**
 * The combobox is sought in the given part, but its options in the whole page, so that an option
 * list drawn outside the dialog is found too.
 */
async function assign(page: Page, within: Page | Locator = page): Promise<void> {
  await within.getByRole('combobox', { name: 'Person responsible' }).fill(doctor.name!)
  await page.getByRole('option', { name: doctor.name }).first().click()
}

/** The history of the record wants to know why. */
async function move(page: Page, step: string): Promise<void> {
  await button(page, step).click()
  // The title depends on the step: Save gives What are you changing, Complete gives Complete: add
  // a note.
  const note = page.getByRole('dialog', {
    name: step === 'Save' ? 'What are you changing' : `${step}: add a note`,
  })
  await note.getByRole('textbox').fill('Seen on site')
  await button(note, step).click()
  // Waiting for the dialog to go keeps the next step from taking it for the one that may follow,
  // such as the question about the origins.
  await expect(note).toBeHidden()
}

/** A copy of one of the company's records, which nothing else refers to. */
function copyOf(store: Store, path: string, _id: string, fields: object): StoredRecord {
  // Object turns a missing companyRef into an empty object, so records without a company are
  // passed over instead of throwing.
  const sample = store.all(path).find(({ companyRef }) => Object(companyRef)._id === companyId('metal'))!
  // Clears what the sample may bring along, since a copy that is completed, archived or already
  // has origins would change the outcome.
  const open = { state: 'Open', completionDate: undefined, stemmingEntityRefs: [], archived: false }
  // Later spreads win: the sample, then the open state, then the id, then the fields of the
  // caller. A caller can therefore ask for a completed record. The letter is repeated to the 24
  // characters of an id, so it should be a hex digit, and different helpers need different
  // letters.
  return store.put(path, { ...sample, ...open, _id: _id.repeat(24), ...fields })
}
/**
 * Months count from 0, so the due date is 15 March 2041 at nine in local time, and the page shows
 * it as 15/03/2041. The tests on due dates depend on that day.
 */
const prepareAction = (store: Store, fields: object = {}) =>
  copyOf(store, 'preventive', 'a', {
    name: 'Fit a guard',
    uniqueName: 'PRE-9',
    capaBehaviour: { _class: '.ActionBehaviour' },
    dueDate: new Date(2041, 2, 15, 9).getTime(),
    ...fields,
  })
/**
 * Returns a reference as it stands in stemmingEntityRefs, not the whole record. The name contains
 * markup on purpose: pages must show the tags as plain text.
 */
function prepareOrigin(store: Store) {
  const { _id, name } = copyOf(store, 'non-conformity', 'b', {
    name: 'Guard <b>missing</b>',
    uniqueName: 'NCR-9',
  })
  return { _id, name, type: 'NCR' }
}

test('an action is made, survives a failed save, and is listed and exported', async ({ page, server }) => {
  await signIn(page, 'safety')
  await page.goto(`${company}/list/preventives`)
  await button(page, 'New corrective action').click()
  await expect(page).toHaveURL(/preventive-new$/)
  await input(page, 'Corrective action').fill('Fence the pit')
  await button(page, 'Save').click()
  // The missing person is reported in the form, and choosing one is enough to go on.
  await expect(page.getByRole('alert').getByRole('button', { name: 'Person responsible' })).toBeVisible()
  await assign(page)
  server.control.addRule({ path: 'tulan/preventive', status: 500, times: 1 })
  // Without waiting for the refused answer the next press could come while the first save is still
  // running.
  const refused = page.waitForResponse(/tulan\/preventive$/)
  await button(page, 'Save').click()
  await refused
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'The corrective action has been created' })).toBeVisible()
  // One successful save after one refusal. The fields that were never touched show the defaults of
  // a new action.
  expect(named(server.store, 'preventive', 'Fence the pit')).toMatchObject({
    state: 'Open',
    cpaType: 'UNDEFINED',
    capaBehaviour: { _class: '.ActionBehaviour' },
    assigneeRefs: [{ _id: doctor._id }],
    companyRef: { _id: companyId('metal') },
  })

  await page.getByRole('link', { name: "List the company's corrective actions" }).click()
  await page.getByRole('main').getByRole('searchbox').fill('Fence the pit')
  await expect(page.getByRole('row', { name: 'Fence the pit' })).toContainText(doctor.name!)
  await button(page, 'Export').click()
  const download = page.waitForEvent('download')
  await page.getByTestId('detailed-excel-button').click()
  expect((await download).suggestedFilename()).toMatch(/Action Report.*\.xlsx$/)
})

test('an action is split into items, and completing it completes its finding', async ({ page, server }) => {
  const { store, control } = server
  const origin = prepareOrigin(store)
  // Only an action that works as a process has items, so the behaviour of the helper is replaced
  // here.
  const { _id } = prepareAction(store, {
    capaBehaviour: { _class: '.ProcessBehaviour' },
    stemmingEntityRefs: [origin],
  })
  await signIn(page, 'admin')
  await page.goto(`/main#/preventive/${_id}`)
  await button(page, 'New action item').click()
  const dialog = page.getByRole('dialog')
  await expect(dialog).toContainText('is due on 15/03/2041')
  await input(dialog, 'Action item').fill('Order the guard')
  await assign(page, dialog)
  // The label may belong to more than one element, and the second condition keeps the input alone.
  const dueDate = dialog.getByLabel('Due date').and(page.locator('input'))
  // One day after the action's own date of 15/03/2041 is refused, while the same day is accepted
  // further down.
  await dueDate.fill('16/03/2041')
  await button(dialog, 'Save').click()
  await expect(dialog.getByRole('alert').getByRole('button', { name: 'Due date' })).toBeVisible()
  await dueDate.fill('15/03/2041')
  await button(dialog, 'Save').click()
  await expect(dialog).toBeHidden()
  await expect(page.getByText('0 of 1 completed')).toBeVisible()

  // Nothing is asked about the finding while the action itself is refused.
  await move(page, 'Complete')
  await expect(page.getByText('while some of its action items are open')).toBeVisible()
  await expect(state(page)).toContainText('Open')
  // The question about the finding comes after a successful completion, so a refused one must not
  // have sent anything for it.
  expect(control.requests.filter(({ path }) => path.includes('stemming-entities'))).toEqual([])

  await page.getByRole('link', { name: 'Order the guard' }).click()
  await expect(page.getByRole('heading', { name: 'Order the guard', level: 1 })).toBeVisible()
  await move(page, 'Complete')
  await expect(button(page, 'Reopen')).toBeEnabled()
  await page.getByRole('link', { name: 'Fit a guard' }).click()
  await expect(page.getByText('1 of 1 completed')).toBeVisible()
  await move(page, 'Complete')
  // The tags appear literally, which shows that the name was put in as text and not as HTML.
  await expect(dialog).toContainText('NCR-9 : Guard <b>missing</b>')
  // The action is already completed while the question is still open: the answer decides about the
  // finding alone.
  expect(store.get('preventive', _id)).toMatchObject({
    state: 'Completed',
    completionDate: expect.any(Number),
  })
  await button(dialog, 'Yes').click()
  await expect(page.getByText('The related records have been completed.')).toBeVisible()
  expect(store.get('non-conformity', origin._id)!.state).toBe('Completed')

  await move(page, 'Reopen')
  await expect(button(page, 'Complete')).toBeEnabled()
  // Reopening has to clear the date as well, or the open action would look as if it had been
  // finished.
  expect(store.get('preventive', _id)!.completionDate).toBeUndefined()
})

test('form rows of both type names are completed first, and one that fails is named', async ({
  page,
  server,
}) => {
  const rows = ['r1', 'r2'].map((code) => ({ code, completed: false }))
  const form = server.store.put('form', {
    ...server.store.get('form', largeAssessmentId)!,
    data: { risks: rows },
  })
  // Form rows aren't records of their own. They are reached through parentId, the form in whose
  // data they lie.
  const row = (_id: string, type: string) => ({ _id, type, name: `Row ${_id}`, parentId: form._id })
  const { _id } = prepareAction(server.store, {
    stemmingEntityRefs: [
      row('r1', 'FORM_INPUT_ITEM'),
      row('r2', 'com.halvestor.tulan.model.form.FormInputItem'),
      prepareOrigin(server.store),
    ],
  })
  // Lets one of the two rows fail, so the message has something to name and the other row shows
  // that it was completed regardless.
  server.control.addRule({ path: `tulan/form/${form._id}/r2/complete`, status: 500 })
  const asked: string[] = []
  // Keeps the end of each address from complete onwards, with the row's code if there is one: a
  // request for row r1 adds r1/complete, the one for the other origins
  // /complete-stemming-entities. Addresses that don't fit add nothing. The listener is registered
  // before the sign-in and so sees script files too.
  page.on(
    'request',
    (request) => void asked.push(...(/(r\d\/|\/)complete.*/.exec(request.url())?.slice(0, 1) ?? [])),
  )
  await signIn(page, 'admin')
  await page.goto(`/main#/preventive/${_id}`)
  await move(page, 'Complete')
  await button(page.getByRole('dialog'), 'Yes').click()
  await expect(page.getByText('these records could not be: Row r2')).toBeVisible()
  await expect(page.getByText('The related records have been completed.')).toBeHidden()
  // Entries with a dot are names of files that happen to fit the pattern. What remains must be in
  // this order: rows first, then the rest, even though r2 failed.
  expect(asked.filter((path) => !path.includes('.'))).toEqual([
    'r1/complete',
    'r2/complete',
    '/complete-stemming-entities',
  ])
  expect(server.store.get('form', form._id)!.data).toMatchObject({
    risks: [{ completed: true }, { completed: false }],
  })
})

test('an action that needs an analysis is completed only once it has one', async ({ page, server }) => {
  const { _id } = prepareAction(server.store, { rootCauseIsRequired: true })
  await signIn(page, 'admin')
  await page.goto(`/main#/preventive/${_id}`)
  // A plain click and not the move helper, because the dialog that opens is a refusal and has no
  // note to fill in.
  await button(page, 'Complete').click()
  await expect(page.getByRole('dialog')).toContainText('needs a root-cause analysis')
  await button(page.getByRole('dialog'), 'OK').click()
  await expect(button(page, 'Complete')).toBeEnabled()
  // The refusal must leave the action untouched in the store.
  expect(server.store.get('preventive', _id)!.state).toBe('Open')

  await button(page, 'Analyse root causes').click()
  await page.getByRole('combobox', { name: 'Analysis method' }).click()
  await page.getByRole('option', { name: 'Cause tree' }).click()
  await page.getByRole('textbox', { name: /^Cause 1/ }).fill('No maintenance plan')
  await page.keyboard.press('Enter')
  // Saving the analysis asks for a note like any other change, and only then can the action be
  // completed.
  await move(page, 'Save')
  await move(page, 'Complete')
  await expect(button(page, 'Reopen')).toBeEnabled()
  // The reference proves that the analysis was tied to the action and not just stored.
  expect(server.store.get('preventive', _id)).toMatchObject({
    state: 'Completed',
    rootCauseAnalysisRef: { _id: expect.any(String) },
  })
})

test('an action gets another origin, and its assignee may complete but not edit it', async ({
  page,
  server,
}) => {
  const origin = prepareOrigin(server.store)
  const row = { _id: 'r1', type: 'FORM_INPUT_ITEM', name: 'Row 1', parentId: 'f1' }
  // The doctor is the assignee, which is what the second half of the test needs. The row is an
  // origin that must survive the edit.
  const { _id } = prepareAction(server.store, { assigneeRefs: [doctor], stemmingEntityRefs: [row] })
  await signIn(page, 'admin')
  await page.goto(`/main#/preventive/${_id}`)
  await button(page, 'Edit').click()
  await page.getByRole('combobox', { name: 'Source records' }).fill('Guard <b>')
  await page.getByRole('option', { name: String(origin.name) }).click()
  await move(page, 'Save')
  await expect(page.getByRole('link', { name: String(origin.name) })).toBeVisible()
  // The new origin is added behind the old one, and the array check allows no third.
  expect(server.store.get('preventive', _id)!.stemmingEntityRefs).toMatchObject([row, { _id: origin._id }])

  await reopenAs(page, 'doctor')
  await move(page, 'Complete')
  // Answering No completes the action but leaves the finding open, as the last line of the test
  // checks.
  await button(page.getByRole('dialog'), 'No').click()
  await expect(button(page, 'Reopen')).toBeEnabled()
  await expect(button(page, 'Edit')).toBeHidden()
  expect(server.store.get('non-conformity', origin._id)!.state).toBe('Open')
})

test('the cockpit shows the actions once, as completed of all', async ({ page }) => {
  await signIn(page, 'admin')
  await page.goto('/main#/dashboard')
  // An array of one pattern demands exactly one such link, so an entry shown twice would fail.
  await expect(page.getByRole('main').getByRole('link', { name: /^Corrective action/ })).toHaveText([
    /\d+\s*\/ \d+/,
  ])
})

test('an item finds its action by name, and the next one starts with the same', async ({ page, server }) => {
  prepareAction(server.store)
  await signIn(page, 'admin')
  await page.goto(`${company}/action-item-new`)
  const parent = page.getByRole('combobox', { name: 'Corrective action' })
  await parent.fill('no such thing')
  await expect(page.getByText('No corrective action has this name')).toBeVisible()
  await parent.fill('Fit a guard')
  await page.getByRole('option', { name: 'Fit a guard' }).first().click()
  await expect(page.getByText('No corrective action has this name')).toBeHidden()
  await input(page, 'Action item').fill('Measure')
  await assign(page)
  await button(page, 'Save').click()
  // The button after the save leads to another empty form, which must bring the same action and
  // its due date along.
  await page.locator('.call-to-action').getByRole('button').click()
  await expect(page).toHaveURL(/action-item-new$/)
  await expect(page.getByRole('link', { name: 'Fit a guard' })).toBeVisible()
  await expect(page.getByText('is due on 15/03/2041')).toBeVisible()
})

test('the settings decide which ways of working a new action is offered', async ({ page, server }) => {
  await signIn(page, 'admin')
  // The first answer is that of a server which has no default to give.
  await page.route(
    '**/*CapaBehaviourManagingEntityConfigStrategy',
    (route) => route.fulfill({ json: null }),
    { times: 1 },
  )
  const tenantId = server.store.get('company', companyId('metal'))!.ownerId
  await page.goto(`/main#/managing-entity/${tenantId}/corporate-settings`)
  const card = page.getByRole('region', { name: /CAPA/ })
  await button(card, 'Edit').click()
  // Single action is the only way switched on at this point, so clearing it leaves none and Save
  // is blocked.
  await card.getByLabel('Single action').uncheck()
  await expect(card).toContainText('At least one of the two')
  await expect(button(card, 'Save')).toBeDisabled()
  await button(card, 'Cancel').click()
  // The focus returns to the button that opened the form, so keyboard users don't lose their
  // place.
  await expect(button(card, 'Edit')).toBeFocused()
  await button(card, 'Edit').click()
  // Cancel must have dropped the change made above.
  await expect(card.getByLabel('Single action')).toBeChecked()
  await card.getByLabel('Process with action items').check()
  server.control.addRule({ path: 'tulan/managing-entity-config-strategy', status: 500, times: 1 })
  const refused = page.waitForResponse((answer) => answer.status() === 500)
  await button(card, 'Save').click()
  await refused
  // The same choice is sent again after the 500, so the form must have kept it.
  await button(card, 'Save').click()
  const notice = card.getByRole('status').filter({ hasText: 'Saved' })
  await expect(notice).toBeVisible()
  await expect(button(card, 'Edit')).toBeVisible()
  // The notice is expected to go away by itself, while the card is already back to reading.
  await expect(notice).toBeHidden()
  const settings = server.store
    .all('managing-entity-config-strategy')
    .filter(({ ownerId, _class }) => ownerId === tenantId && /CapaBehaviour/.test(String(_class)))
  // One entry only: saving must not leave a second settings record for the same tenant.
  expect(settings).toMatchObject([{ actionBehaviourEnabled: true, processBehaviourEnabled: true }])

  // Changes the settings behind the page's back. Edit has to fetch them again, or it would show
  // the old choice and overwrite the new one.
  server.store.put('managing-entity-config-strategy', { ...settings[0]!, actionBehaviourEnabled: false })
  await button(card, 'Edit').click()
  await expect(card.getByLabel('Single action')).not.toBeChecked()
  await card.getByLabel('Single action').check()
  await button(card, 'Save').click()
  await expect(button(card, 'Edit')).toBeVisible()

  // This address is redirected to the form's own one. With both ways switched on there is no
  // obvious choice, so saving without one is refused.
  await page.goto(`${company}/preventive/new`)
  await expect(page).toHaveURL(/preventive-new$/)
  await expect(page.getByText('Process with action items')).toBeVisible()
  await button(page, 'Save').click()
  await expect(page.getByRole('alert').getByRole('button', { name: 'Way of working' })).toBeVisible()
})

// Each row gives the task's state, its form key, the address to open, the expected state of the
// action and, if it differs, the state of the task at the moment of saving. Left out, the last one
// equals the first. An action waits while its task is open and is Open at once when the task is
// completed, even if that happened only while the form was being filled in: the second row goes
// from Open to Completed and expects Open.
for (const [taskState, taskFormKey, address, saved, stateByNow = taskState] of [
  ['Open', 'SIMPLETASK', 'wiz/preventive/NEWPREVENTIVE', 'AwaitingTaskCompletion'],
  ['Open', 'SIMPLETASK', 'wiz/preventive/NEWPREVENTIVE', 'Open', 'Completed'],
  ['Open', 'DOFCRE.SAHDEN', '', 'AwaitingTaskCompletion'],
  ['Completed', 'SIMPLETASK', 'view/', 'Open'],
])
  test(`an action added to a ${taskFormKey} task in state ${taskState}, at the save ${stateByNow}, is ${saved}`, async ({
    page,
    server,
  }) => {
    const task = copyOf(server.store, 'simple-task', 'c', { state: taskState, taskFormKey })
    const { _id } = task
    await signIn(page, 'admin')
    // An empty address adds nothing, not even a slash, so the third row opens the task itself.
    await page.goto(`/main#/task/${_id}${address && `/${address}`}`)
    // An address with NEW in it opens the form directly, the others show the task and need the
    // button.
    if (!address!.includes('NEW')) await button(page, 'Add a corrective action').click()
    await input(page, 'Corrective action').fill('Mark the walkway')
    await assign(page)
    // The task changes after the form was loaded, so the expected state can't come from what the
    // page knew then.
    server.store.put('simple-task', { ...task, state: stateByNow })
    await button(page, 'Save').click()
    await expect(page.getByRole('row', { name: 'Mark the walkway' })).toBeVisible()
    expect(named(server.store, 'preventive', 'Mark the walkway')).toMatchObject({
      state: saved,
      stemmingEntityRefs: [{ _id, type: 'com.halvestor.tulan.model.simpletask.SimpleTask' }],
    })

    await page.goto(`${company}/list/preventives`)
    await expect(
      page.getByRole('heading', { name: 'Corrective actions', exact: true, level: 1 }),
    ).toBeVisible()
    // Rows must be there before the search, or the count of 0 would also hold for a list that
    // hasn't loaded.
    await expect(page.getByRole('row', { name: /PRE-/ }).first()).toBeVisible()
    await page.getByRole('main').getByRole('searchbox').fill('Mark the walkway')
    // An action that waits for its task is kept out of the list: 1 row for Open, 0 for the others.
    await expect(page.getByRole('row', { name: /PRE-/ })).toHaveCount(saved === 'Open' ? 1 : 0)
  })

test('actions with scores, and then items of theirs, are imported', async ({ page, server }) => {
  await signIn(page, 'admin')
  await page.goto(`${company}/preventive-import`)
  // The scoring method is chosen first, because the columns for severity and likelihood belong to
  // it.
  await page.getByRole('radio', { name: /matri/i }).first().check()
  await chooseWorkbook(page, [
    ['Name', 'Description', 'Department', 'Person responsible', 'Due date', 'Severity', 'Likelihood'],
    ['Light the yard', 'Dark at night', 'Bakım', doctor.name, '15.03.2041', 4, 3],
  ])
  await button(page, 'Check the file').click()
  await expect(page.getByRole('row', { name: 'Light the yard' })).toContainText(doctor.name!)
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'The corrective actions have been imported' })).toBeVisible()
  const action = named(server.store, 'preventive', 'Light the yard')
  // Severity 4 times likelihood 3 gives the score of 12, which the workbook itself doesn't
  // contain.
  expect(action).toMatchObject({
    state: 'Open',
    riskScoring: { riskScore: 12 },
    assigneeRefs: [{ _id: doctor._id }],
  })

  await page.goto(`${company}/action-item-import`)
  await expect(page.getByRole('heading', { name: 'Import action items', level: 1 })).toBeVisible()
  // The items name their action by its uniqueName, known only after the first import. That action
  // is due on 15.03.2041, so the first item fits and the second is one day late.
  await chooseWorkbook(page, [
    ['Action item', 'Description', 'Due date', 'Corrective action'],
    ['Buy lamps', 'Four of them', '01.03.2041', action.uniqueName],
    ['Mount lamps', 'On the poles', '16.03.2041', action.uniqueName],
  ])
  await button(page, 'Check the file').click()
  await expect(page.getByRole('row', { name: 'Buy lamps' })).toContainText('Light the yard')
  await expect(page.getByRole('row', { name: "can't be due after" })).toContainText('Due date')
  await button(page, 'Save').click()
  // One row is at fault, so the first press of Save asks and this one confirms.
  await button(page, 'Save anyway').click()
  await expect(page.getByRole('heading', { name: 'The action items have been imported' })).toBeVisible()
  expect(named(server.store, 'action-item', 'Buy lamps').parentRef).toMatchObject({ _id: action._id })
})
