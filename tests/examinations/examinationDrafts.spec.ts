/*
 * Plays through saves that break off because an answer of the server gets lost, then reopens the
 * form in a new page of the same browser context. Helpers fill in a walk-in examination, lose one
 * answer and change the stored records directly, as a colleague would. What counts as made is
 * whatever the store has beyond a snapshot of ids, so the snapshot has to be taken before the page
 * saves. The tests then compare the reopened form and the store with both the typed and the
 * corrected values.
 */
import type { Locator, Page } from '@playwright/test'
import type { StoredRecord } from '../../demo-server/records/store.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import { typeAndClose } from '../closedPage.ts'
import { expect, test, type TestServer } from '../fixtures.ts'
import { signIn } from '../session.ts'

/**
 * Asks for the store alone, so that a test that has destructured its server can still pass `{
 * store }`.
 */
type Server = Pick<TestServer, 'store'>

const testItems = 'healthcare/examination-test-item'
/**
 * Without `exact`, "Save" would also match "Save and complete".
 */
const button = (within: Page | Locator, name: string) => within.getByRole('button', { name, exact: true })
const section = (page: Page, name: string) => page.getByRole('region', { name }).first()
const text = (page: Page, name: string | RegExp) => page.getByRole('textbox', { name })
const halfSaved = (page: Page) =>
  page.getByRole('dialog', { name: 'Not all of an examination was saved: Walk-in examination' })
const idOf = (reference: unknown) => (reference as { _id?: string } | undefined)?._id
const day = 86_400_000
/**
 * Gives day/month/year as the date fields take it: on 14 March 2025, dayIn(1) is 15/03/2025.
 */
const dayIn = (days: number) => new Date(Date.now() + days * day).toLocaleDateString('en-GB')

async function choose(page: Page, within: Page | Locator, field: RegExp, name: string): Promise<void> {
  await within.getByRole('combobox', { name: field }).fill(name)
  // Options are looked for on the whole page and not in `within`, so a list that opens outside the
  // dialog is found too.
  await page.getByRole('option', { name }).first().click()
}

/**
 * Enters what becomes three kinds of records: the examination, its sick-leave report and one test
 * item. Saving is left to the caller.
 */
async function enterExamination(page: Page): Promise<void> {
  await text(page, 'Complaint').fill('Dizzy')
  await choose(page, page, /^Diagnosis/, 'R51')
  await page.keyboard.press('Escape')
  const leave = section(page, 'Sick-leave report')
  await leave.getByRole('switch').click()
  await text(page, /^End/).fill(dayIn(0))
  await page.keyboard.press('Tab')
  await text(page, /^Back to work/).fill(dayIn(1))
  await page.keyboard.press('Tab')
  await button(page, 'Add a test').click()
  const test = page.getByRole('dialog', { name: 'Add a test' })
  await test.getByRole('switch', { name: /^Status/ }).click()
  await choose(page, test, /^Test/, 'Glucose')
  await test.getByRole('textbox', { name: 'Value' }).fill('95')
  await button(test, 'OK').click()
}

/** The physician corrects at a desk what the phone has stored without learning of it. */
function deskOf({ store }: Server) {
  const paths = ['examination', 'examinationReport', testItems] as const
  // The ids of all three paths share one set. Called after the save, this would hide the new
  // records from `made`.
  const before = new Set(paths.flatMap((path) => store.all(path).map(({ _id }) => _id)))
  const made = (path: string) => store.all(path).filter(({ _id }) => !before.has(_id))
  // Spreads the stored record first, so that fields which are not corrected stay as the page sent
  // them. It needs a record that has been made already.
  const correct = (path: string, fields: Partial<StoredRecord>) =>
    store.put(path, { ...made(path)[0]!, ...fields })
  const end = Date.now() + 5 * day
  return {
    made,
    // Each value differs from the one entered (Dizzy, today, 95), so a page that sends its own
    // again is noticed.
    correctAll(): void {
      correct('examination', { complaint: 'Vertigo' })
      correct('examinationReport', { endDate: end, workStartDate: end + day })
      correct(testItems, { value: '105' })
    },
    expectCorrected(notes?: string): void {
      // Against an array toMatchObject also compares the length, so a record that was stored twice
      // fails here. Without notes, the spread adds nothing to the comparison.
      expect(made('examination')).toMatchObject([
        { complaint: 'Vertigo', state: 'COMPLETED', ...(notes && { notes }) },
      ])
      expect(made('examinationReport')).toMatchObject([{ endDate: end }])
      expect(made(testItems)).toMatchObject([{ value: '105' }])
    },
  }
}

const somebodyIn = ({ store }: Server) =>
  store.all('employee').find((one) => idOf(one.companyRef) === companyId('metal') && !one.archived)!._id

/** The server has all of the examination, and the page doesn't know it. */
async function loseLastAnswer(page: Page, server: TestServer) {
  const desk = deskOf(server)
  // The empty segment between the two slashes is the place of the examination's id: this is a new
  // one.
  const address = `/main#/employee/${somebodyIn(server)}/examination//policlinic`
  await signIn(page, 'doctor')
  await page.goto(address)
  await enterExamination(page)
  // The request is carried out and only its answer is lost. As the rule holds for one request, a
  // later POST of a test item is answered as usual.
  server.control.addRule({ path: `tulan/${testItems}`, method: 'POST', done: true, vanish: true, times: 1 })
  await button(page, 'Save and complete').first().click()
  // Waits until the page has noticed the loss; closing it earlier would test an interrupted save
  // instead.
  await expect(page.getByText(/could not be saved/).first()).toBeVisible()
  return { desk, address }
}

