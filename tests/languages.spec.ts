import { companyId } from '../demo-server/seed/companies.ts'
import { expect, test } from './fixtures.ts'
import { signIn } from './session.ts'

test.use({ locale: 'en-GB' })

test('a list page fetches one language file', async ({ page }) => {
  const files: string[] = []
  await signIn(page, 'admin')
  page.on('request', (request) => files.push(...request.url().split('/translations/').slice(1)))
  await page.goto(`/main#/company/${companyId('textile')}/list/zones`)
  await expect(page.getByRole('columnheader', { name: 'Parent zone' })).toBeVisible()
  expect(files).toEqual(['en.json'])
})
