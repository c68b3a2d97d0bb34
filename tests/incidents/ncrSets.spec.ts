/*
 * Browser tests for site inspections, which are sets of findings: entering new findings in a row,
 * pulling in older ones, and reporting on, deleting and detaching them. A set lists its findings
 * in `ncrRefs` and a finding names its set in `stemmingEntityRefs`, and many tests check that both
 * directions agree after a save, a failure or a deletion. `add` and `addSet` prepare records in
 * the store, `typeFinding` fills in the entry form without saving it, and `idsOf` reduces
 * references to ids for comparison. Rules on the demo server bring in errors and delays, and they
 * have to be set before the action they should affect.
 */
import type { Page } from '@playwright/test'
import type { Reference } from '../../demo-server/context.ts'
import type { Store, StoredRecord } from '../../demo-server/records/store.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import { samplePhoto } from '../../demo-server/seed/drawings.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

const shipyard = companyId('shipyard')
const newSet = `/main#/company/${shipyard}/ncr-set/new`
const photo = (name: string) => ({ name, mimeType: 'image/png', buffer: samplePhoto(1) })

/**
 * Asks for nothing but `getByRole`, so the page, a section, a row or a dialog can be passed.
 */
const button = (within: Pick<Page, 'getByRole'>, name: string) =>
  within.getByRole('button', { name, exact: true })
const entry = (page: Page) => page.getByRole('region', { name: 'Report a non-conformity' })
const shortName = (page: Page) => entry(page).getByRole('textbox', { name: 'Short description' })
const rows = (page: Page) => page.locator('.finding-table tbody tr')
const saveSet = (page: Page) => button(page, 'Save inspection').click()
/**
 * Takes a missing list as an empty one, so a record without references can be compared like any
 * other.
 */
const idsOf = (references: unknown) => ((references ?? []) as Reference[]).map(({ _id }) => _id)
const named = (store: Store, path: string, name: string) => store.all(path).find((one) => one.name === name)

/**
 * Fills in the entry form and leaves the saving to the caller. Severity 4 and likelihood 3 make a
 * score of 12. The method needs choosing for the first finding of a new set; the tests skip it for
 * later ones.
 */
async function typeFinding(page: Page, name: string, { choosesMethod = false } = {}): Promise<void> {
  const form = entry(page)
  await shortName(page).fill(name)
  await form.getByRole('radio', { name: 'Unsafe condition' }).check()
  if (choosesMethod) await form.getByRole('radio', { name: 'Matrix', exact: true }).check()
  await form.getByRole('radiogroup', { name: 'Severity' }).getByRole('radio', { name: /^4/ }).check()
  await form.getByRole('radiogroup', { name: 'Likelihood' }).getByRole('radio', { name: /^3/ }).check()
}

/**
 * Shared by the tests that run in one process, so their records do not repeat an id there.
 */
let serial = 0
/** A record of the shipyard, like its first sample of that kind. */
function add(store: Store, path: string, fields: object): StoredRecord {
  // A record refers either to one company or to a list of them; wrapping and flattening turns both
  // into a list. If nothing matches, the sample is undefined, its spread adds nothing, and the
  // record consists of the fields set here.
  const sample = store
    .all(path)
    .find((one) => idsOf([one.companyRef ?? one.companyRefs ?? []].flat()).includes(shipyard))
  // The number is padded to 24 characters, so serial 12 becomes 22 times 'f' and then '12'. The
  // sample's origins are cleared so that the copy is not tied to them, but `fields` comes last and
  // can set new ones.
  return store.put(path, {
    ...sample,
    _id: String(++serial).padStart(24, 'f'),
    stemmingEntityRefs: [],
    ...fields,
  })
}
/**
 * Without a second argument the class of the record serves as the type. References to findings are
 * given 'NCR' instead.
 */
const refTo = ({ _id, name, _class }: StoredRecord, type = _class) => ({ _id, name, type })

