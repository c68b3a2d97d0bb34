/*
 * Drives the inspection pages through Playwright against a demo server and checks three places:
 * what the page shows, what the server's store holds, and which writes were sent. The one-line
 * helpers find controls and stored records; `begin` opens a new inspection and picks a template,
 * and the tests then answer questions, fail or delay requests with `control.addRule` or
 * `page.route`, and look again. Drafts live in `localStorage`, so a second page of the same
 * browser context sees what a closed one left behind. Rules and routes have to be in place before
 * the click that sends the request they are meant for.
 */
import type { Locator, Page } from '@playwright/test'
import type { Reference } from '../../demo-server/context.ts'
import type { Store, StoredRecord } from '../../demo-server/records/store.ts'
import { userRef } from '../../demo-server/seed/accounts.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import { samplePhoto } from '../../demo-server/seed/drawings.ts'
import { typeAndClose } from '../closedPage.ts'
import { expect, test } from '../fixtures.ts'
import { storedAnswers } from '../offline/phone.ts'
import { signIn } from '../session.ts'

const newInspection = `/main#/company/${companyId('shipyard')}/inspection-new`
const itemPath = 'inspection-checklist-item'
const fireRound = 'Aylık yangın güvenliği turu'
const photo = { name: 'extinguisher.png', mimeType: 'image/png', buffer: samplePhoto(1) }

/**
 * The exact match keeps similar names apart: "Complete" does not find "Complete inspection", and
 * "Delete" does not find "Delete all".
 */
const button = (within: Page | Locator, name: string) => within.getByRole('button', { name, exact: true })
/**
 * The space after the index ends the number, so "1.1" does not also match an item whose name
 * starts with "1.10".
 */
const question = (page: Page, index: string) => page.getByRole('listitem', { name: new RegExp(`^${index} `) })
const choice = (page: Page, index: string, name: string) =>
  question(page, index).getByRole('radio', { name, exact: true })
const progress = (page: Page) => page.getByRole('region', { name: 'Progress' })
const unfinished = (page: Page) => page.getByRole('dialog', { name: 'Unfinished inspections' })
/**
 * A draft takes two keys with this prefix, which is why the tests wait for a length of 2 and
 * expect an empty list once the draft is gone.
 */
const draftKeys = (page: Page) =>
  page.evaluate(() => Object.keys(localStorage).filter((key) => key.startsWith('INS-')))

const idOf = (reference: unknown) => (reference as Reference | undefined)?._id
/**
 * A record without the list counts as one with no references, so callers can use `includes` on the
 * result straight away.
 */
const idsOf = (references: unknown) => ((references ?? []) as Reference[]).map(idOf)
/**
 * Looks by the name of the template, not of the inspection, and takes the first match. The result
 * is undefined while nothing is stored, and some tests rely on that to show that a save did not
 * happen.
 */
const madeWith = (store: Store, name: string) =>
  store.all('inspection').find(({ specRef }) => (specRef as Reference).name === name)
const itemsOf = (store: Store, { _id }: StoredRecord) =>
  store.all(itemPath).filter(({ inspectionRef }) => idOf(inspectionRef) === _id)

type Sent = { method: string; path: string }
/**
 * Reduces the request log to the writes that matter, in the order they were sent. The pattern is
 * anchored at both ends, so `tulan/inspection/query` and paths ending in an id drop out; a
 * deletion by id is therefore not listed here.
 */
const writes = (requests: readonly Sent[]) =>
  requests
    .filter(({ path }) => /^tulan\/inspection(-checklist-item)?$/.test(path))
    .map(({ method, path }) => `${method} ${path.includes('item') ? 'answer' : 'inspection'}`)

/**
 * The wait for "0 of" at the end shows that the questions are there and none is answered, so
 * callers can start answering at once.
 */
async function begin(page: Page, template: string): Promise<void> {
  await page.goto(newInspection)
  await page.getByRole('combobox', { name: /^Template/ }).fill(template)
  await page.getByRole('option', { name: template }).click()
  await expect(progress(page)).toContainText('0 of')
}

/**
 * Answers all three questions of the "Ofis" template; with another template the choices would not
 * be found.
 */
async function answerOffice(page: Page): Promise<void> {
  await choice(page, '1.1', 'Yes').check()
  await choice(page, '1.2', 'No').check()
  await choice(page, '1.3', 'Sufficient').check()
}

/**
 * Returns only once the picture is visible at its question, so the checks that follow can count on
 * it. A test that needs the upload to be still running has to go through the chooser itself.
 */
