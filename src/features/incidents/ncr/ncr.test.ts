/*
 * Pins down the rules for findings: what is sent on saving, how a record that was read is put
 * right, which states a user may choose, which actions still matter, and how far back the list
 * opens. The rules are plain functions, so the cases pass in small objects and need no server or
 * page. Many cases sit right at a limit or vary one condition, to show which one decides.
 */
import { expect, test } from 'vitest'
import {
  calculateStates,
  getRelatedPreventives,
  listSince,
  machinerySelectionChanged,
  type Ncr,
  ncrClass,
  ncrToSave,
  normalizeNcr,
} from './ncr'

const action = { type: 'PREVENTIVE_ACTION', _id: 'a' }
/**
 * Its type resembles that of a finding but is neither an action nor a machine, so it serves as the
 * unrelated origin.
 */
const walk = { type: '.NonConformitySet', _id: 's' }

// An empty list shows that the actions are gone and reopens the finding, whereas a missing list
// tells nothing, so the state stays.
test.each([
  [[], 'Open'],
  [[walk], 'Open'],
  [[walk, action], 'ActionPlanned'],
  [undefined, 'ActionPlanned'],
])('a planned finding with the origins %j is saved as %s', (stemmingEntityRefs, state) => {
  expect(ncrToSave({ state: 'ActionPlanned', stemmingEntityRefs }).state).toBe(state)
})

test('what is sent differs from the form: a name that fits its field, and the approval', () => {
  // 900 characters are more than the 400 a name may have, and there is no name, so it has to be
  // cut from the description.
  const typed: Ncr = { state: 'AwaitingApproval', description: 'x'.repeat(900) }
  expect(ncrToSave(typed, { approves: true })).toMatchObject({ state: 'Open', name: 'x'.repeat(400) })
  // The form goes on using this object, so saving must work on a copy.
  expect(typed).toEqual({ state: 'AwaitingApproval', description: 'x'.repeat(900) })
})

test('a finding that was read with its actions and without a state is an open one of the plain class', () => {
  expect(normalizeNcr({ _class: 'dto.NcrWithPreventives', type: '.NcrWithPreventives' })).toEqual({
    _class: ncrClass,
    type: ncrClass,
    state: 'Open',
  })
})

const own = ['NCR_MODIFY_CREATEDBY_SELF']
const me = { _id: 'me' }
// Two things are needed: being in charge and the right in `own`. The second row has only the
// former, the fifth only the latter. In the fourth the origin alone puts the user in charge. The
// last two fail because nextStates has no entry for those states.
test.each<[Ncr, string[], string[]]>([
  [{ state: 'Open', createdByRef: me }, own, ['Completed']],
  [{ state: 'Open', createdByRef: me }, ['OTHERUSER_RELATED_DATA_MODIFY'], []],
  [{ state: 'ActionPlanned', supervisingUserRef: me }, own, ['Completed']],
  [{ state: 'Completed', origin: 'EMPLOYEE_USER' }, own, ['Open']],
  [{ state: 'Open', createdByRef: { _id: 'other' } }, own, []],
  [{ state: 'Open' }, [...own, 'OTHERUSER_RELATED_DATA_MODIFY'], ['Completed']],
  [{ state: 'AwaitingApproval', createdByRef: me }, own, []],
  [{ state: 'Refused', createdByRef: me }, own, []],
])('%j with the rights %j can become %j', (ncr, rights, states) => {
  expect(calculateStates(ncr, { ...me, hasPermission: (id) => rights.includes(id) })).toEqual(states)
})

// The type is matched whatever its case, and _class is used only where the type is missing, as in
// the third row.
test.each([
  ['Open', { _id: 'n', type: 'NCR' }, true],
  ['Suspended', { _id: 'n', type: '.NONconformity' }, true],
  ['Open', { _id: 'n', _class: ncrClass }, true],
  ['Completed', { _id: 'n', type: 'NCR' }, false],
  ['Open', { _id: 'other', type: 'NCR' }, false],
  ['Open', { _id: 'n', type: 'INCIDENT' }, false],
])('an action that is %s and stems from %j is asked about: %s', (state, origin, isAsked) => {
  // The unary plus turns true into a length of 1 and false into 0.
  expect(getRelatedPreventives({ _id: 'n' }, [{ state, stemmingEntityRefs: [origin] }])).toHaveLength(
    +isAsked,
  )
})

test('the machines among the origins follow the chosen ones, and other origins stay', () => {
  const [press, saw, crane] = ['press', 'saw', 'crane'].map((_id) => ({ _id, type: '.Machinery' }))
  const ncr: Ncr = {
    stemmingEntityRefs: [press!, { _id: 'untyped' }, saw!, walk],
    relatedMachineryRefs: [crane!, saw!],
  }
  machinerySelectionChanged(ncr)
  // The press is dropped because it is no longer chosen, the saw is kept without being doubled,
  // and the crane is added at the end. The untyped origin and the walk aren't taken for machines.
  expect(ncr.stemmingEntityRefs!.map(({ _id }) => _id)).toEqual(['untyped', 'saw', 's', 'crane'])
})

// The limits themselves belong to the longer span: 10,000 findings still give a month, 7000 give
// six months, and 3000 set no limit. A missing count is treated as 0.
test.each([
  [10_001, { weeks: 2 }],
  [10_000, { months: 1 }],
  [7000, { months: 6 }],
  [3000, undefined],
  [undefined, undefined],
])('with %s findings the list goes back %j', (count, since) => {
  expect(listSince(count)).toEqual(since)
})
