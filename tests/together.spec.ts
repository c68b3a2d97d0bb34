/*
 * Checks in the store and on the page that a save made from an outdated view keeps what somebody
 * else has saved meanwhile, or asks first where the two can't be joined. In the tests with two
 * browsers, page and colleague have the record open together and the colleague saves first, so it
 * is page that meets the newer record. The tests built from keptBeside need one browser: the other
 * person's change is written straight into the store once editing has begun.
 */
import type { Locator, Page } from '@playwright/test'
import { largeAssessmentId } from '../demo-server/areas/risk/assessmentSamples.ts'
import type { Reference } from '../demo-server/context.ts'
import type { Store, StoredRecord } from '../demo-server/records/store.ts'
import { companyId } from '../demo-server/seed/companies.ts'
import { samplePhoto } from '../demo-server/seed/drawings.ts'
import { expect, test } from './fixtures.ts'
import { signIn } from './session.ts'

// Two people have the same record open and change it, each from what they saw when they opened it.

const metal = companyId('metal')
/**
 * The first match is taken because a page can show the same button twice. Where it matters which
 * one is meant, a narrower locator is passed as within.
 */
const button = (within: Page | Locator, name: string | RegExp) =>
  within.getByRole('button', { name, exact: true }).first()
/**
 * Stored fields have no precise type, hence the cast. A missing reference gives undefined and does
 * not throw.
 */
const idOf = (reference: unknown) => (reference as Reference | undefined)?._id
const idsOf = (references: unknown) => ((references ?? []) as Reference[]).map(idOf)
/**
 * Some records name one company, others a list, and flat turns both into a list. A single
 * reference becomes a list of one, a list stays as it is, and a record with neither gives an empty
 * list and so false.
 */
const ofMetal = ({ companyRef, companyRefs }: StoredRecord) =>
  [companyRef ?? companyRefs ?? []].flat().some((one) => idOf(one) === metal)
const sampleOf = (store: Store, path: string) => store.all(path).find(ofMetal)!

/** What is changed in a record that keeps a history. */
async function describe(page: Page): Promise<void> {
  // The dialog opens after Save has been pressed, so this is called right after that click and
  // before waiting for the page to leave its editing state.
  const dialog = page.getByRole('dialog', { name: 'What are you changing, and why?' })
  await dialog.getByRole('textbox').fill('Checked')
  await button(dialog, 'Save').click()
}

test('rows of an assessment', async ({ page, server: { store }, openAs }) => {
  const form = store.get('form', largeAssessmentId)!
  // The hazard carries the code, so each row can be found on the page by its own text.
  const row = (code: string) => ({
    code,
    completed: false,
    dangers: { name: 'Tehlike', value: `Hazard ${code}` },
    precautions: { name: 'Önlemler', value: 'None' },
  })
  const data = { risks: { shop: { name: 'Shop', data: ['a', 'b'].map(row) } } }
  store.put('form', { ...form, data })
  const address = `/main#/form/RSKDEG/${largeAssessmentId}?isRevisionBeingCreated=true`
  await signIn(page, 'admin')
  await page.goto(address)
  const colleague = await openAs('admin', address)
  const open = (on: Page, text: string) => on.locator('.form-row__line').filter({ hasText: text }).click()
  const details = (on: Page) => on.locator('.row-details')
  const precautions = (on: Page) => details(on).getByRole('textbox', { name: 'Measures' })

  // The colleague stores row a while page still shows it unchanged. Page then stores row b, and
  // its outdated copy of row a must not go along.
  for (const [on, text, value] of [
    [colleague, 'Hazard a', 'Theirs'],
    [page, 'Hazard b', 'Mine'],
  ] as const) {
    await open(on, text)
    await precautions(on).fill(value)
    await button(details(on), 'Save').click()
    await expect(details(on)).toBeHidden()
  }
  // The store is read at each call, so the same function serves before and after a save and for
  // either revision.
  const stored = (id = largeAssessmentId) => JSON.stringify(store.get('form', id)!.data)
  // The pattern demands both values, each behind the code of its own row.
  expect(stored()).toMatch(/"code":"a".*"Theirs".*"code":"b".*"Mine"/)
  await open(page, 'Hazard a')
  // Saving row b has also brought the colleague's row a to this page.
  await expect(precautions(page)).toHaveValue('Theirs')

  await button(colleague, 'New revision').click()
  await button(colleague.getByRole('dialog'), 'Create').click()
  // The new address shows that the revision exists. Only then does page save into the one it has
  // replaced.
  await expect(colleague).not.toHaveURL(new RegExp(largeAssessmentId))
  const question = page.getByRole('dialog', { name: 'Revision 2 has replaced this one' })
  await precautions(page).fill('Also mine')
  await button(details(page), 'Save').click()
  // Cancelling stores nothing and leaves the text in the open row, so it can be saved again below.
  await button(question, 'Cancel').click()
  await expect(precautions(page)).toHaveValue('Also mine')
  await expect(button(page, 'Open the latest revision')).toBeVisible()
  await button(details(page), 'Save').click()
  await button(question, 'Save in revision 2').click()
  await expect(details(page)).toBeHidden()
  const next = store.all('form').find((one) => one.originalEntityId === largeAssessmentId && !one.archived)!
  // The replaced revision stays without the text and the new one has it, hence false and then
  // true.
  expect([stored(), stored(next._id)].map((text) => text.includes('Also mine'))).toEqual([false, true])
  await expect(page).toHaveURL(new RegExp(next._id))

  // The record is taken away under the open page, so the next save finds nothing to write to.
  store.remove('form', next._id)
  await open(page, 'Hazard b')
  await precautions(page).fill('Too late')
  await button(details(page), 'Save').click()
  await expect(page.getByRole('dialog', { name: 'This record has been deleted' })).toBeVisible()
})

