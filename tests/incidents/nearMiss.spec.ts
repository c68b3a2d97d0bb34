/*
 * Drives the near-miss and evidence pages in a browser and then compares what the page shows with
 * what the demo server holds. The tests reach that server by two handles: server.store reads or
 * prepares records, and server.control adds rules that lose or refuse an answer and keeps the log
 * of requests. Most preparation has to happen before the page is opened, because the page loads
 * its records on arrival. Expectations on the page come before reads of the store, since they wait
 * for a save to finish and a store read does not.
 */
import type { Locator, Page } from '@playwright/test'
import type { Store } from '../../demo-server/records/store.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'
import { chooseWorkbook } from '../workbooks.ts'

const metal = companyId('metal')
const pixel =
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg=='
/**
 * The file lives in memory, so the upload needs nothing on disk. Tests look for its name again as
 * the accessible name of the displayed image.
 */
const photo = { name: 'yer.png', mimeType: 'image/png', buffer: Buffer.from(pixel, 'base64') }

/**
 * The exact match matters: without it "Save" would also find "Save and send", and "Edit" would
 * find longer names that contain it.
 */
const button = (within: Page | Locator, name: string) => within.getByRole('button', { name, exact: true })
/**
 * Matches by the beginning of the region's name, so a heading that goes on after these words is
 * still found. The name becomes part of a pattern, so characters special to regular expressions
 * would change its meaning.
 */
const section = (page: Page, name: string) => page.getByRole('region', { name: new RegExp(`^${name}`) })
const idsOf = (references: unknown) => (references as { _id: string }[]).map(({ _id }) => _id)

/**
 * Opens the list by keyboard and takes the first option that fits, so /./ means whichever named
 * option comes first. The options are sought on the whole page, not inside the field.
 */
async function choose(page: Page, field: string, option: string | RegExp): Promise<void> {
  await page.getByRole('combobox', { name: field }).press('ArrowDown')
  await page.getByRole('option', { name: option }).first().click()
}

/**
 * Takes the first record of the metal company and writes it back with the given fields on top.
 * Without fields it serves as a lookup. Records ahead of the match need a companyRef too, because
 * idsOf reads an _id from each one it is given.
 */
function sample(store: Store, path: string, fields: object = {}) {
  const found = store.all(path).find(({ companyRef }) => idsOf([companyRef])[0] === metal)!
  return store.put(path, { ...found, ...fields })
}