/** A stored set with findings of these names, which were entered in it. */
function addSet(store: Store, ...names: string[]) {
  // The set is stored twice: first empty, so that the findings can refer to its id, and then again
  // with the references to them.
  const empty = add(store, 'non-conformity-set', { name: 'Dock walk', ncrRefs: [] })
  const findings = names.map((name) =>
    add(store, 'non-conformity', { name, state: 'Open', stemmingEntityRefs: [refTo(empty)] }),
  )
  const ncrRefs = findings.map((finding) => refTo(finding, 'NCR'))
  return { set: store.put('non-conformity-set', { ...empty, ncrRefs }), findings }
}

// Enters three findings, the first with a photo and the choice of method, the third with an
// action, and then adds two stored ones. The order of requests, the rows and the history are
// checked along the way.
test('on a phone three findings are entered in a row, and two older ones are pulled in', async ({
  page,
  server,
}) => {
  const { store } = server
  const older = ['Old ladder', 'Old cable'].map((name) =>
    add(store, 'non-conformity', { name, state: 'Open' }),
  )
  await page.setViewportSize({ width: 360, height: 740 })
  await signIn(page, 'admin')
  await page.goto(newSet)
  const name = page.getByRole('textbox', { name: /^Name/ })
  // The name is suggested from the date once the focus leaves the date field, which the click on
  // the name brings about. The slashes of the date become hyphens in the name.
  await page.getByRole('textbox', { name: /^Date/ }).fill('05/03/2025')
  await name.click()
  await expect(name).toHaveValue('05-03-2025 site inspection')

  for (const [index, finding] of ['Blocked exit', 'Oil on the floor', 'Missing guard'].entries()) {
    if (!index) await entry(page).locator('input[type=file]').last().setInputFiles(photo('exit.png'))
    await typeFinding(page, finding, { choosesMethod: !index })
    if (index === 2) {
      await button(page, 'Add a corrective action').click()
      // Opens the list of people from the keyboard and takes the first entry that shows an e-mail
      // address, so no particular account is needed. The focus then moves out of the list before
      // the save.
      await page.getByRole('combobox', { name: 'Person responsible' }).press('ArrowDown')
      await page.getByRole('option').filter({ hasText: '@' }).first().click()
      await shortName(page).focus()
    }
    await button(entry(page), 'Save').click()
    // Both the message and the emptied field are awaited before the next round, as text typed
    // earlier could be wiped when the form is cleared.
    await expect(page.getByText(`Finding ${index + 1} is saved: ${finding}`)).toBeInViewport()
    await expect(shortName(page)).toBeEmpty()
    if (index) continue
    // The way back leads to the inspection, and not to another new one.
    await rows(page).getByRole('link', { name: finding }).click()
    await expect(page.getByRole('heading', { name: finding, level: 1 })).toBeVisible()
    await page.goBack()
    await expect(rows(page)).toContainText([finding])
  }
  // The pattern matches writes to the collections and no longer paths, and `slice(6)` cuts off
  // 'tulan/'. Each finding is stored before the set that lists it; the set is created with the
  // first finding and updated for the next two.
  const writes = server.control.requests.filter(({ path }) => /^tulan\/non-conformity(-set)?$/.test(path))
  expect(writes.map(({ method, path }) => `${method} ${path.slice(6)}`)).toEqual([
    ...['POST non-conformity', 'POST non-conformity-set'],
    ...['POST non-conformity', 'PUT non-conformity-set'],
    ...['POST non-conformity', 'PUT non-conformity-set'],
  ])
  // The first finding has 4 x 3 = 12. The last one was entered with an action and is therefore
  // planned already.
  await expect(rows(page).first()).toContainText('4 x 3 = 12')
  await expect(rows(page).last()).toContainText('Action planned')
  await expect(rows(page).locator('img')).toHaveCount(1)

  for (const [index, finding] of older.entries()) {
    await page.getByRole('combobox', { name: 'Related non-conformities' }).fill(String(finding.name))
    await page.getByRole('option', { name: String(finding.name) }).click()
    // Three rows are there from the entry form, so after the first pick there are 4 and after the
    // second 5. Waiting for the row keeps the picks from overlapping; the next test covers picks
    // that do overlap.
    await expect(rows(page)).toHaveCount(4 + index)
  }
  const set = named(store, 'non-conformity-set', '05-03-2025 site inspection')!
  expect(set.riskAssessmentMethod).toBe('MATRIX')
  // Skips the three entered findings: the older ones follow them in the order in which they were
  // picked.
  expect(idsOf(set.ncrRefs).slice(3)).toEqual(idsOf(older))
  // The related record can be one reference, a list or missing. Filtered by the set, the history
  // holds entries for the two older findings alone, as findings entered in the set get none of
  // this kind.
  const history = () =>
    store.all('entity-history').filter((one) => idsOf([one.relatedRecordRef ?? []].flat())[0] === set._id)
  await expect
    .poll(() => history().map(({ entityRef }) => (entityRef as Reference)._id))
    .toEqual(idsOf(older))

  await saveSet(page)
  await expect(button(page, 'Non-conformity report')).toBeVisible()
  await page.reload()
  await expect(rows(page)).toHaveText([/Blocked exit/, /Oil on/, /Missing guard/, /Old ladder/, /Old cable/])
})

