/*
 * Checks the address of the minutes for different signers and orders, including that no rows or no
 * report leave it unchanged.
 */
import { expect, test } from 'vitest'
import { moved, withSigners } from './signers'

const rows = ['a', 'b', 'c'].map((_id) => ({ entityRef: { _id }, signatureRequired: true }))
/**
 * Copies the rows, so the shared ones stay as they are for the other cases.
 */
const without = (...ids: string[]) =>
  rows.map((row) => ({ ...row, signatureRequired: !ids.includes(row.entityRef._id) }))

// Rows without any signer still add the parameter, with an empty value; only an empty list omits
// it.
test.each([
  ['/minutes', rows, '/minutes?signatureFieldsInfo=a,b,c'],
  ['/minutes?x=1', without('a'), '/minutes?x=1&signatureFieldsInfo=b,c'],
  ['/minutes', without('a', 'b', 'c'), '/minutes?signatureFieldsInfo='],
  ['/minutes', moved(rows, 2, 0), '/minutes?signatureFieldsInfo=c,a,b'],
  ['/minutes', moved(rows, 0, 1), '/minutes?signatureFieldsInfo=b,a,c'],
  ['/minutes', [], '/minutes'],
  ['', rows, ''],
])('%s with these signers is %#', (report, signers, expected) => {
  expect(withSigners(report, signers)).toBe(expected)
})
