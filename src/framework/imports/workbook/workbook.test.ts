/*
 * Tries out the reading and changing of cells on workbooks built in memory. One comes from a
 * writing library, sometimes with its first sheet's XML replaced or cut; others are put together
 * from strings to get layouts and cell forms that library need not produce. Changed files are read
 * again with the same reader, so writing is judged by what reading makes of it.
 */
import { strFromU8, strToU8, unzipSync, zipSync } from 'fflate'
import writeSheet from 'write-excel-file/universal'
import { expect, test } from 'vitest'
import { columnOf, lettersOf } from './cells'
import { changeCells, readWorkbook } from './workbook'

/**
 * Months count from 0, so `at(2026, 11, 18)` is 18 December. The result is in local time, as are
 * the reader's dates, so comparisons hold in any time zone.
 */
const at = (...parts: [number, number, number, number?, number?]) => new Date(...parts)
/** Spreadsheets know no time zones. */
const utc = (date: Date) => new Date(date.getTime() - date.getTimezoneOffset() * 60_000)

/**
 * The empty row, the missing first cell and the quoted "d" in a number's format are there on
 * purpose: places must not shift, and 3 must not become a date.
 */
async function workbook(): Promise<Uint8Array> {
  const date = { value: utc(at(2026, 11, 18)), format: 'dd.mm.yyyy' }
  const time = { value: utc(at(2026, 11, 18, 14, 20)), format: 'dd/mm/yyyy hh:mm' }
  const sheets = [
    {
      sheet: 'Makineler & Co',
      data: [
        ['Ad', 'Kontrol', 'Güç'],
        [],
        ['<Pres> "1"', date, 12.5],
        [null, time, { value: 3, format: '0.00 "d"' }],
      ],
    },
    { sheet: 'Notlar', data: [['x']] },
  ]
  return new Uint8Array(await (await writeSheet(sheets).toBlob()).arrayBuffer())
}

// The pairs stand on both sides of a carry: after Z comes AA, after AZ comes BA.
test.each([
  ['A', 0],
  ['Z', 25],
  ['AA', 26],
  ['AZ', 51],
  ['BA', 52],
  ['ZZ', 701],
])('column %s is number %i', (letters, number) => {
  expect(lettersOf(number)).toBe(letters)
  // Lower case goes in because `columnOf` has to accept it as well.
  expect(columnOf(letters.toLowerCase())).toBe(number)
})

test('reads texts, numbers and dates at their places', async () => {
  const file = await workbook()
  expect(readWorkbook(file)).toEqual({
    sheets: [
      { index: 0, name: 'Makineler & Co' },
      { index: 1, name: 'Notlar' },
    ],
    sheet: 0,
    rows: [
      ['Ad', 'Kontrol', 'Güç'],
      [],
      ['<Pres> "1"', at(2026, 11, 18), 12.5],
      [undefined, at(2026, 11, 18, 14, 20), 3],
    ],
  })
  expect(readWorkbook(file, 1).rows).toEqual([['x']])
  expect(() => readWorkbook(strToU8('no workbook'))).toThrow()
})

test('reads what other programs write', async () => {
  const files = unzipSync(await workbook())
  const path = Object.keys(files).find((name) => name.endsWith('sheet1.xml'))!
  // Here names carry a prefix, the first row and its cells have no `r`, one text is split into two
  // runs, and row 2 is absent.
  files[path] = strToU8(
    `<x:worksheet xmlns:x="x"><x:sheetData><x:row><x:c t="inlineStr"><x:is><x:r><x:t>Kay</x:t></x:r><x:r><x:t>nak</x:t></x:r></x:is></x:c><x:c/><x:c t="b"><x:v>1</x:v></x:c></x:row>` +
      `<x:row r="3"><x:c r="AB3" t="str"><x:f>A1&amp;"x"</x:f><x:v>a&#10;b</x:v></x:c></x:row></x:sheetData></x:worksheet>`,
  )
  const { rows } = readWorkbook(zipSync(files))
  // Kay and nak are joined, the empty cell keeps its column, and the absent row 2 is an empty
  // list.
  expect(rows.slice(0, 2)).toEqual([['Kaynak', undefined, true], []])
  // AB is column 27 counted from 0. The formula beside the value is passed over.
  expect(rows[2]!.at(27)).toBe('a\nb')
})

