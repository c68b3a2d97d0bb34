/*
 * Keeps the standard answer scales as compact tuples and turns them into choice objects on
 * request, adding the answer NA to each scale at that point.
 */
import type { ChoiceEffect, ChoiceWithValue, ScaleId } from './checklistSpec.ts'

type Scale = [choiceName: string, score: number, choiceEffect: ChoiceEffect][]

const goodOrBad = (good: string, bad: string): Scale => [
  [good, 1, 'POSITIVE'],
  [bad, 0, 'NEGATIVE'],
]

/**
 * The lowest score is negative, the highest positive and those between neutral: oneTo(3) gives 1
 * NEGATIVE, 2 NEUTRAL, 3 POSITIVE.
 */
const oneTo = (best: number): Scale =>
  Array.from({ length: best }, (_, index) => {
    const score = index + 1
    return [String(score), score, score === 1 ? 'NEGATIVE' : score === best ? 'POSITIVE' : 'NEUTRAL']
  })

/**
 * The keys are typed as plain strings so that any id can be looked up, while satisfies still
 * checks the entries against ScaleId.
 */
const scales = new Map<string, Scale>([
  ['ONE_THREE', oneTo(3)],
  ['ONE_FIVE', oneTo(5)],
  ['YESNO', goodOrBad('YES', 'NO')],
  ['EXISTING_NONEXISTING', goodOrBad('EXISTING', 'NOT_EXISTING')],
  ['SUFFICIENT_INSUFFICIENT', goodOrBad('SUFFICIENT', 'INSUFFICIENT')],
  ['FAIL_PASS', goodOrBad('PASS', 'FAIL')],
] satisfies [ScaleId, Scale][])

/** The standard answer scales. Every call makes new objects, which the caller may change. */
export const checklistService = {
  getStandardChecklistIds: (): ScaleId[] => [...scales.keys()] as ScaleId[],

  getStandardListOptions(id: string): ChoiceWithValue[] | undefined {
    const choices = scales
      .get(id)
      ?.map(([choiceName, score, choiceEffect]) => ({ choiceName, score, choiceEffect }))
    // NA carries no score and is marked as excluded, so it differs from a bad answer with score 0.
    // An unknown id gives undefined, not a list with NA alone.
    return choices && [...choices, { choiceName: 'NA', excludeFromScoring: true, choiceEffect: 'NEUTRAL' }]
  },
}
