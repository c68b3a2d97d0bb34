/*
 * Flattens the nested answer of an import's trial run into plain rows for a preview. Sections are
 * walked in order, with or without subsections, and each row starts with the names of its place.
 * Its cells then pass through `shown`, which translates mapped values, replaces the key of an
 * action by that action's own columns, and joins lists.
 */
import { isRecord } from '@/core/http/calls'
import { dayFormat } from '@/framework/formats'
import { type ExcelImportField, mappingsOf } from '@/framework/imports/excelImportField'
import type { Preventive } from '../preventive/preventive'

type Cells = Record<string, unknown>

/** Holds rows, or subsections that hold them. */
interface Section {
  name?: string
  data?: Record<string, Cells | Section> | Cells[]
}

/** An assessment as the trial run answers it. */
export interface ImportedAssessment {
  _id?: string
  /** Its one entry has the sections by their keys. */
  data?: Record<string, Record<string, Section>>
  preventiveActions?: Record<string, Preventive>
}

/**
 * Reads keyed and plain lists alike; a section without data gives an empty list.
 */
const entriesOf = ({ data }: Section): Cells[] => Object.values(data ?? {}) as Cells[]
/**
 * An absent date, and also 0, gives undefined rather than a formatted day.
 */
const dateOf = (date?: number | null) => (date ? dayFormat(date) : undefined)

const actionCells = (action: Preventive): Cells => ({
  preventiveName: action.name,
  preventiveDescription: action.description,
  preventiveAssignee: action.assigneeRefs?.[0]?.name,
  CAPA_FindingDate: dateOf(action.findingDate),
  CAPA_CompletionDate: dateOf(action.completionDate),
  preventiveDueDate: dateOf(action.dueDate),
  preventive: dateOf(action.dueDate),
})

/** The rows of all sections, each with what is shown of it by field name. */
export function previewRows(
  { data = {}, preventiveActions = {} }: ImportedAssessment,
  fields: readonly ExcelImportField[],
): Cells[] {
  // Just the columns with value mappings get an entry, so a miss in this map means that the value
  // is shown as it is.
  const mappings = new Map(
    fields.filter((field) => field.valueMappings).map((field) => [field.fieldName, mappingsOf(field)]),
  )

  function shown([field, cell]: [string, unknown]): Cells {
    const value = isRecord(cell) ? cell.value : cell
    const known = mappings.get(field)
    // Compared as text, so `false` finds the id "false". A value that no mapping has is shown as
    // undefined, not raw.
    if (known) return { [field]: known.find(({ id }) => id === String(value))?.value }
    if (field === 'preventive') {
      const action = preventiveActions[String(value)]
      // One cell becomes several columns here; a key without an action adds none.
      return action ? actionCells(action) : {}
    }
    // The space stands before each item: Welders and Visitors become " Welders Visitors".
    return { [field]: Array.isArray(value) ? value.map((one) => ` ${one}`).join('') : value }
  }

  // Later sources win, so a row's own cell replaces a place name of the same field. The empty
  // first object keeps `place` unchanged for the next row.
  const rowsOf = (holder: Section, place: Cells): Cells[] =>
    entriesOf(holder).map((row) => Object.assign({}, place, ...Object.entries(row).map(shown)))

  return Object.values(Object.values(data)[0] ?? {}).flatMap((section) => {
    const entries: Section[] = entriesOf(section)
    // One entry with `data` is enough for the whole section to be read as subsections.
    return entries.some(({ data: rows }) => rows)
      ? entries.flatMap((sub) => rowsOf(sub, { section: section.name, subSection: sub.name }))
      : rowsOf(section, { section: section.name })
  })
}
