/*
 * Two reloaded copies of one form are changed separately, merged as records, and the result is
 * laid into the copy that still has a row open. The helpers look rows and items up afresh at each
 * call, so they also see what the renewal has put in the tree.
 */
import { expect, test } from 'vitest'
import { mergeRecord } from '@/core/records/mergeRecord'
import { cancelEditing, startEditing } from './editing'
import { addNewElement, getChildByCode, rowsOf, type TreeElement } from './elements'
import type { FilledForm } from './form'
import { decorate, type FormHolder, rowModelOf, storedFields } from './formHolder'
import { renewTree } from './renewTree'
import { newFoodForm, reloaded, template } from './testForms'

const sectionOf = (form: FormHolder) => form.selectedElement!.children[0]!
const rowsIn = (form: FormHolder) => rowsOf(form.selectedElement!)
const itemOf = (row: TreeElement | undefined, code: string) => getChildByCode(row!, code)!

function addRow(form: FormHolder, hazard: string): void {
  const row = addNewElement(sectionOf(form), { rowModel: rowModelOf(form) })
  itemOf(row, 'dangers').value = hazard
}
const hazardsIn = (form: FormHolder) => rowsIn(form).map((row) => itemOf(row, 'dangers').value)

test('an open form gets the rows of a colleague, and keeps what is being typed into it', () => {
  const first = newFoodForm()
  for (const hazard of ['Heat', 'Noise']) addRow(first, hazard)
  const [mine, theirs] = [reloaded(first), reloaded(first)]
  // Taken before either copy changes, as the merge needs the common starting point to tell whose
  // change is whose.
  const before = storedFields(mine) as FilledForm

  addRow(theirs, 'Gas')
  // New rows come in front, so this copy now runs Gas, Noise, Heat, Dust: index 1 is Noise, and
  // index 2, removed below, is Heat.
  itemOf(rowsIn(theirs)[1], 'precautions').value = 'Ear plugs'
  rowsIn(theirs)[2]!.disabled = true

  addRow(mine, 'Fall')
  const [, open] = rowsIn(mine)
  startEditing(open!)
  itemOf(open, 'dangers').value = 'Loud noise'

  const newest = storedFields(theirs) as FilledForm
  const { record } = mergeRecord(before, storedFields(mine) as FilledForm, newest)
  renewTree(mine.selectedElement!, decorate(template, { filledForm: record }).selectedElement!)

  expect(storedFields(mine).data).toEqual(record.data)
  expect(hazardsIn(mine)).toEqual(['Gas', 'Fall', 'Loud noise', 'Heat', 'Dust'])
  expect(rowsIn(mine).map(({ disabled }) => !!disabled)).toEqual([false, false, false, true, false])
  expect([!!open!.editing, itemOf(open, 'precautions').value]).toEqual([true, 'Ear plugs'])
  // Cancelling drops only what was typed here; the colleague's precaution has become part of what
  // Cancel goes back to.
  cancelEditing(open!)
  expect([itemOf(open, 'dangers').value, itemOf(open, 'precautions').value]).toEqual(['Noise', 'Ear plugs'])
})
