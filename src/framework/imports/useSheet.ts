import { computed, reactive, shallowReactive, shallowRef, triggerRef } from 'vue'
import { latest } from '@/core/latest'
import { fold } from '@/ui/fold'
import { t } from '@/ui/translate'
import { textOfCell, typedCell } from './cellTexts'
import { type ExcelImportField, isRequired, mappingsOf } from './excelImportField'
import { countNames, placeColumns, type Places } from './placeColumns'
import { type CellChange, type CellValue, isEmptyCell, lettersOf, type SheetRows } from './workbook/cells'
import { changeFile, readFile } from './workbook/inWorker'
import type { Workbook } from './workbook/workbook'

/** What an import says of its file; a page may add settings of its own. */
export interface ImportSettings {
  /** Of the import. */
  name: string
  /** The sheet's first row with data, counted from 1. */
  dataStartIndex: number
  /** The last one; -1 for all. */
  dataEndIndex: number
  /** Counted from 0; the first of them is read. */
  sheets: number[]
  [own: string]: unknown
}

interface Options {
  fields(): readonly ExcelImportField[]
  settings: ImportSettings
  remembered(): { places: Places; headings?: readonly string[] } | undefined
}

const highestHeading = 20

const nameOfCell = (row: number, column: number | '' = '') => `${row} ${column}`

const isTyped = (value: CellValue) => value !== undefined && typeof value !== 'string'

