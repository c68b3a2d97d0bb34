/*
 * Exercises the root cause editor inside the records that own an analysis, from entering causes to
 * drawing them and following a category back to its records. An analysis and its owner point at
 * each other, and the tests check both directions in the store after each kind of save. Helpers
 * pick seeded records by their properties, act within the editor, and reduce the request log to a
 * short list of writes whose order is compared. Most tests prepare an owner, sign in, open it,
 * edit, and wait for the header's Edit button before they read the store.
 */
import type { Locator, Page } from '@playwright/test'
import type { Store, StoredRecord } from '../../demo-server/records/store.ts'
import { userRef } from '../../demo-server/seed/accounts.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

/**
 * The causes form a flat list in which index gives the place in the tree: "2.1" is the first
 * sub-cause of "2". The owner's reference is what links an analysis to its record even when the
 * record has lost its own.
 */
interface Analysis extends StoredRecord {
  rootCauseAnalysisOwnerEntityRef: { _id: string; name: string }
  content: { items: { _id: string; index: string; name?: string }[]; methodInfo: object }
}

const button = (within: Page | Locator, name: string) => within.getByRole('button', { name, exact: true })
const editor = (page: Page) => page.getByRole('region', { name: 'Root cause analysis', exact: true })
/**
 * The row headers hold the names of the causes, in the order of the table, so comparing their
 * texts checks names, order and number at once.
 */
const names = (page: Page) => editor(page).getByRole('rowheader')
const card = (page: Page) => editor(page).getByRole('form')
/**
 * The field's name carries the index of the cause being typed, such as "Cause 1.2", so the pattern
 * fixes only its beginning.
 */
const causeField = (page: Page) => card(page).getByRole('textbox', { name: /^Cause/ })
/**
 * Limits the search to the record's header, because the cause card and the dialogs have Save and
 * Cancel buttons of their own.
 */
const header = (page: Page, name: string) => button(page.locator('.record-header'), name)
const notice = (page: Page) => page.getByRole('alert').filter({ hasText: 'requires a root cause analysis' })
/**
 * Gives undefined for a missing reference, so it can be used both to compare ids and to ask
 * whether there is one.
 */
const idOf = (reference: unknown) => (reference as { _id?: string } | undefined)?._id

/**
 * The field must lie in the editor, but the options are sought on the whole page. Unlike the
 * field's name, the option has to match exactly one entry, or the click fails.
 */
async function choose(page: Page, field: string, option: string | RegExp): Promise<void> {
  await editor(page).getByRole('combobox', { name: field }).click()
  await page.getByRole('option', { name: option }).click()
}

/**
 * Types into whatever has the focus, so the first cause needs a card that is already open and
 * focused. Enter adds the cause and opens the next card, which leaves an empty one open at the
 * end.
 */
async function enter(page: Page, ...causes: string[]): Promise<void> {
  for (const cause of causes) {
    await expect(causeField(page)).toBeFocused()
    await page.keyboard.insertText(cause)
    await page.keyboard.press('Enter')
    await expect(names(page).filter({ hasText: cause })).toBeVisible()
  }
}

/**
 * Plans an action for the cause with this index and returns once its link is in the table. By then
 * the action is stored, although the owner may still be unsaved.
 */
async function planAction(page: Page, index: string, name: string): Promise<void> {
  await button(editor(page), `Add a corrective action: ${index}`).click()
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('textbox').first().fill(name)
  await dialog.getByRole('combobox', { name: 'Person responsible' }).fill('Defne')
  await page.getByRole('option', { name: 'Defne Yalınkaya' }).first().click()
  await button(dialog, 'Save').click()
  await expect(editor(page).getByRole('link', { name })).toBeVisible()
}

/** Saves the owner, whose history asks what has changed. */
async function save(page: Page): Promise<void> {
  // Returns right after the dialog's Save is clicked, without waiting for the requests. Callers
  // wait for the header's Edit button or for the failure message before they go on.
  await header(page, 'Save').click()
  await page.getByRole('dialog').getByRole('textbox').fill('Causes')
  await button(page.getByRole('dialog'), 'Save').click()
}

/**
 * Finds an open metal record with no analysis and marks it as requiring one, which makes the
 * notice appear. The seed must hold such a record under the given path.
 */
