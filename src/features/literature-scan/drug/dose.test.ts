/*
 * Checks that amountFrom turns Turkish number notation into numbers and keeps other text.
 */
import { expect, it } from 'vitest'
import { amountFrom } from './dose'

it.each([
  ['1.500', 1500],
  ['2,5', 2.5],
  ['5-10', '5-10'],
  ['1 tablet', '1 tablet'],
])('"%s", typed in Turkish, is the dose %j for everybody', (typed, amount) =>
  expect(amountFrom(typed)).toBe(amount),
)