// The same picks run against a new set and a stored one, because a new set cannot be written
// before it has a name.
for (const isNew of [true, false])
  test(`two older findings picked in a row on a slow line that fails once are both in a ${isNew ? 'new' : 'stored'} set`, async ({
    page,
    server,
  }) => {
    const { store, control } = server
    const older = ['Old ladder', 'Old cable'].map((name) =>
      add(store, 'non-conformity', { name, state: 'Open' }),
    )
    const { set } = addSet(store, 'Open hatch')
    await signIn(page, 'admin')
    await page.goto(isNew ? newSet : `/main#/non-conformity-set/${set._id}`)
    if (!isNew) await button(page, 'Edit').first().click()
    const picker = page.getByRole('combobox', { name: 'Related non-conformities' })
    const pick = async ({ name }: StoredRecord) => {
      await picker.fill(String(name))
      await page.getByRole('option', { name: String(name) }).click()
    }
    if (isNew) {
      const name = page.getByRole('textbox', { name: /^Name/ })
      // Without a name the set cannot be created, so the first pick stays in the field, marked as
      // not saved. Typing a name afterwards makes the set ready for storing.
      await name.fill('')
      await pick(older[0]!)
      await expect(page.getByText('Not saved yet')).toBeVisible()
      await name.click()
      await page.keyboard.type('Dock walk')
    }
    const path = 'tulan/non-conformity-set'
    // Two rules for one path: the first answers one request with an error after 2 seconds, and the
    // later requests get through after 1 second. The second pick therefore falls into the time in
    // which the first write is still under way.
    control.addRule({ path, delay: 2000, status: 500, times: 1 }, { path, delay: 1000 })
    // The one that the set was not ready for is still in the field.
    for (const finding of isNew ? older.slice(1) : older) await pick(finding)
    // The new set needs a save by hand after the error. For the stored set no further click
    // follows, so both findings have to arrive by themselves.
    if (isNew) {
      await expect(page.locator('.toast-host').getByRole('alert')).toBeVisible()
      await saveSet(page)
    }
    await expect(rows(page)).toHaveCount(isNew ? 2 : 3)
    await expect(picker).toBeVisible()
    // Searches for the set by the finding picked last, since the id of a new set is not known
    // here. The older findings must follow whatever the set held before, each of them once.
    const stored = store
      .all('non-conformity-set')
      .find(({ ncrRefs }) => idsOf(ncrRefs).includes(older[1]!._id))
    expect(idsOf(stored?.ncrRefs)).toEqual([...(isNew ? [] : idsOf(set.ncrRefs)), ...idsOf(older)])
  })

