/*
 * Imports records from a workbook in two requests. An upload reads one sheet, turns each row into
 * a record and answers with the records and the faults by cell, storing nothing; a bulk request
 * then stores the records that the client sends back. Areas shape the trial through their import
 * rules: readers, checks, finish, merge, updates and mayBeEmpty. Faults in a cell are collected so
 * that one run shows them all, while a Refusal ends the whole request.
 */
import { readWorkbook } from '../../../src/framework/imports/workbook/workbook.ts'
import { type CellValue, isEmptyCell, lettersOf } from '../../../src/framework/imports/workbook/cells.ts'
import { areas, defineArea } from '../../areas.ts'
import type { Env } from '../../context.ts'
import { typeOf, type Records } from '../../records/records.ts'
import { recordTypes } from '../../records/recordTypes.ts'
import { notFound, Refusal } from '../../refusal.ts'
import type { StoredRecord } from '../../records/store.ts'
import { offerRollback } from '../tasks/rollbacks.ts'
import type { Context } from 'hono'

type Fields = Record<string, unknown>

/** A column as the client describes it; one that is always needed has no `disabled`. */
export interface Column {
  fieldName: string
  index: number
  name: string
  disabled?: boolean
  /**
   * Either a list of ids with their texts or an object from id to text; readMapped takes both.
   */
  valueMappings?: { id: string; value: string }[] | Record<string, string>
}

/** Rows are counted from 0; an end of -1 is that of the sheet. */
interface Configuration {
  fields: Column[]
  /**
   * Only the first entry is read.
   */
  sheets: number[]
  dataStartIndex: number
  /**
   * The row at this index is still read: with an end of 4, rows up to index 4 count.
   */
  dataEndIndex: number
}

/** In Turkish and in English. */
type Message = [tr: string, en: string]

/**
 * Concerns one cell only. It is caught in eachColumn, which goes on with the next column; anything
 * else that is thrown ends the run.
 */
export class Fault {
  constructor(readonly message: Message) {}
}

/** By field: turns a cell's text into what is stored, or throws a `Fault`. */
export type CellReaders = Record<string, (text: string, row: Fields) => unknown>

/** Columns that name other records. */
const references: Record<string, { path: string; field: string }> = {
  company: { path: 'company', field: 'companyRef' },
  department: { path: 'department', field: 'departmentRef' },
  location: { path: 'location', field: 'locationRef' },
  zone: { path: 'zone', field: 'zoneRef' },
  employeeUniqueName: { path: 'employee', field: 'employeeRef' },
  machineryId: { path: 'machinery', field: 'machineryRef' },
}