test('causes of a near miss, whose analysis both begin', async ({ page, server: { store }, openAs }) => {
  // A near miss without an analysis is needed, so that both begin one and neither merely extends
  // it.
  const open = store.all('near-miss').find((one) => ofMetal(one) && !one.rootCauseAnalysisRef)!
  const owner = store.put('near-miss', { ...open, state: 'Open', rootCauseIsRequired: true })
  const address = `/main#/near-miss/${owner._id}`
  await signIn(page, 'admin')
  await page.goto(address)
  const colleague = await openAs('admin', address)
  const editor = (on: Page) => on.getByRole('region', { name: 'Root cause analysis', exact: true })
  // Both write their cause before either saves, so neither page knows of the other's analysis.
  for (const [on, cause] of [
    [colleague, 'Theirs'],
    [page, 'Mine'],
  ] as const) {
    await button(on, 'Analyse root causes').click()
    await editor(on).getByRole('combobox', { name: 'Analysis method' }).click()
    await on.getByRole('option', { name: 'Five whys' }).click()
    await editor(on)
      .getByRole('textbox', { name: /^Cause/ })
      .fill(cause)
  }
  // The order decides the result: the colleague's cause is stored first and comes first in the
  // list.
  for (const on of [colleague, page]) {
    await button(on.locator('.record-header'), 'Save').click()
    await describe(on)
    // Waiting for "Edit" makes sure that the first save is through before the second begins.
    await expect(button(on, 'Edit')).toBeVisible()
  }
  await expect(editor(page).getByRole('rowheader')).toHaveText(['Theirs', 'Mine'])
  const analyses = store
    .all('root-cause')
    .filter((one) => idOf(one.rootCauseAnalysisOwnerEntityRef) === owner._id)
  // One element means one analysis. The second save has added its cause to the existing one and
  // not made another beside it.
  expect(analyses).toMatchObject([{ content: { items: [{ name: 'Theirs' }, { name: 'Mine' }] } }])
  expect(idOf(store.get('near-miss', owner._id)!.rootCauseAnalysisRef)).toBe(analyses[0]!._id)
})