test("a near miss of a subcontractor's employee is recorded with its photo", async ({ page, server }) => {
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${metal}/list/near-misses`)
  await button(page, 'New near miss').click()
  await page.getByRole('textbox', { name: 'Description *' }).fill('Çatıdan cıvata düştü')
  await page.locator('input[type=file]').setInputFiles(photo)

  const people = section(page, 'Effect on people')
  await people.getByRole('radio', { name: 'Employee' }).check()
  await choose(page, 'Person affected', /./)
  // Changing the kind of person after somebody was chosen must withdraw the person field. It comes
  // back once a job is chosen, because the job decides whose people are offered.
  await people.getByRole('radio', { name: 'Subcontractor' }).check()
  await expect(page.getByRole('combobox', { name: 'Person affected' })).toHaveCount(0)
  await choose(page, 'Subcontractor job', /> Üretim Holü A çatı takviyesi/)
  await choose(page, 'Person affected', /./)
  // The photo follows, although the answer is lost.
  server.control.addRule({ path: 'tulan/near-miss', method: 'POST', done: true, vanish: true, times: 1 })
  // The record is created but its answer is lost, so the page has to find out by itself that the
  // save succeeded. The photo can be attached only when the new record's id is known.
  await button(page, 'Save').click()

  await expect(page.getByText('The near miss has been recorded.')).toBeVisible()
  await expect(page.locator('.photo-carousel').getByRole('img', { name: 'yer.png' })).toBeVisible()
  // Relies on new records being listed last in the store.
  const saved = server.store.all('near-miss').at(-1)!
  // The first metal job in the store has to be the one picked in the form by its title, otherwise
  // the expected origins would belong to another job.
  const job = sample(server.store, 'subcontractor-job')
  const origins = [job._id, ...idsOf([job.subcontractorRef])]
  expect(saved).toMatchObject({
    name: 'Çatıdan cıvata düştü',
    state: 'Open',
    affectedPersonType: 'SUBCONTRACTOR',
  })
  // Order counts here: the job comes first and its subcontractor second. The photo below carries
  // the same two ids, followed by that of the near miss.
  expect(idsOf(saved.stemmingEntityRefs)).toEqual(origins)
  expect(idsOf(server.store.all('resource/managed-resource').at(-1)!.ownerEntityRefs)).toEqual([
    ...origins,
    saved._id,
  ])

  await button(page, 'Plan a corrective action').click()
  await page.getByRole('dialog').getByRole('textbox').first().fill('Çatı altına ağ gerilmesi')
  await choose(page, 'Person responsible', /./)
  // The action's answer is lost in the same way as the near miss's. The dialog must still close
  // and the action must appear among the related records.
  server.control.addRule({ path: 'tulan/preventive', method: 'POST', done: true, vanish: true, times: 1 })
  await button(page.getByRole('dialog'), 'Save').click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(section(page, 'Related records')).toContainText('Çatı altına ağ gerilmesi')

  // The stored record names only the job, and still offers the people of its firm.
  await button(page, 'Edit').first().click()
  await choose(page, 'Person affected', /./)
  // The latest query is the one that matters, as the form asked for people earlier too. It must
  // name the firm, origins[1], and not the job, origins[0].
  expect(
    server.control.requests.findLast(({ path }) => path.endsWith('subcontractor-employee/query'))?.body,
  ).toMatchObject({
    subcontractorIds: [origins[1]],
  })
})

test('approval waits for a score, and is forgotten with a cancelled edit', async ({ page, server }) => {
  // Spreading an undefined riskScoring over the found record removes any score it was seeded with,
  // so approval has something to wait for.
  const { _id } = sample(server.store, 'near-miss', { state: 'AwaitingApproval', riskScoring: undefined })
  // Reads the store anew at each call, so it gives the state at that moment and not the one from
  // the start.
  const stateNow = () => server.store.get('near-miss', _id)!.state
  await signIn(page, 'admin')
  await page.goto(`/main#/near-miss/${_id}`)
  await button(page, 'Approve').click()
  await expect(page.getByText('saving then approves')).toBeInViewport()
  // Approve opens the form with the approval pending until the save. After Cancel, an ordinary
  // edit and save must leave the state as it was, which shows that the pending approval went with
  // the cancelled edit.
  await button(page, 'Cancel').click()
  await button(page, 'Edit').click()
  await button(page, 'Save').click()
  await describeChange(page)
  await expect(button(page, 'Edit')).toBeVisible()
  expect(stateNow()).toBe('AwaitingApproval')

  await button(page, 'Approve').click()
  // This save is held back by the form: the notice names the missing risk score, and no
  // description of the change is asked for yet.
  await button(page, 'Save').click()
  await expect(page.locator('.record-notice')).toContainText('Risk score')
  const score = section(page, 'Prioritization')
  await score.getByRole('radio', { name: 'Matrix', exact: true }).check()
  // Picks the third choice on both scales, which gives 3 x 3 = 9, the score expected in the store
  // at the end.
  for (const scale of [0, 1]) await score.locator('.score-scale').nth(scale).getByRole('radio').nth(2).check()
  server.control.addRule({ path: 'tulan/near-miss', method: 'PUT', status: 500, times: 1 })
  await button(page, 'Save').click()
  // The description is given once, before the failing request. The second Save below goes through
  // without another dialog, so both the description and the pending approval have to survive the
  // failure.
  await describeChange(page)
  await expect(page.getByText('could not complete the request')).toBeVisible()
  await expect(page.locator('.record-header')).toContainText('Awaiting approval')
  await button(page, 'Save').click()
  await expect(button(page, 'Complete')).toBeVisible()
  expect(server.store.get('near-miss', _id)).toMatchObject({ state: 'Open', riskScoring: { riskScore: 9 } })
})

