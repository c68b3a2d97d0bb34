/*
 * Reads one sheet of an .xlsx package into rows of values, and puts changed cells back into its
 * XML, using patterns on the text instead of a parsed tree. Both directions start with `open`,
 * which unzips the package and follows its links to the workbook, the sheet, the shared texts and
 * the styles. Reading then decides by a cell's type and style what its value is. Changing rebuilds
 * just the rows concerned and zips all parts again. Both count rows and columns alike and apply
 * the same shift to dates, so what is written reads back at its place.
 */
import { strFromU8, strToU8, unzipSync, zipSync } from 'fflate'
import { type CellChange, type CellValue, columnOf, isEmptyCell, lettersOf, type SheetRows } from './cells'

export interface Workbook {
  /** Those with cells; `index` also counts charts that are sheets of their own. */
  sheets: { index: number; name: string }[]
  /** The index of the one that was read. */
  sheet: number
  /**
   * An index is the place in the sheet: gaps before the last filled row or cell are kept, as `[]`
   * and `undefined`, while empty ends are dropped.
   */
  rows: SheetRows
}

/**
 * The unpacked parts by their path, without a leading slash.
 */
type Files = Record<string, Uint8Array>

const prefix = '(?:\\w+:)?'
/**
 * Group 1 holds the attributes, in which a quoted ">" doesn't end the tag; group 2 the content,
 * `undefined` for a self-closed element. The `\b` keeps "sheet" from matching "sheets". The
 * patterns are global, so a shared one must not be used with `exec`, which would go on from its
 * last match.
 */
const elements = (name: string) =>
  new RegExp(`<${prefix}${name}\\b((?:[^>"]|"[^"]*")*?)(?:/>|>([\\s\\S]*?)</${prefix}${name}>)`, 'g')
const rowElements = elements('row')
const cellElements = elements('c')
const sheetEnd = /<\/(?:\w+:)?worksheet>\s*$/

/**
 * Kept by name, since attributes are looked up for every cell.
 */
const patterns = new Map<string, RegExp>()
function attribute(attributes: string, name: string): string | undefined {
  // The name has to follow a space or the start, so "id" finds `r:id` but not `sheetId`. The value
  // comes back with its entities still in it.
  const pattern = patterns.get(name) ?? new RegExp(`(?:^|\\s)${prefix}${name}="([^"]*)"`)
  patterns.set(name, pattern)
  return pattern.exec(attributes)?.[1]
}

const entities: Record<string, string> = { lt: '<', gt: '>', amp: '&', quot: '"', apos: "'" }
/**
 * The order matters: `_x000D_` before a line break first becomes `\r\n` and only then `\n`.
 * Entities are replaced in one pass, so `&amp;lt;` ends as `&lt;` and not as "<".
 */
