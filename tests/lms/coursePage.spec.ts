/*
 * Follows courses and enrolments through the admin pages, comparing what is shown with what the
 * store holds. The first test writes a course, gets it published after a refusal, links it to a
 * trainee and previews it. The second revises a published course and goes back again, with
 * enrolments put straight into the store to allow or block each step. The third stores audit and
 * progress records out of order and checks how the tables sort them.
 */
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

test('a course is written, published once it is long enough, and given to a trainee', async ({
  page,
  server,
}) => {
  // The first match is taken because a name can occur more than once on a page, and a click on
  // several matches is an error in Playwright.
  const button = (name: string) => page.getByRole('button', { name, exact: true }).first()
  /** Each change of a stored course is described for its history. */
  async function describe(change: string): Promise<void> {
    // Two differently titled dialogs ask for the description, one when saving and one with a note,
    // and the pattern accepts both.
    const dialog = page.getByRole('dialog', { name: /^What are you changing|: add a note$/ })
    await dialog.getByLabel('Description').fill(change)
    await dialog.getByRole('button').last().click()
  }
  await signIn(page, 'admin')
  await page.goto('/main#/list/lmsCourses')
  await button('New course').click()
  await expect(page.getByText('Not ready')).toBeVisible()
  await page.getByLabel('Name *').fill('Merdiven güvenliği')
  await page.getByLabel('minutes').fill('30')
  await button('Add section').click()
  await page.getByLabel('Title of the section').fill('Giriş')
  await page.getByRole('button', { name: /^More to add/ }).click()
  await page.getByText('Press to continue', { exact: true }).click()
  await button('Done').click()
  await button('Save').click()
  await expect(page.getByText('The course has been saved')).toBeVisible()

  await button('Publish').click()
  const refusal = page.getByRole('dialog').filter({ hasText: "can't be published yet" })
  // The only item counts for one minute: 30:00 required less 1:00 leaves 29:00. That is why the
  // requirement of one minute set further down is enough to publish.
  await expect(refusal).toContainText('29:00 too little')
  await refusal.getByRole('button', { name: 'OK' }).click()
  // Reads the store anew on each call, so that the later checks and the poll see the current state
  // and not an old copy.
  const course = () => server.store.all('lms-course').find(({ name }) => name === 'Merdiven güvenliği')!
  expect(course().state).toBe('Draft')

  await button('Edit').click()
  await page.getByLabel('minutes').fill('1')
  // Leaving with an unsaved change asks first. Cancel stays in the form, so the new number of
  // minutes is still there to be saved.
  await page.getByRole('link', { name: 'Courses' }).first().click()
  await page
    .getByRole('dialog', { name: 'Leave the course?' })
    .getByRole('button', { name: 'Cancel' })
    .click()
  await button('Save').click()
  await describe('Shorter')
  await button('Publish').click()
  await describe('For everybody')
  await expect(button('Withdraw')).toBeVisible()
  // Polled, because the store is compared apart from what the page shows. One minute is kept as
  // 60,000 milliseconds.
  await expect.poll(course).toMatchObject({ state: 'Published', requiredTotalActiveDurationMs: 60_000 })

  // The trainee has to belong to the same owner as the course, or the field might not offer them.
  const employee = server.store.all('employee').find(({ ownerId }) => ownerId === course().ownerId)!
  await button('Trainee link').click()
  await page.getByRole('combobox', { name: 'Trainee (employee)' }).fill(String(employee.name))
  await page.getByRole('option').first().click()
  await button('Create link').click()
  const link = page.getByRole('link', { name: /tokened#\/employee-training/ })
  await expect(link).toBeVisible()
  await expect(page.getByRole('img', { name: 'QR' })).toBeVisible()
  await button('OK').click()

  await button('Preview').click()
  await button('Next').click()
  await expect(page.getByText('Please confirm that you are still there.')).toBeVisible()
  await page.locator('.lms-course-player').getByRole('button', { name: 'Close' }).first().click()
  await expect(page.locator('.lms-course-player')).toBeHidden()
  // What its author has tried out doesn't count as a trainee.
  await expect(page.getByRole('heading', { name: 'Course enrolments (0)' })).toBeVisible()
  await page.goto('/main#/list/lmsEnrollments')
  await expect(page.getByRole('link', { name: /^ENR-/ })).toHaveCount(2)
})

test('a course in use is revised, and goes back while nobody has begun the revision', async ({
  page,
  server,
}) => {
  const { store } = server
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const course = store.all('lms-course').find(({ state, archived }) => state === 'Published' && !archived)!
  const run = store.all('lms-enrollment')[0]!
  // Copies a stored enrolment under another id and points it at the given course, as if somebody
  // had begun it.
  const begin = (_id: string, courseId: string) =>
    store.put('lms-enrollment', {
      ...run,
      _id,
      lmsCourseRef: { ...(run.lmsCourseRef as object), _id: courseId },
    })
  // With somebody enrolled, editing leads to a new revision instead of changing the course that
  // person is taking.
  begin('a'.repeat(24), course._id)

  await signIn(page, 'admin')
  await page.goto(`/main#/lms-course/${course._id}`)
  await button('Edit').click()
  await page
    .getByRole('dialog', { name: 'Revise the course?' })
    .getByRole('button', { name: 'Create' })
    .click()
  await expect(page.getByLabel('Name *')).toHaveValue(String(course.name))
  // The revision is a record of its own that points back to where it came from; the archived flag
  // leaves out older ones.
  const revision = store
    .all('lms-course')
    .find(({ originalEntityId, archived }) => originalEntityId && !archived)!
  expect(revision).toMatchObject({ state: 'Draft', revisionNumber: Number(course.revisionNumber) + 1 })

  // Somebody has now begun the revision as well, which blocks the way back. Once this enrolment is
  // removed below, the same button leads to the confirmation.
  begin('b'.repeat(24), revision._id)
  await page.goto(`/main#/lms-course/${course._id}`)
  await expect(page.getByText('This revision is archived. There is a newer one.')).toBeVisible()
  await button('Go back to this revision').click()
  const refusal = page.getByRole('dialog', { name: "This revision can't be restored" })
  await refusal.getByRole('button', { name: 'OK' }).click()

  store.remove('lms-enrollment', 'b'.repeat(24))
  await button('Go back to this revision').click()
  await page
    .getByRole('dialog', { name: 'Go back to this revision?' })
    .getByRole('button', { name: 'Go back to this revision' })
    .click()
  await expect(button('Edit')).toBeVisible()
  // Going back takes the old course out of the archive and deletes the revision altogether.
  expect(store.get('lms-course', course._id)).toMatchObject({ archived: false })
  expect(store.get('lms-course', revision._id)).toBeUndefined()
})

test('an enrolment shows its trail in the order of time, also without the right to see the course', async ({
  page,
  server,
}) => {
  const { store } = server
  const course = store.all('lms-course').find(({ state }) => state === 'Published')!
  const person = store.all('employee').find(({ ownerId }) => ownerId === course.ownerId)!
  const fields = { ownerId: course.ownerId, creationDate: Date.now() }
  const enrollment = store.put('lms-enrollment', {
    ...fields,
    _id: 'e'.repeat(24),
    lmsCourseRef: { _id: course._id, type: 'LMS_COURSE', name: 'Sürüş' },
    traineeRef: { _id: person._id, type: 'EMPLOYEE', name: String(person.name) },
  })
  const itemRef = { _id: 'a'.repeat(24), type: '', name: 'Old picture' }
  const ofRun = { ...fields, enrollmentRef: { _id: enrollment._id }, itemRef }
  // Stored as November, December, October, so neither the ids nor the order of storing gives the
  // right result. Sorted as the text shown, 02.12 would come first; by time it comes last. The
  // date written after the spread replaces the one shared by all records.
  for (const [index, date] of ['2026-11-15', '2026-12-02', '2026-10-20'].entries())
    store.put('lms-audit', {
      ...ofRun,
      _id: `${index}`.repeat(24),
      actionType: 'STEP_ENTERED',
      creationDate: Date.parse(date),
    })
  // Sorted as text, 1:40:00 would come before 20:00 and 9:00. By length the order is 9, 20 and 100
  // minutes.
  for (const [index, minutes] of [9, 100, 20].entries())
    store.put('lms-progress', { ...ofRun, _id: `${index}`.repeat(24), activeDurationMs: minutes * 60_000 })
  // The course itself is refused, yet the enrolment has to show both tables without an error about
  // rights.
  server.control.addRule({ path: `tulan/lms-course/${course._id}`, status: 403 })

  await signIn(page, 'admin')
  await page.goto(`/main#/lms-enrollment/${enrollment._id}`)
  // Picks the cells of one column by their content. Compared with a list, toHaveText checks their
  // number and order as well.
  const cells = (table: string, pattern: RegExp) =>
    page.getByRole('table', { name: table }).getByRole('cell').filter({ hasText: pattern })
  await page.getByRole('button', { name: 'Created on' }).click()
  await expect(cells('Audit trail', /2026/)).toHaveText([/^20.10/, /^15.11/, /^02.12/])
  await page.getByRole('button', { name: 'Duration' }).click()
  await expect(cells('Progress', /:/)).toHaveText(['9:00', '20:00', '1:40:00'])
  await expect(page.getByText('No permission')).toBeHidden()
})
