/*
 * Checks the course list as an admin sees it: a published course names its audience, the search
 * narrows the rows, and a new course opens as an editable form.
 */
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

test('the list of courses says who has to take them, and begins a new one', async ({ page }) => {
  await signIn(page, 'admin')
  await page.goto('/main#/list/lmsCourses')
  const row = page.getByRole('row', { name: /Forklift operatörleri için güvenlik/ })
  await expect(row).toContainText('Published')
  await expect(row).toContainText('All employees of the companies')
  await page.getByRole('searchbox', { name: 'Search in this list' }).fill('draft')
  // The hidden row shows that the search has worked; the draft's row alone wouldn't.
  await expect(row).toBeHidden()
  await expect(page.getByRole('row', { name: /Emniyet kemeri kullanımı/ })).toBeVisible()

  await page.getByRole('button', { name: 'New course', exact: true }).click()
  await expect(page).toHaveURL(/\/managing-entity\/[\da-f]{24}\/lms-course-new/)
  await expect(page.getByRole('textbox', { name: /^Name/ })).toBeEditable()
})