/** The chosen file: which of its columns fill which fields, and what the user has mended in it. */
export function useSheet({ fields, settings, remembered }: Options) {
  const { dataStartIndex: usualFirstRow } = settings
  const file = shallowRef<File>()
  const sheets = shallowRef<Workbook['sheets']>([])
  const rows = shallowRef<SheetRows>([])
  const chosen = shallowReactive<Record<string, number | null>>({})
  /** What unknown texts stand for, by field. */
  const meanings = reactive<Record<string, Record<string, string>>>({})
  /** Everything that was mended, and what of it the server hasn't seen. */
  const mended = new Map<string, CellChange>()
  const unchecked = shallowReactive(new Set<string>())

  const width = computed(() => rows.value.reduce((widest, row) => Math.max(widest, row.length), 0))
  const headings = computed(() => {
    const row = rows.value[settings.dataStartIndex - 2] ?? []
    return Array.from({ length: width.value }, (_, column) => textOfCell(row[column]))
  })
  const end = computed(() =>
    settings.dataEndIndex > 0 ? Math.min(settings.dataEndIndex, rows.value.length) : rows.value.length,
  )
  const isAsLastTime = computed(
    () => headings.value.some(Boolean) && headings.value.join('\n') === remembered()?.headings?.join('\n'),
  )
  const places = computed(() =>
    placeColumns(fields(), {
      headings: headings.value,
      chosen,
      remembered: remembered()?.places ?? {},
      isAsLastTime: isAsLastTime.value,
    }),
  )

  /** No heading is known, so the columns were only taken in their order, or as in another sheet. */
  const isGuessed = computed(
    () =>
      headings.value.some(Boolean) &&
      !isAsLastTime.value &&
      !countNames(fields(), headings.value) &&
      !Object.keys(chosen).length &&
      fields().some(({ index }) => !index),
  )

  const placeOf = ({ fieldName }: ExcelImportField) => places.value[fieldName] ?? undefined

  const isOn = (field: ExcelImportField): boolean =>
    isRequired(field) || (width.value ? placeOf(field) !== undefined : !field.disabled)

  function problemOf(field: ExcelImportField): string | undefined {
    const column = placeOf(field)
    if (column === undefined) return isRequired(field) ? t('EXCEL_IMPORT.COLUMN_MISSING') : undefined
    const isShared = fields().some((other) => other !== field && placeOf(other) === column)
    return isShared ? t('IMPORT.SAME_SEQUENCE_NUMBERS') : undefined
  }

  function* valuesIn(column: number): Generator<CellValue> {
    for (let row = settings.dataStartIndex - 1; row < end.value; row++) {
      const value = rows.value[row]?.[column]
      if (!isEmptyCell(value)) yield value
    }
  }

  /** A number or a date, if the column has any. */
  function typedValueIn(column: number): CellValue {
    for (const value of valuesIn(column)) if (isTyped(value)) return value
    return undefined
  }

  /** The different texts of a column, or the first few of them. */
  function textsIn(column: number, most = Infinity): string[] {
    const texts = new Set<string>()
    for (const value of valuesIn(column)) {
      texts.add(textOfCell(value))
      if (texts.size === most) break
    }
    return [...texts]
  }

  /** What a text stands for that isn't written as it should be: as the user said, or if only its form differs. */
  function meaningOf(field: ExcelImportField, text: string): string | undefined {
    const mappings = mappingsOf(field)
    const isMeant = (written: string) => fold(written) === fold(text)
    return (
      meanings[field.fieldName]?.[text] ??
      mappings.find(({ id, name, value }) => [value, name, id].some(isMeant))?.id
    )
  }

  /** The texts of mapped columns that the server would not understand. */
  const unknownTexts = computed(() => {
    const unknown: Record<string, string[]> = {}
    for (const field of fields()) {
      const column = placeOf(field)
      const known = new Set(mappingsOf(field).map(({ value }) => value))
      if (column !== undefined && known.size)
        unknown[field.fieldName] = textsIn(column).filter((text) => !known.has(text))
    }
    return unknown
  })

  /** Puts the accepted text into the cells whose own was explained. */
  function translations(): CellChange[] {
    return fields().flatMap((field) => {
      const column = placeOf(field)
      const unknown = unknownTexts.value[field.fieldName] ?? []
      if (column === undefined || !unknown.length) return []
      const mappings = mappingsOf(field)
      const accepted = new Map(
        unknown.map((text) => [text, mappings.find(({ id }) => id === meaningOf(field, text))?.value]),
      )
      return rows.value.slice(settings.dataStartIndex - 1, end.value).flatMap((cells, index) => {
        const value = accepted.get(textOfCell(cells[column]))
        return value ? [{ row: settings.dataStartIndex - 1 + index, column, value }] : []
      })
    })
  }

  function forgetMended(): void {
    mended.clear()
    unchecked.clear()
  }

  function forget(record: Record<string, unknown>): void {
    for (const name of Object.keys(record)) delete record[name]
  }

  /** Many sheets begin with a title. */
  function findFirstRow(found: SheetRows): void {
    const counts = found.slice(0, highestHeading).map((row) => countNames(fields(), row.map(textOfCell)))
    const most = Math.max(0, ...counts)
    if (most > 1 || (most && fields().length === 1)) settings.dataStartIndex = counts.indexOf(most) + 2
  }

  const read = latest(readFile)

  /** Rejects when it is no workbook. */
  async function open(opened: File, sheet?: number): Promise<void> {
    const workbook = await read(opened, sheet)
    if (!workbook) return
    // Without headings, sheets of different widths are alike.
    const headingsNow = () => headings.value.join('\n').trimEnd()
    const before = headingsNow()
    settings.sheets = [workbook.sheet]
    file.value = opened
    sheets.value = workbook.sheets
    rows.value = workbook.rows
    forgetMended()
    // The first row that was chosen for the last sheet holds for others with the same headings.
    if (headingsNow() !== before) settings.dataStartIndex = usualFirstRow
    findFirstRow(workbook.rows)
    if (headingsNow() === before) return
    forget(chosen)
    forget(meanings)
  }

  /** Puts a text into a column of some rows; all are counted from 0. */
  function mend(inRows: readonly number[], column: number, text: string): void {
    const own = inRows.map((row) => rows.value[row]?.[column]).find(isTyped)
    const value = typedCell(text, own ?? typedValueIn(column))
    for (const row of inRows) {
      const cells = (rows.value[row] ??= [])
      cells[column] = value
      mended.set(nameOfCell(row, column), { row, column, value })
      unchecked.add(nameOfCell(row, column))
    }
    triggerRef(rows)
  }

  return reactive({
    file,
    sheets,
    headings,
    isGuessed,
    /** How many rows have something to read. */
    count: computed(
      () => rows.value.slice(settings.dataStartIndex - 1, end.value).filter((row) => row.length).length,
    ),
    meanings,
    unknownTexts,
    /** How many cells were mended since the last trial run. */
    mendedCells: computed(() => unchecked.size),
    /** Since then; any cell of the row unless one is named. */
    isMended: (row: number, column?: number): boolean =>
      column === undefined
        ? [...unchecked].some((name) => name.startsWith(nameOfCell(row)))
        : unchecked.has(nameOfCell(row, column)),
    hasMended: (): boolean => mended.size > 0,
    /** The server has seen the file as it is now. */
    acceptMended: (): void => unchecked.clear(),
    open,
    placeOf,
    isOn,
    problemOf,
    meaningOf,
    textsIn,
    mend,
    choose: (field: ExcelImportField, column: number | null) => void (chosen[field.fieldName] = column),
    textAt: (row: number, column: number): string => textOfCell(rows.value[row]?.[column]),
    /** The filled cells of a column below its heading. */
    cellsIn: (column: number): CellChange[] =>
      rows.value.slice(settings.dataStartIndex - 1, end.value).flatMap((cells, index) => {
        const value = cells[column]
        return isEmptyCell(value) ? [] : { row: settings.dataStartIndex - 1 + index, column, value: value! }
      }),
    nameOf: (column: number): string =>
      [lettersOf(column), headings.value[column]].filter(Boolean).join(' · '),
    /** What is to be sent: the file with all that was mended and explained. */
    corrected: (): Promise<File> =>
      changeFile(file.value!, settings.sheets[0] ?? 0, [...mended.values(), ...translations()]),
    close(): void {
      file.value = undefined
      forgetMended()
    },
  })
}

export type Sheet = ReturnType<typeof useSheet>