// Nine characters with 70 ms each take about 630 ms. With answers after 400 ms, searches for the
// beginning of a number are still answered while the rest is typed, and Enter comes before a
// search for the whole number can have its answer.
for (const delay of [0, 400])
  test(`older findings are added by number, one typed after the other, with answers after ${delay} ms`, async ({
    page,
    server,
  }) => {
    const { store, control } = server
    const older = ['UYG-90417', 'UYG-90528', 'UYG-90639'].map((uniqueName) =>
      add(store, 'non-conformity', { uniqueName, name: `Finding ${uniqueName}`, state: 'Open' }),
    )
    await signIn(page, 'admin')
    await page.goto(newSet)
    const picker = page.getByRole('combobox', { name: 'Related non-conformities' })
    // The field is clicked this once. The keys go to whatever has the focus, so the second and
    // third number arrive only if the focus stays in the field after each addition.
    await picker.click()
    // Set after the page has opened, so that the delay affects the search and the saving and not
    // the loading of the page.
    control.addRule({ path: 'tulan/*', delay })
    for (const { uniqueName } of older) {
      await page.keyboard.type(String(uniqueName), { delay: 70 })
      await page.keyboard.press('Enter')
    }
    await expect(rows(page)).toHaveCount(3)
    await expect(picker).toBeFocused()
    await expect(picker).toHaveValue('')
    expect(idsOf(store.all('non-conformity-set').at(-1)!.ncrRefs)).toEqual(idsOf(older))
  })

test('an older finding that could not be added stays in the field, and is saved with the set', async ({
  page,
  server,
}) => {
  const { store, control } = server
  const older = add(store, 'non-conformity', { name: 'Old ladder', state: 'Open' })
  const { set } = addSet(store, 'Open hatch')
  await signIn(page, 'admin')
  await page.goto(`/main#/non-conformity-set/${set._id}`)
  await button(page, 'Edit').first().click()
  control.addRule({ path: 'tulan/non-conformity-set', status: 500, times: 1 })
  await page.getByRole('combobox', { name: 'Related non-conformities' }).fill('Old ladder')
  await page.getByRole('option', { name: 'Old ladder' }).click()
  await expect(page.locator('.toast-host').getByRole('alert')).toBeVisible()
  // The button to remove the finding shows that the failed pick is kept as a choice in the field;
  // the save of the set below then has to send it along.
  await expect(button(page, 'Remove Old ladder')).toBeVisible()
  await saveSet(page)
  await expect(button(page, 'Non-conformity report')).toBeVisible()
  expect(idsOf(store.get('non-conformity-set', set._id)!.ncrRefs)).toEqual([...idsOf(set.ncrRefs), older._id])
})