/**
 * Answers the dialog that asks what has changed. It takes the last button as the confirming one
 * and waits for the dialog to close, so that the next click does not land behind it.
 */
async function describeChange(page: Page): Promise<void> {
  await page.getByRole('dialog').getByRole('textbox').fill('Gözden geçirildi')
  await page.getByRole('dialog').getByRole('button').last().click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
}

test('an employee reports one in the short form', async ({ page, server }) => {
  await signIn(page, 'employee')
  await page.setViewportSize({ width: 360, height: 740 })
  await page.goto(`/main#/company/${metal}/near-miss-new`)
  // Seeing this button first proves that the form is drawn. The zero counts that follow would
  // otherwise pass on a page that is still empty.
  await expect(button(page, 'Save and send')).toBeDisabled()
  await expect(page.getByRole('textbox', { name: /Short description|Date/ })).toHaveCount(0)
  await expect(button(page, 'Save')).toHaveCount(0)
  await page.getByRole('textbox', { name: 'Description *' }).fill('Forklift çok yakından geçti')
  await button(page, 'Save and send').click()
  await expect(page.getByText('Your report has been sent.')).toBeVisible()
  await expect(page.getByRole('heading', { name: 'Documents' })).toBeVisible()
  await expect(section(page, 'Timeline')).toHaveCount(0)
  // Hiding the timeline is not enough: its items must not even be requested for this account.
  expect(server.control.requests.filter(({ path }) => path.includes('timeline-item'))).toEqual([])
  await expect(page.getByRole('dialog')).toHaveCount(0)
  // The short form has no date field, yet the stored record must have a numeric date.
  expect(server.store.all('near-miss').at(-1)).toMatchObject({
    name: 'Forklift çok yakından geçti',
    date: expect.any(Number),
  })
})

for (const [account, counted] of [
  ['admin', 'ALL'],
  ['safety', 'AUTHORIZED'],
] as const)
  test(`the cockpit of ${account} has one tile, which leads to the list`, async ({ page, server }) => {
    await signIn(page, account)
    await page.goto('/main#/')
    // The pattern demands digits at the end, so the click waits until the tile has its count.
    await page.getByRole('link', { name: /^Near misses\s*\d+$/ }).click()
    await expect(page).toHaveURL(/list\/near-misses/)
    // Keeps the word after NEARMISS/ and drops other paths through the empty array, so a path
    // ending in NEARMISS/ALL yields "ALL". Comparing with a list of one also proves that the count
    // was asked for once.
    const scopes = server.control.requests.flatMap(({ path }) => /NEARMISS\/(\w+)/.exec(path)?.[1] ?? [])
    expect(scopes).toEqual([counted])
  })

