/*
 * Checks that stored answers survive being loaded into a form and saved again, and which element a
 * loaded form opens on. `decorate` joins the stored data with a template into a tree, and
 * `storedFields` turns that tree back into data, so the main measure is that both ends are equal.
 * The helpers write the stored shape by hand. Elements added in a test pass `checkEditing` before
 * saving, because the collected data leaves out whatever is still marked as new.
 */
import { beforeEach, expect, test } from 'vitest'
import { useRealTexts } from '@/ui/testTexts'
import { checkEditing } from './editing'
import { addNewElement, descendantsOf, getChildByCode, labelOf, rowsOf, type TreeElement } from './elements'
import type { FilledForm, FormTemplate, StoredAnswers } from './form'
import { decorate, type FormHolder, storedFields } from './formHolder'
import { textOf } from './rowReferences'
import { header, item, newFoodForm, reloaded, template } from './testForms'

beforeEach(() => useRealTexts('en'))

const answer = (name: string, value: unknown) => ({ [name]: { name, value } })
/**
 * Among the members of a header, `completed` is what tells a row from other elements, so it has to
 * be present even when false.
 */
const row = (code: string, more = {}) => ({ code, completed: false, ...answer('dangers', code), ...more })
const section = (name: string, data: unknown) => ({ name, data })
const silo = (...rows: unknown[]) => ({ food: { silo: section('silo', rows) } })

/**
 * Its items stand directly under a header, outside any row. The default and the template's text
 * are there to show that neither slips into answers that lack them.
 */
const checklist: FormTemplate = {
  _id: 'CHECK',
  type: 'FORM_TEMPLATE_GENERIC',
  baseElement: template.baseElement,
  children: [
    header('site', [
      item('lit', { valueType: 'BOOLEAN', defaultValue: true }),
      item('note', { value: 'From the template' }),
      { _class: '.FormStaticItem', code: 'law', value: '6331' },
    ]),
  ],
}

// Rows are matched from the end: `silo` has one row in the template, so of a, b and t1 the first
// two are added and t1 fills the template's own. A removed row among the added ones is kept as a
// disabled row, or its marker would be lost on saving. Number keys are positions: with rows at 0,
// 2 and 3, the header `h` returns to place 1, although JavaScript lists number keys first.
test.each<[string, StoredAnswers, FormTemplate?]>([
  ['added rows before the row of the template', silo(row('a'), row('b', { completed: true }), row('t1'))],
  ['the only row removed', silo('__DISABLED')],
  ['a removed row among the added ones', silo(row('a'), '__DISABLED', row('b'), row('t1'))],
  ['a default and a text of the template cleared', silo({ code: 't1', completed: false })],
  ['zero, and a removed item', silo(row('t1', { ...answer('severity', 0), precautions: '__DISABLED' }))],
  ['fields that the row model lacks', silo(row('a', { ...answer('region', ['A']), source: 7 }), row('t1'))],
  ['a removed header of the template', { food: { silo: '__DISABLED' } }],
  [
    'own headers on two levels, one of them removed',
    {
      farm: {
        z: section('Z', { y: section('Y', [row('a')]), x: section('X', [row('b')]) }),
        w: '__DISABLED',
      },
    },
  ],
  ['rows without a header', { farm: [row('a'), row('b')] }],
  [
    'a header among rows',
    { farm: { 0: row('a'), h: section('H', [row('b')]), 2: row('c'), 3: '__DISABLED' } },
  ],
  ['a first-level element that the template has lost', { gone: { h: section('H', [row('a')]) } }],
  ['items outside rows', { site: { ...answer('lit', false), law: '6331' } }, checklist],
  ['an own header below the template', { own: section('Own', [row('a')]), site: { law: '1' } }, checklist],
])('loaded and saved untouched, the answers are equal: %s', (_case, data, on = template) => {
  // The template is shared by the cases, so a change made to it while loading would leak into the
  // next one.
  const before = JSON.stringify([on, data])
  for (const editable of [true, false])
    expect(storedFields(decorate(on, { filledForm: { data }, editable })).data).toEqual(data)
  expect(JSON.stringify([on, data])).toBe(before)
})

