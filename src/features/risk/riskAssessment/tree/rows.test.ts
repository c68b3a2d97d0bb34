/*
 * Checks how the rows of a form react to their values, their fields and the scoring method, and
 * what a corrective action takes over from its row. Forms are changed in place by `applyMethod`
 * and the field functions, then read back as lists of codes or as score texts. The order of calls
 * therefore matters: a method applied later also changes rows that already exist. English texts
 * are set before each test, because many expectations are displayed words.
 */
import { beforeEach, expect, test } from 'vitest'
import { useRealTexts } from '@/ui/testTexts'
import { addNewElement, arrange, getChildByCode, getLiteralValue, isValid, rowsOf } from './elements'
import { childrenOf, type FormElement } from './form'
import { decorate, type FormHolder, proposedElement, rowModelOf } from './formHolder'
import { calculateRiskScore } from './riskValues'
import {
  addFieldToBaseElementOverride,
  applyMethod,
  baseElementOverrideChanged,
  removeFieldFromBaseElementOverride,
  rowsLosingScore,
  selectElement,
  takeKestraFields,
} from './rowFields'
import { actionFromRow, answersOthers } from './rowReferences'
import { item, newFoodForm, riskRow } from './testForms'

beforeEach(() => useRealTexts('en'))

const codesOf = (fields: FormElement[]) => fields.map(({ code }) => code).join(' ')
/**
 * Makes a row outside any form, with one item for each entry, coded by its key. The optional code
 * is for tests in which the row's identity counts.
 */
const rowWith = (values: Record<string, unknown>, code?: string) =>
  arrange(
    riskRow(
      Object.entries(values).map(([field, value]) => item(field, { value })),
      code,
    ),
  )

// What counts as empty depends on the type: 0 answers a FLOAT but not a DATE, and false answers a
// BOOLEAN. A FILE or a disabled item passes without a value. Validity and text are judged
// separately, so the DATE with 0 is invalid and still reads "0".
test.each<[FormElement, boolean, string]>([
  [{ valueType: 'FLOAT', value: 0 }, true, '0'],
  [{ valueType: 'FLOAT', value: '' }, false, 'Not specified'],
  [{ valueType: 'FILE' }, true, 'Not specified'],
  [{ valueType: 'DATE', value: 0 }, false, '0'],
  [{ valueType: 'BOOLEAN', value: false }, true, 'No'],
  [{ valueType: 'EXISTS', value: 1 }, true, 'Present'],
  [{ valueType: 'BOOLEAN_NA', value: 'na' }, true, 'Not applicable'],
  [{ multipleValues: true, value: [] }, false, 'Not specified'],
  [{ multipleValues: true, value: ['a', 'b'] }, true, 'a, b'],
  [{ disabled: true }, true, 'Not specified'],
])('a required item %j is valid: %s, and reads "%s"', (fields, valid, text) => {
  const element = arrange(item('x', { ...fields, required: true }))
  expect([isValid(element), getLiteralValue(element)]).toEqual([valid, text])
})

const controls = { technical_precautions_score: 3, training_score: 3, ppe_score: 3, past_incidents_score: 3 }

// MATRIX multiplies two factors, 3 × 4 = 12, accepts the text '4' and ignores the frequency.
// FINE_KINNEY multiplies three: 0.5 × 6 × 3 = 9, and 7 × 0.2 × 3 = 4.2, which reads "4,20". A
// missing factor or a severity of 0 gives a message instead of a score. With the last argument
// true, the probability after the action counts while the severity stays 3 for lack of a newer
// one, so 3 × 1 = 3. In both KESTRA cases the digit is severity plus effect: 2 + 1 = 3 and 5 + 2 =
// 7.
test.each<[string, Record<string, unknown>, string, boolean?]>([
  ['MATRIX', { severity: 3, probability: '4', frequency: 6 }, '3 / 4 : 12 (Medium)'],
  ['FINE_KINNEY', { severity: 0.5, probability: 6, frequency: 3 }, '0,5 / 6 / 3 : 9 (Negligible risk)'],
  ['FINE_KINNEY', { severity: 7, probability: 0.2, frequency: 3 }, '7 / 0,2 / 3 : 4,20 (Negligible risk)'],
  ['FINE_KINNEY', { severity: 7, probability: 6 }, 'No frequency entered'],
  ['MATRIX', { severity: 0, probability: 4 }, 'Not entered'],
  ['MATRIX', { severity: 3, probability: 4, probabilityOnActionTaken: 1 }, '3 / 1 : 3 (Low)', true],
  ['MATRIX', { severity: 3, probability: 4, probabilityOnActionTaken: null }, 'Not entered', true],
  ['SIMPLIFIED', { riskScore: 3 }, 'Critical'],
  ['KESTRA', { severity: 2, effect_score: 1, probability: 14, probability_letter: 'B' }, '3B (Low)'],
  [
    'KESTRA',
    { ...controls, legislationConformity_score: 3, probability: 3, severity: 5, effect_score: 2 },
    '7F (Very high)',
  ],
])('%s scores %j as "%s"', (method, values, text, isAfter = false) => {
  expect(calculateRiskScore(rowWith(values), method, isAfter)).toBe(text)
})