function withoutAnalysis(store: Store, path: string): StoredRecord {
  const found = store
    .all(path)
    .find(
      (one) =>
        idOf(one.companyRef) === companyId('metal') && !one.rootCauseAnalysisRef && one.state === 'Open',
    )!
  return store.put(path, { ...found, rootCauseIsRequired: true })
}

const analysed = (store: Store, path: string) =>
  store
    .all(path)
    .find((one) => idOf(one.companyRef) === companyId('metal') && idOf(one.rootCauseAnalysisRef))!

const analyses = (store: Store) => store.all<Analysis>('root-cause')
/**
 * Searches from the side of the analysis and returns a list, so a test can notice a duplicate as
 * well as a missing one.
 */
const analysisOf = (store: Store, owner: { _id: string }) =>
  analyses(store).filter(
    ({ rootCauseAnalysisOwnerEntityRef }) => rootCauseAnalysisOwnerEntityRef._id === owner._id,
  )
/**
 * Identifies a seeded analysis by its number of causes, so that number must stay unique in the
 * seed or another analysis may be picked.
 */
const withCauses = (store: Store, count: number) =>
  analyses(store).find(({ content }) => content.items.length === count)!

/**
 * Turns a PUT to tulan/near-miss into "PUT near-miss". The pattern ends right after the type, so
 * queries such as tulan/root-cause/query and deletions by id are left out. Failed requests count
 * too.
 */
const writes = (requests: { method: string; path: string }[]) =>
  requests
    .filter(({ method, path }) => method !== 'GET' && /^tulan\/(near-miss|root-cause|preventive)$/.test(path))
    .map(({ method, path }) => `${method} ${path.slice('tulan/'.length)}`)

test('an analysis is entered, gets an action, and is saved with its owner', async ({ page, server }) => {
  const owner = withoutAnalysis(server.store, 'near-miss')
  await signIn(page, 'admin')
  await page.goto(`/main#/near-miss/${owner._id}`)
  await button(notice(page), 'Analyse root causes').click()
  await choose(page, 'Analysis method', 'Cause tree')
  await enter(page, 'Load was not secured', 'Nobody was watching')
  await button(editor(page), 'Add a sub-cause: 1').click()

  await causeField(page).fill('No straps on the truck')
  // This sub-cause is marked as critical and is refused until it has a category. The two main
  // causes before it were added without one.
  await card(page).getByLabel('Critical factor').check()
  await button(card(page), 'Add').click()
  await expect(card(page).getByRole('combobox', { name: 'Category' })).toHaveAttribute('aria-invalid', 'true')
  await choose(page, 'Category', /^Job factors > Procedures > No procedure/)
  await button(card(page), 'Add').click()
  // After a sub-cause is added, the card moves on to the next place at the same level, here 1.2
  // after 1.1.
  await expect(causeField(page)).toHaveAccessibleName(/^Cause 1\.2/)

  // Moving a cause takes its branch along: "Load was not secured" changes from 1 to 2, and its
  // sub-cause from 1.1 to 2.1.
  await button(editor(page), 'Move up: 2').click()
  await expect(names(page)).toHaveText([
    'Nobody was watching',
    'Load was not secured',
    'No straps on the truck',
  ])
  await planAction(page, '2.1', 'Buy straps')
  const action = server.store.all('preventive').find(({ name }) => name === 'Buy straps')!
  // The supervisor is the signed-in account, not the person chosen as responsible in the dialog.
  expect(idOf(action.supervisingUserRef)).toBe(userRef('admin')._id)

  // The empty card that this opens is not stored.
  await button(editor(page), 'Add a main cause').click()
  await save(page)
  await expect(header(page, 'Edit')).toBeVisible()
  // The first POST comes from planning the action, the other four from the save. The owner is
  // written twice because it has to refer to the analysis, whose id exists only after POST
  // root-cause.
  const first = ['POST preventive', 'PUT near-miss', 'POST root-cause', 'PUT preventive', 'PUT near-miss']
  expect(writes(server.control.requests)).toEqual(first)
  const [stored] = analysisOf(server.store, owner)
  // Three items, numbered as they stood after the move. A fourth would mean that the empty card
  // had been stored.
  expect(stored!.content.items.map(({ index }) => index)).toEqual(['1', '2', '2.1'])
  expect(idOf(server.store.get('near-miss', owner._id)!.rootCauseAnalysisRef)).toBe(stored!._id)

  await header(page, 'Edit').click()
  await button(editor(page), 'Edit: 1').click()
  await causeField(page).fill('No banksman')
  await save(page)
  await expect(header(page, 'Edit')).toBeVisible()
  // The link between the two exists by now, so a changed cause costs one write for the owner and
  // one for the analysis.
  expect(writes(server.control.requests)).toEqual([...first, 'PUT near-miss', 'PUT root-cause'])

  await page.reload()
  await expect(names(page).first()).toHaveText('No banksman')
  // The pattern follows the columns from left to right: the cause, the critical factor, the
  // category and the action.
  await expect(
    editor(page).getByRole('row', { name: /No straps.*Yes.*No procedure.*Buy straps/ }),
  ).toBeVisible()
})