test('sections of a course', async ({ page, server: { store }, openAs }) => {
  const draft = store.all('lms-course').find(({ state }) => state === 'Draft')!
  const pause = {
    _class: 'com.halvestor.tulan.model.lms.spec.ClickContinueAttendanceCourseItem',
    id: 'a',
    _id: 'a',
    presentWithinSec: 60,
  }
  // The course starts with a single section whose item has a known id, by which it is recognised
  // after both saves.
  store.put('lms-course', {
    ...draft,
    sections: [{ sectionId: 'one', title: 'Giriş', contentItems: [pause] }],
  })
  const address = `/main#/lms-course/${draft._id}`
  await signIn(page, 'admin')
  await page.goto(address)
  const colleague = await openAs('admin', address)
  for (const [on, title] of [
    [colleague, 'Theirs'],
    [page, 'Mine'],
  ] as const) {
    await button(on, 'Edit').click()
    await button(on, 'Add section').click()
    await on.getByLabel('Title of the section').fill(title)
    // Every section can have such a button. The last belongs to the section just added at the end.
    await on
      .getByRole('button', { name: /^More to add/ })
      .last()
      .click()
    await on.getByText('Press to continue', { exact: true }).click()
    await button(on, 'Done').click()
  }
  for (const on of [colleague, page]) {
    await button(on, 'Save').click()
    await describe(on)
    await expect(button(on, 'Edit')).toBeVisible()
  }
  // Both added their section directly after the first, that is at place 1. After joining, the
  // colleague's keeps 1 and the later one moves to 2. An empty object stands for one item of
  // whatever content.
  expect(store.get('lms-course', draft._id)!.sections).toMatchObject([
    { title: 'Giriş', order: 0, contentItems: [{ id: 'a' }] },
    { title: 'Theirs', order: 1, contentItems: [{}] },
    { title: 'Mine', order: 2, contentItems: [{}] },
  ])
  await expect(page.getByText('Theirs').first()).toBeVisible()
})

test('findings of an audit set', async ({ page, server: { store }, openAs }) => {
  // Both findings are copies of one sample with their own ids: the digit 0 or 1, repeated to 24
  // characters.
  const [mine, theirs] = ['Old ladder', 'Old cable'].map((name, index) =>
    store.put('non-conformity', {
      ...sampleOf(store, 'non-conformity'),
      _id: `${index}`.repeat(24),
      name,
      state: 'Open',
      stemmingEntityRefs: [],
    }),
  )
  const set = store.put('non-conformity-set', {
    ...sampleOf(store, 'non-conformity-set'),
    _id: 'e'.repeat(24),
    name: 'Walk',
    ncrRefs: [],
  })
  const address = `/main#/non-conformity-set/${set._id}`
  await signIn(page, 'admin')
  await page.goto(address)
  const colleague = await openAs('admin', address)
  const rows = (on: Page) => on.locator('.finding-table tbody tr')
  // Both start editing while the set is still empty, so page doesn't know of the colleague's
  // finding when it adds its own.
  for (const on of [page, colleague]) await button(on, 'Edit').click()
  // The count is what each sees after choosing: the colleague one row, page two, as the
  // colleague's comes along with its own. A choice is stored without pressing Save.
  for (const [on, { name }, count] of [
    [colleague, theirs!, 1],
    [page, mine!, 2],
  ] as const) {
    await on.getByRole('combobox', { name: 'Related non-conformities' }).fill(String(name))
    await on.getByRole('option', { name: String(name) }).click()
    await expect(rows(on)).toHaveCount(count)
  }
  expect(idsOf(store.get('non-conformity-set', set._id)!.ncrRefs)).toEqual([theirs!._id, mine!._id])
})

test('attendees of a meeting', async ({ page, server: { store }, openAs }) => {
  // With no attendees at the start, the stored list holds just the two added here.
  const meeting = store.put('meeting', { ...sampleOf(store, 'meeting'), attendeeRefs: [] })
  const address = `/main#/meeting/${meeting._id}`
  await signIn(page, 'admin')
  await page.goto(address)
  const colleague = await openAs('admin', address)
  const invited = (on: Page, name: string) =>
    on.getByRole('region', { name: /^Attendees/ }).getByRole('row', { name: new RegExp(name) })
  // Both pages must have loaded before the first change. One that loaded later would know of it
  // from the start.
  for (const on of [page, colleague]) await expect(button(on, 'Add an attendee')).toBeVisible()
  for (const [on, name] of [
    [colleague, 'Defne Yalınkaya'],
    [page, 'Emre Taşdelen'],
  ] as const) {
    await button(on, 'Add an attendee').click()
    const chooser = on.getByRole('dialog', { name: 'Choose a person' })
    // Only the first name is typed. The option is then picked by the full name, as others may
    // share the first.
    await chooser.getByRole('combobox', { name: 'First and last name' }).fill(name.split(' ')[0]!)
    await on.getByRole('option', { name: new RegExp(name) }).click()
    await button(chooser, 'Choose').click()
    await expect(chooser).toHaveCount(0)
    await expect(invited(on, name)).toBeVisible()
  }
  // The colleague's choice has reached this page as well, though it was opened before.
  await expect(invited(page, 'Defne Yalınkaya')).toBeVisible()
  const stored = store.get('meeting', meeting._id)!.attendeeRefs as { name: string }[]
  expect(stored.map(({ name }) => name)).toEqual(['Defne Yalınkaya', 'Emre Taşdelen'])
})