/** In a column `departmentRef` are names of departments. What else refers to something needs a reader. */
function referenceIn(field: string): { path: string; field: string } | undefined {
  if (!field.endsWith('Ref')) return undefined
  // 'managingEntityRef' becomes 'managing-entity'.
  const path = field.slice(0, -3).replace(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`)
  // Refuses the whole upload, since a column without a reader is wrong for every row.
  if (!recordTypes.has(path)) throw new Refusal(400, `NO_READER_FOR_${field}`)
  return { path, field }
}

/**
 * 'checkedAt' and 'dateOfBirth' fit. Capitals matter in the endings, so 'format' is not taken for
 * one that ends in 'At'.
 */
const isDateField = (name: string) => /^date(?!Hour)|(Date|At|On|Time)$/.test(name)
/**
 * Turkish rules turn 'I' into 'ı' and 'İ' into 'i', so names differing only in case are equal.
 */
const plain = (text: unknown) =>
  String(text ?? '')
    .trim()
    .toLocaleLowerCase('tr')

export function readDate(value: CellValue, { name }: Column): number {
  if (value instanceof Date) return value.getTime()
  const [, day, month, year] = /^(\d{1,2})[./](\d{1,2})[./](\d{4})$/.exec(String(value).trim()) ?? []
  const date = new Date(Number(year), Number(month) - 1, Number(day))
  // Date rolls over instead of failing: 31.02.2026 becomes 3 March, whose month isn't the one
  // asked for. Text that doesn't match the pattern gives NaN, which equals nothing, and ends in
  // the Fault as well.
  if (date.getMonth() === Number(month) - 1) return date.getTime()
  throw new Fault([
    `“${value}” bir tarih değil. ${name} GG.AA.YYYY biçiminde olmalıdır.`,
    `“${value}” is no date. ${name} has to look like DD.MM.YYYY.`,
  ])
}

export function readMapped(value: CellValue, { valueMappings = {} }: Column): unknown {
  const values = Array.isArray(valueMappings)
    ? valueMappings
    : Object.entries(valueMappings).map(([id, text]) => ({ id, value: text }))
  const found = values.find((one) => one.value === String(value).trim())?.id
  // Ids are text in the configuration, so those of yes-or-no fields are turned into booleans here.
  if (found) return found === 'true' ? true : found === 'false' ? false : found
  const known = values.map((one) => one.value).join(', ')
  throw new Fault([
    `“${value}” tanınmıyor. Kabul edilenler: ${known}.`,
    `“${value}” is unknown. Accepted are: ${known}.`,
  ])
}

/** As the client is told of it; row and column are counted from 0. */
export const cellError = ({ user }: Records, { message }: Fault, row: number, column: number): Fields => ({
  _class: '.UserPresentedExcelImportCellException',
  cellIndex: column,
  cellLetter: lettersOf(column),
  rowIndex: row + 1,
  message: message[user.languageId.toUpperCase() === 'TR' ? 0 : 1],
})

/** The trial run of one sheet: the records that its rows make, and what is wrong with the others. */
function trialRun(
  records: Records,
  path: string,
  conf: Configuration,
  rows: CellValue[][],
  companyId?: string,
  readers: CellReaders = {},
) {
  const company = companyId ? records.get('company', companyId) : undefined
  // Keeps the records of each type for the run, so they are not fetched again for every cell.
  const known = new Map<string, StoredRecord[]>()
  const unique = conf.fields.find(({ fieldName }) => fieldName === 'uniqueName')
  // Where an import may update stored records, their codes are no conflict and are left out.
  const stored = areas.importRules(path)?.updates ? [] : records.all(path)
  // Maps a code to the sheet row that uses it; 0 means a stored record, which no row number can
  // be.
  const taken = new Map(stored.map(({ uniqueName }) => [plain(uniqueName), 0]))
  const errors: Fields[] = []
  const newEntities: Fields[] = []

  // Finds a record by its name or either unique name. Once the row has a company, the match must
  // also mention that company's id somewhere in its JSON; companies themselves are exempt.
  function refTo(name: CellValue, { path: kind }: { path: string }, record: Fields) {
    const all = known.get(kind) ?? records.all(kind)
    known.set(kind, all)
    const companyRef = record.companyRef as { _id: string } | undefined
    const found = all.find(
      (one) =>
        [one.name, one.uniqueName, one.internalUniqueName].some((own) => plain(own) === plain(name)) &&
        (kind === 'company' || !companyRef || JSON.stringify(one).includes(companyRef._id)),
    )
    if (found) return { type: found._class, _id: found._id, name: found.name }
    throw new Fault([`“${name}” adında bir kayıt yok.`, `There is no record named “${name}”.`])
  }

  function fill(record: Fields, column: Column, value: CellValue, row: number): void {
    const { fieldName, name, disabled, valueMappings } = column
    if (isEmptyCell(value)) {
      // Any value of `disabled`, even false, makes a column optional; only its absence makes it
      // required.
      if (disabled !== undefined) return
      throw new Fault([`${name} boş bırakılamaz.`, `${name} can't be empty.`])
    }
    const read = readers[fieldName]
    // A reader comes first and also spares the field the refusal in referenceIn. After it come
    // references, mappings, dates and plain values.
    const reference = read ? undefined : (references[fieldName] ?? referenceIn(fieldName))
    if (read) record[fieldName] = read(String(value).trim(), record)
    else if (reference) record[reference.field] = refTo(value, reference, record)
    else if (valueMappings) record[fieldName] = readMapped(value, column)
    else if (isDateField(fieldName)) record[fieldName] = readDate(value, column)
    else record[fieldName] = typeof value === 'number' ? value : String(value).trim()
    if (column !== unique) return
    const twin = taken.get(plain(value))
    // Keeps the first row, so a third use of a code still names the first. The code is taken even
    // if the row fails elsewhere.
    taken.set(plain(value), twin ?? row + 1)
    // Undefined means unused. A repeat within the sheet is accepted where rows get merged later,
    // but a stored code, being 0, never is.
    if (twin === undefined || (twin && areas.importRules(path)?.merge)) return
    throw new Fault(
      twin
        ? [`“${value}” ${twin}. satırda da kullanılmış.`, `“${value}” is used in row ${twin} too.`]
        : [`“${value}” başka bir kayıtta kullanılıyor.`, `“${value}” belongs to another record already.`],
    )
  }

  // Makes the end exclusive and keeps it within the sheet: of 10 rows, -1 gives 10, 4 gives 5 and
  // 20 gives 10.
  const end = conf.dataEndIndex < 0 ? rows.length : Math.min(conf.dataEndIndex + 1, rows.length)
  // What belongs to a company is looked for once that is known.
  const columns = conf.fields.toSorted(
    (one, other) => Number(other.fieldName === 'company') - Number(one.fieldName === 'company'),
  )
  const checks = areas.importRules(path)?.checks
  function eachColumn(row: number, work: (column: Column) => void): void {
    for (const column of columns) {
      try {
        work(column)
      } catch (fault) {
        if (!(fault instanceof Fault)) throw fault
        errors.push(cellError(records, fault, row, column.index))
      }
    }
  }
  for (let row = conf.dataStartIndex; row < end; row++) {
    const cells = rows[row] ?? []
    // Also skips a row that is missing, as `every` holds for an empty list.
    if (cells.every(isEmptyCell)) continue
    const record: Fields = { _class: typeOf(path).className }
    if (company) record.companyRef = { type: 'COMPANY', _id: company._id, name: company.name }
    // A longer list afterwards means this row has a fault.
    const before = errors.length
    eachColumn(row, (column) => fill(record, column, cells[column.index], row))
    // Checks see the complete record, so they run after all columns and only if each could be
    // read.
    if (errors.length === before) eachColumn(row, ({ fieldName }) => checks?.[fieldName]?.(record, records))
    if (errors.length === before) newEntities.push(record)
  }
  return { newEntities, errors }
}

