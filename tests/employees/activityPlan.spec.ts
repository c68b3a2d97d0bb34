/*
 * Adds a corrective action from the annual activity plan and follows it into the grid, the
 * requests and the store. One report request is made to fail, so the user's second try is part of
 * the path.
 */
import { companyId } from '../../demo-server/seed/companies.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

test('a new item comes into the year as a corrective action', async ({ page, server }) => {
  // The year comes from the clock, as the requests checked below must name the current one.
  const year = new Date().getFullYear()
  await signIn(page, 'safety')
  await page.goto(`/main#/company/${companyId('metal')}/activityplan/`)
  const grid = page.getByRole('table', { name: 'Annual activity plan' })
  await expect(grid).toBeVisible()

  await page.getByRole('button', { name: 'New item (corrective action)' }).click()
  const form = page.getByRole('region', { name: 'New corrective action' }).first()
  await form.getByRole('textbox', { name: /^Corrective action/ }).fill('Buy a second crane')
  await form.getByRole('combobox', { name: 'Person responsible' }).fill('Emre Taş')
  await page.getByRole('option', { name: 'Emre Taşdelen' }).first().click()
  server.control.addRule({ path: 'tulan/simple-task/activity-report/*', status: 500, times: 1 })
  await form.getByRole('button', { name: 'Save', exact: true }).click()
  await page.getByRole('button', { name: 'Try again' }).click()

  const row = grid.getByRole('row', { name: /Buy a second crane/ })
  await expect(row).toContainText('No date')
  const sent = server.control.requests.map(({ path }) => path).filter((path) => /activity-report/.test(path))
  // The last part of each path is compared in the order of sending, so a missing, additional or
  // differently dated request fails the test.
  expect(sent.map((path) => path.split('/').at(-1))).toEqual(['0', String(year), String(year)])
  expect(server.store.all('preventive').find(({ name }) => name === 'Buy a second crane')).toMatchObject({
    includeInActivityReport: true,
    temporary: false,
  })
})
