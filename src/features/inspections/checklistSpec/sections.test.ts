/*
 * Covers the rules for editing a checklist template: the standard scales, the names of choices,
 * moving questions, tidying before a save, spotting unfinished questions and picking the latest
 * revision. Sections are written as short text plans, which sectionsOf turns into records and
 * planOf turns back, so that a whole layout can be compared as one string.
 */
import { expect, test } from 'vitest'
import { checklistService } from './checklistService'
import type { ChecklistSpec, ChecklistSpecItem, ChecklistSpecSection, FieldDataType } from './checklistSpec'
import { choiceLabel } from './questions'
import { isUnfinished, moveItem, type Step, tidy } from './sections'
import { latestOf } from '@/core/records/revisions'
import { useRealTexts } from '@/ui/testTexts'

/** "ab|c" is two sections with the questions a, b and c. */
const sectionsOf = (plan: string): ChecklistSpecSection[] =>
  plan.split('|').map((ids) => ({ itemRefs: [...ids].map((_id) => ({ _id, name: 'earlier' })) }))
/**
 * An empty section leaves nothing between its bars, so "a||b" stands for three sections.
 */
const planOf = (sections: ChecklistSpecSection[]) =>
  sections.map(({ itemRefs }) => itemRefs!.map(({ _id }) => _id).join('')).join('|')

test.each([
  ['ONE_THREE', '1:1:NEGATIVE 2:2:NEUTRAL 3:3:POSITIVE'],
  ['ONE_FIVE', '1:1:NEGATIVE 2:2:NEUTRAL 3:3:NEUTRAL 4:4:NEUTRAL 5:5:POSITIVE'],
  ['EXISTING_NONEXISTING', 'EXISTING:1:POSITIVE NOT_EXISTING:0:NEGATIVE'],
  ['FAIL_PASS', 'PASS:1:POSITIVE FAIL:0:NEGATIVE'],
])('the scale %s ends with an answer that is not scored, and is shared with nobody', (id, wanted) => {
  // Spoils the first result on purpose; the second call must still give the original scores.
  for (const choice of checklistService.getStandardListOptions(id)!) choice.score = 99
  const choices = checklistService.getStandardListOptions(id)!
  // Taking NA off the end also leaves just the scored choices for the next comparison.
  expect(choices.pop()).toEqual({ choiceName: 'NA', excludeFromScoring: true, choiceEffect: 'NEUTRAL' })
  // The values are joined in the order in which the properties were created: name, score, effect.
  // Reordering them in the service would break this line.
  expect(choices.map((choice) => Object.values(choice).join(':')).join(' ')).toBe(wanted)
})

// On a plain object, "constructor" would find an inherited member; the Map of scales finds
// nothing.
test.each(['CUSTOM', 'constructor'])('%s is no scale', (id) => {
  expect(checklistService.getStandardListOptions(id)).toBeUndefined()
})

// Only the first name has a text of its own; the other two come back exactly as typed.
test.each([
  ['NOT_EXISTING', 'Missing'],
  ['OK', 'OK'],
  ['pH', 'pH'],
])('the choice %s is called "%s"', async (name, wanted) => {
  await useRealTexts('en')
  expect(choiceLabel(name)).toBe(wanted)
})

// At the edge of a section a question enters the neighbouring one: c moved back from "ab|cd" ends
// up behind b. An empty section counts as a stop of its own, and at the outer end nothing changes.
test.each<[string, string, Step, string]>([
  ['abc', 'b', -1, 'bac'],
  ['abc', 'b', 1, 'acb'],
  ['ab|cd', 'c', -1, 'abc|d'],
  ['ab|cd', 'b', 1, 'a|bcd'],
  ['a||b', 'a', 1, '|a|b'],
  ['a|b', 'a', -1, 'a|b'],
])('in %s, %s moved by %i makes %s', (plan, id, step, wanted) => {
  const sections = sectionsOf(plan)
  moveItem(sections, id, step)
  expect(planOf(sections)).toBe(wanted)
})

test('a save drops empty sections and questions nobody could answer, and keeps what could not be read', () => {
  const date: FieldDataType = { _class: '.DateFieldDataType' }
  const questions: ChecklistSpecItem[] = [
    { _id: 'a', name: 'Last refill', fieldDataType: date },
    { _id: 'b', name: '', fieldDataType: date },
    { _id: 'c', name: 'No choices', fieldDataType: { _class: '.ChoiceFieldDataType' } },
  ]
  // Four sections, two of them empty from the start. There is no question x in the map, so it
  // stands for one that could not be read.
  const spec: ChecklistSpec = { sections: sectionsOf('abx|||c') }
  tidy(spec, new Map(questions.map((one) => [one._id, one])))
  // The unnamed b and c without choices are gone, x has stayed, and of the four sections two are
  // left.
  expect(planOf(spec.sections!)).toBe('ax|')
  // The reference to a takes the current name of its question, while x keeps the name it had.
  expect(spec.sections![0]!.itemRefs!.map(({ name }) => name)).toEqual(['Last refill', 'earlier'])
})

const own = (choiceName: string, score?: number): FieldDataType => ({
  _class: '.ChoiceFieldDataType',
  choicesWithValues: [{ choiceName, score }],
})
// A maximum length of 0 means no limit, so 5 to 0 is complete, whereas a missing maximum is not.
// The date row keeps a blank choice from before, which must not count because the class decides
// which fields are checked.
test.each<[string, FieldDataType, { isScored?: boolean; isExtended?: boolean }, boolean]>([
  ['no type', {}, {}, true],
  ['a number from 0', { _class: '.NumberFieldDataType', minValue: 0 }, {}, false],
  ['a number without a minimum', { _class: '.NumberFieldDataType', maxValue: 9 }, {}, true],
  ['a number from 5 to 3', { _class: '.NumberFieldDataType', minValue: 5, maxValue: 3 }, {}, true],
  ['a text from 5 to 3 letters', { _class: '.TextFieldDataType', minLength: 5, maxLength: 3 }, {}, true],
  ['a text of any length', { _class: '.TextFieldDataType', minLength: 5, maxLength: 0 }, {}, false],
  ['a text without a maximum', { _class: '.TextFieldDataType', minLength: 0 }, {}, true],
  ['a date with choices from before', { ...own(''), _class: '.DateFieldDataType' }, {}, false],
  ['a long choice', own('x'.repeat(21)), {}, true],
  ['no score, unscored', own('Good'), {}, false],
  ['no score, scored', own('Good'), { isScored: true }, true],
  ['a score of 0', own('Bad', 0), { isScored: true }, false],
  ['no score, and no way to enter one', own('Good'), { isScored: true, isExtended: false }, false],
])('a question with %s', (_case, fieldDataType, rules, wanted) => {
  const question = { _id: 'a', name: 'State', fieldDataType }
  // The row's rules come last and override the defaults, which are unscored and extended.
  expect(isUnfinished(question, { isScored: false, isExtended: true, ...rules })).toBe(wanted)
})

test('the latest revision is the highest one in force, else the highest of all', () => {
  // All three are archived at first, and they are passed out of order so that the position cannot
  // decide.
  const [first, second, third] = [1, 2, 3].map((revisionNumber) => ({ revisionNumber, archived: true }))
  expect(latestOf([first!, third!, second!])).toBe(third)
  // Revision 2 wins over the higher 3 because it is the only one not archived.
  expect(latestOf([first!, third!, { revisionNumber: 2 }])).toEqual({ revisionNumber: 2 })
})