/**
 * The pool from which the other fields of a group are taken. Its order differs from that of the
 * groups expected below, so the order of a group can't come from here.
 */
const available = [
  'dangers frequency probability severity probabilityOnActionTaken severityOnActionTaken',
  'legislation_conformity_score probabilityLetter',
].flatMap((codes) => codes.split(' ').map((code) => item(code)))

// The field that was asked for stands first and the rest of its group follows. SIMPLIFIED has no
// companions for `probability`, so it comes alone.
test.each([
  ['FINE_KINNEY', 'probability', 'probability severity frequency'],
  ['MATRIX', 'probabilityOnActionTaken', 'probabilityOnActionTaken severityOnActionTaken'],
  ['SIMPLIFIED', 'probability', 'probability'],
  [
    'KESTRA',
    'probabilityLetter',
    'probabilityLetter frequency legislation_conformity_score probability severity',
  ],
])('under %s the field %s comes and goes with its group', (method, code, group) => {
  const form = newFoodForm()
  applyMethod(form, method)
  for (const field of ['dangers', code]) addFieldToBaseElementOverride(form, item(field), available)
  expect(codesOf(childrenOf(rowModelOf(form)))).toBe(`dangers ${group}`)
  // The last field is mostly a companion, not the one that was added, and removing it still has to
  // take out the whole group. `dangers` belongs to no group and stays.
  removeFieldFromBaseElementOverride(form, form.baseElementOverrideChildren.at(-1)!)
  expect(codesOf(childrenOf(rowModelOf(form)))).toBe('dangers')
})

test('the row fields of a stored form are added to, until the standard ones are chosen again', () => {
  const { template } = newFoodForm()
  const children = ['dangers', 'severity'].map((code) => item(code))
  const form = decorate(template, { filledForm: { baseElementOverride: { code: 'row', children } } })
  // The new field joins the two that were stored with the form, instead of starting a fresh list.
  addFieldToBaseElementOverride(form, item('legislation_conformity_score'), available)
  expect(codesOf(childrenOf(rowModelOf(form)))).toBe('dangers severity legislation_conformity_score')
  baseElementOverrideChanged(form, [])
  expect(rowModelOf(form)).toEqual(template.baseElement)
})

/**
 * Uses the row model as it is at the time of the call, so calls before and after a change of
 * method show both models.
 */
const addRow = (form: FormHolder) =>
  addNewElement(form.selectedElement!.children[0]!, { rowModel: rowModelOf(form) })!

// An answered `legislation` survives in the row that holds it, while `ppe_score` goes even when
// answered. A row added afterwards has neither.
test.each([
  ['ppe_score', 'dangers severity probability'],
  ['legislation', 'dangers severity probability legislation'],
])('after leaving Kestra with an answer to %s, the row fields are %s', (answered, fields) => {
  const form = newFoodForm()
  applyMethod(form, 'MATRIX')
  // Under MATRIX `severity` brings `probability` along, hence the third code in the expected
  // lists, which the Kestra fields below don't name.
  for (const field of ['dangers', 'severity']) addFieldToBaseElementOverride(form, item(field), available)
  applyMethod(form, 'KESTRA')
  takeKestraFields(
    form,
    ['dangers', 'severity', 'ppe_score', 'legislation'].map((code) => item(code)),
  )
  const row = addRow(form)
  getChildByCode(row, answered)!.value = 2
  applyMethod(form, 'MATRIX')
  expect(codesOf(row.children)).toBe(fields)
  expect(codesOf(addRow(form).children)).toBe('dangers severity probability')
})

