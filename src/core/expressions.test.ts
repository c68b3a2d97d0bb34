/*
 * Checks which texts can be read as expressions, and what those say when just the ids in `held`
 * hold.
 */
import { expect, it } from 'vitest'
import { readExpression } from './expressions'

const held = ['A', 'B-1', 'C_2']

// "&" binds tighter than "|": `A || X && X` is true through A, and parentheses turn it false.
it.each([
  ['A', true],
  ['X', false],
  ['!X', true],
  ['X || A', true],
  ['X|A', true],
  ['A && X', false],
  ['A&B-1', true],
  ['X && X || A', true],
  ['A || X && X', true],
  ['(A || X) && X', false],
  ['!(A && X) && !X', true],
  ['( C_2||X )', true],
])('%s is %s', (text, holds) => {
  expect(readExpression(text)?.test((id) => held.includes(id))).toBe(holds)
})

it.each(['', ' ', 'A ||| B', 'A &', '(A', 'A)', 'A B', '!!A', 'A == B', 'A.B'])('"%s" is none', (text) => {
  expect(readExpression(text)).toBeUndefined()
})
