/*
 * Follows metric values through charts, report templates, export, bulk deletion and single entry,
 * as the administrator. The steps build on each other: last month's 'Near misses' of the company
 * 'metal' are deleted, which frees that month for the value entered later. Checks go both to the
 * page and to the demo server's store and its list of requests.
 */
import dayjs from 'dayjs'
import type { Page } from '@playwright/test'
import { companyId, sampleCompanies } from '../../demo-server/seed/companies.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

const metal = sampleCompanies.find(({ key }) => key === 'metal')!
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const option = (page: Page, name: string) => page.getByRole('option', { name, exact: true })
const chip = (page: Page) => page.getByText('Metric: Chosen metrics')

test('metrics are drawn as charts, exported, deleted and entered once a month', async ({ page, server }) => {
  const lastMonth = dayjs().subtract(1, 'month').startOf('month')
  // Reads the stored values of one metric in one month for 'metal'. A value's date is the month's
  // first midnight at +03:00, which on a machine set to UTC is still the day before: 1 May is
  // stored as 30 April, 21:00. Adding 12 hours gives 1 May, 09:00, so the month comes out right
  // there too.
  const valuesOf = (name: string, month = lastMonth) =>
    server.store
      .all('metric')
      .filter(
        (one) =>
          one.name === name &&
          dayjs(one.validOnDate as number)
            .add(12, 'hours')
            .isSame(month, 'month'),
      )
      .filter(({ companyRef }) => (companyRef as { _id: string })._id === companyId('metal'))
      .map(({ value }) => value)

  await signIn(page, 'admin')
  await page.goto('/main#/list/metrics')
  await option(page, 'Near misses').click()
  await button(page, 'Show the chosen metrics').click()
  await expect(chip(page)).toBeVisible()
  await expect(page.getByRole('heading', { name: 'Near misses' })).toBeVisible()
  // Taking the chip away must clear the charts, and it also means that the chip seen further down
  // comes from the template.
  await page.getByRole('button', { name: /^Remove .*Chosen metrics/ }).click()
  await expect(page.getByRole('heading', { name: 'Near misses' })).toHaveCount(0)

  await button(page, 'Report templates').click()
  await page.getByRole('dialog').getByText('Kaza göstergeleri').click()
  await expect(
    page.getByRole('dialog').getByRole('heading', { name: 'Lost-time incident frequency' }),
  ).toBeVisible()
  await page.getByRole('dialog').getByRole('button', { name: 'Close' }).first().click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(chip(page)).toBeVisible()

  await page.goto(`/main#/company/${companyId('metal')}/list/metrics`)
  await button(page, 'Report templates').click()
  await page.getByRole('dialog').getByText('Kaza göstergeleri').click()
  await expect(page.getByRole('dialog').getByRole('heading', { name: 'Near misses' })).toBeVisible()
  await page.getByRole('dialog').getByRole('button', { name: 'Close' }).first().click()
  await expect(page.getByRole('dialog')).toHaveCount(0)

  await page.goto('/main#/list/metrics')
  await button(page, 'Export').click()
  await page.getByText('Detailed Excel').click()
  // The wait has to start together with the click, or a quick download could be over before anyone
  // listens.
  const [download] = await Promise.all([
    page.waitForEvent('download'),
    button(page, 'Download: Kaza göstergeleri').click(),
  ])
  expect(download.suggestedFilename()).toMatch(/^Metrics-.*\.xlsx$/)
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click()

  await button(page, "Delete a month's values").click()
  const dialog = page.getByRole('dialog')
  // Deleting isn't possible until a company and a metric are chosen. No month is picked here; the
  // request checked below shows that the dialog starts with last month.
  await expect(dialog.getByRole('button', { name: 'Delete', exact: true })).toBeDisabled()
  await dialog.getByRole('option', { name: metal.name }).click()
  await dialog.getByRole('option', { name: 'Near misses', exact: true }).click()
  await dialog.getByRole('button', { name: 'Delete', exact: true }).click()
  await expect(dialog).toHaveCount(0)
  // Takes the latest such request, since the server keeps them all in order.
  const { body } = server.control.requests.findLast(({ path }) => path.endsWith('metric/delete/bulk'))!
  // The offset is written out so that the expected times don't hang on the time zone of the
  // machine. For March the range runs from 1 March, 00:00 to one millisecond before 1 April,
  // 00:00, both at +03:00.
  const beginOf = (month: dayjs.Dayjs) => Date.parse(month.format('YYYY-MM-01T00:00+03:00'))
  expect(body).toMatchObject({
    validOnDateFrom: beginOf(lastMonth),
    validOnDateTo: beginOf(lastMonth.add(1, 'month')) - 1,
  })
  expect(valuesOf('near_miss_count')).toEqual([])
  // Just 'Near misses' was chosen, yet the ratio calculated from it must go as well, as it would
  // have nothing to rest on.
  expect(valuesOf('near_miss_per_employee')).toEqual([])

  await page.goto(`/main#/company/${companyId('metal')}/metric-new`)
  await page.getByRole('combobox', { name: 'Metric' }).fill('near')
  await option(page, 'Near misses').click()
  const month = page.getByRole('textbox', { name: 'Month' })
  // The month before last was outside the deleted range and still has its value, so a second one
  // is refused.
  await month.fill(lastMonth.subtract(1, 'month').format('MM/YYYY'))
  await page.getByRole('textbox', { name: 'Value' }).fill('12.5')
  await button(page, 'Save').click()
  await expect(dialog.getByText('This month already has a value')).toBeVisible()
  await dialog.getByRole('button', { name: 'Cancel' }).click()
  await expect(dialog).toHaveCount(0)

  // The form keeps 12.5 after the cancelled dialog, so changing the month is enough to save it in
  // the emptied one.
  await month.fill(lastMonth.format('MM/YYYY'))
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'The value has been saved' })).toBeVisible()
  await expect(page.getByRole('heading', { name: 'Near misses' })).toBeVisible()
  expect(valuesOf('near_miss_count')).toEqual([12.5])
  // The ratio is there again without having been entered. Its number isn't checked, just that
  // there is exactly one.
  expect(valuesOf('near_miss_per_employee')).toHaveLength(1)

  await button(page, 'Edit').click()
  // Changing the metric of a saved value can clash too: 'Waste (kg)' already has one for that
  // month. The way to the earlier value leads through a second question, because the edited form
  // is not saved.
  await page.getByRole('combobox', { name: 'Metric' }).fill('waste')
  await option(page, 'Waste (kg)').click()
  await button(page, 'Save').click()
  await dialog.getByRole('button', { name: 'View the earlier value' }).click()
  await dialog.getByRole('button', { name: 'Leave without saving' }).click()
  await expect(page.getByRole('heading', { name: 'Waste (kg)' })).toBeVisible()
  // The Edit button shows that the earlier value is being viewed and that the form has been left.
  await expect(button(page, 'Edit')).toBeVisible()
})