async function addPhoto(page: Page, index: string): Promise<void> {
  // The wait starts before the click and is awaited after it; started later, it could miss the
  // event.
  const chooser = page.waitForEvent('filechooser')
  await button(question(page, index), 'Add a photo').click()
  // Below a width of 600 the first button only offers ways to add a photo, and a second click
  // opens the chooser. The page needs a fixed viewport, as the size is null without one.
  if (page.viewportSize()!.width < 600) await button(question(page, index), 'Take a photo').click()
  await (await chooser).setFiles(photo)
  await expect(question(page, index).getByRole('img', { name: 'Photo' })).toBeVisible()
}

/**
 * Needs `page.clock.install()` to have run. The first jump, 1,202,000 ms or 20 minutes and 2
 * seconds, brings up the question whether to stay signed in; it is left unanswered, and further
 * jumps of 10 minutes follow until the login page is reached.
 */
async function idleUntilLogout(page: Page): Promise<void> {
  await page.clock.fastForward(1_202_000)
  await expect(page.getByText('Do you want to stay signed in?')).toBeVisible()
  // The jump may end a check of the line, and without a connection the page stays.
  await expect(async () => {
    await page.clock.fastForward(600_000)
    await page.waitForURL('**/login', { timeout: 10_000 })
  }).toPass()
}

