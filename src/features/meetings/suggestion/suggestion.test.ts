/*
 * Checks that a total exists only once all three parts are scored, which state changes need an
 * evaluation first, and that completing a record writes the sum into it.
 */
import { expect, test } from 'vitest'
import { completeForSave, needsEvaluationFor, totalOf } from './suggestion'

test.each([
  [{ preparation: 4, creativity: 6, hseFactor: 10 }, 20],
  [{ preparation: 4, creativity: 6 }, undefined],
  [{}, undefined],
  [undefined, undefined],
])('%o has the total %s', (evaluation, total) => expect(totalOf(evaluation)).toBe(total))

// A total of 0 counts as no score: going from 'Refused' to 'Open' still needs an evaluation with
// 0, but not with 12.
test.each([
  ['AwaitingApproval', 'Open', undefined, true],
  ['AwaitingApproval', 'Open', 0, true],
  ['Refused', 'Open', 0, true],
  ['Refused', 'Open', 12, false],
  ['AwaitingApproval', 'Refused', 0, false],
  ['Completed', 'Open', 0, false],
])('from %s to %s with a total of %s', (state, target, suggestionScore, isNeeded) =>
  expect(needsEvaluationFor({ state, suggestionEvaluation: { suggestionScore } }, target)).toBe(isNeeded),
)

test('three scores are enough, also when nobody has added them up', () => {
  const suggestionEvaluation = { preparation: 4, creativity: 6, hseFactor: 10 }
  const suggestion = { state: 'AwaitingApproval', suggestionEvaluation }
  expect(needsEvaluationFor(suggestion, 'Open')).toBe(false)
  // Changes the evaluation object in place, so the constant above receives the 20.
  completeForSave(suggestion)
  expect(suggestionEvaluation).toMatchObject({ suggestionScore: 20 })
})
