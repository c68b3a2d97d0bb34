/*
 * Takes examinations through their whole life in the browser: entering, saving, completing,
 * changing, importing and restoring from a draft. Rules on the demo server refuse, delay or lose
 * chosen answers, and the tests then compare the page with the records in the store. Some tests
 * also write to the store directly, to stand for a colleague who works at the same time. The order
 * matters there: a rule has to be set before the request it is meant for, and a colleague's change
 * has to come after the page has read or left the data.
 */
import type { Locator, Page } from '@playwright/test'
import type { Store, StoredRecord } from '../../demo-server/records/store.ts'
import { userRef } from '../../demo-server/seed/accounts.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import { typeAndClose } from '../closedPage.ts'
import { expect, test } from '../fixtures.ts'
import { reopenAs, signIn } from '../session.ts'
import { chooseWorkbook } from '../workbooks.ts'

type Scope = Page | Locator

/**
 * Playwright ignores `exact` when the name is a regular expression, so such a pattern needs its
 * own anchors.
 */
const button = (within: Scope, name: string | RegExp) => within.getByRole('button', { name, exact: true })
/**
 * Some actions appear more than once on the page, and Playwright refuses to click when several
 * elements match. This takes the one in the record's header.
 */
const header = (page: Page, name: string) => button(page.locator('.record-header'), name)
const section = (page: Page, name: string | RegExp) => page.getByRole('region', { name }).first()
const idOf = (reference: unknown) => (reference as { _id?: string } | undefined)?._id

async function choose(page: Page, within: Scope, field: string | RegExp, text: string): Promise<void> {
  await within.getByRole('combobox', { name: field }).fill(text)
  await page.getByRole('option', { name: text }).first().click()
}

/** Somebody of a company whose name nobody else has. */
function somebodyOf(
  all: StoredRecord[],
  company = 'metal',
  fits: (employee: StoredRecord) => boolean = () => true,
) {
  // Counts the name among all records handed in, also archived ones and those of other companies.
  // If two people share a name, neither is chosen, so a search or link by name finds one person.
  const isOnlyOne = ({ name }: StoredRecord) => all.filter((one) => one.name === name).length === 1
  // The `!` hides an empty result: when nobody fits, the caller gets undefined and fails at its
  // first use of the employee.
  return all.find(
    (one) => idOf(one.companyRef) === companyId(company) && !one.archived && isOnlyOne(one) && fits(one),
  )!
}

const sensitiveData = 'sensitive-info'
/**
 * Takes the employee first and returns the test for a record, so it can be handed to filter, find
 * or some.
 */
const ofEmployee = (employee: StoredRecord) => (one: StoredRecord) => idOf(one.employeeRef) === employee._id

/** Somebody of whom nobody has entered health data yet. */
const newcomerOf = (store: Store) =>
  somebodyOf(store.all('employee'), 'metal', (one) => !store.all(sensitiveData).some(ofEmployee(one)))

/** A nurse enters the first health data of an employee. */
function enterAllergy(store: Store, employee: StoredRecord): void {
  // Copies the first record for the fields that don't matter here, then replaces the ones that tie
  // it to a person. The repeated pair gives 24 hexadecimal digits, the form of the ids in the
  // addresses.
  store.put(sensitiveData, {
    ...store.all(sensitiveData)[0]!,
    _id: 'ad'.repeat(12),
    ownerId: employee.ownerId,
    companyRef: employee.companyRef,
    employeeRef: { _id: employee._id, name: employee.name, type: 'EMPLOYEE' },
    medicalInfo: { allergies: ['Penicillin'] },
  })
}