test('on a phone: answered, with photo, finding and action, interrupted, continued, completed, printed', async ({
  page,
  server,
}) => {
  const { store, control } = server
  await page.setViewportSize({ width: 360, height: 740 })
  await signIn(page, 'admin')
  // The clock is installed before the inspection is begun, so that `idleUntilLogout` can move the
  // page's timers later. Until then time runs on at its normal pace.
  await page.clock.install()
  await begin(page, fireRound)

  await button(progress(page), 'Next open').click()
  await expect(choice(page, '1.1', 'Yes')).toBeFocused()
  await choice(page, '1.1', 'Yes').check()
  await expect(question(page, '1.1')).toContainText('Weighted: 1 x 3 = 3')
  await choice(page, '1.2', 'Not applicable').check()
  await choice(page, '1.3', 'Insufficient').check()
  await choice(page, '1.4', '4').check()
  await choice(page, '2.1', 'Boş veya hasarlı').check()
  await question(page, '2.2').getByRole('textbox').fill('05/03/2025')
  await question(page, '2.3').getByRole('textbox').fill('17')
  // 17 is one above the limit and brings up the message; the valid 7 then replaces it, as the
  // question would otherwise stay unfinished.
  await expect(question(page, '2.3')).toContainText('At most 16')
  await question(page, '2.3').getByRole('textbox').fill('7')
  // Everything up to 2.3 has an answer, so the jump goes to 3.1, although 2.1 still lacks its
  // photo and finding. An answered question with something still to add is reached by "Show"
  // instead.
  await button(progress(page), 'Next open').click()
  await expect(choice(page, '3.1', 'Pass')).toBeInViewport()
  // A ratio of 1 asks for the whole progress region to be on screen, even after the page has
  // scrolled down to 3.1.
  await expect(progress(page)).toBeInViewport({ ratio: 1 })
  await choice(page, '3.1', 'Pass').check()
  await choice(page, '3.2', '3').check()
  await question(page, '3.3').getByRole('textbox').fill('Depo kapısı zor kapanıyor.')
  await expect(progress(page)).toContainText('Question 2.1 still needs a photo, a finding')
  await expect(button(page, 'Complete')).toBeDisabled()
  await expect(button(page, 'Continue Later')).toBeHidden()

  await button(progress(page), 'Show').click()
  await expect(question(page, '2.1')).toBeInViewport()
  await button(question(page, '2.1'), 'Add a finding').click()
  // A locator is looked up anew at each use, so this one serves both the finding's dialog and,
  // later, that of the corrective action.
  const dialog = page.getByRole('dialog')
  await expect(dialog.getByRole('textbox', { name: 'Short description' })).toHaveValue(
    'Yangın söndürücülerin durumu',
  )
  await button(dialog, 'Save').click()
  // "Show" must follow directly after "a photo", which proves that the finding is no longer among
  // the things still needed.
  await expect(progress(page)).toHaveText(/still needs a photo\s*Show/)
  // The action, which comes after it, has the photo too.
  await addPhoto(page, '2.1')
  await button(question(page, '2.1'), 'Add a corrective action').click()
  await dialog.getByRole('textbox').first().fill('Söndürücüyü değiştir')
  await dialog.getByRole('combobox', { name: 'Person responsible' }).press('ArrowDown')
  await page.getByRole('option').filter({ hasText: '@' }).first().click()
  await dialog.getByRole('textbox').first().focus()
  await button(dialog, 'Save').click()
  await expect(question(page, '2.1').getByRole('link', { name: /Söndürücüyü değiştir/ })).toBeVisible()
  await expect(progress(page)).toContainText('10 of 10 done')
  // Adding something to a question stores the inspection first and then that question's answer,
  // because the finding, the action and the photo refer to them by id. The rest of the answers
  // wait for completion.
  expect(writes(control.requests).slice(0, 2)).toEqual(['POST inspection', 'POST answer'])

  await idleUntilLogout(page)
  // After the logout the draft's two keys remain on the device, but the remark typed at 3.3 must
  // not be readable in them. "Depo" is the first word of that remark.
  expect(await storedAnswers(page)).toEqual([])
  expect(await draftKeys(page)).toHaveLength(2)
  expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain('Depo')
  await signIn(page, 'admin')
  await page.goto(newInspection)
  await button(unfinished(page).getByRole('row', { name: /Draft on this device/ }), 'Go').click()
  await button(page, 'Continue where I left off').click()
  await expect(question(page, '3.3').getByRole('textbox')).toHaveValue('Depo kapısı zor kapanıyor.')
  await expect(question(page, '2.1').getByRole('img', { name: 'Photo' })).toBeVisible()
  await button(progress(page), 'Complete inspection').click()

  await expect(page.getByText('The inspection has been completed.')).toBeVisible()
  await expect(page).toHaveURL(/#\/inspection\/\w{24}/)
  await expect(page.getByRole('region', { name: 'Result' })).toHaveText(
    /Total score\s*13\s*Maximum\s*20.*65%/,
  )
  await expect(page.getByRole('region', { name: 'Related non-conformities (1)' })).toBeVisible()
  expect(await draftKeys(page)).toEqual([])
  // Eleven creations are one inspection plus ten answers, so neither the early save for 2.1 nor
  // the interruption led to a second copy. The update that completes the inspection comes last,
  // after its answers are stored.
  const sent = writes(control.requests)
  expect(sent.filter((one) => one.startsWith('POST'))).toHaveLength(11)
  expect(sent.at(-1)).toBe('PUT inspection')

  const inspection = madeWith(store, fireRound)!
  const items = itemsOf(store, inspection)
  const damaged = items.find(({ displayIndex }) => displayIndex === '2.1')!
  expect(inspection.completed).toBe(true)
  // No stored answer may carry an `isNew` field, whatever its value, and each has to be marked
  // valid.
  expect(items.filter((item) => 'isNew' in item || !item.isValid)).toEqual([])
  // Both records are found through the answer they stem from: each lists the id of 2.1 among its
  // stemming references.
  const [finding, action] = ['non-conformity', 'preventive'].map((path) =>
    store.all(path).find(({ stemmingEntityRefs }) => idsOf(stemmingEntityRefs).includes(damaged._id))!,
  )
  const picture = store.all('resource/managed-resource').find(({ name }) => name === photo.name)!
  // The photo belongs to four records, and the order counts in this comparison. The finding was
  // saved before the photo and the action after it, yet both are owners.
  expect(idsOf(picture.ownerEntityRefs)).toEqual([inspection._id, damaged._id, finding!._id, action!._id])

  await page.goto(`/main#/inspection/${inspection._id}?justSaved=true`)
  // The link's address is fetched with `page.request`, which shares the cookies of the signed-in
  // page. In the pattern `[^]*` also spans line breaks, so the score has to come before the line
  // of question 1.4 anywhere in the file.
  const report = await page.getByRole('link', { name: 'Print' }).getAttribute('href')
  expect(await (await page.request.get(report!)).text()).toMatch(/^%PDF[^]*13 \/ 20[^]*1\.4 Koridor/)
})

test('on a phone a photo is still on its way as the inspection is completed: both arrive', async ({
  page,
  server,
}) => {
  const { store, control } = server
  await page.setViewportSize({ width: 390, height: 700 })
  await signIn(page, 'admin')
  await begin(page, 'Ofis')
  // Only the first upload is held back, for 4 seconds, which leaves time to answer and complete
  // while it is under way.
  control.addRule({ path: 'tulan/resource/binary-resource', method: 'POST', delay: 4000, times: 1 })
  const chooser = page.waitForEvent('filechooser')
  // These steps stand in for `addPhoto`, which would wait for the picture before going on.
  await button(question(page, '1.1'), 'Add a photo').click()
  await button(question(page, '1.1'), 'Take a photo').click()
  await (await chooser).setFiles(photo)
  await answerOffice(page)
  await expect(page.getByText('Files being uploaded: 1')).toBeVisible()
  await button(progress(page), 'Complete inspection').click()
  await expect(page.getByText('The inspection has been completed.')).toBeVisible()
  expect(madeWith(store, 'Ofis')).toMatchObject({ completed: true })
  // The list is read afresh at each poll, since the upload may end after the page has reported
  // completion. Exactly one photo has to arrive.
  const photos = () => store.all('resource/managed-resource').filter(({ name }) => name === photo.name)
  await expect.poll(() => photos().length).toBe(1)
})

test('a phone closes the page without a word: the answers are there, and go once they are saved', async ({
  page,
  context,
  server,
}) => {
  await signIn(page, 'admin')
  await begin(page, fireRound)
  await choice(page, '1.1', 'Yes').check()
  // While the user is at it.
  await expect.poll(() => draftKeys(page)).toHaveLength(2)
  await choice(page, '1.2', 'Not applicable').check()
  await choice(page, '1.3', 'Insufficient').check()
  await typeAndClose(page, question(page, '3.3').getByRole('textbox'), 'Depo kapısı zor kapanıyor.')

  // A page of the same context shares `localStorage` with the closed one, so it finds the draft
  // there.
  const next = await context.newPage()
  await next.goto(newInspection)
  await button(unfinished(next), 'Go').click()
  await button(next, 'Continue where I left off').click()
  await expect(choice(next, '1.1', 'Yes')).toBeChecked()
  await expect(choice(next, '1.2', 'Not applicable')).toBeChecked()
  await expect(choice(next, '1.3', 'Insufficient')).toBeChecked()
  await expect(question(next, '3.3').getByRole('textbox')).toHaveValue('Depo kapısı zor kapanıyor.')
  await button(next, 'Continue Later').click()
  await expect(next).toHaveURL(/#\/inspection\/\w{24}/)
  expect(await draftKeys(next)).toEqual([])
  // Only four questions were answered, yet all ten have a stored record: saving covers the open
  // ones too.
  expect(itemsOf(server.store, madeWith(server.store, fireRound)!)).toHaveLength(10)
})

/** The phone closes the page; in the next one the draft is decided on. */
async function closeAnd(decision: string, page: Page): Promise<Page> {
  await typeAndClose(page, page.getByRole('textbox', { name: 'Name', exact: true }), decision)
  const next = await page.context().newPage()
  await next.goto(newInspection)
  await button(unfinished(next).getByRole('row', { name: /Draft on this device/ }), 'Go').click()
  await button(next, decision).click()
  return next
}

test('answers that never arrived are there again on the next page, and are stored once', async ({
  page,
  server: { store },
  pageErrors,
}) => {
  // The aborted requests below make the browser log network errors, which this test announces as
  // expected.
  pageErrors.expect(/ERR_/)
  await signIn(page, 'admin')
  await begin(page, 'Ofis')
  await choice(page, '1.1', 'Yes').check()
  await choice(page, '1.2', 'No').check()
  // The route holds for this page only. The page opened by `closeAnd` reaches the server again, so
  // the same answers can be saved from there.
  await page.route(/tulan\/inspection(-checklist-item)?$/, (route) => route.abort())
  await button(page, 'Continue Later').click()
  await expect(page.getByText('“Answers” could not be saved')).toBeVisible()

  const next = await closeAnd('Continue where I left off', page)
  await expect(choice(next, '1.1', 'Yes')).toBeChecked()
  await expect(choice(next, '1.2', 'No')).toBeChecked()
  await button(next, 'Continue Later').click()
  await expect(next).toHaveURL(/#\/inspection\/\w{24}/)
  const answers = itemsOf(store, madeWith(store, 'Ofis')!)
  // Three records are stored, and two of them have a value: 1.3 was left open and is stored
  // without one. More than three would mean that the second attempt had repeated something.
  expect(answers.filter(({ fieldValue }) => (fieldValue as { value?: string })?.value)).toHaveLength(2)
  expect(answers).toHaveLength(3)
})

test('answers that arrived without their inspection are gone on with, or go with the draft', async ({
  page,
  server: { store, control },
}) => {
  // The store already holds answers from the seed, so the test counts only what was added since.
  const before = store.all(itemPath).length
  const stored = () => store.all(itemPath).length - before
  // Has the server refuse the inspection once, after the three answers have been accepted. That
  // leaves answers without an inspection. Each call adds its own rule, as a rule with `times: 1`
  // is used up by the first refusal.
  const saveInVain = async (page: Page) => {
    control.addRule({ path: 'tulan/inspection', method: 'POST', status: 500, times: 1 })
    const refused = page.waitForResponse((answer) => answer.status() === 500)
    await answerOffice(page)
    await button(page, 'Complete').click()
    await refused
    expect(stored()).toBe(3)
  }
  await signIn(page, 'admin')
  await begin(page, 'Ofis')
  await saveInVain(page)
  // Discarding the draft also has to remove the three answers already on the server; the count is
  // polled because the page may show the new form before they are gone.
  const next = await closeAnd('Discard the draft', page)
  await expect.poll(stored).toBe(0)
  await expect(progress(next)).toContainText('0 of 3')

  await saveInVain(next)
  const last = await closeAnd('Continue where I left off', next)
  await expect(progress(last)).toContainText('3 of 3')
  await button(last, 'Complete').click()
  await expect(last.getByText('The inspection has been completed.')).toBeVisible()
  // The count stays at 3 instead of rising to 6: the answers stored by the failed attempt are
  // taken over by the inspection that is now saved.
  expect(stored()).toBe(3)
  expect(itemsOf(store, madeWith(store, 'Ofis')!)).toHaveLength(3)
})

test('an inspection is completed and its answer lost: it is not offered as unsaved', async ({
  page,
  context,
  server: { store },
}) => {
  await signIn(page, 'admin')
  await begin(page, 'Ofis')
  await answerOffice(page)
  // `route.fetch()` lets the request reach the server, but the response is never handed to the
  // page. The inspection is thus completed in the store while the page still waits and keeps its
  // draft.
  await page.route('**/tulan/inspection', async (route) => void (await route.fetch()))
  await button(page, 'Complete').click()
  await expect.poll(() => madeWith(store, 'Ofis')?.completed).toBe(true)
  await expect.poll(() => draftKeys(page)).toHaveLength(2)
  const inspection = madeWith(store, 'Ofis')!
  const next = await context.newPage()
  await page.close()
  await next.goto(`/main#/inspection/${inspection._id}`)
  await expect(question(next, '1.1')).toContainText('Yes')
  await expect(next.getByRole('dialog')).toBeHidden()
  // Opening the completed inspection is enough to clear the outdated draft, without asking the
  // user.
  await expect.poll(() => draftKeys(next)).toEqual([])
})

test('a link to an answer opens its inspection at that question', async ({ page, server }) => {
  const inspection = madeWith(server.store, 'Genel saha denetimi')!
  // The last answer lies furthest down the checklist, so on a small screen it comes into view only
  // if the page really scrolls to it.
  const last = itemsOf(server.store, inspection).at(-1)!
  await page.setViewportSize({ width: 360, height: 740 })
  await signIn(page, 'admin')
  await page.goto(`/main#/inspection-proxy-state/${last._id}`)
  await expect(page).toHaveURL(new RegExp(`inspection/${inspection._id}\\?inspectionChecklistIdToFocus=`))
  await expect(page.locator(`#checklist-item-${last._id}`)).toBeInViewport()
})

test('a failed save says nothing of completion, and the next one repeats nothing', async ({
  page,
  server,
}) => {
  const { store, control } = server
  await signIn(page, 'admin')
  await begin(page, 'Ofis')
  await answerOffice(page)
  // One answer is refused, once. The page must then hold the inspection back, so that the store
  // has none for this template.
  control.addRule({ path: `tulan/${itemPath}`, status: 500, times: 1 })
  await button(page, 'Complete').click()
  await expect(page.getByText('“Answers” could not be saved, so the record')).toBeVisible()
  await expect(page.getByText('The inspection has been completed.')).toBeHidden()
  expect(madeWith(store, 'Ofis')).toBeUndefined()

  await button(page, 'Complete').click()
  await expect(page.getByText('The inspection has been completed.')).toBeVisible()
  // The first attempt sends three answers and loses one; the second sends that one again and then
  // the inspection. That makes 3 + 1 = 4 answers, and the inspection follows only when all are
  // stored.
  expect(writes(control.requests)).toEqual([
    ...Array.from({ length: 4 }, () => 'POST answer'),
    'POST inspection',
  ])
  expect(itemsOf(store, madeWith(store, 'Ofis')!)).toHaveLength(3)
})

test('continued later: cancel takes answers back, a reload keeps them, and stored ones are updated', async ({
  page,
  server,
}) => {
  const { store, control } = server
  await signIn(page, 'admin')
  await page.clock.install()
  await begin(page, 'Ofis')
  await choice(page, '1.1', 'Yes').check()
  await button(page, 'Continue Later').click()
  await expect(page).toHaveURL(/justSaved/)
  await expect(page.getByText('This inspection is not completed yet.')).toBeVisible()

  // First round: the changed choice is dropped by "Cancel", and the stored "Yes" shows again.
  await button(page, 'Edit').click()
  await choice(page, '1.1', 'No').check()
  await button(page, 'Cancel').click()
  await expect(question(page, '1.1')).toContainText('Yes')

  await button(page, 'Edit').click()
  await answerOffice(page)
  // The jump of 20 minutes and 2 seconds brings up the question about staying signed in, which the
  // "Yes" button answers. The rule is added before that click, because loading the checklist
  // afterwards is what has to fail.
  await page.clock.fastForward(1_202_000)
  control.addRule({ path: `tulan/${itemPath}/query`, status: 500, times: 3 })
  await button(page, 'Yes').click()
  await expect(page.getByText('The checklist could not be loaded.')).toBeVisible()
  await button(page, 'Continue where I left off').click()
  // Without the checklist the inspection cannot be completed. "Try again" loads it, and the
  // answers kept in the draft are put back on top.
  await expect(button(page, 'Complete').first()).toBeDisabled()
  await button(page, 'Try again').click()
  await expect(choice(page, '1.2', 'No')).toBeChecked()
  await button(page, 'Complete').click()
  await expect(page.getByText('The inspection has been completed.')).toBeVisible()
  // The first four writes are the inspection and three answers from "Continue Later". After that
  // only 1.2 and 1.3 have changed, as 1.1 was "Yes" already, so two answers are updated and then
  // the inspection.
  expect(writes(control.requests).slice(4)).toEqual(['PUT answer', 'PUT answer', 'PUT inspection'])
  expect(itemsOf(store, madeWith(store, 'Ofis')!)).toHaveLength(3)

  // A photo has stored its answer, which a cancel no longer takes back: the total goes with it.
  const template = store.all('checklist-spec').find(({ name }) => name === 'Ofis')!
  // The template now asks for a calculation. The page learns of it through the reload below, and
  // the score at the end can only come from there.
  store.put('checklist-spec', { ...template, calculationNeeded: true })
  // The edit begins before the answers are there.
  control.addRule({ path: `tulan/${itemPath}/query`, delay: 1000, times: 1 })
  await page.reload()
  await button(page, 'Edit').click()
  await choice(page, '1.1', 'No').check()
  // What a colleague has written meanwhile stays.
  const answers = () => itemsOf(store, madeWith(store, 'Ofis')!)
  // Written straight into the store after the page has loaded its answers, so the page does not
  // know these comments. Storing the photo's answer must not overwrite them with its older copy.
  for (const answer of answers()) store.put(itemPath, { ...answer, comment: 'Asked the guard' })
  await addPhoto(page, '1.1')
  expect(answers().map(({ comment }) => comment)).toEqual(Array(3).fill('Asked the guard'))
  await button(page, 'Cancel').click()
  await expect.poll(() => madeWith(store, 'Ofis')!.maxScore).toBeGreaterThan(0)
})

test('a photo stays until it is deleted, and a cancelled inspection leaves nothing', async ({
  page,
  server,
}) => {
  const { store, control } = server
  await signIn(page, 'admin')
  await begin(page, 'Ofis')
  await answerOffice(page)
  await addPhoto(page, '1.1')
  await addPhoto(page, '1.2')
  // Each photo stores the answer of its own question, and the inspection is created just once,
  // before the first. The answer to 1.3 has no photo and is not sent yet.
  expect(writes(control.requests)).toEqual(['POST inspection', 'POST answer', 'POST answer'])
  // Read now, because the record is gone after the cancellation and its id is still needed to look
  // for leftover answers.
  const inspection = madeWith(store, 'Ofis')!

  // Both photos have the same file name, so the refusal is set for each of them instead of working
  // out which belongs to 1.1. The first deletion fails, and the second click succeeds.
  for (const { _id } of store.all('resource/managed-resource').filter(({ name }) => name === photo.name))
    control.addRule({ path: `tulan/resource/${_id}`, status: 500, times: 1 })
  const refused = page.waitForResponse((answer) => answer.status() === 500)
  await button(question(page, '1.1'), 'Delete photo').click()
  await refused
  await button(question(page, '1.1'), 'Delete photo').click()
  await expect(page.getByRole('img', { name: 'Photo' })).toHaveCount(1)
  const findings = store.all('non-conformity').length
  await button(question(page, '1.2'), 'Add a finding').click()
  await button(page.getByRole('dialog'), 'Save').click()
  await expect.poll(() => store.all('non-conformity').length).toBe(findings + 1)
  await expect(page.getByRole('dialog')).toBeHidden()

  await button(page, 'Cancel').click()
  await button(page.getByRole('dialog'), 'Yes').click()
  await expect(page).toHaveURL(/list\/inspections$/)
  // The finding was saved while the inspection was being filled in, and cancelling takes it away
  // again along with the inspection and its answers.
  expect(store.all('non-conformity').length).toBe(findings)
  expect([madeWith(store, 'Ofis'), itemsOf(store, inspection)]).toEqual([undefined, []])
})

test('a photo is dropped on an open question, and another template leaves no answers behind', async ({
  page,
  server,
}) => {
  const { store, control } = server
  await signIn(page, 'admin')
  await begin(page, fireRound)
  const date = page.getByRole('textbox', { name: 'Created on' })
  // A date this far ahead is not accepted, so adding a finding stops before anything is sent, and
  // the focus goes to the field at fault.
  await date.fill('01/01/2099')
  await button(question(page, '1.1'), 'Add a finding').click()
  await expect(page.getByText('Please fill in the required fields first.')).toBeVisible()
  await expect(date).toBeFocused()
  expect(writes(control.requests)).toEqual([])
  await date.fill('05/03/2025')

  // Its required comment is still empty.
  await choice(page, '2.1', 'Bakımı yaklaşmış').check()
  // A `DataTransfer` with a file can only be built inside the browser, so the bytes go over as a
  // plain array of numbers and the handle is passed to the events below.
  const dataTransfer = await page.evaluateHandle(
    (bytes) => {
      const files = new DataTransfer()
      files.items.add(new File([new Uint8Array(bytes)], 'exit.png', { type: 'image/png' }))
      return files
    },
    [...photo.buffer],
  )
  await question(page, '1.2').dispatchEvent('dragover', { dataTransfer })
  await expect(question(page, '1.2')).toHaveClass(/checklist-item-dragover/)
  await question(page, '1.2').dispatchEvent('drop', { dataTransfer })
  await expect(question(page, '1.2').getByRole('img', { name: 'Photo' })).toBeVisible()
  await expect(question(page, '1.2')).not.toHaveClass(/checklist-item-dragover/)
  // The name is made from the corrected date, 05/03/2025. The drop has stored the inspection as
  // not completed, even though 2.1 still lacks its comment.
  expect(madeWith(store, fireRound)).toMatchObject({ name: '05-03-2025 inspection', completed: false })

  await page.getByRole('combobox', { name: /^Template/ }).fill('Ofis')
  await page.getByRole('option', { name: 'Ofis' }).click()
  await expect(progress(page)).toContainText('0 of 3')
  await answerOffice(page)
  await button(page, 'Complete').click()
  await expect(page.getByText('The inspection has been completed.')).toBeVisible()
  // The answer stored for the dropped photo belonged to the earlier template. It must not be among
  // these, which are the three questions of "Ofis" alone.
  expect(itemsOf(store, madeWith(store, 'Ofis')!)).toHaveLength(3)
})

test('a long checklist is worked through by scrolling, and by jumping to the open question', async ({
  page,
}) => {
  await page.setViewportSize({ width: 360, height: 740 })
  await signIn(page, 'admin')
  await begin(page, 'Yıllık kapsamlı tesis denetimi')
  // Asking for rows by their role takes seconds on this page.
  const rows = page.locator('.answer')
  // `nth` counts from 0, so this is the 151st question. With that one and the last answered, "Next
  // open" has to go from the end of the list back to the first, and the count reads 2 of 300.
  await rows.nth(150).scrollIntoViewIfNeeded()
  await rows.nth(150).getByRole('radio', { name: 'Yes' }).check()
  await rows.last().scrollIntoViewIfNeeded()
  await rows.last().getByRole('radio', { name: 'Yes' }).check()
  await button(progress(page), 'Next open').click()
  await expect(progress(page)).toContainText('2 of 300')
  await expect(rows.first().getByRole('radio', { name: 'Yes' })).toBeFocused()
  await expect(rows.first()).toBeInViewport()
})

test('who may not add a required finding can still save, and asks for nothing forbidden', async ({
  page,
  server,
}) => {
  // The account's answer is changed on its way to the page, so the route has to be set before
  // signing in. Only the page sees the reduced rights; the server's own data stays as it is.
  await page.route('**/rest/account', async (route) => {
    const account = await (await route.fetch()).json()
    for (const id of Object.keys(account.permissionsMap))
      if (/^(NCR_|INSPECTION_(LIST|READ|ALL))/.test(id)) account.permissionsMap[id] = false
    await route.fulfill({ json: account })
  })
  const { store, control } = server
  const spec = store.all('checklist-spec').find(({ name }) => name === fireRound)!
  // Takes the question list of the second section. Its first entry, 2.1 in the full template, is
  // the one that requires a finding for "Boş veya hasarlı".
  const [, { itemRefs }] = spec.sections as [unknown, { itemRefs: Reference[] }]
  // An empty reference is passed over.
  store.put('checklist-spec', { ...spec, sections: [{ sectionName: 'A', itemRefs: [null, itemRefs[0]] }] })
  await signIn(page, 'admin')
  await begin(page, fireRound)
  await choice(page, '1.1', 'Boş veya hasarlı').check()
  await expect(question(page, '1.1')).toContainText("You don't have the right to add one.")
  await expect(button(page, 'Continue Later')).toBeEnabled()
  // Without the right to list inspections, the page must not even ask for the unfinished ones.
  expect(control.requests.filter(({ path }) => path === 'tulan/inspection/query')).toEqual([])
})

test('what is typed in another tab is not listed as left behind', async ({ page, context, server }) => {
  const [started] = server.store.all('inspection')
  // One stored inspection is reopened so that the other tab has a row to show. The check at the
  // end then waits for a real list instead of passing on an empty one.
  server.store.put('inspection', { ...started!, completed: false })
  await signIn(page, 'admin')
  await page.goto(newInspection)
  await button(unfinished(page), 'Close').last().click()
  await begin(page, fireRound)
  await choice(page, '1.1', 'Yes').check()
  await expect.poll(() => draftKeys(page)).toHaveLength(2)

  const other = await context.newPage()
  await other.goto(newInspection)
  // An array in `toHaveText` also fixes the number of rows, so the draft being typed in the first
  // tab would make this fail.
  await expect(unfinished(other).locator('tbody tr')).toHaveText([new RegExp(String(started!.uniqueName))])
})

test('unfinished inspections are deleted after a question, and stay listed when that fails', async ({
  page,
  server,
}) => {
  const { store, control } = server
  const [first, second] = store
    .all('inspection')
    .slice(0, 2)
    .map((inspection) => store.put<StoredRecord>('inspection', { ...inspection, completed: false }))
  await signIn(page, 'admin')
  await page.goto(newInspection)
  const rows = unfinished(page).locator('tbody tr')
  const confirmDeletion = () => button(page.getByRole('dialog', { name: 'Please confirm' }), 'Delete').click()
  await expect(rows).toHaveCount(2)

  // Only the second inspection is refused, and only once. "Delete all" therefore removes the first
  // and keeps the second listed, and deleting that one by its own button then works.
  control.addRule({ path: `tulan/inspection/${second!._id}`, status: 500, times: 1 })
  await button(unfinished(page), 'Delete all').click()
  await confirmDeletion()
  await expect(page.getByText('These inspections could not be deleted.')).toBeVisible()
  await expect(rows).toHaveText([new RegExp(String(second!.uniqueName))])
  expect(store.get('inspection', first!._id)).toBeUndefined()

  await button(rows, 'Delete').click()
  await confirmDeletion()
  await expect(unfinished(page)).toBeHidden()
  expect(store.get('inspection', second!._id)).toBeUndefined()
})

test('a draft is deleted from the list without a connection', async ({ page, context, pageErrors }) => {
  pageErrors.expect(/ERR_/)
  await signIn(page, 'admin')
  await begin(page, 'Ofis')
  await typeAndClose(page, page.getByRole('textbox', { name: 'Name', exact: true }), 'Depo')
  const next = await context.newPage()
  await next.goto(newInspection)
  // The list has to be loaded before the connection is cut on the next line; otherwise there would
  // be no draft to delete.
  await button(unfinished(next), 'Delete').waitFor()
  await next.route('**/tulan/**', (route) => route.abort())
  await button(unfinished(next), 'Delete').click()
  await button(next.getByRole('dialog', { name: 'Please confirm' }), 'Delete').click()
  await expect(unfinished(next)).toBeHidden()
  expect(await draftKeys(next)).toEqual([])
})

test('without the right to delete those of others, "Delete all" leaves them, and each names its company', async ({
  page,
  server,
}) => {
  const { store, control } = server
  const [own, other] = store.all('inspection').slice(0, 2)
  const colleague = { _id: 'c'.repeat(24), name: 'Deniz' }
  // One inspection belongs to the signed-in user, the other to a colleague, and both are open, so
  // the two rows differ in their owner.
  store.put('inspection', { ...own!, completed: false, createdByRef: userRef('admin') })
  store.put('inspection', { ...other!, completed: false, createdByRef: colleague })
  await page.route('**/rest/account', async (route) => {
    const account = await (await route.fetch()).json()
    account.permissionsMap.OTHERUSER_RELATED_DATA_DELETE = false
    await route.fulfill({ json: account })
  })
  await signIn(page, 'admin')
  await page.goto(newInspection)
  const rows = unfinished(page).locator('tbody tr')
  await expect(rows.filter({ hasText: 'Deniz' })).toContainText(String(Object(other!.companyRef).name))
  await button(unfinished(page), 'Delete all').click()
  await button(page.getByRole('dialog', { name: 'Please confirm' }), 'Delete').click()
  await expect(rows).toHaveText([/Deniz/])
  // A single deletion means that the colleague's inspection was left out from the start, not tried
  // and refused.
  expect(control.requests.filter(({ method }) => method === 'DELETE')).toHaveLength(1)
})

test('the preview of a template can be answered, and stores nothing', async ({ page, server }) => {
  const spec = server.store.all('checklist-spec').find(({ name }) => name === fireRound)!
  await signIn(page, 'admin')
  await page.goto(`/main#/checklist-spec/${spec._id}`)
  await button(page, 'Preview').click()
  const extinguishers = page.getByRole('dialog').getByRole('listitem', { name: /^2\.1 / })
  await extinguishers.getByRole('radio', { name: 'Bakımı yaklaşmış' }).check()
  await expect(extinguishers.getByRole('textbox', { name: 'Comment *' })).toBeVisible()
  // The preview offers no buttons at this question, so no photo, finding or action can be added
  // from it, while choices and the required comment still work.
  await expect(extinguishers.getByRole('button')).toHaveCount(0)
  expect(writes(server.control.requests)).toEqual([])
})
