/*
 * Follows operations and their steps through creation, relations to other records, deletion and
 * import, with the demo server's store as the measure of what was saved. Steps carry ids of their
 * own, and several tests depend on those: a relation points at a step by id, and an edit has to
 * keep it. Helpers prepare the store before a page is opened, so the page loads the changed
 * records. Where a user works for two tenants, the tests also check which of them owns the new
 * operation.
 */
import type { Page } from '@playwright/test'
import { userRef } from '../../demo-server/seed/accounts.ts'
import { plantId, providerId } from '../../demo-server/seed/tenants.ts'
import type { RunningServer } from '../../demo-server/server.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'
import { chooseWorkbook } from '../workbooks.ts'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const named = ({ store }: RunningServer, path: string, name: string) =>
  store.all(path).find((record) => record.name === name)!
/**
 * Reads the steps from the store at each call, so the lists before and after an edit can be
 * compared.
 */
const stepsOf = (server: RunningServer, name: string) =>
  named(server, 'operation', name).steps as { _id: string; name: string }[]

/** An operation with one risk of its own, and another risk that has nothing to do with it yet. */
function maintenance(server: RunningServer) {
  const operation = named(server, 'operation', 'Makine bakımı')
  // A stored risk of the same owner serves as the pattern, so the two new ones have the remaining
  // fields of a real record.
  const sample = server.store.all('risk').find(({ ownerId }) => ownerId === operation.ownerId)!
  // Repeating one letter 24 times gives an id that is easy to recognise, as in the link checked
  // later.
  const risk = (_id: string, name: string, operationReferences: object[]) =>
    server.store.put('risk', { ...sample, _id: _id.repeat(24), name, operationReferences })
  risk('a', 'Beklenmeyen çalışma', [{ operationRef: operation }])
  risk('b', 'Beklenmeyen basınç', [])
  return operation
}

/**
 * Gives the admin two tenants, so that the owner of a new record is no longer obvious. It has to
 * run before the page under test is opened.
 */
function workForTwoTenants({ store }: RunningServer): void {
  const user = store.get('user', userRef('admin')._id)!
  store.put('user', { ...user, ownerIds: [providerId, plantId] })
}

test.beforeEach(({ page }) => signIn(page, 'admin'))

test('an operation is made with its steps, drawn, printed and inspected', async ({ page, server }) => {
  await page.goto('/main#/list/operations')
  await button(page, 'New operation').click()
  await expect(button(page, 'Save')).toBeDisabled()
  await page.getByRole('textbox', { name: 'Operation name' }).fill('Tank cleaning')
  await page.getByRole('radio', { name: 'Non-routine' }).check()
  for (const name of ['Drain', 'Wait', 'Measure the air']) {
    await button(page, 'Add a step').click()
    // A further step cannot be added while the new one is empty. The typing that follows goes to
    // whatever has the focus, so it also proves that the new step receives it.
    await expect(button(page, 'Add a step')).toBeDisabled()
    await page.keyboard.type(name)
  }
  await button(page, 'Delete: Step 2').click()
  // Removing the middle step “Wait” moves the third one up, and its field is numbered anew.
  await expect(page.getByRole('textbox', { name: 'Step 2' })).toHaveValue('Measure the air')
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'The operation has been created' })).toBeVisible()
  await expect(page.getByRole('region', { name: 'Diagram' })).toContainText('Measure the air')

  // Listens on the whole context, since the document may open in another tab, and starts before
  // the click that triggers it.
  const opened = page.context().waitForEvent('request', (request) => request.url().includes('/pdf/jsa/'))
  await button(page, 'Job safety analysis').click()
  await page.locator('.v-menu').getByText('Download').click()
  // Fetches the same address once more to get at the bytes; `page.request` shares the cookies of
  // the signed-in page.
  const pdf = (await (await page.request.get((await opened).url())).body()).toString('latin1')
  // `[^]*` also matches line breaks, so the two steps may stand anywhere in the file as long as
  // their order and numbers are right.
  expect(pdf).toMatch(/1\. Drain[^]*2\. Measure the air/)

  const steps = stepsOf(server, 'Tank cleaning')
  await button(page, 'Edit').click()
  await button(page, 'Save').click()
  await expect(button(page, 'Edit')).toBeVisible()
  // Saving without a change must leave the ids as they were, not just the names, or relations to
  // the steps would be lost.
  expect(stepsOf(server, 'Tank cleaning')).toEqual(steps)

  await page
    .getByRole('region', { name: 'Related inspections' })
    .getByRole('button', { name: 'New inspection' })
    .first()
    .click()
  await page.getByRole('option', { name: 'Mavikum Tersanecilik' }).click()
  await expect(page).toHaveURL(/#\/company\/.*inspection/)
  await expect(page.getByRole('combobox', { name: 'Inspected' })).toHaveValue('Tank cleaning')
})

