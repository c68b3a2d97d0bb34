import type { Series } from '@/ui/charts/options'
import { t } from '@/ui/translate'
import { dateFormat } from '../formats'
import { exportTable } from '../table/exports/exportTable'
import type { ValueColumn } from '../table/columns'

export type ChartCell = string | number | null

/** What a chart shows, in words and numbers: for screen readers, the keyboard and spreadsheets. */
export interface ChartTable {
  headings: readonly string[]
  /** The first cell of a row says what the others are about. */
  rows: readonly (readonly ChartCell[])[]
}

/** Each series has a column of its own. */
export const tableOf = (categories: readonly ChartCell[], series: readonly Series[]): ChartTable => ({
  headings: [
    t('REPORT.CHART_EXCEL.CATEGORY'),
    ...series.map(({ name }) => name || t('REPORT.CHART_EXCEL.VALUE')),
  ],
  rows: categories.map((category, index) => [category, ...series.map(({ values }) => values[index] ?? null)]),
})

/** Any greater number is a date. */
const firstDate = 946_684_800_000

export function cellText(cell: ChartCell): string {
  if (typeof cell === 'number' && cell > firstDate) return dateFormat(cell)
  return String(cell ?? '')
}

/** Rates far below one keep enough digits to tell them apart. */
export const formatNumber = (locale?: string) => {
  const { format } = new Intl.NumberFormat(locale, {
    maximumFractionDigits: 2,
    maximumSignificantDigits: 2,
    roundingPriority: 'morePrecision',
  })
  return (value: number): string => format(value)
}

export function saveSpreadsheet({ headings, rows }: ChartTable, fileName = 'chart'): Promise<void> {
  const columns = headings.map((title, index): ValueColumn<readonly ChartCell[]> => ({
    title,
    path: '',
    value: (row) => row[index],
    cell: (row) => cellText(row[index] ?? null),
  }))
  return exportTable('spreadsheet', { title: 'Chart Data', fileName, columns, rows })
}