test('a set is found in the list, gives its reports, and is deleted with its findings', async ({
  page,
  server,
}) => {
  const { store } = server
  const { set, findings } = addSet(store, 'Open hatch', 'Worn sling', 'Wet deck')
  // Completes one of the three findings. The list then reads '2 / 3' for those still open and 33%
  // for the share that is done.
  store.put('non-conformity', { ...findings[0]!, state: 'Completed' })
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${shipyard}/list/ncr-sets`)
  await expect(page.getByRole('row', { name: /Dock walk/ })).toContainText(/2 \/ 3\s*33%/)
  await page.getByRole('link', { name: 'Dock walk' }).click()

  await button(page, 'Excel').click()
  // Listens on the whole browser context, because the answer could belong to another tab, and
  // starts before the click so that it cannot be missed.
  const asked = page
    .context()
    .waitForEvent('response', (one) => one.url().endsWith(`${set._id}?withPhoto=true`))
  await page.getByText('Detailed Excel with photos').click()
  expect((await asked).headers()['content-type']).toContain('spreadsheetml')
  // `page.request` shares the cookies of the browser, so the report is fetched as the user who is
  // signed in.
  const report = await page.request.get(`/rest/tulan/non-conformity-set/pdf/${set._id}`)
  expect(await report.text()).toContain('Worn sling')

  await page.locator('[data-test-id=delete-button]').click()
  // Remembers where 'OK' is, so that the next click can hit the same spot once the second question
  // has replaced the first.
  const { x, y } = (await button(page.getByRole('dialog'), 'OK').boundingBox())!
  await page.mouse.click(x + 20, y + 10)
  const both = button(page.getByRole('dialog'), 'Delete them too')
  await both.waitFor()
  // Pressing on answers no question that wasn't read.
  await page.mouse.click(x + 20, y + 10)
  await both.click()
  await expect(page).toHaveURL(/nonConformitySets$/)
  // Keeps the findings that are still in the store; an empty list means that all three are gone,
  // the completed one included.
  expect(findings.filter(({ _id }) => store.get('non-conformity', _id))).toEqual([])
})

test('what was typed survives a failed save of the finding, and of the set', async ({ page, server }) => {
  await signIn(page, 'admin')
  await page.goto(newSet)
  await page.getByRole('textbox', { name: /^Name/ }).fill('Night walk')
  await typeFinding(page, 'Dark stairs', { choosesMethod: true })
  // Each rule fails one request. The first 'Save' fails at the finding; the second stores the
  // finding and then fails at the set, so the two failures are met one after the other.
  server.control.addRule(
    { path: 'tulan/non-conformity', status: 500, times: 1 },
    { path: 'tulan/non-conformity-set', status: 500, times: 1 },
  )
  const failed = page.waitForResponse((answer) => answer.status() === 500)
  await button(entry(page), 'Save').click()
  await failed
  await expect(page.getByText('Saving the finding')).toBeHidden()
  await expect(shortName(page)).toHaveValue('Dark stairs')

  await button(entry(page), 'Save').click()
  const notice = entry(page).getByRole('alert').filter({ hasText: 'could not be saved with it' })
  // The finding is listed although the set could not be stored with it. 'Try again' has to send
  // the set alone, and the finding may be in it just once.
  await expect(rows(page)).toHaveCount(1)
  await button(notice, 'Try again').click()
  await expect(notice).toBeHidden()
  const finding = named(server.store, 'non-conformity', 'Dark stairs')!
  expect(idsOf(named(server.store, 'non-conformity-set', 'Night walk')!.ncrRefs)).toEqual([finding._id])

  // Saving the inspection must not clear a finding that is half typed. By now the set exists, so
  // the save is a PUT, and the wait for it is set up before the click.
  await shortName(page).fill('Half a thought')
  const saved = page.waitForResponse((answer) => answer.request().method() === 'PUT')
  await saveSet(page)
  await saved
  await expect(button(page, 'Save inspection')).toBeEnabled()
  await expect(shortName(page)).toHaveValue('Half a thought')
})

test('a finding stays as typed until giving up the new set is confirmed', async ({ page }) => {
  await signIn(page, 'admin')
  await page.goto(newSet)
  await shortName(page).fill('Loose rail')
  await button(entry(page), 'Cancel').click()
  // 'No' has to close the question and nothing else; after 'Yes' the new set is dropped and the
  // list appears.
  await button(page.getByRole('dialog'), 'No').click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(shortName(page)).toHaveValue('Loose rail')

  await button(entry(page), 'Cancel').click()
  await button(page.getByRole('dialog'), 'Yes').click()
  await expect(page).toHaveURL(/nonConformitySets$/)
})

test('a set begun in the list of all companies does not take the company of the last finding', async ({
  page,
  server,
}) => {
  const { findings } = addSet(server.store, 'Open hatch')
  await signIn(page, 'admin')
  // Opens a finding of one company first, so that the app has a company it could wrongly carry
  // over. The heading is awaited to be sure that the record has loaded before the list is opened.
  await page.goto(`/main#/non-conformity/${findings[0]!._id}`)
  await expect(page.getByRole('heading', { name: 'Open hatch' })).toBeVisible()
  await page.goto('/main#/list/nonConformitySets')
  await button(page, 'New site inspection').click()
  await expect(page.getByRole('dialog', { name: /company/i })).toBeVisible()
})