test('events and costs are added, changed and deleted in dialogs', async ({ page, server }) => {
  const { _id } = sample(server.store, 'near-miss')
  // Locators are evaluated at each use, so one dialog locator serves for every dialog that opens
  // later.
  const [dialog, timeline, costs] = [
    page.getByRole('dialog'),
    section(page, 'Timeline'),
    section(page, 'Costs'),
  ]
  await signIn(page, 'admin')
  // Set before the page opens so that the first loading of costs fails. The costs section then
  // offers "Try again", which is used further down.
  server.control.addRule({ path: 'tulan/expenditure/query', status: 500, times: 1 })
  await page.goto(`/main#/near-miss/${_id}`)

  // The later event is entered first. The table must sort by time, so 10:05 ends up as row 1 and
  // 10:30 as row 2.
  for (const [text, date] of [
    ['Alan boşaltıldı', '03/02/2020 10:30'],
    ['Kayış koptu', '03/02/2020 10:05'],
  ] as const) {
    await button(timeline, 'Add event').click()
    await dialog.getByRole('textbox', { name: 'Date and time' }).fill(date)
    // Four letters, one short of the minimum, so the dialog stays open with a message and the same
    // entry can be corrected.
    await dialog.getByRole('textbox', { name: 'What happened' }).fill('Dört')
    await button(dialog, 'Save').click()
    await expect(dialog.getByText(/at least 5/i)).toBeVisible()
    await dialog.getByRole('textbox', { name: 'What happened' }).fill(text)
    await button(dialog, 'Save').click()
    await expect(dialog).toHaveCount(0)
  }
  await expect(timeline.locator('tbody tr')).toHaveText([/^1.*Kayış koptu/, /^2.*Alan boşaltıldı/])

  await button(costs, 'Try again').click()
  await button(costs, 'Add cost').click()
  await dialog.getByRole('textbox', { name: 'Description' }).fill('Yeni kayış')
  await dialog.getByRole('textbox', { name: 'Date' }).fill('03/02/2020')
  await choose(page, 'Category', /./)
  await dialog.getByLabel('Amount').fill('750')
  await button(dialog, 'Save').click()
  await expect(dialog).toHaveCount(0)

  await button(costs, 'Edit').click()
  await dialog.getByLabel('Amount').fill('1')
  // Escape must leave a Cancel button to click in the dialog. The amount of 1 is then given up and
  // the row still shows 750.
  await page.keyboard.press('Escape')
  await button(dialog, 'Cancel').click()
  await expect(dialog).toHaveCount(0)
  await expect(costs.locator('tbody tr')).toHaveText([/Yeni kayış.*750/])
  await button(costs, 'Edit').click()
  await dialog.getByLabel('Amount').fill('900')
  await button(dialog, 'Save').click()
  await expect(dialog).toHaveCount(0)
  await expect(costs.locator('tbody tr')).toHaveText([/Yeni kayış.*900/])
  // The exact path leaves out queries and deletions. Adding and changing a cost both send a POST,
  // and the cancelled edit sends nothing.
  expect(
    server.control.requests.filter(({ path }) => path === 'tulan/expenditure').map(({ method }) => method),
  ).toEqual(['POST', 'POST'])

  // An answer without a fault can still be a refusal.
  server.control.addRule({
    path: 'tulan/expenditure/*',
    method: 'DELETE',
    status: 200,
    body: { removed: false },
    times: 1,
  })
  // The first round meets the refusal, so the row stays and a message appears. The rule is then
  // used up, and the second round removes the row.
  for (const left of [1, 0]) {
    await button(costs, 'Delete').click()
    // Waiting starts before the click so that a quick answer is not missed. Without the wait, a
    // count of 1 could pass before the server had answered at all.
    const answered = page.waitForResponse((response) => response.request().method() === 'DELETE')
    await dialog.getByRole('button').last().click()
    await answered
    await expect(dialog).toHaveCount(0)
    await expect(costs.getByText('Yeni kayış')).toHaveCount(left)
    if (left) await expect(page.getByText('The record could not be deleted.')).toBeVisible()
  }
})

