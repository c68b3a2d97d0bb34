import { createReference } from '@/core/records/references'
import type { EntityReference, TulanRecord } from '@/core/records/types'
import { readNumber, typedNumber } from '@/framework/fields/inputs/numbers'
import type { Metric, MetricSpec } from '../metric'
import { enteredSpecs } from '../metricSpecs'

/** A row of the month's table. */
export interface EntryRow {
  spec: MetricSpec
  /** As it was typed. */
  text: string
  /** It was pasted, and its mark could have meant the other too. */
  pastedAs?: 'thousands' | 'decimals'
}

/** A value on its way to the server, which reads the number from its text. */
export interface EnteredValue {
  companyRef: EntityReference
  specRef: EntityReference
  validOnDate: number
  value: string
}

/** Adds rows for metrics that have none; what was typed into the others stays. */
export function withRows(rows: readonly EntryRow[], specs: readonly MetricSpec[]): EntryRow[] {
  const known = new Set(rows.map(({ spec }) => spec._id))
  const added = enteredSpecs(specs).filter(({ _id }) => !known.has(_id))
  return [...rows, ...added.map((spec) => ({ spec, text: '' }))]
}

export const isEmptyRow = ({ text }: EntryRow): boolean => !text.trim()
export const isUnreadable = (row: EntryRow): boolean => !isEmptyRow(row) && readNumber(row.text) === undefined

/** The first column of cells that were copied in a spreadsheet; nothing for a text without cells. */
export function copiedColumn(text: string): string[] | undefined {
  if (!/[\t\n\r]/.test(text)) return undefined
  const lines = text.replace(/\r?\n$/, '').split(/\r?\n/)
  return lines.map((line) => line.split('\t', 1)[0]!.trim())
}

/** A pasted text as the user would type it: spreadsheets write thousands with "." here, and decimals with ",". */
export function pasted(text: string): Pick<EntryRow, 'text' | 'pastedAs'> {
  const number = readNumber(text, ',')
  if (number === undefined) return { text }
  const couldBeBoth = /^[-+]?[1-9]\d{0,2}[.,]\d{3}$/.test(text)
  const kind = text.includes(',') ? 'decimals' : 'thousands'
  return { text: typedNumber(number), pastedAs: couldBeBoth ? kind : undefined }
}

/** What is filled in. */
export const enteredValues = (
  rows: readonly EntryRow[],
  month: number,
  company: TulanRecord,
): EnteredValue[] =>
  rows
    .filter((row) => !isEmptyRow(row))
    .map(({ spec, text }) => ({
      companyRef: createReference(company),
      specRef: createReference(spec),
      validOnDate: month,
      value: String(readNumber(text)),
    }))

/** What companies have not entered for a month, and what they have. */
export interface MonthState {
  requiredAndNotPresentMetricSpecsPerCompany?: Record<string, MetricSpec[]>
  alreadyInputtedMetrics?: Metric[]
}

/** The answer to many values at once. */
export interface BulkAnswer {
  newEntities?: Metric[]
  /** Why others were refused, with markup. */
  warnings?: { message: string }[]
}