test('a failed save keeps what was typed, and the second try stores nothing twice', async ({
  page,
  server,
}) => {
  const owner = withoutAnalysis(server.store, 'near-miss')
  await signIn(page, 'admin')
  await page.goto(`/main#/near-miss/${owner._id}`)
  await button(notice(page), 'Analyse root causes').click()
  await choose(page, 'Analysis method', 'Five whys')
  await enter(page, 'Wet floor')

  // Hits the second write of the save: the owner has already been stored when the analysis fails.
  server.control.addRule({ path: 'tulan/root-cause', method: 'POST', status: 500, times: 1, delay: 200 })
  await save(page)
  // The notice about a required analysis can be an alert as well. Asking for a button named
  // "again" singles out the failure message.
  const failure = page.getByRole('alert').filter({ has: page.getByRole('button', { name: /again/ }) })
  await expect(failure).toContainText('Root cause analysis')
  await expect(names(page)).toHaveText(['Wet floor'])

  server.control.addRule({ path: 'tulan/near-miss', method: 'PUT', status: 500, times: 1 })
  await failure.getByRole('button').click()
  // Two writes came from the save and two from the first retry, whose PUT fails. Waiting for the
  // fourth keeps the next click from coming before that retry has been sent.
  await expect.poll(() => writes(server.control.requests)).toHaveLength(4)
  await failure.getByRole('button').click()
  await expect(header(page, 'Edit')).toBeVisible()
  // The second retry repeats only the step that failed. A further POST root-cause here would mean
  // a second analysis for the same owner.
  expect(writes(server.control.requests).slice(2)).toEqual([
    'POST root-cause',
    'PUT near-miss',
    'PUT near-miss',
  ])
  // The second element must be undefined, which proves that the owner has a single analysis.
  const [stored, second] = analysisOf(server.store, owner)
  expect([idOf(server.store.get('near-miss', owner._id)!.rootCauseAnalysisRef), second]).toEqual([
    stored!._id,
    undefined,
  ])
})

test('cancelling restores a cause, the method and the whole analysis', async ({ page, server }) => {
  const { rootCauseAnalysisOwnerEntityRef: owner, content } = withCauses(server.store, 12)
  // The names are copied before anything is edited and serve as the reference for both
  // restorations below.
  const stored = content.items.map(({ name }) => name!)
  await signIn(page, 'admin')
  await page.goto(`/main#/incident/${owner._id}`)
  await header(page, 'Edit').click()

  await button(editor(page), 'Edit: 1').click()
  await causeField(page).fill('Something else')
  await button(card(page), 'Cancel').click()
  await expect(button(editor(page), 'Edit: 1')).toBeFocused()
  // Choosing another method asks for confirmation first. Cancelling there has to put the old
  // method back in the field and leave the causes alone.
  await choose(page, 'Analysis method', 'Five whys')
  await button(page.getByRole('dialog'), 'Cancel').click()
  await expect(editor(page).getByRole('combobox', { name: 'Analysis method' })).toHaveValue('Cause tree')
  await expect(names(page)).toHaveText(stored)

  // A letter right after "Delete " means the button of an action, such as "Delete A mistake". The
  // buttons of causes read "Delete: 1" and do not match.
  const action = editor(page).getByRole('button', { name: /^Delete \p{L}/u })
  server.control.addRule({ path: 'tulan/preventive/*', method: 'DELETE', status: 500, times: 1 })
  // The first deletion fails and the action stays, the second succeeds. The wait for the answer
  // keeps the count of 1 from passing too early.
  for (const left of [1, 0]) {
    await action.click()
    const answered = page.waitForResponse((answer) => answer.request().method() === 'DELETE')
    await page
      .getByRole('dialog')
      .getByRole('button', { name: /^(Yes|Delete)/ })
      .click()
    await answered
    await expect(action).toHaveCount(left)
  }

  await choose(page, 'Analysis method', 'List of causes')
  await button(page, 'Continue').click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(causeField(page)).toBeFocused()
  await button(editor(page), 'Change properties').click()
  await editor(page).getByRole('radiogroup', { name: 'Critical factors' }).getByLabel('Yes').check()
  // Choosing the radio button took the focus away, and enter insists that the field has it.
  await causeField(page).focus()
  await enter(page, 'Only cause')
  await expect(editor(page).getByRole('columnheader', { name: 'Critical factor' })).toBeVisible()
  // The properties can be changed while the list is empty. Once the first cause is in, the button
  // goes.
  await expect(button(editor(page), 'Change properties')).toBeHidden()
  await expect(editor(page).getByRole('heading', { name: 'Diagram' })).toBeHidden()
  await header(page, 'Cancel').click()
  // Cancelling the record's edit undoes the confirmed change of method too, and all twelve causes
  // are back.
  await expect(names(page)).toHaveText(stored)
})

