/*
 * Classifies an operation under sustainability categories and finds it again from the category's
 * page. It then looks at a category without records of its own, where a failed request for
 * matching ones is repeated, and last exports the risks of a third. The list of requests kept by
 * the demo server shows what the page asked for.
 */
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

test('a record is classified on its own page and found from its category', async ({
  page,
  server,
  pageErrors,
}) => {
  pageErrors.expect(/500/)
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const categories = page.getByRole('combobox', { name: 'Sustainability category' })
  const tile = (name: string) => page.locator('.stat-tile').filter({ hasText: name })
  const requests = (path: string) => server.control.requests.filter((request) => request.path === path)
  await signIn(page, 'admin')

  // An operation without categories is needed, so that those found later come from this test.
  const operation = server.store.all('operation').find(({ relatedStandardRefs }) => !relatedStandardRefs)!
  await page.goto(`/main#/operation/${operation._id}`)
  await button('Edit').click()
  await button('Sustainable Development Goals').click()
  await categories.fill('water')
  // A list with one pattern demands exactly one option, which also makes the click below
  // unambiguous.
  await expect(page.getByRole('option')).toHaveText([/^SDG-6 - Clean water/])
  await page.getByRole('option').click()
  await categories.press('Escape')
  // Choosing the goal brings up related categories to add. With this one taken, the group has
  // nothing left to offer and must go.
  await button('303-5 - Water consumption').click()
  await expect(page.getByRole('group', { name: 'Matching categories' })).toHaveCount(0)
  await button('Save').click()
  await page.getByRole('link', { name: '303-5- Water consumption' }).click()
  await expect(tile('Operations')).toContainText('1')
  await expect(page.getByRole('table').getByRole('link', { name: String(operation.name) })).toBeVisible()

  await page.goto('/main#/sustainability-standards')
  await categories.fill('403-5')
  await page.getByRole('option').click()
  await expect(page.getByRole('heading', { name: '403-5 : Worker training' })).toBeVisible()
  await expect(page.getByText('No record is classified')).toBeVisible()
  const owners = 'tulan/sustainability/sustainability-standard-owners'
  const included = page.getByText('The records of these categories are included')
  // Fails the first request and lets the second through, so 'Try again' can succeed.
  server.control.addRule({ path: owners, method: 'POST', status: 500, times: 1 })
  await button('Click here').click()
  await expect(button('Try again')).toBeVisible()
  await expect(included).toHaveCount(0)
  await button('Try again').click()
  await expect(included).toBeVisible()
  await expect(page.getByRole('region', { name: /^Operations/ })).toBeVisible()
  // The retry must ask the same as the first attempt: the page's own category, then the two goals
  // that match it.
  const asked = { method: 'POST', body: ['403-5', 'SDG-4', 'SDG-8'] }
  expect(requests(owners)).toMatchObject([asked, asked])

  await page.goto('/main#/sustainability-category-info/403-9')
  // Gathers the risks that have any category at all, which is a wider set than those of 403-9.
  const listed = server.store
    .all('risk')
    .filter(({ relatedStandardRefs }) => relatedStandardRefs)
    .map(({ _id }) => _id)
  // The wait starts before the clicks and is awaited after them, so the download can't slip by.
  const download = page.waitForEvent('download')
  await page
    .getByRole('region', { name: /^Risks/ })
    .getByRole('button', { name: 'Export' })
    .click()
  await page.getByText('Detailed Excel', { exact: true }).click()
  await download
  const { ids } = (requests('tulan/risk/excel-report')[0]!.body as { entityQuery: { ids: string[] } })
    .entityQuery
  // An empty list would pass the next check without proving anything.
  expect(ids.length).toBeGreaterThan(0)
  // The stored ids are the larger set here: each exported id must be among them.
  expect(listed).toEqual(expect.arrayContaining(ids))
})
