/*
 * Checks when an immunity counts as valid, at a fixed time.
 */
import { expect, test } from 'vitest'
import { clock } from '@/ui/clock'
import { type Immunity, isValid } from './immunity'

// Makes 1000 the boundary: due at 1001 is valid, due at exactly 1000 is not.
clock.now = () => 1000

test.each<[Immunity, boolean]>([
  [{ expectedVaccinationDate: 1001 }, true],
  [{ expectedVaccinationDate: 1000 }, false],
  [{ expectedVaccinationDate: 999, lastDosage: true }, true],
  [{ lastDosage: true }, true],
  [{}, false],
])('%j is valid: %s', (immunity, valid) => expect(isValid(immunity)).toBe(valid))