test('an analysis that could not be read is not replaced, and an emptied one is stored', async ({
  page,
  server,
}) => {
  const finding = server.store.all('non-conformity').find(({ rootCauseAnalysisRef }) => rootCauseAnalysisRef)!
  // Sets the state to Open so that the finding can be edited, whatever state it was seeded with.
  server.store.put('non-conformity', { ...finding, state: 'Open' })
  // The two failures are used up before "Try again" is clicked, so that attempt reads the
  // analysis.
  server.control.addRule({ path: 'tulan/root-cause/query', status: 500, times: 2 })
  await signIn(page, 'admin')
  await page.goto(`/main#/root-cause-proxy-state/${idOf(finding.rootCauseAnalysisRef)}`)
  await header(page, 'Edit').click()
  await expect(editor(page).getByRole('alert')).toBeVisible()
  // Without a method field no new analysis can be begun over the one that exists but could not be
  // read.
  await expect(editor(page).getByRole('combobox')).toHaveCount(0)
  await expect(notice(page)).toBeHidden()

  await button(editor(page), 'Try again').click()
  await button(editor(page), 'Delete: 1').click()
  await save(page)
  await expect(header(page, 'Edit')).toBeVisible()
  // One analysis with an empty list: deleting cause 1 took everything below it, and the emptied
  // analysis was stored, not removed.
  expect(analysisOf(server.store, finding).map(({ content }) => content.items)).toEqual([[]])
})

test("a cause's action outlives a cancelled edit, and a deleted one leaves its owner", async ({
  page,
  server,
}) => {
  const owner = analysed(server.store, 'near-miss')
  await signIn(page, 'admin')
  await page.goto(`/main#/near-miss/${owner._id}`)
  await header(page, 'Edit').click()
  await planAction(page, '1.1', 'Plan the rounds')
  await header(page, 'Cancel').click()
  // Only the action is written. Neither the owner nor the analysis appears, as the edit was
  // cancelled. Polling is needed because the click does not wait for the requests.
  await expect.poll(() => writes(server.control.requests)).toEqual(['POST preventive', 'PUT preventive'])
  await page.reload()
  await expect(editor(page).getByRole('row', { name: /^1\.1 .*Plan the rounds/ })).toBeVisible()

  await header(page, 'Edit').click()
  await planAction(page, '1', 'A mistake')
  await button(editor(page), 'Delete A mistake').click()
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /^(Yes|Delete)/ })
    .click()
  await expect(editor(page).getByRole('link', { name: 'A mistake' })).toBeHidden()
  await save(page)
  await expect(header(page, 'Edit')).toBeVisible()
  // Saving after the deletion must not leave a reference to the deleted action in the owner.
  expect(server.store.get('near-miss', owner._id)!.stemmingEntityRefs).toEqual([])
})