test('an employee who is due is examined; each step that fails is told and sent once more', async ({
  page,
  server,
  pageErrors,
}) => {
  // Triples the time limit, as this test goes through many pages and repeated saves.
  test.slow()
  pageErrors.expect(/500/)
  const examined = new Set(server.store.all('examination').map(({ employeeRef }) => idOf(employeeRef)))
  // The employee needs an earlier examination, since the form is expected to begin with its
  // answers, and has to be overdue or due within 20 days to be in the list. An undefined date
  // becomes NaN, which fails the comparison.
  const employee = somebodyOf(
    server.store.all('employee'),
    'shipyard',
    (one) => examined.has(one._id) && Number(one.nextMandatoryExaminationDate) < Date.now() + 20 * 86_400_000,
  )
  await signIn(page, 'doctor')
  await page.goto('/main#/list/employee-examinations-mandatory')
  await page.getByRole('searchbox', { name: 'Search in this list' }).fill(String(employee.name))
  await button(page, 'Examine').click()

  // The questionnaire begins with the last answers.
  await expect(page.getByText(/answers below are those of the employee's last examination/)).toBeVisible()
  const measured = section(page, 'Physical examination')
  // Both numbers are typed with a decimal comma. The index below shows that they are read as 1.75
  // and 70.5: 70.5 / (1.75 × 1.75) = 23.02.
  await measured.getByRole('textbox', { name: /^Height/ }).fill('1,75')
  await measured.getByRole('textbox', { name: /^Weight/ }).fill('70,5')
  // The dash is on purpose: the value stays in the field, and the first attempt to save is stopped
  // because of it.
  await measured.getByRole('textbox', { name: /^Blood pressure/ }).fill('120-80')
  await expect(measured.getByText('23.02 (Normal weight)')).toBeVisible()

  await button(page, 'Save and complete').first().click()
  const notice = page.getByRole('alert').filter({ hasText: 'Not saved yet' })
  await notice.getByRole('button', { name: /^Blood pressure/ }).click()
  // The keys go to whatever has the focus after the click on the notice. The fill that follows
  // replaces the whole content, so the field ends as 120/80 even if typing only added to the old
  // text.
  await page.keyboard.type('120/80')
  await measured.getByRole('textbox', { name: /^Blood pressure/ }).fill('120/80')

  const laboratory = section(page, 'Laboratory findings')
  await button(laboratory, 'Add a test').click()
  const dialog = page.getByRole('dialog')
  await choose(page, dialog, /^Test/, 'Audiometry')
  await dialog.getByRole('textbox', { name: 'Value' }).fill('20 dB')
  await button(dialog, 'OK').click()
  await expect(laboratory.getByRole('cell', { name: 'Audiometry' })).toBeVisible()
  // Also a link that leads on to another page asks before it gives up what was added.
  await page.getByRole('link', { name: 'Cockpit' }).first().click()
  await button(page.getByRole('dialog', { name: 'Please confirm' }), 'Cancel').click()
  // One activity marked unfit is enough to set the overall result to "Fit with restrictions" and
  // to begin the conclusion with it. Nobody chooses that result by hand.
  await section(page, 'Work activity permits').getByRole('radio', { name: 'Unfit' }).first().check()
  await expect(page.getByRole('radio', { name: 'Fit with restrictions' })).toBeChecked()
  await expect(page.getByRole('textbox', { name: 'Conclusion' })).toHaveValue(/^1\. Fit with restrictions/)

  // Maps the path of each later step to its name in the failure message. The loop below relies on
  // this order, because the steps are reported one after the other.
  const parts = {
    'healthcare/examination-test-item': 'Medical tests',
    'activity-permission': 'Work permits',
    'employee-owned-job-risks': 'Exposure at work',
  }
  // One refusal for the examination and one for each part. Every rule is used up by a single
  // request, so the repetition of a step gets through.
  for (const path of ['examination', ...Object.keys(parts)])
    server.control.addRule({ path: `tulan/${path}`, method: 'POST', status: 500, times: 1 })
  // Starts listening before the click; an answer that came quickly would otherwise be missed and
  // the wait would not end.
  const refused = page.waitForResponse('**/tulan/examination')
  await header(page, 'Save and complete').click()
  await refused
  // By now the refusal has used up its rule, so the next rule for the same path meets the second
  // attempt.
  await expect(header(page, 'Save and complete')).toBeEnabled()
  // Stored, though its answer is lost: what belongs to it is stored with it all the same.
  server.control.addRule({
    path: 'tulan/examination',
    method: 'POST',
    done: true,
    vanish: true,
    times: 1,
  })
  await header(page, 'Save and complete').click()
  // "Try again" repeats the failed step and goes on to the next, which fails once in its turn:
  // tests, then permits, then exposure. The third click finishes the save.
  for (const name of Object.values(parts)) {
    await expect(page.getByText(`“${name}” could not be saved.`)).toBeVisible()
    await button(page, 'Try again').click()
  }

  await expect(page.getByRole('heading', { name: 'The examination has been saved' })).toBeVisible()
  await expect(header(page, 'Examination form')).toBeVisible()
  await expect(section(page, 'Laboratory findings').getByRole('cell', { name: 'Audiometry' })).toBeVisible()
  // The employee has older examinations too, so only those created in the last 600,000 ms, ten
  // minutes, count.
  const made = server.store
    .all('examination')
    .filter(
      (one) => idOf(one.employeeRef) === employee._id && Number(one.creationDate) > Date.now() - 600_000,
    )
  // A single match shows that the attempt whose answer was lost did not lead to a second
  // examination.
  expect(made).toMatchObject([{ result: 'RESTRICTED', state: 'COMPLETED', dummy: false }])
  // A part points to its examination with the first entry of stemmingEntityRefs. A single test
  // item means that the refused request was made up for once.
  const tests = server.store
    .all('healthcare/examination-test-item')
    .filter(
      ({ stemmingEntityRefs }) => idOf((stemmingEntityRefs as unknown[] | undefined)?.[0]) === made[0]!._id,
    )
  expect(tests).toHaveLength(1)
  const permits = server.store.all('activity-permission')
  expect(
    permits.filter(
      ({ stemmingEntityRefs = [] }) => idOf((stemmingEntityRefs as unknown[])[0]) === made[0]!._id,
    ),
  ).toMatchObject([{ approvalStatus: 'DENIED' }])

  // Whoever changes a permit later changes what the examination says of it. Cancel restores.
  await header(page, 'Edit').click()
  await page.getByRole('radio', { name: 'Fit for work', exact: true }).check()
  // Takes the second activity; the first is still unfit from before. Hence the conditions must
  // name two of them, which the pattern with two ": Unfit" checks.
  await section(page, 'Work activity permits').getByRole('radio', { name: 'Unfit' }).nth(1).check()
  await expect(page.getByRole('radio', { name: 'Fit with restrictions' })).toBeChecked()
  await expect(page.getByRole('textbox', { name: 'Conditions' })).toHaveValue(/: Unfit, .*: Unfit/)
  await header(page, 'Cancel').click()

  // The address of another kind and another employee leads to the page of this one.
  await header(page, 'Edit').click()
  await page.getByRole('radio', { name: 'Unfit for work' }).check()
  await header(page, 'Cancel').click()
  await expect(section(page, 'Result').getByText('Fit with restrictions', { exact: true })).toBeVisible()
  const other = somebodyOf(server.store.all('employee'))
  // Kind and employee in this address both contradict the stored examination. Its id alone decides
  // where the page ends up.
  await page.goto(`/main#/employee/${other._id}/examination/${made[0]!._id}/policlinic`)
  await expect(page).toHaveURL(new RegExp(`employee/${employee._id}/examination/${made[0]!._id}/periodic`))
  await expect(header(page, 'Edit')).toBeVisible()

  // A new one that begins here is another examination.
  await page.keyboard.press('/')
  await page.keyboard.type('new periodic examination')
  await page.getByRole('link', { name: 'New periodic examination' }).click()
  // The empty place of the id tells a new examination from the one that was open a moment ago.
  await expect(page).toHaveURL(new RegExp(`employee/${employee._id}/examination//periodic`))
  await expect(header(page, 'Save and complete')).toBeVisible()

  // The next one begins on the employee's page.
  await page
    .getByRole('link', { name: String(employee.name) })
    .first()
    .click()
  // A plain string would match any region whose name contains "Health"; the anchors leave only the
  // one called exactly that.
  await button(section(page, /^Health$/), 'New walk-in examination').click()
  await expect(page.getByRole('heading', { name: 'Walk-in examination' })).toBeVisible()
})

test('an accident at work: sick leave of two days at most, and an incident made from it', async ({
  page,
  server,
  pageErrors,
}) => {
  pageErrors.expect(/500/)
  const employee = somebodyOf(server.store.all('employee'))
  await signIn(page, 'doctor')
  await page.goto(`/main#/employee/${employee._id}/examination//policlinic`)
  await page.getByRole('radio', { name: 'Occupational accident' }).check()
  await choose(page, page, /^Diagnosis/, 'S61')
  await page.keyboard.press('Escape')
  const leave = section(page, 'Sick-leave report')
  await leave.getByRole('switch').click()
  // A locator is looked up again at each use, so this one still works after the reload further
  // down.
  const end = leave.getByRole('textbox', { name: /^End/ })
  // The zone is fixed so that the day doesn't depend on the machine that runs the test. At 22:30
  // UTC it is already 01:30 of the next day in Istanbul.
  const day = (days: number) =>
    new Date(Date.now() + days * 86_400_000).toLocaleDateString('en-GB', { timeZone: 'Europe/Istanbul' })
  await end.fill(day(3))
  await end.press('Tab')
  await expect(leave.getByText(/two days of sick leave at most/)).toBeVisible()
  // A leave from today until tomorrow counts two days, which is the limit, and is stored below
  // with a durationDay of 2.
  await end.fill(day(1))
  await end.press('Tab')
  await page.keyboard.press('Control+Enter')

  const offer = page.getByRole('dialog', { name: 'Record the accident?' })
  await button(offer, 'Not now').click()
  // Without this a return to the page would ask again.
  await expect(page).not.toHaveURL(/justSaved/)
  await header(page, 'Create incident from exam').click()
  const incident = page.getByRole('dialog', { name: 'Make an incident from the examination' })
  await incident
    .getByRole('textbox', { name: /^Description/ })
    .first()
    .fill('Cut at the lathe')
  // The injured person is taken over from the examination and can't be removed.
  await expect(incident.getByRole('link', { name: String(employee.name) })).toBeVisible()
  await expect(button(incident, 'Remove')).toBeHidden()
  await expect(incident.getByText(/Witnesses|Investigation|Photos/)).toHaveCount(0)
  // The incident is stored, but not that the sick leave is due to it.
  server.control.addRule({ path: 'tulan/examinationReport', method: 'POST', status: 500, times: 1 })
  await button(incident, 'Save').click()
  await expect(incident).toBeHidden()
  await expect(
    section(page, 'Examination').getByRole('link', { name: /Cut at the lathe|INC-/ }),
  ).toBeVisible()
  await expect(header(page, 'Create incident from exam')).toBeHidden()
  // Reads the store anew at each call, so the same function serves before and after the next save.
  // The two days tell this report from others the employee may have.
  const report = () =>
    server.store
      .all('examinationReport')
      .find((one) => idOf(one.employeeRef) === employee._id && Number(one.durationDay) === 2)
  expect(report()).toMatchObject({ examinationReportContext: 'INCIDENT', state: 'COMPLETED' })
  // With the refused request the report has one origin. It gets the second only when the
  // examination is saved again.
  expect(report()!.stemmingEntityRefs).toHaveLength(1)

  // The next save makes up for it.
  await header(page, 'Edit').click()
  await page.getByRole('textbox', { name: 'Notes' }).fill('Seen again')
  await page.keyboard.press('Control+Enter')
  await expect(header(page, 'Edit')).toBeVisible()
  expect(report()!.stemmingEntityRefs).toHaveLength(2)

  // A leave that was given other days on its own page keeps them, and nobody from changing the examination. So it does
  // with a reason that is chosen there while the examination gets another one here.
  const later = (date: unknown, days: number) => Number(date) + days * 86_400_000
  const { beginDate, endDate, workStartDate } = report()!
  // Moving the beginning by one day and the end by seven makes eight days out of two, more than
  // the form would allow for an accident. The report must keep them anyway.
  const dates = {
    beginDate: later(beginDate, 1),
    endDate: later(endDate, 7),
    workStartDate: later(workStartDate, 7),
  }
  // durationDay is left as it was, and the id is kept for the last comparison.
  const longer = server.store.put('examinationReport', { ...report()!, ...dates })
  // The page has to load the longer leave before it edits; the reason is changed behind its back
  // only after that.
  await page.reload()
  await header(page, 'Edit').click()
  await expect(end).toBeVisible()
  await page.getByRole('textbox', { name: /^Admission/ }).fill(`${day(0)} 09:50`)
  await page.getByRole('radio', { name: 'Occupational disease' }).check()
  const chosen = { ...dates, examinationReportContext: 'MATERNAL' }
  // Stored while the form is open, so the page still holds the older reason. What was chosen on
  // the leave's own page must win over what follows from "Occupational disease".
  server.store.put('examinationReport', { ...longer, ...chosen })
  await page.keyboard.press('Control+Enter')
  await expect(header(page, 'Edit')).toBeVisible()
  expect(server.store.get('examinationReport', longer._id)).toMatchObject(chosen)

  // Physicians may edit the incident, although they may neither list machines nor plan investigations.
  await page.goto(`/main#/incident/${server.store.all('incident').at(-1)!._id}`)
  await expect(page.getByRole('heading', { name: 'Cut at the lathe', level: 1 })).toBeVisible()
  await header(page, 'Edit').click()
  await expect(page.getByRole('switch', { name: 'There are witnesses' })).toBeVisible()
  // Checked after the switch for witnesses is visible, as a count of zero would also be met by a
  // form that is still loading.
  await expect(page.getByRole('radiogroup', { name: 'Investigation needed' })).toHaveCount(0)
})

test("a nurse's draft survives a logout for her alone, and the physician completes what she saved", async ({
  page,
  server,
}) => {
  test.slow()
  const employee = somebodyOf(server.store.all('employee'))
  const address = `/main#/employee/${employee._id}/examination//policlinic`
  await signIn(page, 'nurse')
  // From here the page's timers follow a clock that the test moves, so half an hour without
  // activity takes no real time.
  await page.clock.install()
  await page.goto(address)
  await page.getByRole('textbox', { name: 'Complaint' }).fill('Dizzy since the morning')
  const leave = section(page, 'Sick-leave report')
  await leave.getByRole('switch').click()
  await leave.getByRole('radio', { name: 'Has to be checked' }).check()
  // 1,202,000 ms are 20 minutes and 2 seconds, enough for the question to appear. Ten more minutes
  // without an answer end the session.
  await page.clock.fastForward(1_202_000)
  await expect(page.getByText('Do you want to stay signed in?')).toBeVisible()
  await page.clock.fastForward(600_000)
  await page.waitForURL('**/login')
  // The draft outlives the logout, but its text must not be readable in the browser's storage,
  // where the next user of the device could find it.
  expect(await page.evaluate(() => JSON.stringify({ ...localStorage }))).not.toContain('Dizzy')

  const question = page.getByRole('dialog', { name: 'There is an unsaved examination' })
  await signIn(page, 'doctor')
  await page.goto(address)
  // Waits for the form first; otherwise the dialog would count as hidden merely because nothing is
  // drawn yet.
  await expect(page.getByRole('heading', { name: 'Walk-in examination' })).toBeVisible()
  await expect(question).toBeHidden()

  await reopenAs(page, 'nurse', address)
  await button(question, 'Continue where I left off').click()
  await expect(page.getByRole('textbox', { name: 'Complaint' })).toHaveValue('Dizzy since the morning')
  await expect(leave.getByRole('radio', { name: 'Has to be checked' })).toBeChecked()
  await leave.getByRole('textbox', { name: /^End/ }).fill('28/12/2026')
  await choose(page, page, /^Diagnosis/, 'R51')
  // The company has one physician, who need not be chosen.
  await button(page, 'Save for completion').first().click()
  // This mark in the address goes with the notice after a save. The id has taken its place in the
  // address as well.
  await expect(page).toHaveURL(/justSaved=true/)
  await expect(page.getByText('The examination is not completed yet.')).toBeVisible()
  await expect(page).toHaveURL(/examination\/[0-9a-f]{24}\/policlinic/)

  await reopenAs(page, 'doctor')
  await button(
    page.getByRole('status').filter({ hasText: 'not completed yet' }),
    'Check and complete',
  ).click()
  await header(page, 'Complete').click()
  await expect(page.getByText('The examination is not completed yet.')).toBeHidden()
  const [stored] = server.store
    .all('examination')
    .filter(({ complaint }) => complaint === 'Dizzy since the morning')
  // The nurse chose no physician, so the doctor's reference in the stored record shows that the
  // form filled it in.
  const { _id: doctorId, name: doctorName } = userRef('doctor')
  expect(stored).toMatchObject({ state: 'COMPLETED', assigneeRefs: [{ _id: doctorId }] })
  const reports = () =>
    server.store
      .all('examinationReport')
      .filter((one) => idOf(one.relatedAbstractExaminationRef) === stored!._id)
  // Polled because the report may be completed a moment after the notice has gone from the page.
  await expect.poll(reports).toMatchObject([{ state: 'COMPLETED', doctorId, doctorName }])
})

test('an examination that is being made outlives a page that the phone closes, and is stored once', async ({
  page,
  context,
  server,
  pageErrors,
}) => {
  pageErrors.expect(/ERR_EMPTY_RESPONSE/)
  const address = `/main#/employee/${somebodyOf(server.store.all('employee'))._id}/examination//policlinic`
  await signIn(page, 'nurse')
  await page.goto(address)
  await section(page, 'Sick-leave report').getByRole('switch').click()
  await page.getByRole('textbox', { name: 'Complaint' }).fill('Dizzy')
  await typeAndClose(page, page.getByRole('textbox', { name: 'Complaint' }), 'Dizzy since the morning')

  const next = await context.newPage()
  await next.goto(address)
  await button(next, 'Continue where I left off').click()
  await expect(next.getByRole('textbox', { name: 'Complaint' })).toHaveValue('Dizzy since the morning')
  await expect(section(next, 'Sick-leave report').getByRole('switch')).toBeChecked()

  // Now it is closed while the server stores it.
  await section(next, 'Sick-leave report').getByRole('switch').click()
  await choose(next, next, /^Diagnosis/, 'R51')
  await next.keyboard.press('Escape')
  // The number of records serves as a mark: slicing from it at the end leaves only what was added,
  // provided that new records come last.
  const before = server.store.all('examination').length
  // The first rule stores the examination and loses the answer. The second refuses the query with
  // which the page could find out, so it can only say that the record may have been stored.
  server.control.addRule(
    { path: 'tulan/examination', method: 'POST', done: true, vanish: true, times: 1 },
    { path: 'tulan/examination/query', status: 504, times: 1 },
  )
  await header(next, 'Save for completion').click()
  await expect(next.getByText('this record may have been stored')).toBeVisible()
  await typeAndClose(next, next.getByRole('textbox', { name: 'Notes' }), 'Sent home')
  const last = await context.newPage()
  await last.goto(address)
  await button(last, 'Continue where I left off').click()
  // The sick leave was taken out, and doesn't come back.
  await expect(last.getByRole('textbox', { name: 'Notes' })).toHaveValue('Sent home')
  await header(last, 'Save for completion').click()
  await expect(last.getByRole('heading', { name: 'The examination has been saved' })).toBeVisible()
  // The repeated save adds the notes to the examination that is there already. A second record
  // would make the slice longer than one.
  expect(server.store.all('examination').slice(before)).toMatchObject([{ notes: 'Sent home' }])
})

test('a sheet of walk-in examinations is tried, mended and imported', async ({ page, server }) => {
  const employee = somebodyOf(server.store.all('employee'))
  await signIn(page, 'doctor')
  await page.goto(`/main#/company/${companyId('metal')}/examination-policlinic-import`)
  const doctor = userRef('doctor').name
  // The first inner list holds the column titles and the second the only examination, which is why
  // the form calls it "Row 2". Its diagnosis is one that doesn't exist, to have something to mend.
  await chooseWorkbook(page, [
    [
      'Registry or identity no.',
      "Physician's full name",
      'Date of the examination',
      'Diagnosis',
      'Complaint',
      'History',
    ],
    [employee.uniqueName, doctor, '14.03.2025', 'Unknown', 'Back pain', 'After lifting'],
  ])
  await button(page, 'Check the file').click()
  await expect(page.getByText('There is no diagnosis “Unknown”.')).toBeVisible()
  await page.getByRole('textbox', { name: 'Row 2' }).fill('M54.5')
  await page.getByRole('textbox', { name: 'Row 2' }).press('Enter')
  await button(page, 'Check again').click()
  await expect(page.getByRole('link', { name: String(employee.name) })).toBeVisible()
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'The examinations have been imported' })).toBeVisible()
  // Months count from zero in this constructor, so 2 is March and the date is 14.03.2025, at
  // midnight local time.
  expect(server.store.all('examination').find(({ story }) => story === 'After lifting')).toMatchObject({
    startTime: new Date(2025, 2, 14).getTime(),
    employeeRef: { _id: employee._id },
    diagnosisList: [{ diagnosisRef: { _id: 'M54.5' } }],
  })
})

