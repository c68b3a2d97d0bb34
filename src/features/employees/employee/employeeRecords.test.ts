/*
 * Checks the helpers around an employee's record: what has to be considered with a person, where
 * the photo comes from, whether a role begins too early, and how two sets of health data are
 * merged. The helpers are called directly.
 */
import { expect, test } from 'vitest'
import { useRealTexts } from '@/ui/testTexts'
import {
  completeEmployee,
  isRoleDateBeforeJobStartDate,
  joinSensitiveData,
  specialConsiderations,
} from './employeeRecords'

// The ages lie on both sides of each limit: 5 and 18 give nothing, while 6 and 17 are under 18,
// and 60 isn't yet over 60. A missing age counts as 0.
test.each([
  [5, []],
  [6, ['Under 18']],
  [17, ['Under 18']],
  [18, []],
  [60, []],
  [61, ['Over 60']],
  [undefined, []],
])('at the age of %s is to be considered: %j', async (age, texts) => {
  await useRealTexts('en')
  const properties = { nightShift: true, pregnant: false }
  expect(specialConsiderations({ age })).toEqual(texts)
  // A consideration stored as false is left out, and the text about the age stays in front.
  expect(specialConsiderations({ age }, { properties })).toEqual([...texts, 'Works night shifts'])
})

test('a stored photo comes before an outside one', () => {
  const photoUrl = 'https://photos.example/1.jpg'
  const sourceOf = (fields: object) => completeEmployee({ _id: 'e1', ...fields }).imageSource
  expect(sourceOf({ photoExists: true, photoUrl })).toMatch(/\/tulan\/employee\/e1\/img\/$/)
  expect(sourceOf({ photoUrl })).toBe(photoUrl)
  expect(sourceOf({})).toBeUndefined()
})

// Days are compared, not times: in the third row the role begins 14 hours before the job but on
// the same day, so it isn't too early.
test.each([
  ['2020-05-10T08:00', '2020-05-09T08:00', true],
  ['2020-05-09T08:00', '2020-05-10T08:00', false],
  ['2020-05-10T14:00', '2020-05-10T00:00', false],
])('employed %s, in the role %s: too early is %s', (job, role, isTooEarly) => {
  expect(isRoleDateBeforeJobStartDate(Date.parse(job), Date.parse(role))).toBe(isTooEarly)
})

test('health data that two people begin at the same time is kept together', () => {
  const [asthma, diabetes] = ['J45', 'E11'].map((_id) => ({ diagnosisRef: { _id, name: _id } }))
  const stored = {
    _id: 's1',
    properties: { pregnant: true },
    medicalInfo: { allergies: ['Penicillin'], chronicDiseaseDiagnosii: [asthma!], pandemicState: 'NONE' },
  }
  // The copy of asthma is another object with the same diagnosis id, so it must be matched by that
  // id to be listed once.
  const entered = {
    properties: { nightShift: true, pregnant: false },
    medicalInfo: { allergies: ['Latex', 'Penicillin'], chronicDiseaseDiagnosii: [{ ...asthma! }, diabetes!] },
  }
  // The unticked "pregnant" doesn't undo the stored one, since only entries that are true are
  // taken over. Stored allergies come first.
  expect(joinSensitiveData(stored, entered)).toEqual({
    _id: 's1',
    properties: { pregnant: true, nightShift: true },
    medicalInfo: {
      allergies: ['Penicillin', 'Latex'],
      familyMemberHistories: [],
      chronicDiseaseDiagnosii: [asthma, diabetes],
      pandemicState: 'NONE',
    },
  })
})