test('an analysis that was only started is still missing, and one its owner lost is found', async ({
  page,
  server,
}) => {
  const started = withoutAnalysis(server.store, 'near-miss')
  await signIn(page, 'admin')
  await page.goto(`/main#/near-miss/${started._id}`)
  await button(notice(page), 'Analyse root causes').click()
  // Nothing was entered, not even a method, so the save does not count as an analysis and the
  // notice stays.
  await save(page)
  await expect(header(page, 'Edit')).toBeVisible()
  await expect(notice(page)).toBeVisible()

  // Takes the reference out of the record and stores the rest, which leaves an analysis that knows
  // its owner while the owner no longer knows it.
  const { rootCauseAnalysisRef: lost, ...owner } = analysed(server.store, 'near-miss')
  server.store.put('near-miss', owner)
  await page.goto(`/main#/near-miss/${owner._id}`)
  await expect(names(page)).toHaveCount(4)
  await header(page, 'Edit').click()
  await save(page)
  await expect(header(page, 'Edit')).toBeVisible()
  // An ordinary save, with nothing changed by hand, restores the lost reference.
  expect(idOf(server.store.get('near-miss', owner._id)!.rootCauseAnalysisRef)).toBe(idOf(lost))
})

test('without the rights to write one, an analysis is only shown', async ({ page, server }) => {
  // Passes the real account answer on with "ROOTCAUSE_CREATE":true turned to false, and likewise
  // for the MODIFY rights. It must be in place before signing in, as the page takes its rights
  // from that answer. The pattern expects JSON without spaces after the colon.
  await page.route('**/rest/account', async (route) => {
    const text = await (await route.fetch()).text()
    await route.fulfill({
      json: JSON.parse(text.replace(/("ROOTCAUSE_(CREATE|MODIFY\w+)"):true/g, '$1:false')),
    })
  })
  await signIn(page, 'admin')
  await page.goto(`/main#/near-miss/${analysed(server.store, 'near-miss')._id}`)
  await header(page, 'Edit').click()
  // Waiting for the four causes first gives the next line its meaning, since an empty editor has
  // no inputs either.
  await expect(names(page)).toHaveCount(4)
  await expect(editor(page).locator('input, table button')).toHaveCount(0)

  await page.goto(`/main#/non-conformity/${withoutAnalysis(server.store, 'non-conformity')._id}`)
  await expect(header(page, 'Edit')).toBeVisible()
  await expect(notice(page)).toBeVisible()
  // The notice still tells that an analysis is required, but offers no button to a user who may
  // not create one.
  await expect(notice(page).getByRole('button')).toHaveCount(0)
})

for (const path of ['non-conformity', 'preventive'])
  test(`the notice of a ${path} goes when its analysis is stored`, async ({ page, server }) => {
    const owner = withoutAnalysis(server.store, path)
    await signIn(page, 'admin')
    await page.goto(`/main#/${path}/${owner._id}`)
    await button(notice(page), 'Analyse root causes').click()
    await expect(editor(page)).toBeInViewport()
    await choose(page, 'Analysis method', 'Five whys')
    // The text is left in the card without pressing Enter or Add. Saving the owner has to take it
    // along, whereas an empty card is dropped.
    await causeField(page).fill('Typed and not yet added')
    await save(page)
    await expect(header(page, 'Edit')).toBeVisible()
    await expect(names(page)).toHaveText(['Typed and not yet added'])
    await expect(notice(page)).toBeHidden()
    const [stored] = analysisOf(server.store, owner)
    expect(idOf(server.store.get(path, owner._id)!.rootCauseAnalysisRef)).toBe(stored!._id)
  })

/** Whether the diagram's text is at least 11 pixels high, and how many of its nodes are out of sight. */
const legibility = (page: Page) =>
  editor(page)
    .getByRole('tree')
    .evaluate((tree: SVGGElement) => {
      // Runs in the browser. The matrix's a is the horizontal scale from drawing units to screen
      // pixels, so a font of 14 at scale 0.8 gives 11.2 and is readable, while 0.75 gives 10.5 and
      // is not. Only the left and right edges are compared, so nodes below the frame do not count
      // as cut off.
      const frame = tree.ownerSVGElement!.getBoundingClientRect()
      const boxes = [...tree.children].map((node) => node.getBoundingClientRect())
      return {
        isReadable: parseFloat(getComputedStyle(tree).fontSize) * tree.getScreenCTM()!.a >= 11,
        cutOff: boxes.filter(({ left, right }) => left < frame.left || right > frame.right).length,
      }
    })

