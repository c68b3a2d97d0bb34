import { strFromU8, strToU8, unzipSync, zipSync } from 'fflate'
import writeSheet from 'write-excel-file/universal'
import { expect, test } from 'vitest'
import { columnOf, lettersOf } from './cells'
import { changeCells, readWorkbook } from './workbook'

const at = (...parts: [number, number, number, number?, number?]) => new Date(...parts)
/** Spreadsheets know no time zones. */
const utc = (date: Date) => new Date(date.getTime() - date.getTimezoneOffset() * 60_000)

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

test.each([
  ['A', 0],
  ['Z', 25],
  ['AA', 26],
  ['AZ', 51],
  ['BA', 52],
  ['ZZ', 701],
])('column %s is number %i', (letters, number) => {
  expect(lettersOf(number)).toBe(letters)
  expect(columnOf(letters.toLowerCase())).toBe(number)
})

test('reads texts, numbers and dates at their places', async () => {
  const file = await workbook()
  expect(readWorkbook(file)).toEqual({
    sheets: ['Makineler & Co', 'Notlar'],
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
  files[path] = strToU8(
    `<x:worksheet xmlns:x="x"><x:sheetData><x:row><x:c t="inlineStr"><x:is><x:r><x:t>Kay</x:t></x:r><x:r><x:t>nak</x:t></x:r></x:is></x:c><x:c/><x:c t="b"><x:v>1</x:v></x:c></x:row>` +
      `<x:row r="3"><x:c r="AB3" t="str"><x:f>A1&amp;"x"</x:f><x:v>a&#10;b</x:v></x:c></x:row></x:sheetData></x:worksheet>`,
  )
  const { rows } = readWorkbook(zipSync(files))
  expect(rows.slice(0, 2)).toEqual([['Kaynak', undefined, true], []])
  expect(rows[2]!.at(27)).toBe('a\nb')
})

test('changes cells and leaves the rest of the file alone', async () => {
  const file = await workbook()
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
  const [before, after] = [file, changed].map((bytes) => unzipSync(bytes))
  for (const [name, content] of Object.entries(before!))
    if (!name.endsWith('sheet1.xml')) expect(strFromU8(after![name]!)).toBe(strFromU8(content))
})
