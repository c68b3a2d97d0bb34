/*
 * Checks how the chosen complaint, the health staff and the test code of an intervention are
 * worked out.
 */
import { expect, test } from 'vitest'
import { complaintsOf, staffOf, testCodeOf } from './intervention'

const [cough, burn] = [
  { _id: 'COUGH', name: 'Cough' },
  { _id: 'BURN', name: 'Burn' },
]

// In the last case both the chosen complaint and the first of the list lack an _id, so they count
// as equal and the empty entry is kept.
test.each([
  ['another one', { complaint: burn, complaints: [cough] }, [burn]],
  ['the same, beside others', { complaint: cough, complaints: [cough, burn] }, [cough, burn]],
  ['taken away', { complaint: null, complaints: [cough] }, []],
  ['none in a new record', { complaints: [{}] }, [{}]],
])('complaints: %s', (_, record, expected) => expect(complaintsOf(record)).toEqual(expected))

test('everybody stands once among the health staff', () => {
  // Roles match by part of the word and in any case: PRESCRIPTIONDOCTOR contains doctor, and
  // Health_Support counts as well.
  const users = [
    { _id: 'both', managingRoles: ['DOCTOR', 'PRESCRIPTIONDOCTOR'] },
    { _id: 'safety', managingRoles: ['SAFETY'] },
    { _id: 'nurse', managingRoles: ['Health_Support'] },
    { _id: 'nobody' },
  ]
  const { professionals, doctors } = staffOf(users)
  expect(professionals.map(({ _id }) => _id)).toEqual(['both', 'nurse'])
  expect(doctors.map(({ _id }) => _id)).toEqual(['both'])
})

// DRESSING has no code and drops out, so the second case leaves two codes, of which the last one,
// 130223, wins.
test.each([
  [['ECG'], '34534-8'],
  [['ECG', 'DRESSING', 'ANTIGEN'], '130223'],
  [['DRESSING'], undefined],
])('the test of %j', (ids, code) => expect(testCodeOf(ids.map((_id) => ({ _id })))).toBe(code))