test('a new set that waits on the device is created again, without its method', async ({ page, server }) => {
  // The made-up answer 202 says that the set is queued, and nothing is stored on the server. The
  // next save must therefore create the set again with a POST, as a PUT would refer to a set the
  // server does not have.
  server.control.addRule({ path: 'tulan/non-conformity-set', status: 202, body: { _queued: true }, times: 1 })
  await signIn(page, 'admin')
  await page.goto(newSet)
  await typeFinding(page, 'Loose plank', { choosesMethod: true })
  await button(entry(page), 'Save').click()
  await expect(page.getByText('Finding 1 is saved')).toBeVisible()
  // The cleared form has no radio button checked, neither a method nor a score.
  await expect(entry(page).getByRole('radio', { checked: true })).toHaveCount(0)

  await saveSet(page)
  await expect(page).toHaveURL(/justSaved=true$/)
  await expect(shortName(page)).toBeVisible()
  const writes = server.control.requests.filter(({ path }) => path === 'tulan/non-conformity-set')
  expect(writes.map(({ method, headers }) => [method, headers['x-offline-enabled']])).toEqual([
    ['POST', 'true'],
    ['POST', 'true'],
  ])
})

test('a hundred open findings are pulled in at once, and no more', async ({ page, server }) => {
  const { store } = server
  const { set } = addSet(store, 'Already there')
  // Counts anew at each call and includes the findings that the company had from the start.
  // 'ActionPlanned' counts as open too.
  const open = () =>
    store
      .all('non-conformity')
      .filter(
        ({ state, companyRef = {} }) =>
          ['Open', 'ActionPlanned'].includes(String(state)) && idsOf([companyRef])[0] === shipyard,
      )
  // Two findings in states that do not count as open; the numbers in the dialog would be too high
  // if they were taken in.
  for (const state of ['Refused', 'AwaitingApproval']) add(store, 'non-conformity', { state })
  let last: StoredRecord | undefined
  // Fills up to 101 however many there were before, provided there were fewer. The last one is
  // remembered so that it can be removed again to reach exactly 100.
  while (open().length < 101) last = add(store, 'non-conformity', { state: 'Open' })
  const pullIn = async (count: number) => {
    await button(page, 'Edit').click()
    await button(page, 'Add all open non-conformities').click()
    await expect(page.getByRole('dialog')).toContainText(`(${count})`)
    await button(page.getByRole('dialog'), 'Add').click()
  }

  await signIn(page, 'admin')
  await page.goto(`/main#/non-conformity-set/${set._id}`)
  await pullIn(101)
  await expect(page.getByText('There are 101 open non-conformities')).toBeVisible()
  // One above the limit adds nothing at all, rather than the first hundred: the set still holds
  // its single finding.
  expect(store.get('non-conformity-set', set._id)!.ncrRefs).toHaveLength(1)

  store.remove('non-conformity', last!._id)
  await page.reload()
  await pullIn(100)
  await expect(page.getByText('All open non-conformities have been added.')).toBeVisible()
  // The 100 open findings include the one already in the set, so the result is 100 rows and not
  // 101; it must not be added twice.
  await expect(rows(page)).toHaveCount(100)
  expect(store.get('non-conformity-set', set._id)!.ncrRefs).toHaveLength(100)
})

