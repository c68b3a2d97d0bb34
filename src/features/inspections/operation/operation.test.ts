/*
 * Checks how operations and steps become choices, how stored references find their way back to
 * them, and how related records are sorted below steps and into tables. The fixtures at the top
 * are shared by the tests, so no test may change them. The real texts and the module registration
 * are set up once, before the first test.
 */
import { beforeAll, expect, test } from 'vitest'
import { modules } from '@/features'
import { registerModules } from '@/framework/declaration/registerModules'
import { recordGroupsOf } from '@/framework/related/recordGroups'
import { isShown, type ValueColumn } from '@/framework/table/columns'
import { useRealTexts } from '@/ui/testTexts'
import type { Operation } from './operation'
import { choicesOf, chosenOf, referenceOf } from './operationChoices'
import {
  listedGroups,
  recordsOfStep,
  relatedColumns,
  type RelatedRecord,
  withRecords,
} from './relatedRecords'

// Loading the texts and registering the modules may take a while, hence the limit of 60 seconds
// for this hook.
beforeAll(async () => {
  await useRealTexts('en')
  registerModules(modules)
}, 60_000)

const [cut, weld] = [
  { _id: 's1', name: 'Cut' },
  { _id: 's2', name: 'Weld' },
]
/**
 * The small ç matters: Turkish order puts çelik between Cam and Dye, whereas a comparison by
 * character codes would put it last.
 */
const steel: Operation = { _id: 'a', name: 'çelik', steps: [cut, weld] }
const [dye, glass] = [
  { _id: 'b', name: 'Dye' },
  { _id: 'c', name: 'Cam' },
]
/**
 * The operations go in unsorted, so the expected order can come only from `choicesOf`.
 */
const choices = choicesOf([dye, steel, glass], 'tr')
const idsOf = (some: { itemId: string }[]) => some.map(({ itemId }) => itemId)

test('operations are offered in the order of the language, each before its steps', () => {
  // Cam is c, çelik is a with its steps a0 and a1, and Dye is b. The step ids are built from
  // positions, not from s1 and s2.
  expect(idsOf(choices)).toEqual(['c', 'a', 'a0', 'a1', 'b'])
  // `toStrictEqual` also rejects an `operationStepRef` key that is present but undefined.
  expect(referenceOf(choices[1]!)).toStrictEqual({ operationRef: steel })
  expect(referenceOf(choices[3]!)).toStrictEqual({ operationRef: steel, operationStepRef: weld })
})

test.each([
  ['listed', ['a1', 'b']],
  ['chosen', ['b', 'a1']],
] as const)('stored references are found by their ids, in the %s order', (order, found) => {
  // Two of the four references match nothing: one names a deleted operation, the other a deleted
  // step of an existing one. The latter must not fall back to the whole operation. The last
  // carries a different copy of the operation, which shows that ids are compared and not objects.
  const stored = [
    { operationRef: { _id: 'b' } },
    { operationRef: { _id: 'deleted' } },
    { operationRef: steel, operationStepRef: { _id: 'deleted' } },
    { operationRef: { _id: 'a', steps: [weld] }, operationStepRef: weld },
  ]
  expect(idsOf(chosenOf(choices, stored, order))).toEqual(found)
})

test('a record stands below each step that it names, and the operation itself is left alone', () => {
  const ofWhole = { _id: 'whole', operationReferences: [{ operationRef: steel }] }
  // These references name only the step, without the operation, which is enough to place the
  // record below both steps.
  const ofBoth = { _id: 'both', operationReferences: [cut, weld].map((step) => ({ operationStepRef: step })) }
  const ofOther = { _id: 'other', operationReferences: [{ operationStepRef: { _id: 'x' } }] }
  const before = structuredClone(steel)
  const tree = withRecords(steel, [ofWhole, ofBoth, ofOther])
  // The bare ids also show that `operationReferences` was taken off the copies. The record for the
  // whole operation is below neither step.
  expect(tree.steps?.map((step) => step.stemmingEntityRefs)).toEqual([[{ _id: 'both' }], [{ _id: 'both' }]])
  // All three stand below the operation itself, even the one that names an unknown step, as
  // `withRecords` takes the list it is given as belonging to the operation.
  expect(tree.stemmingEntityRefs).toHaveLength(3)
  expect(steel).toEqual(before)
  // A missing step id must not match the missing step of a reference to the whole operation.
  expect(recordsOfStep([ofWhole], undefined)).toEqual([])
})

test('sets of findings and empty types get no table', () => {
  const groups = recordGroupsOf({
    'com.halvestor.tulan.model.ncr.NonConformitySet': [{ _id: '1' }],
    Empty: [],
    Filled: [{ _id: '2' }],
  })
  expect(listedGroups(groups).map(({ type }) => type)).toEqual(['Filled'])
})

test.each<[RelatedRecord, string[]]>([
  [{}, []],
  [{ lostDays: 0, state: 'Open' }, ['lostDays', 'state']],
  [{ controlMeasures: 'Guard', riskScoring: { riskScore: 6 } }, ['controlMeasures', 'riskScoring']],
])('a first record %j adds the columns %j', (first, added) => {
  // The slice cuts off the two leading columns, reference and name, and the three closing ones,
  // creator, company and date. What remains depends on the first record; 0 lost days still counts
  // as a value.
  const shown = (relatedColumns(first) as ValueColumn<RelatedRecord>[]).filter(isShown)
  expect(shown.map(({ path }) => path).slice(2, -3)).toEqual(added)
})
