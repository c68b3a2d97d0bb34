/*
 * Checks which language files a page loads, and how numbers and month names look in languages that
 * the browser itself can't format. Node.js supplies the expected texts.
 */
import { companyId } from '../demo-server/seed/companies.ts'
import { sampleUserId } from '../demo-server/seed/accounts.ts'
import { languages } from '../scripts/texts.ts'
import { expect, test } from './fixtures.ts'
import { signIn } from './session.ts'

test.use({ locale: 'en-GB' })

test('a list page fetches one language file', async ({ page }) => {
  const files: string[] = []
  await signIn(page, 'admin')
  // An address without that folder adds nothing, and one that ends in "/translations/en.json" adds
  // "en.json". Listening starts after the sign-in, whose own requests don't count.
  page.on('request', (request) => files.push(...request.url().split('/translations/').slice(1)))
  await page.goto(`/main#/company/${companyId('textile')}/list/zones`)
  await expect(page.getByRole('columnheader', { name: 'Parent zone' })).toBeVisible()
  expect(files).toEqual(['en.json'])
})

const marchIn = (language: string) => new Date(2027, 2).toLocaleDateString(language, { month: 'long' })

test('numbers and months are right in languages that the browser has no data of', async ({
  page,
  server,
}) => {
  // The function is sent to the browser as source text, so it must not use anything defined
  // outside itself.
  const known = await page.evaluate<string[]>(`${JSON.stringify(languages)}.map(${marchIn})`)
  // Node.js has the data of all.
  const lacking = languages.filter((language, index) => known[index] !== marchIn(language))
  const user = server.store.get('user', sampleUserId('admin'))!
  await signIn(page, 'admin')
  for (const languageId of new Set(['az', ...lacking])) {
    server.store.put('user', { ...user, languageId })
    // A change after the # alone wouldn't load the app again, and the new language might not be
    // taken up.
    await page.goto('about:blank')
    await page.goto(`/main#/company/${companyId('textile')}/metric-new`)
    const value = page.locator('[name=value]')
    await value.fill('12,345')
    await value.press('Tab')
    await expect(value).toHaveValue((12.345).toLocaleString(languageId))
    await page.locator('[name=validOnDate]').press('ArrowDown')
    await expect(page.getByRole('button', { name: marchIn(languageId), exact: true })).toBeVisible()
  }
})