test('records are related to a step, also those that the operation has already', async ({ page, server }) => {
  const { _id } = maintenance(server)
  const dialog = page.getByRole('dialog', { name: 'Choose the records to relate' })
  const search = dialog.getByRole('combobox', { name: 'Records to relate' })
  // A function and not a value, because the list of requests grows during the test.
  const sent = () => server.control.requests.filter(({ path }) => path.includes('add-operation-references'))
  await page.goto(`/main#/operation/${_id}`)
  await button(page, 'Relate').click()
  await button(page, 'Save').click()
  await expect(dialog).toBeHidden()
  // Saving with nothing chosen closes the dialog without a request to the server.
  expect(sent()).toEqual([])

  await button(page, 'Relate').click()
  await search.fill('Beklenmeyen')
  // Both risks match the text, but one is related to the operation already. With no step chosen,
  // just the other is offered.
  await expect(page.getByRole('option')).toHaveText([/basınç/])
  await search.press('Escape')
  await dialog.getByRole('combobox', { name: 'Operation steps' }).fill('Parça')
  await page.getByRole('option', { name: 'Parça değişimi' }).click()
  await search.fill('Beklenmeyen')
  // Once a step is chosen the same risk can be picked, as it is not yet related to that step.
  await page.getByRole('option', { name: 'Beklenmeyen çalışma' }).click()
  await search.blur()
  // The first save fails and the second succeeds with no new input, so the dialog has to keep the
  // choice after an error.
  server.control.addRule({ path: '*add-operation-references*', status: 500, times: 1 })
  await button(page, 'Save').click()
  await expect(page.getByText('The server could not complete the request')).toBeVisible()
  await button(page, 'Save').click()
  const step = page
    .getByRole('region', { name: 'Operation steps' })
    .getByRole('row', { name: 'Parça değişimi' })
  await expect(step).toContainText('Beklenmeyen çalışma')
  await expect(step.getByRole('link')).toHaveAttribute('href', `#/risk/${'a'.repeat(24)}`)
  // Below the operation, and below its step.
  await expect(page.getByRole('treeitem', { name: 'Beklenmeyen çalışma' })).toHaveCount(2)
  // The last request is the repeated one. Its path names the operation and then the second step,
  // which has index 1.
  expect(sent().at(-1)!.path).toContain(`${_id}/${stepsOf(server, 'Makine bakımı')[1]!._id}`)

  await button(page, 'Edit').click()
  await button(page, 'Delete: Step 2').click()
  const removal = page.getByRole('dialog', { name: 'Remove the step “Parça değişimi”?' })
  // Removing a step names the record that hangs on it, and cancelling has to leave the step in
  // place.
  await expect(removal).toContainText('Beklenmeyen çalışma')
  await removal.getByRole('button', { name: 'Cancel' }).click()
  await expect(page.getByRole('textbox', { name: 'Step 2' })).toHaveValue('Parça değişimi')
  await button(page, 'Cancel').click()

  const saved = page.waitForEvent('download')
  await page.getByRole('region', { name: /^Risk/ }).getByRole('button', { name: 'Export' }).click()
  await page.locator('.v-menu').getByText('Detailed Excel', { exact: true }).click()
  expect((await saved).suggestedFilename()).toMatch(/^Detailed.Risk.Report/)
  const { body } = server.control.requests.findLast(({ path }) => path.endsWith('risk/excel-report'))!
  // Searching the body as text finds the filter at whatever depth it stands, and shows that the
  // report is limited to this operation.
  expect(JSON.stringify(body)).toContain(`"operationIdsIn":["${_id}"]`)
})

test('a failed read of the related records is told, and deleting warns of them', async ({ page, server }) => {
  const { _id } = maintenance(server)
  const warning = page.getByRole('dialog', { name: 'Other records refer to this operation' })
  // One failed read is enough: the page must say so, and “Relate” is awaited only after the second
  // try.
  server.control.addRule({ path: '*operation-owners*', status: 500, times: 1 })
  await page.goto(`/main#/operation/${_id}`)
  await expect(page.getByText('The records related to this operation could not be loaded.')).toBeVisible()
  await button(page, 'Try again').click()
  await expect(button(page, 'Relate')).toBeVisible()

  await button(page, 'Delete').click()
  await warning.getByRole('button', { name: 'Cancel' }).click()
  // Cancelling the warning must end the deletion, with no second question behind it.
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await button(page, 'Delete').click()
  await warning.getByRole('button', { name: 'Delete' }).click()
  // Two dialogs follow each other. The next locator takes any dialog, so the warning has to be
  // gone before it is used.
  await expect(warning).toBeHidden()
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /^(Delete|OK)$/ })
    .click()
  await expect(page).toHaveURL(/list\/operations$/)
  expect(server.store.get('operation', _id)).toBeUndefined()
})

