/*
 * Checks the rules for answering a checklist: arranging questions into sections, scoring, what an
 * answer lacks, its limits, and merging with answers already stored. Many cases build their
 * answers with answersTo, change them with setValue or takeOver and then look at the score, the
 * gaps or whether storing is needed. The last two tests cover which templates fit an inspected
 * entity and how a name follows the date.
 */
import { expect, test } from 'vitest'
import { useRealTexts } from '@/ui/testTexts'
import { checklistService } from '../checklistSpec/checklistService'
import type { ChecklistSpecItem, ChoiceWithValue } from '../checklistSpec/checklistSpec'
import {
  arrange,
  calculateScore,
  itemToSend,
  lacksOf,
  limitProblem,
  mayInspect,
  nameFor,
  needsStoring,
  setValue,
  takeOver,
} from './checklist'
import type { InspectionChecklistItem } from './inspection'

// The limit messages below are compared as English wording, so the texts must be loaded before the
// tests run.
await useRealTexts('en')

type Question = Omit<ChecklistSpecItem, '_id'>
const choice = (choicesWithValues?: ChoiceWithValue[], itemWeight?: number): Question => ({
  itemWeight,
  fieldDataType: { _class: '.ChoiceFieldDataType', choicesWithValues },
})
const yesNo = (weight?: number) => choice(checklistService.getStandardListOptions('YESNO'), weight)
/**
 * Its type is now text, yet the choices are still there; the score must ignore them.
 */
const onceAChoice: Question = { fieldDataType: { ...yesNo().fieldDataType, _class: '.TextFieldDataType' } }

/**
 * A question gets its position as id, q0, q1 and so on, which is what a stored answer names in
 * specItemRef. With a single section, [0] holds all answers.
 */
function answersTo(given: Question[], stored: InspectionChecklistItem[] = []) {
  const questions = given.map((question, index) => ({ ...question, _id: `q${index}` }))
  return arrange({ sections: [{ sectionName: 'A', itemRefs: questions }] }, questions, {}, stored)[0]!.answers
}

// Expected are score, maximum and percentage. In the first row a weight of 0 counts as 1 and NA
// drops out, so YES earns 2 of 2 + 1 = 3, or 67 percent; in the last, 57 of 200 is 28.5, which
// becomes 29.
test.each<[string, Question[], (string | undefined)[], number[]]>([
  ['weights, and an excluded answer', [yesNo(2), yesNo(0), yesNo()], ['YES', 'NO', 'NA'], [2, 3, 67]],
  ['an open question lowers the result', [yesNo(), yesNo()], ['YES', undefined], [1, 2, 50]],
  ['nothing applies', [yesNo()], ['NA'], [0, 0, 0]],
  ['choices left over from an earlier type', [onceAChoice], ['YES'], [0, 0, 0]],
  ['a half is rounded up', [yesNo(57), yesNo(143)], ['YES', 'NO'], [57, 200, 29]],
])('score: %s', (_name, questions, values, expected) => {
  const answers = answersTo(questions)
  for (const [index, value] of values.entries()) {
    // An earlier answer must leave nothing behind.
    if (value) setValue(answers[index]!, 'YES')
    setValue(answers[index]!, value)
  }
  // Object.values reads by position, so the order of the keys in the result matters here.
  expect(Object.values(calculateScore(answers))).toEqual(expected)
})

test('numbered sections lead, sections of one name are joined, and missing questions are skipped', () => {
  const listed = { a: 'A', b: '10', c: '2', d: 'A', e: '02', gone: 'Empty' }
  const sections = Object.entries(listed).map(([_id, sectionName]) => ({ sectionName, itemRefs: [{ _id }] }))
  const questions = [...'edcba'].map((_id) => ({ _id }))
  const shown = arrange({ sections }, questions, {}).flatMap(({ sectionName, answers }) =>
    answers.map(({ item, question }) => `${sectionName} ${item.displayIndex} ${question._id}`),
  )
  // 2 comes before 10, so these names are ordered as numbers, while 02 is treated as text and
  // stays after A. Within A the references set the order, although the questions were passed in
  // reverse.
  expect(shown).toEqual(['2 1.1 c', '10 2.1 b', 'A 3.1 a', 'A 3.2 d', '02 4.1 e'])
})

