/*
 * Compares the credited, required and missing minutes with expected objects; the detail asks for
 * 480 throughout, so a 240 can only come from the spec.
 */
import { expect, test } from 'vitest'
import { certificateMinutes } from './certificateMinutes'

const statutory = { trainingType: 'ISG', renewalMinDurationInMinutes: 240 }
const minutes = (count: number) => ({ durationInMilliseconds: count * 60_000 })

test.each([
  ['a renewal', { ...minutes(180), renewal: true }, statutory, { credited: 180, required: 240, missing: 60 }],
  ['a first certificate', minutes(180), statutory, { credited: 180, required: 480, missing: 300 }],
  ['a renewal of another family', { ...minutes(480), renewal: true }, {}, { credited: 480, required: 480 }],
  ['no minutes', {}, undefined, { required: 480, missing: 480 }],
])('minutes of %s', (_, certificate, spec, expected) => {
  // toEqual takes an undefined property for an absent one, which is why rows leave out "missing"
  // or "credited".
  expect(certificateMinutes(certificate, { requiredDurationInMinutes: 480 }, spec)).toEqual(expected)
})