test('findings are deleted with the actions that answer nothing else, detached, or kept', async ({
  page,
  server,
}) => {
  const { store } = server
  const { set, findings } = addSet(store, 'Wrong entry', 'Belongs elsewhere', 'Worth keeping')
  const [wrong, elsewhere, kept] = findings as [StoredRecord, StoredRecord, StoredRecord]
  // One action answers the set and the wrong finding and nothing else, the other also an incident.
  // When the finding is deleted, the first goes with it and the second stays.
  const origins = [refTo(set), refTo(wrong, 'NCR')]
  const own = add(store, 'preventive', { name: 'Paint the line', stemmingEntityRefs: origins })
  const shared = add(store, 'preventive', {
    name: 'Train the crew',
    stemmingEntityRefs: [...origins, refTo(store.all('incident')[0]!)],
  })
  const dialog = page.getByRole('dialog')
  await signIn(page, 'admin')
  await page.goto(`/main#/non-conformity-set/${set._id}`)
  await button(page, 'Edit').click()

  await button(rows(page).first(), 'Delete').click()
  await expect(dialog).toContainText(/deleted with it: Paint the line\..*and stay: Train the crew\./)
  await button(dialog, 'Delete').click()
  await expect(rows(page)).toHaveCount(2)
  expect([own, shared].map(({ _id }) => !!store.get('preventive', _id))).toEqual([false, true])

  // Somebody completes it while the page is open.
  store.put('non-conformity', { ...elsewhere, state: 'Completed' })
  // The deleted row is gone, so the first row is now 'Belongs elsewhere'. Removing it clears its
  // link to the set but must not write back the old state that the page still holds: 'Completed'
  // has to survive.
  await button(rows(page).first(), 'Remove').click()
  await expect(rows(page)).toHaveText([/Worth keeping/])
  expect(store.get('non-conformity', elsewhere._id)).toMatchObject({
    state: 'Completed',
    stemmingEntityRefs: [],
  })
  expect(idsOf(store.get('non-conformity-set', set._id)!.ncrRefs)).toEqual([kept._id])

  // Leaves the editing before the set is deleted. The removal above was stored at once and is not
  // undone by this.
  await page.locator('[data-test-id=cancel-button]').click()
  const deleteSet = async () => {
    await page.locator('[data-test-id=delete-button]').click()
    await button(dialog, 'OK').click()
    await button(dialog, 'Keep the findings').click()
  }
  const deletion = { method: 'DELETE', path: 'tulan/non-conformity-set/*', times: 1 }
  // Reads the link from both sides: the findings listed in the set and the origin named in the
  // finding. After the refused deletion both must be as before, which is polled, as repairing them
  // may take further requests.
  const findingsInSet = () => [
    idsOf(store.get('non-conformity-set', set._id)!.ncrRefs),
    idsOf(store.get('non-conformity', kept._id)!.stemmingEntityRefs),
  ]
  // Refuses the first deletion; the second attempt below goes through and leaves the finding in
  // the store without an origin.
  server.control.addRule({ ...deletion, status: 500 })
  const refused = page.waitForResponse((response) => response.request().method() === 'DELETE')
  await deleteSet()
  await refused
  await expect.poll(findingsInSet).toEqual([[kept._id], [set._id]])
  await expect(rows(page)).toHaveText([/Worth keeping/])
  await expect(page.getByText('The site inspection has been saved.')).toBeHidden()

  await deleteSet()
  await expect(page).toHaveURL(/nonConformitySets$/)
  expect(store.get('non-conformity-set', set._id)).toBeUndefined()
  expect(store.get('non-conformity', kept._id)).toMatchObject({ stemmingEntityRefs: [] })
})

