/*
 * Follows chart data through tableOf and saveSpreadsheet into a mocked exportTable, whose recorded
 * call shows the columns and rows without a file being made.
 */
import { beforeAll, expect, it, vi } from 'vitest'
import { i18nService } from '@/core/i18n/i18nService'
import { testServer } from '@/core/http/testServer'
import { exportTable } from '../table/exports/exportTable'
import { saveSpreadsheet, tableOf } from './chartTable'

vi.mock('../table/exports/exportTable', () => ({ exportTable: vi.fn() }))
beforeAll(async () => {
  testServer()
  await i18nService.start('main')
})

it('a spreadsheet has a heading for every column, names with commas and readable dates', async () => {
  // The second number equals firstDate, and cellText formats only what is greater, so it stays
  // plain digits; one millisecond more becomes a date.
  const categories = ['Kaya, Demir ve Ortakları', 946_684_800_000, 946_684_800_001]
  const table = tableOf(categories, [
    { name: 'Marmara', values: [1, 2.5, null] },
    { name: 'Ege', values: [4, 5, 6] },
  ])
  await saveSpreadsheet(table, 'Kazalar')

  const [, { fileName, columns, rows }] = vi.mocked(exportTable).mock.calls[0]!
  expect(fileName).toBe('Kazalar')
  expect(columns.map(({ title }) => title)).toEqual(['REPORT.CHART_EXCEL.CATEGORY', 'Marmara', 'Ege'])
  // Each column's own cell function is run, since that is where null turns into an empty text.
  expect(rows.map((row) => columns.map((column) => column.cell(row, 'display')))).toEqual([
    ['Kaya, Demir ve Ortakları', '1', '4'],
    ['946684800000', '2.5', '5'],
    [i18nService.getDateValueAsString(946_684_800_001), '', '6'],
  ])
})
