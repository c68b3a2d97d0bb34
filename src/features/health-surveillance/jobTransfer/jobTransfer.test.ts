/*
 * Checks the text that describes one change in an employee's work.
 */
import { expect, test } from 'vitest'
import { useRealTexts } from '@/ui/testTexts'
import { reasonText } from './jobTransfer'

await useRealTexts('en')

// A list is joined by its names, 0 stays a value, and only a missing value becomes Not specified.
test.each([
  [[{ name: 'Welding' }, { name: 'Press' }], { name: 'Stores' }, 'Department : Welding, Press/Stores'],
  ['Day', 0, 'Department : Day/0'],
  [undefined, 'Night', 'Department : Not specified/Night'],
])('a change from %j to %j', (fromValue, toValue, expected) =>
  expect(reasonText({ reasonType: 'EMPLOYEE.DEPARTMENT', fromValue, toValue })).toBe(expected),
)