test('an examination that is saved at once has its questionnaire and the exposure', async ({
  page,
  server,
  pageErrors,
}) => {
  pageErrors.expect(/500/)
  const { store, control } = server
  const examined = new Set(store.all('examination').map(({ employeeRef }) => idOf(employeeRef)))
  const employee = somebodyOf(store.all('employee'), 'shipyard', ({ _id }) => examined.has(_id))
  const before = new Set(store.all('examination').map(({ _id }) => _id))
  const made = () => store.all('examination').filter(({ _id }) => !before.has(_id))
  // Without `times` the rule holds until control.clear(), so the last answers stay out of reach
  // however often the page asks.
  control.addRule({ path: `tulan/examination/${employee._id}/lastObservations`, status: 500 })
  // Holds the exposure back for two seconds, so that the save is pressed before it has arrived.
  control.addRule({ path: 'tulan/employee-owned-job-risks/new-examination-instance/*', delay: 2000 })
  await signIn(page, 'doctor')
  await page.goto(`/main#/employee/${employee._id}`)
  await page
    .getByRole('heading', { name: String(employee.name) })
    .first()
    .waitFor()
  await page.keyboard.press('/')
  await page.keyboard.type('new periodic examination')
  await page.getByRole('link', { name: 'New periodic examination' }).click()
  await page.getByRole('radio', { name: 'Fit', exact: true }).first().check()
  await header(page, 'Save and complete').click()
  const refusal = page.getByRole('dialog', { name: 'Not saved' })
  await expect(refusal).toBeVisible()
  // The examination is held back as a whole: as long as its questions can't be fetched, nothing is
  // stored.
  expect(made()).toEqual([])
  // Lifts both rules, so that "Try again" can fetch what the first attempt lacked.
  control.clear()
  await button(refusal, 'Try again').click()
  await expect(page.getByRole('heading', { name: 'The examination has been saved' })).toBeVisible()
  expect(made()[0]!.observations).not.toEqual([])
  const exposures = store
    .all('employee-owned-job-risks')
    .filter(({ stemmingEntityRefs }) => idOf((stemmingEntityRefs as unknown[])?.[0]) === made()[0]!._id)
  // The form was saved before the exposure was there, yet the examination has it, and once.
  expect(exposures).toHaveLength(1)
})

