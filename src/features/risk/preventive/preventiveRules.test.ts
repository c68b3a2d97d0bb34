/*
 * Checks the pure rules of an action without mounting a form: converting working time, choosing
 * the state and the data to save, offering behaviours and joining origins. Most cases are tables
 * whose last values are the expected results.
 */
import { beforeAll, expect, test } from 'vitest'
import { useRealTexts } from '@/ui/testTexts'
import { offeredBehaviours } from './behaviours'
import type { Preventive } from './preventive'
import { lacksRootCause, preparePreventive, storedPreventive } from './preventiveRules'
import { addStemming, removeStemming } from './stemming'

const user = { _id: 'u1', name: 'Emre' }
// The duration test looks for untranslated keys, so it needs real texts.
beforeAll(() => useRealTexts('en'))

// The largest unit with a whole amount wins. 864,000,000 ms are 240 hours: 1.5 months of 160
// hours, so not months, but exactly 6 weeks of 40. 20 hours are no whole number of days and stay
// hours.
test.each([
  [28_800_000, 1, 'DAY'],
  [144_000_000, 1, 'WEEK'],
  [576_000_000, 1, 'MONTH'],
  [720_000_000, 5, 'WEEK'],
  [864_000_000, 6, 'WEEK'],
  [1_152_000_000, 2, 'MONTH'],
  [72_000_000, 20, 'HOUR'],
  [1_800_000, 0.5, 'HOUR'],
  [1_000_001, 1_000_001 / 3_600_000, 'HOUR'],
  [0, undefined, 'DAY'],
])('%d ms of working time are %s %s, and are saved unchanged', (durationInMilliseconds, amount, unit) => {
  const action: Preventive = { durationInMilliseconds }
  preparePreventive(action)
  expect([action.durationAmount, action.durationTimeUnit]).toEqual([amount, unit])
  // An untranslated unit would still carry its key, such as FORMS.DAY. Zero working time has no
  // unit text, hence the fallback.
  expect(action.durationAmountUnit ?? '').not.toContain('FORMS')
  // Goes back from amount and unit to milliseconds. The odd 1,000,001 shows that rounding undoes
  // the fraction; for 0 there is no amount, so the original value is kept.
  expect(storedPreventive(action, { user }).durationInMilliseconds).toBe(durationInMilliseconds)
})

// Only a missing or open state gives way to waiting for the task. The date is cleared by the state
// before that change, so an open action loses it even when it is saved as waiting.
test.each<[Preventive['state'], boolean, Preventive['state'], number | null]>([
  [undefined, false, undefined, 5],
  ['Open', false, 'Open', null],
  [undefined, true, 'AwaitingTaskCompletion', 5],
  ['Open', true, 'AwaitingTaskCompletion', null],
  ['Completed', true, 'Completed', 5],
])('state %s, bound to a task: %s, is saved as %s', (state, isAwaitingTaskCompletion, saved, date) => {
  const stored = storedPreventive({ state, completionDate: 5 }, { user, isAwaitingTaskCompletion })
  expect([stored.state, stored.completionDate]).toEqual([saved, date])
})

test('a save sends references and no half-filled values, and leaves the form as typed', () => {
  const department = { _id: 'd1', _class: '.Department', name: 'Bakım', creationDate: 1 }
  // Each value is unfinished in its own way: a whole department record, the hole of an emptied
  // chooser, and a scoring without `_class`.
  const typed = { departmentRef: department, assigneeRefs: [null], riskScoring: { severity: 3 } } as never
  const before = JSON.stringify(typed)
  expect(storedPreventive(typed, { user })).toEqual({
    departmentRef: { _id: 'd1', type: '.Department', name: 'Bakım' },
    assigneeRefs: [],
    temporary: false,
    createdByRef: { ...user, type: 'MANAGING_USER' },
  })
  expect(JSON.stringify(typed)).toBe(before)
})

// An empty analysis object counts as present, because it stands for one still being entered.
test.each<[Preventive, boolean]>([
  [{ rootCauseIsRequired: true }, true],
  [{ rootCauseIsRequired: true, rootCauseAnalysisRef: {} }, false],
  [{}, false],
])('%j lacks its analysis: %s', (action, lacks) => expect(lacksRootCause(action)).toBe(lacks))

// Without a stored configuration, or without the process module, the direct action is still
// offered, even where the configuration turns it off.
test.each([
  [null, true, ['.ActionBehaviour']],
  [{ processBehaviourEnabled: true }, true, ['.ActionBehaviour', '.ProcessBehaviour']],
  [{ processBehaviourEnabled: true, actionBehaviourEnabled: false }, true, ['.ProcessBehaviour']],
  [{ processBehaviourEnabled: true, actionBehaviourEnabled: false }, false, ['.ActionBehaviour']],
])('the configuration %j, with the process module: %s, offers %j', (stored, hasModule, offered) =>
  expect(offeredBehaviours(stored, hasModule)).toEqual(offered),
)

// Adding gives a, b, c: the second a is ignored in favour of the first, and the entries without an
// id are skipped. Removing b leaves a and c.
test('origins keep their order, are listed once, and need an id', () => {
  const action: Preventive = { stemmingEntityRefs: [{ _id: 'a', name: 'first' }] }
  addStemming(action, { _id: 'b' }, { _id: 'a', name: 'again' }, { name: 'unsaved' }, null, { _id: 'c' })
  removeStemming(action, 'b')
  expect(action.stemmingEntityRefs).toEqual([{ _id: 'a', name: 'first' }, { _id: 'c' }])
})
