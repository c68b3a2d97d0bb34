/*
 * Drives the fields in which a user picks a company, a video or a standard, and checks where each
 * choice leads. Every test signs in first and then works mostly by keyboard, since focus, Enter,
 * Tab and Escape are what these fields must get right. The address serves as proof of the outcome,
 * and the company ids in it come from the same seed that fills the server.
 */
import { companyId } from '../demo-server/seed/companies.ts'
import { expect, test } from './fixtures.ts'
import { signIn } from './session.ts'

test('a page that needs a company asks for it, and is left behind without the question', async ({
  page,
  server,
}) => {
  await signIn(page, 'admin')
  await page.goto('/main#/tasks')
  await page.getByRole('heading', { name: 'Tasks', level: 1 }).waitFor()
  await page.keyboard.press('/')
  await page.keyboard.type('new department')
  await page.getByRole('link', { name: 'New department' }).click()
  const chooser = page.getByRole('dialog', { name: 'For which company?' })
  const list = page.getByRole('listbox')
  await list.waitFor()
  // The first Escape closes only the open list, and it takes a second one to close the question
  // itself.
  await page.keyboard.press('Escape')
  await expect(list).toBeHidden()
  await page.keyboard.press('Escape')
  await expect(chooser).toBeHidden()
  await expect(page).toHaveURL(/#\/tasks$/)

  // Other parts of the page may read the companies, too, and a page that is loaded anew knows none.
  server.control.addRule({ path: 'tulan/company/authorized', status: 500 })
  // The added query makes the browser load the document again, where a change of the hash alone
  // would keep the companies already read. Between the two slashes the company's id is left empty,
  // which is what raises the question.
  await page.goto('/main?anew#/company//department-new')
  await expect(chooser).toContainText('The list could not be read')
  server.control.clear()
  await chooser.getByRole('button', { name: 'Try again' }).click()
  await chooser.getByRole('combobox', { name: 'Company' }).fill('mavikum')
  await page.getByRole('option', { name: 'Mavikum Tersanecilik' }).click()
  await expect(page).toHaveURL(new RegExp(`#/company/${companyId('shipyard')}/department-new`))
  // One step back must reach the tasks, so the address without a company may not remain as an
  // entry of its own.
  await page.goBack()
  await expect(page).toHaveURL(/#\/tasks$/)
})

test('an import for one company takes its name without another click', async ({ page }) => {
  await signIn(page, 'admin')
  await page.goto('/main#/list/machineries')
  await page.getByRole('button', { name: 'Import work equipment' }).click()
  await page.getByRole('button', { name: 'For one company' }).click()
  await expect(page.getByRole('combobox', { name: 'Company' })).toBeFocused()
  await page.keyboard.type('Mavikum Tersanecilik')
  await page.keyboard.press('Enter')
  await expect(page).toHaveURL(new RegExp(`#/company/${companyId('shipyard')}/machinery-import`))
})

test('the help page plays videos and starts the tour, which the user finishes once', async ({ page }) => {
  await signIn(page, 'plant')
  await page.goto('/main#/help?resourceId=138')
  await expect(page.getByRole('heading', { name: 'How to report a non-conformity' })).toBeVisible()
  await expect(page.locator('iframe')).toHaveCount(1)
  await page.getByRole('searchbox', { name: 'Search the videos' }).fill('ACCIDENT')
  await page.getByRole('button', { name: /^Video:/ }).click()
  const player = page.frameLocator('iframe[title="Investigating an accident"]')
  await expect(player.getByText('Sample video')).toBeVisible()

  await page.getByRole('link', { name: 'Getting to know the cockpit' }).click()
  const step = page.locator('.tour').getByRole('dialog')
  await expect(step).toHaveAccessibleName('Welcome!')
  await page.keyboard.press('Enter')
  await expect(step).toHaveAccessibleName('Your cockpit')
  // The wait starts before the steps, so the answer cannot slip by before somebody listens for it.
  const finished = page.waitForResponse(/add-tour\/product_short_tour_2$/)
  while (await step.getByRole('button', { name: 'Next' }).isVisible()) {
    // The text is kept to see the step change after the key. Without that wait the loop could look
    // at the old step again and press once too often, because isVisible does not wait.
    const text = await step.getByRole('paragraph').innerText()
    await expect(step.getByRole('button', { name: 'Next' })).toBeFocused()
    await page.keyboard.press('ArrowRight')
    await expect(step.getByRole('paragraph')).not.toHaveText(text)
  }
  await step.getByRole('button', { name: 'Finish' }).click()
  expect((await finished).ok()).toBe(true)
})

test('a chooser leads on by Enter, and by nothing that only leaves its field', async ({ page }) => {
  await signIn(page, 'admin')
  await page.goto('/main#/sustainability-standards')
  const chooser = page.getByRole('combobox').last()
  await chooser.fill('403-9')
  await expect(page.getByRole('option')).toHaveCount(1)
  // Tab closes the list although just one option is left, and the address must stay as it was.
  // Only Enter, on the same text, leads on.
  await page.keyboard.press('Tab')
  await expect(page.getByRole('option')).toHaveCount(0)
  await expect(page).toHaveURL(/sustainability-standards$/)
  await chooser.press('Enter')
  await expect(page).toHaveURL(/sustainability-category-info\/403-9/)
})