test('a field is called what the template calls it, and keeps its stored name', () => {
  const data = silo({
    code: 't1',
    completed: false,
    dangers: { name: 'Tehlike', value: 'Dust' },
    ...answer('region', 'A'),
  })
  // Loading moves the template's name into `label` and keeps the stored one as `name`. The field
  // is thus shown as "dangers" and saved again as "Tehlike".
  const form = decorate(template, { filledForm: { data } })
  const [first] = rowsOf(form.selectedElement!)
  expect(['dangers', 'region'].map((code) => labelOf(getChildByCode(first!, code)!))).toEqual([
    'dangers',
    'region',
  ])
  expect(storedFields(form).data).toEqual(data)
})

const outline = ({ selectedElement }: FormHolder) =>
  descendantsOf(selectedElement!, false).map((one) =>
    one.kind === 'row' ? textOf(one, 'dangers') : one.name,
  )

function add(parent: TreeElement, text: string, asHeader = false): TreeElement {
  const added = addNewElement(parent, { rowModel: template.baseElement, asHeader })!
  if (added.kind === 'header') added.name = text
  else getChildByCode(added, 'dangers')!.value = text
  // Without this step the element would keep its `isNew` mark and be missing from the saved data.
  expect(checkEditing(added)).toBe(true)
  return added
}

test('what is added stands first, and comes back in that order with its own codes', () => {
  const form = newFoodForm()
  const root = form.selectedElement!
  const first = root.children[0]!
  add(first, 'Noise')
  add(first, 'Heat')
  add(add(first, 'Roof', true), 'Fall')
  add(add(root, 'Yard'), 'Ice')
  add(add(root, 'Office'), 'Cables')
  // Each addition goes in front of the earlier ones, so the order is the reverse of the calls:
  // Office before Yard, and Roof before Heat before Noise.
  const expected = ['Office', 'Cables', 'Yard', 'Ice', 'silo', 'Roof', 'Fall', 'Heat', 'Noise', 'Dust']
  expect(outline(form)).toEqual(expected)

  // The second round trip shows that a tree built from storage is saved in the same order as one
  // built by hand.
  const again = reloaded(reloaded(form))
  expect(outline(again)).toEqual(expected)
  const codes = rowsOf(again.selectedElement!).map(({ code }) => code)
  expect(codes).toEqual(rowsOf(root).map(({ code }) => code))
  // The six rows are Cables, Ice, Fall, Heat, Noise and Dust. None may keep 'base', the code of
  // the row model.
  expect(new Set(codes).size).toBe(6)
  expect(codes).not.toContain('base')
  expect(again.context.maxNamedElementDepth).toBe(2)
})

test('defaults fill a new form and a new row of a loaded one', () => {
  const probabilities = ({ selectedElement }: FormHolder) =>
    rowsOf(selectedElement!).map((one) => getChildByCode(one, 'probability')!.value)
  expect(probabilities(newFoodForm())).toEqual([3.5])
  const loaded = decorate(template, { filledForm: { data: silo(row('a'), row('t1')) } })
  add(loaded.selectedElement!.children[0]!, 'New')
  // The new row stands first and takes the default. The loaded rows stay empty, because a value
  // missing from stored answers counts as cleared.
  expect(probabilities(loaded)).toEqual([3.5, undefined, undefined])
})

// The stored sub-template opens again only if no answers lie outside it. With answers under
// `farm`, the whole template opens, and that has no code.
test.each<[FilledForm, string | undefined]>([
  [{ data: { food: {} }, subTemplateId: 'food' }, 'food'],
  [{ data: {}, subTemplateId: 'food' }, 'food'],
  [{ data: { food: {} } }, undefined],
  [{ data: { food: {}, farm: [row('a')] }, subTemplateId: 'food' }, undefined],
])('where the whole template can be filled in, %j opens on %s again', (filledForm, code) => {
  const form = decorate({ ...template, firstLevelSelectionMandatory: false }, { filledForm })
  expect(form.selectedElement!.code).toBe(code)
})

// Stored answers go before the company's activity code: 10.73 alone selects `food`, but not once
// `farm` has answers. `autoSelected` is true only where the code made the choice.
test.each([
  [{ company: { naceCodeId: '10.73' } }, 'food', true],
  [{ company: { naceCodeId: '62.10' } }, 'farm', false],
  [{ company: { naceCodeId: '10.73' }, filledForm: { data: { farm: [row('a')] } } }, 'farm', false],
  [{ filledForm: { data: {}, subTemplateId: 'food' } }, 'food', false],
])('%j selects %s', (setting, code, autoSelected) => {
  const form = decorate(template, setting)
  expect([form.selectedElement!.code, form.autoSelected]).toEqual([code, autoSelected])
})