test('an examination without questions has its tests and vital signs, and adds to what a nurse enters meanwhile', async ({
  page,
  server: { store },
}) => {
  const employee = newcomerOf(store)
  // Empties the questionnaire of every earlier examination of this employee, so that none of them
  // can supply questions.
  for (const examination of store.all('examination').filter(ofEmployee(employee)))
    store.put('examination', { ...examination, observations: [] })
  // Adds a recent examination without answers. It is copied from one that has an observations
  // field, then given its own id, employee and times; 86,400,000 ms put its start one day back.
  store.put('examination', {
    ...store.all('examination').find(({ observations }) => observations)!,
    _id: 'ac'.repeat(12),
    companyRef: employee.companyRef,
    employeeRef: { _id: employee._id, name: employee.name, type: 'EMPLOYEE' },
    creationDate: Date.now(),
    startTime: Date.now() - 86_400_000,
    observations: [],
  })
  await signIn(page, 'doctor')
  await page.goto(`/main#/employee/${employee._id}/examination//periodic`)
  await expect(button(section(page, 'Vital signs'), 'Add vital signs')).toBeVisible()
  await expect(button(section(page, 'Medical tests'), 'Add a test')).toBeVisible()

  await page.getByRole('textbox', { name: /^Allergies/ }).fill('Latex')
  // Comes after the page has shown its form, when the employee had no health data. A page that
  // sent only what it knows would lose the penicillin.
  enterAllergy(store, employee)
  await page.getByRole('radio', { name: 'Fit for work', exact: true }).check()
  await header(page, 'Save and complete').click()
  await expect(page.getByRole('heading', { name: 'The examination has been saved' })).toBeVisible()
  // What the nurse entered comes first and what was typed is added behind it, all in one record.
  expect(store.all(sensitiveData).filter(ofEmployee(employee))).toMatchObject([
    { medicalInfo: { allergies: ['Penicillin', 'Latex'] } },
  ])
})

