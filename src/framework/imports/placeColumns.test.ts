/*
 * Checks which column placeColumns gives each field, and in what order its sources win: the user's
 * choice, a fixed letter, a heading, the last import, the plain order. A table runs the same four
 * fields through various headings and memories. Expected places are listed in the order of the
 * fields, with null for a field left without a column.
 */
import { expect, test } from 'vitest'
import type { ExcelImportField } from './excelImportField'
import { placeColumns, type Places } from './placeColumns'

/**
 * The disabled field gets a column only by choice, heading or memory; the guess by order passes
 * over it, hence the last null for four empty headings.
 */
const fields: ExcelImportField[] = [
  { fieldName: 'name', name: 'Ekipman Adı' },
  { fieldName: 'date', name: 'Kontrol' },
  { fieldName: 'place', name: 'Yer', disabled: false },
  { fieldName: 'notes', name: 'Not', disabled: true },
]
const none: Places = {}

interface Known {
  chosen?: Places
  remembered?: Places
  isAsLastTime?: boolean
}

// One known heading stops guessing: "Kontrol" puts the date in 0, and the remembered 1 for the
// name counts only with isAsLastTime.
test.each<[string, string[], Known, (number | null)[]]>([
  ['by their headings', ['Not', 'KONTROL *', '', 'ekipman adi'], {}, [3, 1, null, 0]],
  ['in their order without headings', ['', '', '', ''], {}, [0, 1, 2, null]],
  ['in their order as far as the sheet goes', [''], {}, [0, null, null, null]],
  ['in their order around a chosen one', ['', '', ''], { chosen: { name: 2 } }, [2, 1, null, null]],
  [
    'by no guess where some headings are known',
    ['Kontrol', 'Makine'],
    { remembered: { name: 1 } },
    [null, 0, null, null],
  ],
  [
    'as last time under the same headings',
    ['Kontrol', 'Makine', 'Telefon'],
    { remembered: { name: 1, date: 1 }, isAsLastTime: true },
    [1, 0, null, null],
  ],
  [
    'as last time where no heading is known',
    ['Makine', 'Gün'],
    { remembered: { name: 1, date: 0 } },
    [1, 0, null, null],
  ],
  [
    'as last time unless the sheet is narrower',
    ['Gün'],
    { remembered: { name: 1, date: 0 } },
    [null, 0, null, null],
  ],
  ['as chosen before all', ['Ekipman Adı', 'Kontrol'], { chosen: { name: 1, notes: 0 } }, [1, null, null, 0]],
  ['not at all when it was left out', ['Yer', 'Kontrol'], { chosen: { place: null } }, [null, 1, null, null]],
])('finds columns %s', (_case, headings, known, places) => {
  // Spread last, so that a case overrides the empty defaults.
  const found = placeColumns(fields, { headings, chosen: none, remembered: none, ...known })
  expect(fields.map(({ fieldName }) => found[fieldName])).toEqual(places)
})

// The fixed "B" takes column 1 before headings are compared, so the twins share what is left: 0
// and 2.
test('two columns of one heading belong to the fields in their order, a fixed column to its own', () => {
  const twins = [
    { fieldName: 'state', name: 'Durum' },
    { fieldName: 'actionState', name: 'Durum' },
    { fieldName: 'fixed', name: 'Ad', index: 'B' },
  ]
  const found = placeColumns(twins, { headings: ['Durum', 'Durum', 'Durum'], chosen: none, remembered: none })
  expect(found).toEqual({ state: 0, actionState: 2, fixed: 1 })
})
