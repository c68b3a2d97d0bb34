/*
 * Checks isRecorded against three known diseases, one of which has no diagnosis.
 */
import { expect, test } from 'vitest'
import { isRecorded, type OccupationalDisease } from './occupationalDisease'

const disease = (_id: string | undefined, diagnosisId?: string): OccupationalDisease => ({
  _id,
  occupationalDiagnosis: diagnosisId ? { _id: diagnosisId } : {},
})
/**
 * The third guards the case 'none chosen yet': without the check for an id, undefined would equal
 * undefined and count as recorded.
 */
const known = [disease('1', 'H83.3'), disease('2', 'J62'), disease('3')]

test.each([
  ['a new one', disease(undefined, 'J62'), true],
  ['another diagnosis', disease(undefined, 'L23'), false],
  ['its own diagnosis', disease('2', 'J62'), false],
  ['that of another record', disease('2', 'H83.3'), true],
  ['none chosen yet', disease(undefined), false],
])('recorded already: %s', (_, record, expected) => expect(isRecorded(record, known)).toBe(expected))