/** The sheet that a request brings in the form field `fieldName`, with its configuration. */
export async function uploadedSheet(c: Context<Env>, fieldName: string) {
  const form = await c.req.formData()
  const file = form.get(fieldName)
  // A missing `conf` becomes the text 'null', which parses to null and is refused by the next
  // line.
  const conf = JSON.parse(String(form.get('conf'))) as Configuration
  if (!(file instanceof File) || !Array.isArray(conf?.fields)) throw new Refusal(400, 'MALFORMED_REQUEST')
  const bytes = new Uint8Array(await file.arrayBuffer())
  try {
    const { sheets, sheet, rows } = readWorkbook(bytes, conf.sheets[0])
    return { conf, rows, sheetName: sheets.find(({ index }) => index === sheet)?.name }
  } catch {
    throw new Refusal(400, 'WORKBOOK_UNREADABLE')
  }
}

export async function answerTrial(c: Context<Env>, path: string, companyId?: string, readers?: CellReaders) {
  const { conf, rows, sheetName } = await uploadedSheet(c, 'file')
  const { records } = c.var
  const rules = areas.importRules(path)
  // Has to happen before the trial, where a `disabled` of false lets the cell be empty.
  for (const column of conf.fields) if (rules?.mayBeEmpty?.includes(column.fieldName)) column.disabled = false
  // Readers given by the caller replace those of the rules altogether; they are not combined.
  const found = trialRun(records, path, conf, rows, companyId, readers ?? rules?.readers?.(records))
  // A finish that returns nothing keeps the row it was given, so it may also change the row in
  // place.
  const finished = found.newEntities.map((row) => rules?.finish?.(row, { ...conf }) ?? row)
  return {
    newEntities: rules?.merge?.(finished) ?? finished,
    errors: found.errors.map((error) => ({ ...error, sheetName })),
  }
}

interface BulkImport {
  newEntities: Fields[]
  updatedEntities?: Fields[]
  removedEntities?: StoredRecord[]
}

/** Stores all of it or nothing. */
function storeAll(records: Records, path: string, bulk: BulkImport) {
  // Checked before `together`, so a malformed request starts no change.
  if (!Array.isArray(bulk.newEntities)) throw new Refusal(400, 'MALFORMED_REQUEST')
  return records.together(() => {
    for (const record of bulk.updatedEntities ?? []) records.update(path, record)
    for (const { _id } of bulk.removedEntities ?? []) records.remove(path, _id)
    const newEntities = bulk.newEntities.map((record) => records.create(path, record))
    // Gets only the created records, not the updated or removed ones.
    offerRollback(records, path, newEntities)
    return { newEntities }
  })
}

export default defineArea({
  fallbackRoutes(app) {
    app.post('/tulan/*', async (c, next) => {
      // '/rest/tulan/machinery/import/upload/7' gives 'machinery', 'upload' and '7'; the id is
      // optional and names the company.
      const [, path, action, id] =
        /\/tulan\/(.+)\/import\/(upload|bulk)(?:\/([^/]+))?$/.exec(c.req.path) ?? []
      // Other posts under this broad address are left to later handlers.
      if (!path || !recordTypes.has(path)) return next()
      const { records } = c.var
      records.demand(typeOf(path).rights.create)
      if (action === 'upload') return c.json(await answerTrial(c, path, id))
      // Only an upload may name a company in its address.
      if (id) throw notFound()
      return c.json(storeAll(records, path, await c.req.json<BulkImport>()))
    })
  },
})
