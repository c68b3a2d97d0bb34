// @vitest-environment node
import { expect, test } from 'vitest'
import { monthsLater } from './dates.ts'

// Without a zone these times are parsed as local, as `monthsLater` counts. After 48 months 29
// February exists again and is kept.
test.each([
  ['2028-02-29T10:00', 12, '2029-02-28T10:00'],
  ['2028-02-29T10:00', 48, '2032-02-29T10:00'],
  ['2027-01-31T10:00', 1, '2027-02-28T10:00'],
  ['2027-10-31T10:00', 2, '2027-12-31T10:00'],
])('%s and %i months are %s', (from, months, expected) =>
  expect(monthsLater(Date.parse(from), months)).toBe(Date.parse(expected)),
)
