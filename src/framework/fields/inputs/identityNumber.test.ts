import { expect, test } from 'vitest'
import { isIdentityNumber } from './identityNumber'

test.each([
  ['10000000146', true],
  // Its even digits outweigh seven times the odd ones.
  ['19090909018', true],
  ['19090909028', false],
  ['00000000000', false],
  ['1000000014', false],
])('%s is an identity number: %s', (text, isValid) => {
  expect(isIdentityNumber(text)).toBe(isValid)
})