/** A package with parts at unusual places: its first sheet is a chart. */
function foreignWorkbook(cells: string, formats: string[] = []): Uint8Array {
  // The reader looks only at what follows the last slash of a type.
  const type = (name: string) => `Type="http://purl.oclc.org/ooxml/officeDocument/relationships/${name}"`
  const relationships = (...links: string[]) =>
    `<Relationships>${links.map((link) => `<Relationship ${link}/>`).join('')}</Relationships>`
  // One target starts at the package's root, another climbs out of `book/` to `data/cells.xml`.
  // The format at position n gets the id 200 + n and the style n, so `s="0"` picks the first; ids
  // this high leave the decision to the format code.
  return zipSync({
    '_rels/.rels': strToU8(relationships(`Id="a" ${type('officeDocument')} Target="/book/main.xml"`)),
    'book/main.xml': strToU8(
      `<workbook><sheets><sheet name="Grafik" r:id="c"/><sheet name="Liste" r:id="w"/></sheets></workbook>`,
    ),
    'book/_rels/main.xml.rels': strToU8(
      relationships(
        `Id="c" ${type('chartsheet')} Target="chart.xml"`,
        `Id="w" ${type('worksheet')} Target="../data/cells.xml"`,
        `Id="s" ${type('styles')} Target="look.xml"`,
      ),
    ),
    'book/chart.xml': strToU8('<chartsheet></chartsheet>'),
    'book/look.xml': strToU8(
      `<styleSheet><numFmts>${formats.map((code, id) => `<numFmt numFmtId="${200 + id}" formatCode="${code}"/>`).join('')}</numFmts>` +
        `<cellXfs>${formats.map((_, id) => `<xf numFmtId="${200 + id}"/>`).join('')}</cellXfs></styleSheet>`,
    ),
    'data/cells.xml': strToU8(`<worksheet><sheetData><row>${cells}</row></sheetData></worksheet>`),
  })
}

test('finds the first sheet with cells where the package says it is', () => {
  const file = foreignWorkbook('<c><v>7</v></c>')
  // The chart is left out of the list but still counted, hence index 1.
  expect(readWorkbook(file)).toEqual({ sheets: [{ index: 1, name: 'Liste' }], sheet: 1, rows: [[7]] })
  expect(readWorkbook(changeCells(file, 1, [{ row: 0, column: 0, value: 8 }])).rows).toEqual([[8]])
})

// `_` and `*` each take the next character with them, so those letters are no date parts. In the
// last format only the dash goes, and 1250.5 days after 30 December 1899 is noon on 3 June 1903.
test.each([
  ['#,##0.00 _m_a_n_.', 1250.5],
  ['#,##0.00* _D_M_-', 1250.5],
  ['_-dd.mm.yyyy', at(1903, 5, 3, 12)],
])('a number in the format %s', (format, value) => {
  expect(readWorkbook(foreignWorkbook('<c s="0"><v>1250.5</v></c>', [format])).rows).toEqual([[value]])
})

// A time without a date falls on 30 December 1899, and a closing Z doesn't shift the clock.
test.each([
  ['<c t="inlineStr"><is><t><![CDATA[a < b & c]]></t></is></c>', 'a < b & c'],
  ['<c t="str"><v><![CDATA[<x>]]></v></c>', '<x>'],
  ['<c t="str"><v>a\r\nb_x000D_\nc</v></c>', 'a\nb\nc'],
  ['<c t="d"><v>13:45:00</v></c>', at(1899, 11, 30, 13, 45)],
  ['<c t="d"><v>T13:45</v></c>', at(1899, 11, 30, 13, 45)],
  ['<c t="d"><v>2026-03-04</v></c>', at(2026, 2, 4)],
  ['<c t="d"><v>2026-03-04T05:06:00Z</v></c>', at(2026, 2, 4, 5, 6)],
])('the cell %s', (cell, value) => expect(readWorkbook(foreignWorkbook(cell)).rows).toEqual([[value]]))

test('a sheet that was cut off is not read in part', async () => {
  const files = unzipSync(await workbook())
  const path = Object.keys(files).find((name) => name.endsWith('sheet1.xml'))!
  // The cut takes the closing `worksheet` tag. The package is zipped anew and intact, so only the
  // check for that tag can reject it.
  files[path] = files[path]!.slice(0, -40)
  expect(() => readWorkbook(zipSync(files))).toThrow()
})

test('changes cells and leaves the rest of the file alone', async () => {
  const file = await workbook()
  // Covers a text with signs to escape, a date in a cell that was empty, a number under an
  // existing format, and a column beyond the row's last.
  const changed = changeCells(file, 0, [
    { row: 2, column: 0, value: 'Pres & Kalıp <2>' },
    { row: 3, column: 0, value: at(2026, 0, 2) },
    { row: 3, column: 2, value: 4 },
    { row: 3, column: 4, value: 'yeni' },
  ])
  expect(readWorkbook(changed).rows.slice(2)).toEqual([
    ['Pres & Kalıp <2>', at(2026, 11, 18), 12.5],
    [at(2026, 0, 2), at(2026, 11, 18, 14, 20), 4, undefined, 'yeni'],
  ])
  // Unpacked parts are compared, as the zip around them is made anew.
  const [before, after] = [file, changed].map((bytes) => unzipSync(bytes))
  for (const [name, content] of Object.entries(before!))
    if (!name.endsWith('sheet1.xml')) expect(strFromU8(after![name]!)).toBe(strFromU8(content))
})
