/*
 * Pins down the label geometry: how many labels fit on A4, how large the QR code gets and where
 * its caption goes.
 */
import { expect, test } from 'vitest'
import { computeLabelLayout, formatMillimetres, readLabelChoice } from './qrLabelSheetLayout'

// For 64 × 34 the margins leave 58 × 28. A caption below allows a code of min(58, 28 - 6) = 22,
// one beside it min(28, 58 - 18) = 28, so beside wins.
test.each([
  ['TW-2001', 1, 1, 193.6, false],
  ['TW-2002', 1, 2, 137.5, true],
  ['TW-2208', 2, 4, 64, true],
  ['TW-2115', 3, 5, 46, true],
  ['TW-2712', 2, 6, 36.69, true],
  ['TW-2014', 2, 7, 32.1, true],
  ['TW-2016', 2, 8, 28, true],
  [' tw-2024 ', 3, 8, 28, true],
  ['TW-2321', 4, 14, 15.2, true],
])('the sheet %s', (presetCode, columns, rows, qrSideMm, captionBeside) => {
  expect(readLabelChoice({ mode: 'tanex', presetCode })).toMatchObject({
    parameters: { labelPresetCode: presetCode.trim().toUpperCase() },
    layout: { columns, rows, qrSideMm, captionBeside },
  })
})

const invalid = { errorKey: 'FORMS.QR_LABEL.INVALID_SIZE' }
const tooLarge = { errorKey: 'FORMS.QR_LABEL.DOES_NOT_FIT_A4' }

// At 52.3 × 40.3 both placements give 28.3, and a tie puts the caption below. An empty width
// counts as 0 and is invalid.
test.each([
  [210, 297, { cellsPerPage: 1, qrSideMm: 204, captionBeside: false }],
  ['7', '13', { cellsPerPage: 660, qrSideMm: 1 }],
  [52.3, 40.3, { qrSideMm: 28.3, captionBeside: false }],
  [70, 9.9, { rows: 30 }],
  [6.5, 6.5, invalid],
  ['', 30, invalid],
  [-300, 30, invalid],
  [210.1, 30, tooLarge],
  [30, 297.5, tooLarge],
])('a label of %s × %s mm', (width, height, layout) => {
  expect(computeLabelLayout(width, height)).toMatchObject(layout)
})

// 50 × 50 would be valid by itself, so the error shows that the typed size is no fallback here.
test('an unknown sheet is refused, whatever size was typed', () => {
  expect(readLabelChoice({ mode: 'tanex', presetCode: 'TW-1', widthMm: 50, heightMm: 50 })).toEqual({
    errorKey: 'FORMS.QR_LABEL.UNKNOWN_PRESET',
  })
})

test('lengths have two decimals at most', () => {
  expect([199.6, 64, 36.694, NaN, undefined].map(formatMillimetres)).toEqual(['199.6', '64', '36.69', '', ''])
})
