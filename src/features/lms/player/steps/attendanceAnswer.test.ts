/*
 * Checks which typed answers count as right and how much of the expected one is shown.
 */
import { expect, test } from 'vitest'
import { isRightAnswer, maskedAnswer } from './attendanceAnswer'

const trainee = {
  surname: 'Ilgın',
  uniqueName: 'ay',
  cellPhone: '0555 123 45 67',
  businessUniqueName: '1234',
}

// Four digits are no more than two from each end, so 1234 is shown whole.
test.each([
  ['CELLPHONE', '(0555) 123-4567', true, '05…67'],
  ['CELLPHONE', '555 123 45 67', false, '05…67'],
  ['BUSINESS_UNIQUE_NAME', ' 1234 ', true, '1234'],
  ['SURNAME', ' ILGIN ', true, 'I…n'],
  ['UNIQUE_NAME', 'AY', true, 'ay'],
] as const)('%s, answered with "%s": %s', (field, typed, isRight, mask) => {
  expect(isRightAnswer(typed, trainee, field)).toBe(isRight)
  expect(maskedAnswer(trainee, field)).toBe(mask)
})

test.each([null, {}, { cellPhone: 'none' }])(
  'nothing is right for a trainee without a number: %j',
  (person) => {
    // An empty answer would equal an empty expected value, so a missing number has to be ruled out
    // first.
    expect(isRightAnswer('', person, 'CELLPHONE')).toBe(false)
    expect(maskedAnswer(person, 'CELLPHONE')).toBe('')
  },
)
