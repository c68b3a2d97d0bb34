/*
 * Checks the rules that `risk.ts` keeps when a risk is edited, sent, listed or printed. `ref` uses
 * the id as the name too, so that expectations can be plain words, and `scored` builds a risk with
 * just a method and a score.
 */
import { expect, test } from 'vitest'
import {
  affectedFor,
  changeScore,
  contextOf,
  newRiskToSend,
  printRefusal,
  type Risk,
  updateAfterActionScores,
} from './risk'

const ref = (_id: string) => ({ _id, name: _id, type: 'ANY' })
/**
 * The dot before the method matters: `printRefusal` looks for a class that ends in
 * `.SimpleRiskScoring`.
 */
const scored = (method: string, riskScore = 12): Risk => ({
  riskScoring: { _class: `.${method}RiskScoring`, riskScore },
})

test('employee groups survive choosing their scope again, a description does not', () => {
  const groups = affectedFor('EMPLOYEE_SET')!
  groups.requirementStrategy!.dynamicGroupRefs!.push(ref('welders'))
  // `toBe` asks for the very same object, so the group pushed above can't have been lost to a
  // rebuilt one.
  expect(affectedFor('EMPLOYEE_SET', groups)).toBe(groups)
  const described = { ...affectedFor('FREE_TEXT'), description: 'Visitors' }
  expect(affectedFor('FREE_TEXT', affectedFor('EVERYONE', described))).not.toHaveProperty('description')
  expect(affectedFor(undefined, groups)).toBeUndefined()
})

test('each distinct action has a score of its own, which outlives the others', () => {
  // The repeated `a` may give only one entry.
  const risk: Risk = { ...scored('Matrix'), riskResolverRefs: ['a', 'b', 'a'].map(ref) }
  const scores = () =>
    risk.riskScoringAfterActions!.map((one) => `${one.relatedEntity._id} ${one.riskScoring!.riskScore}`)
  updateAfterActionScores(risk)
  // Changed on the entry itself, as an input would do it. `changeScore` finds out later, by
  // comparing the entry with the risk's score.
  risk.riskScoringAfterActions![1]!.riskScoring!.riskScore = 4
  expect(scores()).toEqual(['a 12', 'b 4'])
  risk.riskResolverRefs = ['c', 'b'].map(ref)
  updateAfterActionScores(risk)
  expect(scores()).toEqual(['b 4', 'c 12'])
  // On its way to another score the risk may have that of an action.
  for (const score of [4, 25]) changeScore(risk, scored('Matrix', score).riskScoring)
  // In the first round `b` has 4 and the risk 12, so `b` is marked as entered, while `c` follows
  // the risk to 4. In the second round all three hold 4, and only that mark keeps `b` from
  // becoming 25 along with `c`.
  expect(scores()).toEqual(['b 4', 'c 25'])
  // Without a score of its own the risk has nothing to give to `d`, so only `c` stays, with its
  // 25.
  Object.assign(risk, { riskScoring: undefined, riskResolverRefs: ['c', 'd'].map(ref) })
  updateAfterActionScores(risk)
  expect(scores()).toEqual(['c 25'])
})

test('a new risk keeps its score, but not a method alone', () => {
  expect(newRiskToSend(scored('Matrix')).riskScoring?.riskScore).toBe(12)
  expect(newRiskToSend(scored('Matrix', 0)).riskScoring).toBeUndefined()
})

const steps = ['cut', 'weld'].map((step) => ({ operationRef: ref('build'), operationStepRef: ref(step) }))
// A department alone doesn't narrow the context, so the first case gives the company. An empty
// `zoneRefs` array does, being truthy, and then the department shows. Two steps of `build` name
// that operation once.
test.each<[Risk, string[]]>([
  [{ departmentRef: ref('press') }, ['company']],
  [{ departmentRef: ref('press'), zoneRefs: [] }, ['press']],
  [{ zoneRefs: [ref('yard')], operationReferences: steps }, ['yard', 'build']],
  [{ requirementStrategy: { dynamicGroupRefs: [ref('welders')] } }, ['welders']],
])('the context of %j is %j', (risk, names) => {
  expect(contextOf({ companyRef: ref('company'), ...risk }).map(({ name }) => name)).toEqual(names)
})

// The first list has both two methods and a risk without one, and so fixes which refusal comes
// first.
test.each<[Risk[], string | undefined]>([
  [[{}, scored('Matrix'), scored('FineKinney')], 'RISK.MULTIPLE_METHODS_DENY'],
  [[scored('Simple'), {}], 'RISK.METHOD_NOT_SET_DENY'],
  [[scored('Simple')], 'RISK.SIMPLIFIED_DENY'],
  [[scored('Matrix'), scored('Matrix')], undefined],
])('printing %j: %s', (risks, refusal) => expect(printRefusal(risks)).toBe(refusal))
