/*
 * Pins the rule by registration type: a student is refused both module groups, an intern the
 * staff-only one, staff neither; the lower-case id checks that case doesn't matter.
 */
import { expect, it } from 'vitest'
import { isApplicable } from './moduleApplicabilityCartridge'

it.each([
  ['STUDENT', 'vaccination', false],
  ['STUDENT', 'TRAINING', false],
  ['INTERN', 'VACCINATION', false],
  ['INTERN', 'TRAINING', true],
  ['STUDENT', 'EXAMINATION', true],
  ['STAFF', 'VACCINATION', true],
  [undefined, 'VACCINATION', true],
])('a %s and the module %s: %s', (registrationType, module, applicable) => {
  expect(isApplicable({ type: 'EMPLOYEE', registrationType }, module)).toBe(applicable)
})
