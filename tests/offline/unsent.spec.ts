import { expect } from '../fixtures.ts'
import { signIn } from '../session.ts'
import { button, company, offlineSign, reconnect, test } from './phone.ts'

test.use({ serviceWorkers: 'block' })

test('a refused change outlives a later save, and asks before it replaces that', async ({
  page,
  server,
  line,
}) => {
  await signIn(page, 'admin')
  await page.goto(`${company}/list/zones`)
  await page
    .getByRole('main')
    .getByRole('listitem')
    .getByRole('link', { name: /./ })
    .and(page.locator('[href*="/zone/"]'))
    .first()
    .click()
  const zone = () => server.store.get('zone', page.url().split('/').at(-1)!)!
  const storedName = () => zone().name
  async function rename(name: string): Promise<void> {
    await page.getByRole('textbox', { name: /name/i }).first().fill(name)
    await button(page, 'Save').click()
    await expect(page.getByRole('heading', { name })).toBeVisible()
  }

  await button(page, 'Edit').click()
  await expect(button(page, 'Save')).toBeVisible()
  line.disturb = ({ path }) => (path.startsWith('/rest/') ? 'lost' : undefined)
  await page.evaluate(() => window.dispatchEvent(new Event('offline')))
  await expect(offlineSign(page)).toBeVisible()
  await rename('Older')
  await expect(page.getByText('Waiting to be sent')).toBeVisible()
  server.control.addRule({ path: 'tulan/zone', method: 'PUT', times: 1, status: 409 })
  line.disturb = () => undefined
  await reconnect(page, line)
  await expect(page.getByText('Could not be sent: 1')).toBeVisible()

  await button(page, 'Edit').click()
  await rename('Newer')
  await expect.poll(storedName).toBe('Newer')
  await expect(button(page, 'Edit')).toBeVisible()
  await button(page, 'Show entries not sent yet').click()
  await button(page, 'Send all').click()
  const question = page.getByRole('dialog').filter({ hasText: 'replaces those changes' })
  await button(question, 'Cancel').click()
  await expect(question).toBeHidden()
  expect(storedName()).toBe('Newer')
  server.store.put('zone', { ...zone(), description: 'By a colleague' })
  await button(page, 'Send again').click()
  await button(question, 'Send again').click()
  await expect(page.getByText('Nothing is left to send.')).toBeVisible()
  expect(zone()).toMatchObject({ name: 'Older', description: 'By a colleague' })
})
