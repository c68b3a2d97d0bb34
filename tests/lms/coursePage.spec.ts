import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

test('a course is written, published once it is long enough, and given to a trainee', async ({
  page,
  server,
}) => {
  const button = (name: string) => page.getByRole('button', { name, exact: true }).first()
  /** Each change of a stored course is described for its history. */
  async function describe(change: string): Promise<void> {
    const dialog = page.getByRole('dialog', { name: 'What are you changing, and why?' })
    await dialog.getByLabel('Description').fill(change)
    await dialog.getByRole('button', { name: 'Save' }).click()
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
  await expect(refusal).toContainText('29:00 too little')
  await refusal.getByRole('button', { name: 'OK' }).click()
  const course = () => server.store.all('lms-course').find(({ name }) => name === 'Merdiven güvenliği')!
  expect(course().state).toBe('Draft')

  await button('Edit').click()
  await page.getByLabel('minutes').fill('1')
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
  expect(course()).toMatchObject({ state: 'Published', requiredTotalActiveDurationMs: 60_000 })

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
})