test('an examination that the server has whole is not offered again', async ({
  page,
  context,
  server,
  pageErrors,
}) => {
  pageErrors.expect(/ERR_/)
  const { desk, address } = await loseLastAnswer(page, server)
  await page.close()
  desk.correctAll()

  const next = await context.newPage()
  await next.goto(address)
  // Waiting for the empty field comes first, because toBeHidden would pass at once on a page that
  // has not drawn its form yet.
  await expect(text(next, 'Complaint')).toHaveValue('')
  await expect(next.getByRole('dialog')).toBeHidden()
  desk.expectCorrected()
})

test('what was typed after a lost answer is added to what others have corrected since', async ({
  page,
  context,
  server,
  pageErrors,
}) => {
  pageErrors.expect(/ERR_/)
  const { desk, address } = await loseLastAnswer(page, server)
  await typeAndClose(page, text(page, 'Notes'), 'Sent home')
  // Corrected after the page has closed, so the draft it left still says "Dizzy".
  desk.correctAll()

  const next = await context.newPage()
  await next.goto(address)
  await expect(halfSaved(next)).toContainText('not what was entered here: Walk-in examination.')
  await button(halfSaved(next), 'Continue where I left off').click()
  await expect(text(next, 'Notes')).toHaveValue('Sent home')
  // Nobody touched the complaint after the lost answer, so the server's value wins over the
  // draft's, while the typed notes are kept.
  await expect(text(next, 'Complaint')).toHaveValue('Vertigo')
  await button(next, 'Save').first().click()
  await expect(next.getByRole('heading', { name: 'The examination has been saved' })).toBeVisible()
  desk.expectCorrected('Sent home')
})

test('what a save never came to is stored with its examination, and nothing twice', async ({
  page,
  context,
  server: { store, control },
  pageErrors,
}) => {
  pageErrors.expect(/ERR_/)
  const [permits, exposures, vitals] = ['activity-permission', 'employee-owned-job-risks', 'health-vital']
  const before = new Set(
    [permits, exposures, vitals].flatMap((path) => store.all(path!).map(({ _id }) => _id)),
  )
  const made = (path = '') => store.all(path).filter(({ _id }) => !before.has(_id))
  const employeeId = somebodyIn({ store })
  await signIn(page, 'doctor')
  await page.goto(`/main#/employee/${employeeId}/examination//periodic`)
  await page.getByRole('radio', { name: 'Fit for work', exact: true }).check()
  await page
    .getByRole('radiogroup', { name: 'Work at height' })
    .getByRole('radio', { name: 'Fit', exact: true })
    .check()
  await button(section(page, 'Vital signs'), 'Add vital signs').click()
  await text(page, 'Systolic').fill('135')
  await text(page, 'Diastolic').fill('85')
  await button(page.getByRole('dialog', { name: 'Vital signs' }), 'OK').click()
  // Loses the answer for the exposure. The permits are stored before that, and the vital signs are
  // not sent any more, as the counts below show.
  control.addRule({ path: `tulan/${exposures}`, method: 'POST', done: true, vanish: true, times: 1 })
  await button(page, 'Save and complete').first().click()
  await expect(page.getByText(/could not be saved/).first()).toBeVisible()
  // The device knows by now that the permits are stored.
  const keptPermits = () =>
    page.evaluate(() => Object.keys(localStorage).filter((key) => key.endsWith('activityPermissions')))
  // Polled, since the entry may go a moment after the message appears. Closing the page before
  // that would leave the permits in the draft.
  await expect.poll(keptPermits).toEqual([])
  // The form has gone on at the address of the stored examination.
  const storedAddress = page.url()
  expect(storedAddress).toMatch(/examination\/[0-9a-f]{24}\/periodic$/)
  await typeAndClose(page, text(page, /^Allergies/), 'Latex')
  expect([made(permits), made(exposures), made(vitals)]).toMatchObject([
    [{ approvalStatus: 'APPROVED' }],
    [{}],
    [],
  ])
  // Permits that were sent a second time would show up as APPROVED again or as a second record.
  store.put(permits!, { ...made(permits)[0]!, approvalStatus: 'DENIED' })

  const next = await context.newPage()
  await next.goto(storedAddress)
  const question = next.getByRole('dialog', { name: 'Not all of an examination was saved' })
  // The exposure is not named, although its answer was lost: it is found on the server as it was
  // entered.
  await expect(question).toContainText('not what was entered here: Vital signs.')
  await button(question, 'Continue where I left off').click()
  await expect(section(next, 'Vital signs').getByRole('cell', { name: '135 / 85' })).toBeVisible()
  await expect(text(next, /^Allergies/)).toHaveValue('Latex')
  await button(next, 'Save').first().click()
  await expect(next.getByRole('heading', { name: 'The examination has been saved' })).toBeVisible()
  expect([made(permits), made(exposures), made(vitals)]).toMatchObject([
    [{ approvalStatus: 'DENIED' }],
    [{}],
    [{ sistolicPressure: 135 }],
  ])
  // Allergies are kept in a record of the employee and not in the examination, so they are looked
  // up by employee.
  expect(
    store.all('sensitive-info').find(({ employeeRef }) => idOf(employeeRef) === employeeId),
  ).toMatchObject({ medicalInfo: { allergies: ['Latex'] } })
})