test('who may not see findings can still open the inspection and change it', async ({ page, server }) => {
  const { set, findings } = addSet(server.store, 'Out of sight')
  // Passes on the real account with one permission switched off. The route is in place before the
  // sign-in, so the account is changed from its first loading on. The rule after it makes the
  // server refuse the query for findings as well.
  await page.route('**/rest/account', async (route) => {
    const account = await (await route.fetch()).json()
    account.permissionsMap.NCR_LIST = false
    await route.fulfill({ json: account })
  })
  server.control.addRule({ path: 'tulan/non-conformity/query', status: 403 })
  await signIn(page, 'admin')
  await page.goto(`/main#/non-conformity-set/${set._id}`)
  await button(page, 'Edit').click()
  await page.getByRole('textbox', { name: /^Name/ }).first().fill('Night walk')
  await saveSet(page)
  await expect(page.getByRole('heading', { name: 'Night walk' })).toBeVisible()
  // The set does hold a finding, so the page must not claim that there is none just because this
  // user cannot read it.
  await expect(page.getByText('No findings have been recorded')).toBeHidden()
  const stored = server.store.get('non-conformity-set', set._id)!
  // Changing the name must keep the references, although the page could not load the finding
  // behind them.
  expect([stored.name, idsOf(stored.ncrRefs)]).toEqual(['Night walk', idsOf(findings)])

  await page.locator('[data-test-id=delete-button]').click()
  await button(page.getByRole('dialog'), 'OK').click()
  await expect(button(page.getByRole('dialog'), 'Delete them too')).toBeVisible()
})

test("a finding's photo is added to the set, taken out and added again", async ({ page, server }) => {
  const { set } = addSet(server.store, 'Open shaft')
  // Found by its name, because a second dialog opens on top of it when a photo is taken out; that
  // one is reached with `last()`.
  const dialog = page.getByRole('dialog', { name: 'Add photos' })
  const shown = rows(page).locator('img')
  await signIn(page, 'admin')
  await page.goto(`/main#/non-conformity-set/${set._id}`)
  await button(page, 'Add a finding').click()
  await expect(shortName(page)).toBeFocused()

  await button(page, 'Edit photos').click()
  await dialog.locator('input[type=file]').last().setInputFiles(photo('shaft.png'))
  await button(dialog, 'Save').click()
  await expect(dialog).toBeHidden()
  await expect(shown).toHaveCount(1)

  await button(page, 'Edit photos').click()
  await button(dialog, 'Take out of the inspection: shaft.png').click()
  await button(page.getByRole('dialog').last(), 'Remove').click()
  await expect(shown).toHaveCount(0)
  // Taking the photo out ends its place in the inspection but not its link to the finding, so the
  // same photo is offered again without a new upload.
  await button(dialog, 'Add to the inspection: shaft.png').click()
  await expect(shown).toHaveCount(1)
})

test('of findings with one name only those of the inspected company are offered, with number and state', async ({
  page,
  server,
}) => {
  const { store } = server
  const name = 'Loose handrail'
  const own = ['Open', 'Completed'].map((state, index) =>
    add(store, 'non-conformity', { name, state, uniqueName: `UY-77${index}` }),
  )
  const metal = { _id: companyId('metal'), name: 'Another company' }
  // Sixty findings of another company share the name. If the search did not narrow by company,
  // they would appear among the options or crowd out the two that belong here.
  for (let index = 0; index < 60; index++) add(store, 'non-conformity', { name, companyRef: metal })
  await signIn(page, 'admin')
  await page.goto(newSet)
  await page.getByRole('combobox', { name: 'Related non-conformities' }).fill('handrail')
  const options = page.getByRole('option')
  // A list of patterns also fixes the number and order of the options: two, with 'Completed' shown
  // as 'Closed'. The number is what tells them apart, and searching for it leaves one.
  await expect(options).toHaveText([/UY-770 · Open · Mavikum/, /UY-771 · Closed · Mavikum/])
  await page.getByRole('combobox', { name: 'Related non-conformities' }).fill('UY-771')
  await expect(options).toHaveText([/UY-771/])
  await options.click()
  await expect(rows(page)).toHaveText([/UY-771/])
  expect(
    idsOf(store.all('non-conformity-set').find(({ ncrRefs }) => idsOf(ncrRefs)[0] === own[1]!._id)!.ncrRefs),
  ).toHaveLength(1)
})