test('another record defines the first operation, chooses a step, and keeps it once that is archived', async ({
  page,
  server,
}) => {
  workForTwoTenants(server)
  // Empties the list, so the operation defined below is the first one there is.
  for (const { _id } of server.store.all('operation')) server.store.remove('operation', _id)
  const chemical = named(server, 'chemical-product', 'Asetilen')
  // The chemical is moved to one of the two tenants, and the operation defined from it has to get
  // the same owner.
  server.store.put('chemical-product', { ...chemical, ownerId: plantId })
  await page.goto(`/main#/chemical-product/${chemical._id}?beingEdited=true`)
  await page.getByRole('group', { name: 'Operations' }).getByRole('button', { name: 'Define' }).click()
  const dialog = page.getByRole('dialog', { name: 'New operation' })
  await dialog.getByRole('textbox', { name: 'Operation name' }).fill('Flame cutting')
  await dialog.getByRole('radio', { name: 'Routine', exact: true }).check()
  await dialog.getByRole('button', { name: 'Add a step' }).click()
  await dialog.getByRole('textbox', { name: 'Step 1' }).fill('Open the valves')
  await dialog.getByRole('button', { name: 'Save', exact: true }).click()

  const select = page.getByRole('combobox', { name: 'Operations' })
  await select.fill('flame')
  // The search text is the name of the operation, yet its step is offered as a choice of its own.
  await page.getByRole('option', { name: 'Step: Open the valves' }).click()
  await select.blur()
  await expect(page.locator('.v-chip', { hasText: 'Flame cutting - Open the valves' })).toBeVisible()
  await button(page, 'Save').click()
  await page.getByRole('link', { name: 'Flame cutting' }).click()
  await expect(page.getByRole('row', { name: 'Open the valves' })).toContainText('Asetilen')

  const operation = named(server, 'operation', 'Flame cutting')
  expect(operation.ownerId).toBe(plantId)
  // The relation already saved must outlast the archiving, although the form is opened and saved
  // again.
  server.store.put('operation', { ...operation, archived: true })
  // Copied from the record as read before the archiving, so “Brazing” is not archived and can be
  // chosen. Without steps, it is related as a whole.
  server.store.put('operation', { ...operation, _id: 'c'.repeat(24), name: 'Brazing', steps: [] })
  await page.goto(`/main#/chemical-product/${chemical._id}?beingEdited=true`)
  await select.fill('brazing')
  await page.getByRole('option', { name: 'Brazing' }).click()
  await select.blur()
  await button(page, 'Save').click()
  await expect(button(page, 'Edit')).toBeVisible()
  // Order and length count here: the archived operation keeps its step, and the new one is added
  // behind it.
  expect(named(server, 'chemical-product', 'Asetilen').operationReferences).toMatchObject([
    { operationRef: { name: 'Flame cutting' }, operationStepRef: { name: 'Open the valves' } },
    { operationRef: { name: 'Brazing' } },
  ])
})

test('an import reads steps from rows and from one cell, and stores what was corrected', async ({
  page,
  server,
}) => {
  workForTwoTenants(server)
  await page.goto('/main#/list/operations')
  await page.getByRole('main').getByRole('button', { name: 'Import' }).click()
  await page.getByRole('option', { name: 'Brackwater Castings' }).click()
  // The two rows of OPR-1 belong together by their code, although another operation stands between
  // them. OPR-2 lists its steps in one cell, split at the semicolons; the empty piece after the
  // last one must not become a step.
  await chooseWorkbook(page, [
    ['Operation code', 'Operation name', 'Description', 'Step name', 'Regularity'],
    ['OPR-1', 'Painting', 'Hulls', 'Sand', 'Routine'],
    ['OPR-2', 'Lifting', 'Blocks', 'Sling; Lift; ', 'Non-routine'],
    ['OPR-1', 'Painting', 'Hulls', 'Spray', 'Routine'],
  ])
  await button(page, 'Check the file').click()
  // Focus alone has to open the cell, with one field for each step that was read from it.
  await page.getByRole('button', { name: 'Sling; Lift' }).focus()
  await page.getByRole('textbox', { name: 'Step 2' }).fill('Lift slowly')
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'The operations have been imported' })).toBeVisible()
  // Ids are made during the import, so any text will do for them, while names and order must match
  // exactly.
  const withIds = (...names: string[]) => names.map((name) => ({ _id: expect.any(String), name }))
  expect(stepsOf(server, 'Painting')).toEqual(withIds('Sand', 'Spray'))
  expect(stepsOf(server, 'Lifting')).toEqual(withIds('Sling', 'Lift slowly'))
  // The operation belongs to the tenant picked at the start of the import.
  expect(named(server, 'operation', 'Lifting').ownerId).toBe(plantId)
})
