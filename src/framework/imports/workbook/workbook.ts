import { strFromU8, strToU8, unzipSync, zipSync } from 'fflate'
import { type CellChange, type CellValue, columnOf, isEmptyCell, lettersOf, type SheetRows } from './cells'

export interface Workbook {
  /** Names of all its sheets. */
  sheets: string[]
  /** Of one of them. */
  rows: SheetRows
}

type Files = Record<string, Uint8Array>

const prefix = '(?:\\w+:)?'
const elements = (name: string) =>
  new RegExp(`<${prefix}${name}\\b((?:[^>"]|"[^"]*")*?)(?:/>|>([\\s\\S]*?)</${prefix}${name}>)`, 'g')
const rowElements = elements('row')
const cellElements = elements('c')

const patterns = new Map<string, RegExp>()
function attribute(attributes: string, name: string): string | undefined {
  const pattern = patterns.get(name) ?? new RegExp(`(?:^|\\s)${prefix}${name}="([^"]*)"`)
  patterns.set(name, pattern)
  return pattern.exec(attributes)?.[1]
}

const entities: Record<string, string> = { lt: '<', gt: '>', amp: '&', quot: '"', apos: "'" }
const plain = (xml: string) =>
  xml
    .replace(/&(?:#(\d+)|#x([\da-f]+)|(\w+));/gi, (all, decimal, hex, name: string) =>
      name ? (entities[name] ?? all) : String.fromCodePoint(parseInt(decimal ?? hex, decimal ? 10 : 16)),
    )
    .replace(/_x([\dA-F]{4})_/g, (_all, code: string) => String.fromCharCode(parseInt(code, 16)))
const escaped = (text: string) =>
  text.replace(/[<>&"]/g, (sign) => `&${Object.keys(entities).find((name) => entities[name] === sign)};`)

/** Readings of Asian characters stand beside the text itself. */
const textIn = (xml = '') =>
  [...xml.replace(elements('rPh'), '').matchAll(elements('t'))].map(([, , text = '']) => plain(text)).join('')

const fileText = (files: Files, name: string) => (files[name] ? strFromU8(files[name]) : '')

const day = 86_400_000
const firstDay = Date.UTC(1899, 11, 30)
/** Days by which workbooks of old Macs begin later. */
const laterBeginning = 1462

function dateOf(serial: number): Date {
  const date = new Date(firstDay + Math.round(serial * 86_400) * 1000)
  return new Date(
    date.getUTCFullYear(),
    date.getUTCMonth(),
    date.getUTCDate(),
    date.getUTCHours(),
    date.getUTCMinutes(),
    date.getUTCSeconds(),
  )
}
const serialOf = (date: Date) =>
  (Date.UTC(
    date.getFullYear(),
    date.getMonth(),
    date.getDate(),
    date.getHours(),
    date.getMinutes(),
    date.getSeconds(),
  ) -
    firstDay) /
  day

const isDateFormat = (id: number, code = '') =>
  (id >= 14 && id <= 22) ||
  (id >= 45 && id <= 47) ||
  /[dmyhs]/i.test(code.replace(/"[^"]*"|\\.|\[[^\]]*\]|General/gi, ''))

/** The styles that make a number a date. */
function dateStylesOf(files: Files): Set<string> {
  const xml = fileText(files, 'xl/styles.xml')
  const codes = new Map(
    [...xml.matchAll(elements('numFmt'))].map(([, given = '']) => [
      attribute(given, 'numFmtId'),
      plain(attribute(given, 'formatCode') ?? ''),
    ]),
  )
  const [, , styles = ''] = elements('cellXfs').exec(xml) ?? []
  const formats = [...styles.matchAll(elements('xf'))].map(([, given = '']) => attribute(given, 'numFmtId'))
  return new Set(
    formats.flatMap((id, style) => (isDateFormat(Number(id), codes.get(id)) ? [String(style)] : [])),
  )
}

function open(bytes: Uint8Array, wanted: number) {
  const files = unzipSync(bytes)
  const book = fileText(files, 'xl/workbook.xml')
  const links = new Map(
    [...fileText(files, 'xl/_rels/workbook.xml.rels').matchAll(elements('Relationship'))].map(
      ([, given = '']) => [attribute(given, 'Id'), attribute(given, 'Target') ?? ''],
    ),
  )
  const sheets = [...book.matchAll(elements('sheet'))].map(([, given = '']) => given)
  const target = links.get(attribute(sheets[wanted] ?? '', 'id'))
  if (!target) throw new Error('The file has no such sheet')
  const [, properties = ''] = elements('workbookPr').exec(book) ?? []
  return {
    files,
    sheets: sheets.map((given) => plain(attribute(given, 'name') ?? '')),
    path: target.startsWith('/') ? target.slice(1) : `xl/${target}`,
    dateStyles: dateStylesOf(files),
    beginning: /^(1|true)$/.test(attribute(properties, 'date1904') ?? '') ? laterBeginning : 0,
  }
}

/** Reads one sheet of an .xlsx file; throws when it is none. */
export function readWorkbook(bytes: Uint8Array, sheet = 0): Workbook {
  const { files, sheets, path, dateStyles, beginning } = open(bytes, sheet)
  const texts = [...fileText(files, 'xl/sharedStrings.xml').matchAll(elements('si'))].map(([, , xml]) =>
    textIn(xml),
  )

  function valueOf(given: string, content: string): CellValue {
    const type = attribute(given, 't')
    if (type === 'inlineStr') return textIn(content)
    const value = /<(?:\w+:)?v\b[^>]*>([^<]*)</.exec(content)?.[1]
    if (value === undefined) return undefined
    if (type === 's') return texts[Number(value)]
    if (type === 'b') return value === '1'
    if (type === 'd') return new Date(value.includes('T') ? value : `${value}T00:00`)
    if (type === 'str' || type === 'e') return plain(value)
    const isDate = dateStyles.has(attribute(given, 's') ?? '0')
    return isDate ? dateOf(Number(value) + beginning) : Number(value)
  }

  const rows: SheetRows = []
  let row = -1
  for (const [, rowGiven = '', cells = ''] of fileText(files, path).matchAll(rowElements)) {
    row = Number(attribute(rowGiven, 'r') ?? row + 2) - 1
    const values: CellValue[] = []
    let column = -1
    for (const [, given = '', content = ''] of cells.matchAll(cellElements)) {
      const name = attribute(given, 'r')
      column = name ? columnOf(name) : column + 1
      const value = valueOf(given, content)
      if (!isEmptyCell(value)) values[column] = value
    }
    if (values.length) rows[row] = values
  }
  return { sheets, rows: Array.from(rows, (values) => Array.from(values ?? [])) }
}

/** The same file with other values in some cells of one sheet, and nothing else changed. */
export function changeCells(
  bytes: Uint8Array,
  sheet: number,
  changes: readonly CellChange[],
): Uint8Array<ArrayBuffer> {
  const { files, path, dateStyles, beginning } = open(bytes, sheet)
  const [dateStyle] = dateStyles
  const changesByRow = new Map<number, CellChange[]>()
  for (const change of changes)
    changesByRow.set(change.row, [...(changesByRow.get(change.row) ?? []), change])

  function cellOf({ row, column, value }: CellChange, given: string, mark: string): string {
    const known = attribute(given, 's')
    const isDate = value instanceof Date
    const style = isDate && !dateStyles.has(known ?? '') ? dateStyle : known
    const start = `<${mark}c r="${lettersOf(column)}${row + 1}"${style ? ` s="${style}"` : ''}`
    if (typeof value === 'string')
      return `${start} t="inlineStr"><${mark}is><${mark}t xml:space="preserve">${escaped(value)}</${mark}t></${mark}is></${mark}c>`
    const number = isDate ? serialOf(value) - beginning : Number(value)
    return `${start}${typeof value === 'boolean' ? ' t="b"' : ''}><${mark}v>${number}</${mark}v></${mark}c>`
  }

  let row = -1
  const xml = fileText(files, path).replace(rowElements, (all: string, given: string, content = '') => {
    row = Number(attribute(given, 'r') ?? row + 2) - 1
    const wanted = changesByRow.get(row)
    if (!wanted) return all
    const mark = /^<(\w+:)?/.exec(all)?.[1] ?? ''
    const cells = new Map<number, string>()
    const known = new Map<number, string>()
    let column = -1
    for (const [cell, attributes = ''] of (content as string).matchAll(cellElements)) {
      const name = attribute(attributes, 'r')
      column = name ? columnOf(name) : column + 1
      cells.set(column, cell)
      known.set(column, attributes)
    }
    for (const change of wanted)
      cells.set(change.column, cellOf(change, known.get(change.column) ?? '', mark))
    const inOrder = [...cells].toSorted(([one], [other]) => one - other).map(([, cell]) => cell)
    return `<${mark}row${given}>${inOrder.join('')}</${mark}row>`
  })
  return zipSync({ ...files, [path]: strToU8(xml) }) as Uint8Array<ArrayBuffer>
}
