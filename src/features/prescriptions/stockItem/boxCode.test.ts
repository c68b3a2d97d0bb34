/*
 * Checks that differently written codes of one box give the same product number, with the expiry
 * where there is one.
 */
import { expect, test } from 'vitest'
import { readBoxCode } from './boxCode'

const barCodeNumber = '8699500010017'
const on = (year: number, month: number, day: number) => new Date(year, month - 1, day).getTime()

// In the second text the serial number 171234567 has no end mark; it ends where 17281130 can be
// read as an expiry.
test.each([
  ['with separators', '010869950001001721A1B2\u001d17281130\u001d10LOT7', on(2028, 11, 30)],
  ['without them', '010869950001001721171234567172811301012A', on(2028, 11, 30)],
  ['the expiry first', ']d20108699500010017172802001021X', on(2028, 2, 29)],
  ['as it is printed', '(01)08699500010017(17)280601(10)7(21)99', on(2028, 6, 1)],
  ['without expiry', '010869950001001721ABC', undefined],
  ['a plain barcode', ' 8699500010017 ', undefined],
])('the code on a box: %s', (_, scanned, expirationDate) =>
  expect(readBoxCode(scanned)).toEqual({ barCodeNumber, expirationDate }),
)

// The third text has only four digits of expiry, and the fourth names month 13.
test.each(['', 'Paracetamol', '0108699500010017172813', '17281330', 'https://example.com/01'])(
  'no code of a box: "%s"',
  (scanned) => expect(readBoxCode(scanned)).toBeUndefined(),
)
