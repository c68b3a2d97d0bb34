import { t } from '@/ui/translate'
import { labelService } from '../modules/labels'

/** A text that a cell may hold, and what it stands for. */
export interface ValueMapping {
  /** Is stored. */
  id: string
  name: string
  /** The cell's text. */
  value: string
  /** Is understood, but not offered. */
  hidden?: boolean
}

/** A column of an imported sheet. Its texts are keys, or the texts themselves. */
export interface ExcelImportField {
  /** What it fills in the record, as "preventiveAction.state". */
  fieldName: string
  name: string
  /** Helps to fill the column in. */
  description?: string
  /** Absent: the sheet has to have the column. True: an optional one that few sheets have. */
  disabled?: boolean
  hidden?: boolean
  /** Its letters in sheets that always look the same. */
  index?: string
  /** Its letters in sheets whose headings don't name it; they don't count while it is `disabled`. */
  usualIndex?: string
  /** A number that the server needs for reading it. */
  value?: number
  /** It has no such number. */
  hiddenFromConfig?: boolean
  /** The texts that its cells may hold; in the short form by what they stand for. */
  valueMappings?: readonly ValueMapping[] | Readonly<Record<string, string>>
  /** The labels of what is stored, for the short form. */
  filterName?: string
  /** Its cells name records of this type; those that the company lacks can be made during the import. */
  names?: { recordClass: string; newLabel: string }
}

export const isRequired = ({ disabled }: ExcelImportField): boolean => disabled === undefined

/** For values that are written in the sheet as the client calls them: `prefix` begins the keys of their texts. */
export const labelledValues = (prefix: string, ids: readonly string[]): ValueMapping[] =>
  ids.map((id) => ({ id, name: `${prefix}.${id}`, value: `${prefix}.${id}` }))

export const yesNoValues = (): ValueMapping[] => [
  { id: 'true', name: 'FORMS.YES', value: 'FORMS.YES' },
  { id: 'false', name: 'FORMS.NO', value: 'FORMS.NO' },
]

const isList = (given: NonNullable<ExcelImportField['valueMappings']>): given is readonly ValueMapping[] =>
  Array.isArray(given)

/** In the user's language. */
export function mappingsOf({ valueMappings = [], filterName }: ExcelImportField): ValueMapping[] {
  if (isList(valueMappings))
    return valueMappings.map((one) => ({ ...one, name: t(one.name), value: t(one.value) }))
  return Object.entries(valueMappings).map(([id, key]) => {
    const value = t(key)
    return { id, name: filterName ? labelService.label(filterName, id) : value, value }
  })
}

/** As the server reads it, with the column's number in place of its letters. What is sent is switched on. */
export function sentField(field: ExcelImportField, column: number) {
  const { name, description: _shown, usualIndex: _usual, names: _names, valueMappings, ...others } = field
  const isShort = valueMappings && !isList(valueMappings)
  const mappings = mappingsOf(field)
  return {
    ...others,
    ...(others.disabled && { disabled: false }),
    name: t(name),
    index: column,
    ...(valueMappings && {
      valueMappings: isShort
        ? Object.fromEntries(mappings.map(({ id, value }) => [id, value]))
        : mappings.map(({ id, name, value }) => ({ id, name, value })),
    }),
  }
}

export interface RowRange {
  /** Counted from 1, as in the sheet. */
  dataStartIndex: number
  /** -1 for all rows. */
  dataEndIndex: number
}

export type SentSettings<Settings> = Omit<Settings, 'fields'> & { fields: ReturnType<typeof sentField>[] }

/** As the server reads them: rows and columns are counted from 0, and fields without a column are left out. */
export const sentSettings = <Settings extends RowRange>(
  settings: Settings,
  fields: readonly ExcelImportField[],
  placeOf: (field: ExcelImportField) => number | undefined,
): SentSettings<Settings> => ({
  ...settings,
  dataStartIndex: settings.dataStartIndex - 1,
  dataEndIndex: settings.dataEndIndex > 0 ? settings.dataEndIndex - 1 : -1,
  wholeListOfEntities: true,
  fields: fields.flatMap((field) => {
    const column = placeOf(field)
    return column === undefined ? [] : sentField(field, column)
  }),
})
