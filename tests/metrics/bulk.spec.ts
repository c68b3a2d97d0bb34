/*
 * Enters metric values for the company 'metal' in two ways: by hand in a table that behaves like a
 * spreadsheet, and from a workbook. The first test is one long chain in which the table's unsaved
 * values must outlive an added row, a cancelled change of month and a failed save. The second has
 * two rows that clash, and checks that one is stored while the other is reported.
 */
import dayjs from 'dayjs'
import type { Page } from '@playwright/test'
import { companyId } from '../../demo-server/seed/companies.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'
import { chooseWorkbook } from '../workbooks.ts'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const cell = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true })

/**
 * Pastes by sending a made-up event to the focused element, so a cell must have the focus before
 * the call. A scripted paste event inserts no text by itself, so whatever appears in the cells was
 * put there by the page's own handling. The event bubbles, which lets a handler on the whole table
 * receive it.
 */
const pasteCells = (page: Page, text: string) =>
  page.evaluate((copied) => {
    const clipboardData = new DataTransfer()
    clipboardData.setData('text/plain', copied)
    const event = new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true })
    document.activeElement!.dispatchEvent(event)
  }, text)

test("a month's values are entered as in a spreadsheet", async ({ page, server, pageErrors }) => {
  // One save below is answered with status 500 on purpose, and the error this causes in the page
  // is announced here.
  pageErrors.expect(/500/)
  const thisMonth = dayjs().format('MM/YYYY')
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${companyId('metal')}/metric/bulk`)
  const month = page.getByRole('textbox', { name: 'Month' })
  await month.fill(thisMonth)

  await cell(page, 'Lost-time incidents').click()
  // Each line goes one cell further down, starting at the focused one. The second, '1.234,5',
  // lands in 'Incidents' and is read with a dot for thousands and a comma for decimals, giving
  // 1234.5.
  await pasteCells(page, '1\r\n1.234,5\r\nmany\r\n')
  await expect(cell(page, 'Incidents')).toHaveValue('1234.5')
  // Undo must also clear a cell that the paste filled without its having the focus.
  await page.keyboard.press('Control+z')
  await expect(cell(page, 'Incidents')).toHaveValue('')
  // '12,375' could also mean twelve thousand, so the page has to say that it took the comma for a
  // decimal one.
  await pasteCells(page, '12,375\r\n1.234,5\r\nmany\r\n')
  await expect(page.getByText('Read with decimals: 12.375')).toBeVisible()
  await page.keyboard.press('ArrowDown')
  // Typing in a cell reached by the arrow key replaces its value: 1234.5 becomes 2, not 1234.52.
  await page.keyboard.type('2')
  await page.keyboard.press('Enter')
  await expect(cell(page, 'Lost days')).toBeFocused()
  await expect(cell(page, 'Incidents')).toHaveValue('2')

  await button(page, 'Save').click()
  // The third pasted line, 'many', is no number and falls to the cell below 'Incidents', which is
  // where the focus is expected after Save.
  await expect(cell(page, 'Lost days')).toBeFocused()
  // A cell that is entered by the mouse keeps what is typed, too.
  for (const name of ['Incidents', 'Lost days']) await cell(page, name).click()
  // The loop's last click was on 'Lost days', so the keys go there.
  await page.keyboard.type('3.5')

  await button(page, 'Add metrics').click()
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('option', { name: 'Employees', exact: true }).click()
  await dialog.getByRole('button', { name: 'Add to the table' }).click()
  await expect(dialog).toHaveCount(0)
  await expect(cell(page, 'Lost days')).toHaveValue('3.5')
  await cell(page, 'Employees').fill('70')

  // Another month can't be taken while values are unsaved without a question. Cancelling it must
  // bring back the month as well as keep the values.
  await month.fill(dayjs().subtract(30, 'months').format('MM/YYYY'))
  await dialog.getByRole('button', { name: 'Cancel' }).click()
  await expect(month).toHaveValue(thisMonth)
  await expect(cell(page, 'Employees')).toHaveValue('70')

  // The rule spoils a single request, so the same table can be saved again afterwards without
  // typing anything anew.
  server.control.addRule({ path: 'tulan/metric/import/bulk', status: 500, times: 1 })
  await button(page, 'Save').click()
  await expect(dialog.getByText('Employees')).toBeVisible()
  await dialog.getByRole('button', { name: 'Save' }).click()
  await expect(dialog).toHaveCount(0)
  await expect(cell(page, 'Incidents')).toHaveValue('2')

  await button(page, 'Save').click()
  await dialog.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByRole('heading', { name: 'The values have been saved' })).toBeVisible()
  await expect(page.getByRole('row', { name: /Lost days 3\.5/ })).toBeVisible()

  await button(page, "Enter another month's values").click()
  await expect(month).toHaveValue('')
})

test('metric values come from a spreadsheet, and those that are refused are told', async ({
  page,
  server,
}) => {
  const today = dayjs().format('DD.MM.YYYY')
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${companyId('metal')}/metric-import`)
  // Holds a number written as text, '1.200,5', beside real numbers. The two 'Near misses' rows
  // share a metric and a month, so the second can't be taken once the first is.
  await chooseWorkbook(page, [
    ['Metric', 'Value', 'Valid on'],
    ['Near misses', '1.200,5', today],
    ['Near misses', 4.125, today],
    ['Employees', 70, today],
  ])
  await button(page, 'Check the file').click()
  const problem = page.getByText('This month already has a value.')
  await expect(problem).toBeVisible()
  await expect(page.getByRole('cell', { name: '4.125' })).toBeVisible()
  await button(page, 'Save').click()
  await button(page, 'Save anyway').click()
  await expect(page.getByRole('heading', { name: 'The values have been imported' })).toBeVisible()
  // The refused row must still be explained after the import, not just in the check before it.
  await expect(problem).toBeVisible()
  const stored = server.store.all('metric').map(({ value }) => value)
  expect([stored.includes(1200.5), stored.includes(4.125)]).toEqual([true, false])
})