test('attendees of a training session', async ({ page, server: { store }, openAs }) => {
  // Three employees who are not archived are needed: one who attends from the start and one for
  // each person to add.
  const [first, second, third] = store
    .all('employee')
    .filter((employee) => ofMetal(employee) && !employee.archived)
    .map(({ _id, name }) => ({ _id, name: String(name), type: 'EMPLOYEE' }))
  // The session starts a day from now, lasts an hour and has no result, so it is still ahead and
  // open to change.
  const dueDate = Date.now() + 86_400_000
  const session = store.put('training', {
    ...sampleOf(store, 'training'),
    dueDate,
    endDate: dueDate + 3_600_000,
    attendeeRefs: [first],
    result: {},
    completed: false,
  })
  const address = `/main#/training/${session._id}`
  await signIn(page, 'admin')
  await page.goto(address)
  const colleague = await openAs('admin', address)
  // Neither saves in this loop, so each holds a list of the first attendee and their own addition.
  for (const [on, { name }] of [
    [colleague, second!],
    [page, third!],
  ] as const) {
    await button(on, 'Edit').click()
    await button(on, 'Attendees').click()
    await button(on, 'Change attendees').click()
    // Searching among all employees makes those found who don't attend yet.
    await on.getByRole('radio', { name: /^All employees/ }).check()
    await on.getByRole('textbox', { name: 'Search: Employees' }).fill(name)
    await on.getByRole('option', { name }).first().click()
  }
  for (const on of [colleague, page]) {
    await button(on, 'Save').click()
    await expect(button(on, 'Edit')).toBeVisible()
  }
  const stored = store.get('training', session._id)!
  // Both sides are sorted, as only the members matter. Page knew nothing of the second attendee,
  // who must still be there after its save.
  expect(idsOf(stored.attendeeRefs).toSorted()).toEqual([first, second, third].map(idOf).toSorted())
  await expect(page.getByText(second!.name).first()).toBeVisible()
})

test('a floor plan, which can not be put together from two drawings', async ({ page, server, openAs }) => {
  const { store } = server
  const plan = store.all('blueprint').find(({ json }) => String(json).includes('connectionSystem'))!
  const address = `/main#/blueprint/${plan._id}`
  await signIn(page, 'admin')
  await page.goto(address)
  const colleague = await openAs('admin', address)
  async function draw(on: Page, name: string): Promise<void> {
    // Nothing is drawn until Save can be pressed, so the click below meets a page that is ready
    // for it.
    await expect(button(on, 'Save')).toBeEnabled()
    await button(on, /^Fire equipment/).click()
    await button(on, name).click()
    // What is drawn on a canvas has no elements of its own, so the place is given in pixels, 200
    // to the right of and below its corner.
    const { x, y } = (await on.locator('canvas.upper-canvas').boundingBox())!
    await on.mouse.click(x + 200, y + 200)
  }
  await draw(colleague, 'Fire extinguisher')
  await draw(page, 'Fire hose reel')
  const saved = (on: Page) => on.getByText('The floor plan has been saved.')
  await button(colleague, 'Save').click()
  await expect(saved(colleague)).toBeVisible()
  // The drawing is kept as the colleague saved it, to show below that a cancelled save leaves it
  // untouched.
  const theirs = store.get('blueprint', plan._id)!.json

  const question = page.getByRole('dialog', { name: 'Replace what somebody else has saved?' })
  await button(page, 'Save').click()
  await button(question, 'Cancel').click()
  expect(store.get('blueprint', plan._id)!.json).toBe(theirs)
  // The question comes again for the same drawing: cancelling is no consent to a later save.
  await button(page, 'Save').click()
  await button(question, 'Save my version').click()
  await expect(saved(page)).toBeVisible()
  // The drawing is replaced as a whole, so the equipment placed by page is in the stored one.
  expect(store.get('blueprint', plan._id)!.json).toContain('Fire hose reel')
})