// Between the two matrix methods the values stay and only the wording of 12 and 3 changes. Coming
// from FINE_KINNEY both scores are lost. Without an earlier method the values are kept.
test.each([
  ['FINE_KINNEY', 'MATRIX', 'Not entered', 'Not entered'],
  ['MATRIX', 'PEAR_MATRIX_COMBINED', '3 / 4 : 12 (Notable (ALARP))', '3 / 1 : 3 (Acceptable)'],
  [undefined, 'MATRIX', '3 / 4 : 12 (Medium)', '3 / 1 : 3 (Low)'],
])('a row scored by %s reads under %s "%s", and after its action "%s"', (from, to, ...scores) => {
  const form = newFoodForm()
  form.context.method = from
  form.selectedElement!.children[0]!.children = [
    rowWith({ severity: 3, probability: 4, probabilityOnActionTaken: 1 }),
  ]
  // Asked before `applyMethod`, which changes the rows. The single row counts once, although it
  // loses two scores.
  expect(rowsLosingScore(form, to)).toHaveLength(scores[0] === 'Not entered' ? 1 : 0)
  applyMethod(form, to)
  const [row] = rowsOf(form.selectedElement!)
  expect([false, true].map((isAfter) => calculateRiskScore(row!, to, isAfter))).toEqual(scores)
})

test('the PEAR matrix adds its categories to every row, once', () => {
  const form = newFoodForm()
  // The second visit to the PEAR method would show a category field twice if it were added without
  // looking for an existing one.
  for (const method of ['PEAR_MATRIX_COMBINED', 'MATRIX', 'PEAR_MATRIX_COMBINED']) applyMethod(form, method)
  expect(codesOf(rowsOf(form.selectedElement!)[0]!.children)).toBe(
    'dangers precautions probability consequenceTaxonomy severity preventive consequenceTaxonomyOnActionTaken',
  )
})

test('chosen row fields stay with a company whose template is the same, and go with another template', () => {
  const form = newFoodForm()
  addFieldToBaseElementOverride(form, item('dangers'), [])
  // Both selections run on the same form in turn, so the first has to keep the chosen field for
  // the second to show that it is dropped.
  const chosen = ['10.2', '01.1'].map((naceCodeId) => {
    selectElement(form, proposedElement(form.template, form.templateArranged, { naceCodeId }))
    return codesOf(form.baseElementOverrideChildren)
  })
  expect(chosen).toEqual(['dangers', ''])
})

/**
 * The host stands for revision f3 of the original f1, which lets the tests tell the two ids apart.
 * Saving does nothing and the field check passes.
 */
function openForm() {
  const form = newFoodForm()
  Object.assign(form.context, { method: 'MATRIX', taskRef: { _id: 'task', type: 'TASK' } })
  const [save, checkFields] = [async () => {}, async () => true]
  const host = { formId: 'f3', originalEntityId: 'f1', preventivesCache: new Map(), save, checkFields }
  return { form, host }
}

test('an action takes the measures and score of its row, and a row with the code of its model gets its own', () => {
  const precautions = 'x'.repeat(250)
  const row = rowWith({ dangers: 'Dust', precautions, severity: 3, probability: 4 }, 'base')
  // The 250 characters exceed the limit of 200, so the name is cut and the whole text becomes the
  // description. `actionFromRow` runs before the expected object is built, so `row.code` there is
  // already the new id and no longer 'base'.
  expect(actionFromRow(openForm(), row)).toMatchObject({
    name: `${'x'.repeat(200)}...`,
    description: precautions,
    riskScoring: { _class: '.MatrixRiskScoring', severity: 3, probability: 4, riskScore: 12 },
    stemmingEntityRefs: [
      { _id: 'f3', name: 'Assessment', type: 'FILLED_FORM' },
      { _id: row.code, parentId: 'f3', name: 'Dust' },
      { _id: 'task' },
    ],
  })
  expect(row.code).toMatch(/^[0-9a-f]{24}$/)
})

// The origin with the row's code names f2 as its parent, so f2 counts as the form's own although
// the host knows only f3 and f1. The task is its own too. A finding or another row is not, and one
// such origin is enough.
test.each([
  [['f2', 'task'], false],
  [['f2', 'finding'], true],
  [['f2', 'another row'], true],
])('an action made in revision f2 that also stems from %j answers others: %s', (ids, answer) => {
  const stemmingEntityRefs = [{ _id: 'r', parentId: 'f2' }, ...ids.map((_id) => ({ _id }))]
  expect(answersOthers(openForm(), rowWith({}, 'r'), { stemmingEntityRefs })).toBe(answer)
})