test('an answer lacks what its choice asks for, and zero is an answer', () => {
  const strict = { choiceName: 'Bad', requiresComment: true, requiresPhoto: true, requiresFinding: true }
  const [answer, number] = answersTo([
    choice([strict, { choiceName: 'Good' }]),
    { fieldDataType: { _class: '.NumberFieldDataType' } },
  ])
  // An open question lacks its answer but still counts as valid to send; a chosen answer with gaps
  // does not.
  expect([lacksOf(answer!), itemToSend(answer!).isValid]).toEqual([['ANSWER'], true])
  setValue(answer!, 'Bad')
  answer!.item.comment = '  '
  expect([lacksOf(answer!), itemToSend(answer!).isValid]).toEqual([['COMMENT', 'PHOTO', 'FINDING'], false])
  setValue(answer!, 'Good')
  setValue(number!, 0)
  expect([lacksOf(answer!), lacksOf(number!)]).toEqual([[], []])
})

// An upper limit of null or 0 sets none, as 1000 and 7 pass; limits on a date question are
// ignored.
test.each<[ChecklistSpecItem['fieldDataType'], string | number, string | undefined]>([
  [{ _class: '.NumberFieldDataType', minValue: 5, maxValue: 10 }, 3, 'At least 5'],
  [{ _class: '.NumberFieldDataType', minValue: 5, maxValue: 10 }, 10.5, 'At most 10'],
  [{ _class: '.NumberFieldDataType', minValue: 5, maxValue: null! }, 1000, undefined],
  [{ _class: '.NumberFieldDataType', minValue: 5, maxValue: 0 }, 7, undefined],
  [{ _class: '.TextFieldDataType', minLength: 5, maxLength: 10 }, 'None', 'At least 5 characters'],
  [{ _class: '.TextFieldDataType', minLength: 0, maxLength: 0 }, 'None', undefined],
  [{ _class: '.DateFieldDataType', minValue: 5 }, 3, undefined],
])('to a question with %j the answer %j is refused with: %s', (fieldDataType, value, problem) => {
  const [answer] = answersTo([{ fieldDataType }])
  setValue(answer!, value)
  expect(limitProblem(answer!)).toBe(problem)
  expect(lacksOf(answer!)).toEqual(problem ? ['LIMITS'] : [])
})

test('a stored answer that is no choice any more keeps its score, and is not sent again', () => {
  const stored = {
    _id: 'i',
    specItemRef: { _id: 'q0' },
    fieldValue: { value: 'Evet' },
    score: 1,
    weightedScore: 3,
  }
  const answers = answersTo([yesNo(3)], [stored])
  expect([calculateScore(answers).score, needsStoring(answers[0]!)]).toEqual([3, false])
})

test('a colleague’s answer takes the place of an open one, and joins what was entered here', () => {
  const stored = { _id: 'theirs', fieldValue: { value: 'Hayır' }, comment: 'Seen' }
  const [open, entered] = answersTo([yesNo(3), yesNo(3)])
  setValue(entered!, 'Evet')
  for (const answer of [open!, entered!]) takeOver(answer, stored)
  expect(open!.item).toMatchObject({ _id: 'theirs', fieldValue: { value: 'Hayır' }, comment: 'Seen' })
  expect(entered!.item).toMatchObject({ _id: 'theirs', fieldValue: { value: 'Evet' }, comment: 'Seen' })
  // The open one now equals the stored answer; the entered one keeps its own value under the
  // stored id and still has to be sent.
  expect([open!, entered!].map(needsStoring)).toEqual([false, true])
})

test('an answer that arrived although the line was lost can be taken back', () => {
  const [answer] = answersTo(
    [yesNo()],
    [{ _id: 'i', specItemRef: { _id: 'q0' }, fieldValue: { value: 'YES' } }],
  )
  setValue(answer!, 'NO')
  const arrived = itemToSend(answer!)
  // What was sent is remembered here. The server's value matches it, so NO is known to come from
  // this side and the later YES wins, while the comment is taken over.
  answer!.sent = [arrived]
  setValue(answer!, 'YES')
  takeOver(answer!, { ...arrived, comment: 'Theirs' })
  expect(itemToSend(answer!)).toMatchObject({ fieldValue: { value: 'YES' }, comment: 'Theirs' })
  expect(needsStoring(answer!)).toBe(true)
})

test.each([
  ['com.halvestor.tulan.model.company.Zone', true],
  ['.Zone', true],
  ['ZONE', true],
  ['.Machinery', false],
])('a template for zones and a reference of type %s', (type, fits) => {
  const spec = { restrictToClasses: ['com.halvestor.tulan.model.company.Zone'] }
  expect(mayInspect(spec, { inspectedEntityRef: { _id: 'z', type } })).toBe(fits)
})

test.each([
  ['04-03-2025 inspection', '05-03-2025 inspection'],
  ['Night shift', 'Night shift'],
])('the name "%s" after a change of date', (name, expected) => {
  // Months count from 0, so this is 5 March; a leading date is replaced, another name stays.
  expect(nameFor({ name, creationDate: new Date(2025, 2, 5).getTime() })).toBe(expected)
})
