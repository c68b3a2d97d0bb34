/*
 * Checks the rules for right options and for the size of a quiz, with options written as a row of
 * signs: '+' is right, '-' is wrong.
 */
import { expect, test } from 'vitest'
import { faultOf, keepFirstCorrect, missingQuestions, setCorrect } from './quizSpec'

const optionsOf = (marks: string) =>
  [...marks].map((mark, index) => ({ description: `Option ${index}`, correct: mark === '+' }))
const marksOf = ({ options }: { options: { correct?: boolean }[] }) =>
  options.map(({ correct }) => (correct ? '+' : '-')).join('')

test.each(['SINGLE', 'MULTI'] as const)('%s: a right option and those before it', (choiceType) => {
  const question = { choiceType, options: optionsOf('++-') }
  // With a single choice the new right option clears the others, giving '--+'; with several it
  // joins them.
  setCorrect(question, 2, true)
  expect(marksOf(question)).toBe(choiceType === 'SINGLE' ? '--+' : '+++')
  // Unmarking never brings back an option that was cleared before, hence '---'.
  setCorrect(question, 2, false)
  expect(marksOf(question)).toBe(choiceType === 'SINGLE' ? '---' : '++-')
})

test('another kind of answer keeps the first right option', () => {
  const question = { options: optionsOf('-++') }
  keepFirstCorrect(question)
  expect(marksOf(question)).toBe('-+-')
})

test.each([
  ['+', 'QUIZ.QUESTION.OPTIONS_UNDER_TWO'],
  ['--', 'QUIZ.QUESTION.CORRECT_OPTION_NOT_SELECTED'],
  ['-+', undefined],
])('options %s: %s', (marks, fault) => expect(faultOf({ options: optionsOf(marks) })).toBe(fault))

// The count is stored as text but compared as a number: as text, '10' would come before '9'.
test.each([
  ['5', 6, 5],
  ['10', 9, undefined],
  ['5', 5, undefined],
  ['0', 1, 0],
  [undefined, 6, undefined],
])('of %s questions %s are asked: %s', (has, numberOfQuestion, missing) => {
  const quizSpecRef = has ? { _id: 'q', type: 'QUIZ_SPEC', numberOfQuestion: has } : undefined
  expect(missingQuestions({ quizInfo: { quizSpecRef, numberOfQuestion } })).toBe(missing)
})
