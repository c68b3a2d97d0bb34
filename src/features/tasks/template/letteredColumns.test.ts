/*
 * Checks how column letters are validated and turned into the numbers that are sent.
 */
import { beforeAll, expect, test } from 'vitest'
import { useRealTexts } from '@/ui/testTexts'
import { confProblem, type ExcelConf, sentConf } from './letteredColumns'

// The expected messages are compared word for word in Turkish.
beforeAll(() => useRealTexts('tr'))

const conf = (first: string, second: string, disabled?: boolean): ExcelConf => ({
  sheets: [0],
  dataStartIndex: 2,
  dataEndIndex: -1,
  fields: [
    { fieldName: 'old', name: 'Eski', index: first },
    { fieldName: 'new', name: 'Yeni', index: second, disabled },
  ],
})

// Case doesn't matter, so "a" and "A" are the same column. With two bad fields the first is named,
// and a disabled field is neither checked nor compared.
test.each([
  [conf('a', 'B'), undefined],
  [conf('AA', 'BA'), undefined],
  [conf('A', ''), "'Yeni' alanı geçersizdir"],
  [conf('1A', ''), "'Eski' alanı geçersizdir"],
  [conf('A', 'Ç'), "'Yeni' alanı geçersizdir"],
  [conf('a', 'A'), 'Aynı sütun birden fazla bilgi için seçilmiş.'],
  [conf('A', 'A', true), undefined],
])('letters are checked before a file is chosen: case %#', (settings, problem) => {
  expect(confProblem(settings)).toBe(problem)
})

// Letters count in base 26 from 0: "AB" is 1 * 26 + 2 - 1 = 27, and "BA" is 2 * 26 + 1 - 1 = 52.
test.each([
  [conf('a', 'Z'), [0, 25]],
  [conf('AB', 'BA'), [27, 52]],
  [conf('C', 'D', true), [2]],
])('columns are sent in the order of a spreadsheet: case %#', (settings, columns) => {
  const sent = sentConf(settings)
  expect(sent.fields.map(({ index }) => index)).toEqual(columns)
  // The start row is sent one lower, while the user's own settings must stay unchanged.
  expect([sent.dataStartIndex, settings.dataStartIndex]).toEqual([1, 2])
})