test('answers of an inspection', async ({ page, server: { store }, openAs }) => {
  // The space behind the index ends it: "1.1 " does not match the beginning of "1.10 ".
  const question = (on: Page, index: string) => on.getByRole('listitem', { name: new RegExp(`^${index} `) })
  const choose = (on: Page, index: string, name: string) =>
    question(on, index).getByRole('radio', { name, exact: true }).check()
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${companyId('shipyard')}/inspection-new`)
  await page.getByRole('combobox', { name: /^Template/ }).fill('Aylık yangın güvenliği turu')
  await page.getByRole('option', { name: 'Aylık yangın güvenliği turu' }).click()
  await choose(page, '1.1', 'Yes')
  // A photo needs a stored inspection, which others can then open.
  const chooser = page.waitForEvent('filechooser')
  await button(question(page, '1.1'), 'Add a photo').click()
  await (await chooser).setFiles({ name: 'a.png', mimeType: 'image/png', buffer: samplePhoto(1) })
  // The visible photo tells that the inspection has been stored, so it can be looked up next.
  await expect(question(page, '1.1').getByRole('img', { name: 'Photo' })).toBeVisible()

  // The newest comes first, so the search by template finds the inspection just begun and not an
  // older one.
  const inspection = store
    .all('inspection')
    .toSorted((one, other) => Number(other.creationDate) - Number(one.creationDate))
    .find(({ specRef }) => (specRef as Reference).name === 'Aylık yangın güvenliği turu')!
  const colleague = await openAs('admin', `/main#/inspection/${inspection._id}`)
  await button(colleague, 'Edit').click()
  await choose(colleague, '1.4', '4')
  await button(colleague, 'Continue Later').click()
  await expect(button(colleague, 'Edit')).toBeVisible()

  // Page has been open since before the colleague's answer to 1.4 and knows nothing of it when it
  // saves 1.3.
  await choose(page, '1.3', 'Sufficient')
  await button(page, 'Continue Later').click()
  await expect(page).toHaveURL(/#\/inspection\/\w{24}/)
  const items = store
    .all('inspection-checklist-item')
    .filter(({ inspectionRef }) => idOf(inspectionRef) === inspection._id)
  // The number shows that the two saves have not stored any question twice.
  expect(items).toHaveLength(10)
  const answered = items.filter(({ fieldValue }) => (fieldValue as { value?: unknown } | undefined)?.value)
  // 1.1 and 1.3 were answered by page, 1.4 by the colleague. All three have to survive.
  expect(answered.map(({ displayIndex }) => displayIndex).toSorted()).toEqual(['1.1', '1.3', '1.4'])
})

/**
 * One case of the loop at the end. The path names the records in the store, address leads to the
 * page, and account is the one signed in, admin if left out.
 */
interface KeptBeside {
  path: string
  account?: string
  /** As both open it. */
  record(store: Store): StoredRecord
  address(record: StoredRecord): string
  /** The name of the text field that is changed here, in both edits. */
  field: string
  /** What the colleague changes meanwhile. */
  theirs(record: StoredRecord, store: Store): Partial<StoredRecord>
  /** What is changed here in the second edit, and what follows from that. */
  second?(page: Page): Promise<Partial<StoredRecord>>
}

const hour = 3_600_000
/**
 * An item that has not expired is taken, as the doses and drugs below are said to come from it.
 */
const stockOf = (store: Store) => store.all('stock-item').find((item) => ofMetal(item) && !item.expired)!

/** Their pages keep something beside the record: what has left the stock, the last beginning, switches. */
const keptBeside: Record<string, KeptBeside> = {
  'a vaccination whose dose came from the stock': {
    path: 'vaccination',
    account: 'doctor',
    record: (store) => sampleOf(store, 'vaccination'),
    address: ({ _id, employeeRef }) => `employee/${idOf(employeeRef)}/vaccination/${_id}`,
    field: 'lotNumber',
    // The dose has left the stock while the page still shows a vaccination without one. Its saves
    // must neither drop this nor take another dose.
    theirs: (_, store) => ({ stock: { removeFromStock: true }, stockId: stockOf(store)._id, dosage: 1 }),
  },
  'a prescription whose drugs came from the stock': {
    path: 'prescription',
    account: 'doctor',
    record: (store) => store.put('prescription', { ...sampleOf(store, 'prescription'), medulaInfo: {} }),
    address: ({ _id }) => `prescription/${_id}`,
    field: 'identifier',
    // Each drug keeps its other fields and gets a stock item and an amount of 2.
    theirs: ({ items }, store) => ({
      items: (items as object[]).map((item) => ({ ...item, stockId: stockOf(store)._id, amount: 2 })),
    }),
  },
  'a meeting that was moved, and given to another company too': {
    path: 'meeting',
    record: (store) => sampleOf(store, 'meeting'),
    address: ({ _id }) => `meeting/${_id}`,
    field: 'number',
    // The meeting moves by three days, 72 hours, and ends at 73, so it lasts one hour.
    theirs: ({ dueDate, companyRefs }, store) => ({
      dueDate: Number(dueDate) + 72 * hour,
      endDate: Number(dueDate) + 73 * hour,
      companyRefs: [...(companyRefs as Reference[]), referenceTo(store, 'food')],
    }),
    // By the second edit the page has the colleague's values from the first save, so what is
    // changed here builds on them.
    async second(page) {
      await page.locator('[name=dueDate]').fill('05/03/2027 14:30')
      await page.getByRole('combobox', { name: 'Attending companies' }).fill('Mavikum')
      await page.getByRole('option', { name: 'Mavikum Tersanecilik' }).click()
      // Months count from 0, so 2 is March. The typed 14:30 equals 11:30 UTC, as the page runs
      // three hours ahead.
      const dueDate = Date.UTC(2027, 2, 5, 11, 30)
      // The first company was there before, the second came from the colleague and the third is
      // chosen here. The comparison demands these three in this order.
      const companyRefs = ['metal', 'food', 'shipyard'].map((key) => ({ _id: companyId(key) }))
      // Only the beginning is typed. The end has to follow and keep the length of one hour that
      // the colleague's change gave it.
      return { dueDate, endDate: dueDate + hour, companyRefs }
    },
  },
  'a group of employees that got another criterion': {
    path: 'custom-employee-group',
    record: (store) => store.all('custom-employee-group').find(({ name }) => name === 'Yüksekte çalışanlar')!,
    address: ({ _id }) => `custom-employee-group/${_id}`,
    field: 'description',
    theirs: () => ({ query: { ids: [], companyIds: [], ageAfter: 50 } }),
  },
}
/**
 * The cases above use this before its declaration, which works because they call it only while a
 * test runs.
 */
const referenceTo = (store: Store, company: string) => {
  const { _id, name } = store.get('company', companyId(company))!
  return { _id, name, type: 'COMPANY' }
}

// Path, account and field are taken out by name. The functions stay together in one, where second
// may be missing.
for (const [what, { path, account = 'admin', field, ...one }] of Object.entries(keptBeside))
  test(`${what}: it stays so when somebody saves twice from a page opened before`, async ({
    page,
    server: { store },
  }) => {
    const record = one.record(store)
    await signIn(page, account)
    await page.goto(`/main#/${one.address(record)}`)
    // Editing begins before the store is changed, so the form still holds the earlier record.
    await button(page, 'Edit').click()
    const theirs = one.theirs(record, store)
    store.put(path, { ...record, ...theirs })
    // The amounts are read anew at each call. Those in before are taken after the colleague's
    // change, so any difference at the end comes from the two saves.
    const boxes = () => store.all('stock-item').map(({ boxAmount }) => boxAmount)
    const before = boxes()

    async function save(text: string): Promise<void> {
      await page.locator(`[name=${field}]`).fill(text)
      await page.keyboard.press('Control+Enter')
      // The button returns once the save is through, so the store can be compared right after.
      await expect(button(page, 'Edit')).toBeVisible()
    }
    await save('First')
    // The first save changes its own field and leaves everything the colleague has set.
    expect(store.get(path, record._id)).toMatchObject({ ...theirs, [field]: 'First' })
    await button(page, 'Edit').click()
    // Without a second function this is undefined, and spreading it below adds nothing.
    const mine = await one.second?.(page)
    await save('Second')
    // What is changed here comes after the colleague's values and wins: the meeting has the date
    // typed last, not the one three days on.
    expect(store.get(path, record._id)).toMatchObject({ ...theirs, ...mine, [field]: 'Second' })
    // Neither save has taken anything from the stock or put it back.
    expect(boxes()).toEqual(before)
  })