test('sixty causes are drawn in each view, reached by keys, and the choice is kept', async ({
  page,
  server,
}) => {
  const { content, rootCauseAnalysisOwnerEntityRef: owner } = withCauses(server.store, 60)
  await signIn(page, 'admin')
  await page.setViewportSize({ width: 1440, height: 900 })
  // The address names a single cause, the sixth in the list. The page has to find the incident it
  // belongs to and scroll to the analysis.
  await page.goto(`/main#/root-cause-leaf-proxy-state/${content.items[5]!._id}`)
  await expect(page).toHaveURL(new RegExp(`/incident/${owner._id}`))
  await expect(editor(page).getByRole('heading', { name: 'Root cause analysis' })).toBeInViewport()

  const nodes = editor(page).getByRole('treeitem')
  await expect(nodes).toHaveCount(67)
  // Polled because the drawing may still be adjusting its size when the nodes first appear.
  await expect.poll(() => legibility(page)).toEqual({ isReadable: true, cutOff: 0 })
  await nodes.first().focus()
  for (const key of ['ArrowLeft', 'ArrowDown', 'ArrowLeft']) await page.keyboard.press(key)
  await expect(editor(page).getByRole('treeitem', { name: 'İskele merdiveni güvenli değildi' })).toBeFocused()

  await header(page, 'Edit').click()
  // The last view in this list is the one that is saved, so its position matters: the reload below
  // expects exactly that tree.
  for (const view of ['Tree', 'Fishbone', 'Tree, right to left']) {
    await editor(page).getByRole('radio', { name: view, exact: true }).check()
    // Sixty causes give 61 nodes, one more than there are causes. The count is taken inside the
    // tree named after the view, so a drawing left from the view before cannot pass.
    await expect(
      editor(page).getByRole('tree', { name: view, exact: true }).getByRole('treeitem'),
    ).toHaveCount(61)
    // Eighteen bones in a row are wider than any page.
    const whole = view === 'Fishbone' ? {} : { cutOff: 0 }
    await expect.poll(() => legibility(page)).toMatchObject({ isReadable: true, ...whole })
  }
  await save(page)
  await expect(header(page, 'Edit')).toBeVisible()
  await page.reload()
  await expect(editor(page).getByRole('tree', { name: 'Tree, right to left' })).toBeVisible()
})

test('a category leads to the records that it was found in', async ({ page, server }) => {
  const { rootCauseAnalysisOwnerEntityRef: owner } = withCauses(server.store, 12)
  await signIn(page, 'admin')
  await page.goto('/main#/root-cause-insight-choose')
  await page.getByRole('radio', { name: 'General root causes' }).check()
  await page.getByRole('combobox', { name: /^Category/ }).fill('proced')
  // The option's name holds the path and then the category's own name. The end of the pattern
  // keeps out the entries below Procedures, whose paths begin the same way.
  await page.getByRole('option', { name: /^Job factors > Procedures\s*Procedures$/ }).click()
  await expect(page).toHaveURL(/GENERAL\/PROCEDURE$/)

  await page.getByRole('treeitem', { name: 'No procedure' }).click()
  await expect(page.getByRole('heading', { name: 'No procedure' })).toBeVisible()
  await expect(page.getByRole('treeitem')).toHaveCount(3)
  // The table must hold exactly one link, that of the record which owns the twelve causes.
  await expect(page.getByRole('table').getByRole('link')).toHaveText([new RegExp(owner.name)])

  // The search knows only the item; the page finds its list.
  await page.getByRole('search').getByRole('textbox').fill('measurem')
  await page
    .getByRole('region', { name: 'Search results' })
    .getByRole('link', { name: 'Measurement', exact: true })
    .click()
  // The list's part of the address is empty, hence the two slashes. The heading checked next shows
  // which list the page worked out.
  await expect(page).toHaveURL(/root-cause-category-item\/\/MEASUREMENT$/)
  await expect(page.getByRole('heading', { name: 'Fishbone (6M)' })).toBeVisible()

  await page.goto('/main#/root-cause-category-item//UNKNOWN')
  // An item that does not exist is not kept in the address: the page returns to the one visited
  // before.
  await expect(page).toHaveURL(/MEASUREMENT$/)
})