test("evidence of an incident keeps its files, and a colleague's can be corrected", async ({
  page,
  server,
}) => {
  const piece = server.store.all('evidence')[0]!
  const [dialog, evidence] = [page.getByRole('dialog'), section(page, 'Evidence')]
  await signIn(page, 'admin')
  await page.goto(`/main#/incident/${idsOf([piece.evidenceOwnerRef])[0]}`)
  await button(evidence, 'Edit').click()
  await dialog.getByRole('textbox', { name: 'Description *' }).fill('Kamera görüntüleri')
  await button(dialog, 'Save').click()
  await expect(dialog).toHaveCount(0)
  // Correcting the description must not write a list of files into the evidence record.
  expect(server.store.get('evidence', piece._id)).not.toHaveProperty('resources')

  await button(evidence, 'Add evidence').click()
  await dialog.getByRole('textbox', { name: 'Description *' }).fill('Kırılan koruyucu')
  // A date in the future is refused, and the notice has to name the field. The dialog keeps the
  // description, so only the date is filled in again.
  await dialog.getByRole('textbox', { name: 'Date of the evidence' }).fill('03/02/2999')
  await button(dialog, 'Save').click()
  await expect(dialog.locator('.record-notice')).toContainText('Date of the evidence')
  await dialog.getByRole('textbox', { name: 'Date of the evidence' }).fill('03/02/2020')
  await dialog.locator('input[type=file]').setInputFiles(photo)
  // It is found, though the answer is lost.
  server.control.addRule({ path: 'tulan/evidence', method: 'POST', vanish: true, done: true, times: 1 })
  await button(dialog, 'Save').click()
  const row = (name: string) => evidence.getByRole('row', { name })
  await expect(row('Kırılan koruyucu').getByRole('img', { name: 'yer.png' })).toBeVisible()
  // One row shows that the lost answer did not lead to a second piece of evidence.
  await expect(row('Kırılan koruyucu')).toHaveCount(1)
  await expect(row('Kamera görüntüleri')).toContainText('Not specified')

  // After the reload the files are refused to this user, but the evidence itself must still be
  // listed.
  server.control.addRule({ path: 'tulan/resource/managed-resource/query', status: 403 })
  await page.reload()
  await expect(row('Kamera görüntüleri')).toBeVisible()
})

test('a sheet is imported with scores and an action, and the list is exported', async ({ page, server }) => {
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${metal}/near-miss-import`)
  await page.getByRole('radio', { name: 'Matrix', exact: true }).check()
  // The row has two faults, a date in the future and a likelihood of 9 on a scale that ends at 5.
  // The severity of 4 is valid and stays.
  await chooseWorkbook(page, [
    ['Description', 'Date', 'Hour', 'Severity', 'Likelihood', 'Corrective action'],
    ['Raftan koli düştü', '03.02.2090', '14:30', 4, 9, 'Raflara file takılması'],
  ])
  await button(page, 'Check the file').click()
  // Each fault is mended in the row that shows its message, which must hold a single text box.
  for (const [fault, mended] of [
    ['This date lies in the future.', '03.02.2020'],
    ['The scale goes from 1 to 5.', '3'],
  ])
    await page.getByRole('row', { name: fault }).getByRole('textbox').fill(mended!)
  await button(page, 'Check again').click()
  await expect(page.getByText('No problems were found in the file.')).toBeVisible()
  await expect(page.getByText('Raflara file takılması')).toBeVisible()
  await button(page, 'Save').click()
  await expect(page.getByText('The near misses have been imported.')).toBeVisible()
  const saved = server.store.all('near-miss').at(-1)!
  // Day and month are read in that order, so 03.02.2020 is 3 February, and month 1 in the
  // constructor is February. The time is local to the test process, so the browser must share its
  // time zone. The score is severity 4 x mended likelihood 3 = 12.
  expect(saved).toMatchObject({
    state: 'Open',
    date: new Date(2020, 1, 3, 14, 30).getTime(),
    riskScoring: { riskScore: 12 },
  })
  expect(idsOf(server.store.all('preventive').at(-1)!.stemmingEntityRefs)).toEqual([saved._id])

  await page.goto('/main#/list/near-misses')
  await page.getByRole('searchbox', { name: 'Search in this list' }).fill('Raftan koli')
  await expect(page.getByRole('link', { name: 'Raftan koli düştü' })).toBeVisible()
  await button(page, 'Export').click()
  // The download is awaited from before the click that starts it, as its event could otherwise
  // pass unnoticed.
  const download = page.waitForEvent('download')
  await page.getByText('Detailed Excel with photos').click()
  expect((await download).suggestedFilename()).toMatch(/^Detailed Near Miss Report.*\.xlsx$/)
})