const plain = (xml: string) =>
  xml
    .replace(/&(?:#(\d+)|#x([\da-f]+)|(\w+));/gi, (all, decimal, hex, name: string) =>
      name ? (entities[name] ?? all) : String.fromCodePoint(parseInt(decimal ?? hex, decimal ? 10 : 16)),
    )
    .replace(/_x([\dA-F]{4})_/g, (_all, code: string) => String.fromCharCode(parseInt(code, 16)))
    .replaceAll('\r\n', '\n')
const escaped = (text: string) =>
  text.replace(/[<>&"]/g, (sign) => `&${Object.keys(entities).find((name) => entities[name] === sign)};`)

/** Readings of Asian characters stand beside the text itself. */
const textIn = (xml = '') =>
  [...xml.replace(elements('rPh'), '').matchAll(elements('t'))].map(([, , text = '']) => plain(text)).join('')

/**
 * A missing part counts as empty text. CDATA becomes escaped text, so a "<" in it can't be taken
 * for a tag by the patterns; `plain` turns it back later.
 */
const fileText = (files: Files, name = '') =>
  (files[name] ? strFromU8(files[name]) : '').replace(/<!\[CDATA\[([\s\S]*?)\]\]>/g, (_all, text: string) =>
    escaped(text),
  )

interface Link {
  type: string
  path: string
}

/** What a part of the package refers to, by id; the package itself has the name "". */
function linksOf(files: Files, name: string): Map<string | undefined, Link> {
  // For "xl/workbook.xml" this leads to "xl/_rels/workbook.xml.rels", and for "" to "_rels/.rels".
  const folder = name.slice(0, name.lastIndexOf('/') + 1)
  const links = fileText(files, `${folder}_rels/${name.slice(folder.length)}.rels`)
  return new Map(
    [...links.matchAll(elements('Relationship'))].map(([, given = '']) => {
      const target = plain(attribute(given, 'Target') ?? '')
      // Resolving as a URL handles both "../" and targets from the root: "../data/cells.xml" seen
      // from "book/" gives "data/cells.xml".
      const path = decodeURI(new URL(target, `file:///${folder}`).pathname.slice(1))
      return [attribute(given, 'Id'), { type: attribute(given, 'Type')?.split('/').at(-1) ?? '', path }]
    }),
  )
}
const linkedAs = (links: Map<unknown, Link>, type: string) =>
  [...links.values()].find((link) => link.type === type)?.path

const day = 86_400_000
const firstDay = Date.UTC(1899, 11, 30)
/** Days by which workbooks of old Macs begin later. */
const laterBeginning = 1462

/**
 * Rounds to whole seconds, because fractions of a day are rarely exact. The UTC parts are then
 * taken over as local ones, so the clock shows what the sheet shows: 1250.5 is 3 June 1903, 12:00.
 */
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
/**
 * The reverse of `dateOf`. Passing local parts through `Date.UTC` makes each day 24 hours long, so
 * a change to summer time adds no fraction.
 */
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

/**
 * The built-in date formats are known by id alone. For others, quoted text, brackets and the
 * characters after `\`, `_` and `*` are removed first: `0.00 "d"` leaves no date letter,
 * `dd.mm.yyyy` does.
 */
const isDateFormat = (id: number, code = '') =>
  (id >= 14 && id <= 22) ||
  (id >= 45 && id <= 47) ||
  /[dmyhs]/i.test(code.replace(/"[^"]*"|[\\_*].|\[[^\]]*\]|General/gi, ''))

/** The styles that make a number a date. */
function dateStylesOf(xml: string): Set<string> {
  const codes = new Map(
    [...xml.matchAll(elements('numFmt'))].map(([, given = '']) => [
      attribute(given, 'numFmtId'),
      plain(attribute(given, 'formatCode') ?? ''),
    ]),
  )
  // Cells refer to a style by its position in `cellXfs`, so `xf` elements elsewhere must not be
  // counted.
  const [, , styles = ''] = elements('cellXfs').exec(xml) ?? []
  const formats = [...styles.matchAll(elements('xf'))].map(([, given = '']) => attribute(given, 'numFmtId'))
  return new Set(
    formats.flatMap((id, style) => (isDateFormat(Number(id), codes.get(id)) ? [String(style)] : [])),
  )
}

function open(bytes: Uint8Array, wanted?: number) {
  const files = unzipSync(bytes)
  const bookPath = linkedAs(linksOf(files, ''), 'officeDocument') ?? 'xl/workbook.xml'
  const book = fileText(files, bookPath)
  const links = linksOf(files, bookPath)
  // The index is taken before other kinds of sheets are dropped, so it is the position in the
  // workbook and not in this list.
  const sheets = [...book.matchAll(elements('sheet'))].flatMap(([, given = ''], index) => {
    const link = links.get(attribute(given, 'id'))
    return link?.type === 'worksheet'
      ? { index, name: plain(attribute(given, 'name') ?? ''), path: link.path }
      : []
  })
  const sheet = wanted === undefined ? sheets[0] : sheets.find(({ index }) => index === wanted)
  const xml = fileText(files, sheet?.path)
  // An absent part gives empty text and fails here too. Without the test for the end, a cut file
  // would pass for a shorter sheet.
  if (!sheet || !sheetEnd.test(xml)) throw new Error('The file has no such sheet, or only a part of it')
  const [, properties = ''] = elements('workbookPr').exec(book) ?? []
  return {
    files,
    sheets: sheets.map(({ index, name }) => ({ index, name })),
    sheet: sheet.index,
    path: sheet.path,
    xml,
    texts: fileText(files, linkedAs(links, 'sharedStrings')),
    dateStyles: dateStylesOf(fileText(files, linkedAs(links, 'styles'))),
    beginning: /^(1|true)$/.test(attribute(properties, 'date1904') ?? '') ? laterBeginning : 0,
  }
}

/** Reads one sheet of an .xlsx file, the first unless told otherwise; throws when there is none. */
export function readWorkbook(bytes: Uint8Array, wanted?: number): Workbook {
  const { sheets, sheet, xml, dateStyles, beginning, ...file } = open(bytes, wanted)
  // Cells name a shared text by its position, so an empty one keeps its place as "".
  const texts = [...file.texts.matchAll(elements('si'))].map(([, , text]) => textIn(text))

  function valueOf(given: string, content: string): CellValue {
    const type = attribute(given, 't')
    if (type === 'inlineStr') return textIn(content)
    // Takes the stored result only; a formula in the cell is ignored.
    const value = /<(?:\w+:)?v\b[^>]*>([^<]*)</.exec(content)?.[1]
    if (value === undefined) return undefined
    if (type === 's') return texts[Number(value)]
    if (type === 'b') return value === '1'
    // Whatever follows the time, such as a Z, is left out, so the text is understood as local
    // time.
    if (type === 'd') {
      const [, date = '1899-12-30', time = '00:00'] = /^(\d+-\d+-\d+)?T?([\d:.]+)?/.exec(value) ?? []
      return new Date(`${date}T${time}`)
    }
    if (type === 'str' || type === 'e') return plain(value)
    // A cell without a style has style 0, which may itself be a date format.
    const isDate = dateStyles.has(attribute(given, 's') ?? '0')
    return isDate ? dateOf(Number(value) + beginning) : Number(value)
  }

  const rows: SheetRows = []
  let row = -1
  for (const [, rowGiven = '', cells = ''] of xml.matchAll(rowElements)) {
    // A row without a number follows the one before: from -1 the first becomes 1 - 1 = 0. Columns
    // work the same way.
    row = Number(attribute(rowGiven, 'r') ?? row + 2) - 1
    const values: CellValue[] = []
    let column = -1
    for (const [, given = '', content = ''] of cells.matchAll(cellElements)) {
      const name = attribute(given, 'r')
      column = name ? columnOf(name) : column + 1
      const value = valueOf(given, content)
      // Skipped cells leave holes and don't lengthen the row, so blank cells at its end vanish.
      if (!isEmptyCell(value)) values[column] = value
    }
    if (values.length) rows[row] = values
  }
  // Fills the holes that skipped rows and cells have left.
  return { sheets, sheet, rows: Array.from(rows, (values) => Array.from(values ?? [])) }
}

/** The same file with other values in some cells of one sheet, and nothing else changed. */
export function changeCells(
  bytes: Uint8Array,
  sheet: number,
  changes: readonly CellChange[],
): Uint8Array<ArrayBuffer> {
  const { files, path, dateStyles, beginning, ...file } = open(bytes, sheet)
  const [dateStyle] = dateStyles
  const changesByRow = new Map<number, CellChange[]>()
  // Keeps the given order within a row, so the last of several changes to one cell wins.
  for (const change of changes)
    changesByRow.set(change.row, [...(changesByRow.get(change.row) ?? []), change])

  function cellOf({ row, column, value }: CellChange, given: string, mark: string): string {
    const known = attribute(given, 's')
    const isDate = value instanceof Date
    // A date keeps a style that already shows dates and otherwise borrows the first such style of
    // the workbook. Other values keep the cell's own.
    const style = isDate && !dateStyles.has(known ?? '') ? dateStyle : known
    const start = `<${mark}c r="${lettersOf(column)}${row + 1}"${style ? ` s="${style}"` : ''}`
    // The text goes into the cell itself, so the shared texts stay as they are. `preserve` keeps
    // spaces at its ends.
    if (typeof value === 'string')
      return `${start} t="inlineStr"><${mark}is><${mark}t xml:space="preserve">${escaped(value)}</${mark}t></${mark}is></${mark}c>`
    const number = isDate ? serialOf(value) - beginning : Number(value)
    return `${start}${typeof value === 'boolean' ? ' t="b"' : ''}><${mark}v>${number}</${mark}v></${mark}c>`
  }

  let row = -1
  // Counts rows as `readWorkbook` does, so a change meets the row it was read from.
  const xml = file.xml.replace(rowElements, (all: string, given: string, content = '') => {
    row = Number(attribute(given, 'r') ?? row + 2) - 1
    const wanted = changesByRow.get(row)
    if (!wanted) return all
    // New elements need the same prefix as the row, such as "x:", to belong to the same namespace.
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
    // Cells must stand in column order, but the map holds added ones last. Numbers are compared
    // because as text "AA" would come before "B".
    const inOrder = [...cells].toSorted(([one], [other]) => one - other).map(([, cell]) => cell)
    return `<${mark}row${given}>${inOrder.join('')}</${mark}row>`
  })
  // The changed sheet replaces its old part; the others are packed with the content they had.
  return zipSync({ ...files, [path]: strToU8(xml) }) as Uint8Array<ArrayBuffer>
}