test('a draft goes on at the page of its kind, with the health data that it adds to', async ({
  page,
  context,
  server: { store },
}) => {
  const employee = newcomerOf(store)
  await signIn(page, 'doctor')
  await page.goto(`/main#/employee/${employee._id}/examination//periodic`)
  await page.getByRole('radio', { name: 'Unfit for work' }).check()
  await page.getByRole('textbox', { name: /^Allergies/ }).fill('Latex')
  await typeAndClose(page, page.getByRole('textbox', { name: 'Notes' }), 'Dizzy at heights')
  // The draft was left before the nurse's entry, so the page that restores it has to join the two.
  enterAllergy(store, employee)

  const next = await context.newPage()
  // Opens another kind of examination on purpose. The draft is offered there under its own kind,
  // and continuing it changes the address to periodic.
  await next.goto(`/main#/employee/${employee._id}/examination//admittance`)
  const question = next.getByRole('dialog', { name: 'There is an unsaved examination: Periodic examination' })
  await button(question, 'Continue where I left off').click()
  await expect(next.getByRole('textbox', { name: 'Notes' })).toHaveValue('Dizzy at heights')
  await expect(next).toHaveURL(/\/periodic/)
  await expect(question).toBeHidden()
  // The field shows the joined list before anything is saved, so the physician sees what will be
  // stored.
  await expect(next.getByRole('textbox', { name: /^Allergies/ })).toHaveValue('Penicillin, Latex')
  await header(next, 'Save and complete').click()
  await expect(next.getByRole('heading', { name: 'The examination has been saved' })).toBeVisible()
  expect(store.all(sensitiveData).filter(ofEmployee(employee))).toMatchObject([
    { medicalInfo: { allergies: ['Penicillin', 'Latex'] } },
  ])
})
