/*
 * Pins the rules for test results: how numbers are read from free text, when a value is out of
 * range, which tests count as the same, and what is stripped before a save. The tables go from
 * reading a number to comparing it with its bounds, and then to rules about whole items. The items
 * for the same-day rules share one noon and differ by hours.
 */
import { expect, test } from 'vitest'
import type { ExaminationTestItem } from './testItem'
import {
  asEntered,
  dropResult,
  isKnownTest,
  isOutOfRange,
  leadingNumber,
  openRequestFor,
  rangeMarker,
  shownResult,
} from './testItemRules'

// A mark that occurs twice parts thousands, otherwise the last mark is the decimal one: "1.250,5"
// is cut at the comma into 1250 and 5, while "4.500.000" has no decimals at all.
test.each([
  ['12.5 mg', 12.5],
  ['12,5', 12.5],
  ['-3', -3],
  ['1.250,5', 1250.5],
  ['1,250.5', 1250.5],
  ['4.500.000', 4_500_000],
  ['0.450', 0.45],
  ['4.', 4],
  ['Negatif', undefined],
  ['', undefined],
  [undefined, undefined],
])('%j begins with %j', (text, number) => expect(leadingNumber(text)).toBe(number))

// "1.250" stays as it is since it may be a thousand, but "0.850" can't be one and gets its comma.
// The date stays because a third group of digits follows.
test.each([
  ['5.4 mmol/l', '5,4 mmol/l'],
  ['< 0.25', '< 0,25'],
  ['1.250', '1.250'],
  ['0.850', '0,850'],
  ['12.05.2026', '12.05.2026'],
  ['Normal', 'Normal'],
])('in Turkish the result "%s" is "%s"', (text, shown) => expect(shownResult(text)).toBe(shown))

// How "x.xxx" is read depends on its neighbours. "18.250" beside "20" is 18.25, but "250.000"
// beside "150000" is 250000. "700" to "1.600" would be a range upside down, so the upper bound
// becomes 1600 and 850 lies within.
test.each([
  ['5', '5', '10', false],
  ['10,01', '5', '10', true],
  ['4', '5', '', true],
  ['4', undefined, '10', false],
  ['4', '', '', undefined],
  ['Positive', '5', '10', undefined],
  ['', '5', '10', undefined],
  ['18.250', '20', '', true],
  ['13.500', '12', '16', false],
  ['250.000', '150000', '450000', false],
  ['250000', '150.000', '450.000', false],
  ['250', '150.000', '450.000', false],
  ['6.500', '4.000', '10.000', false],
  ['850', '700', '1.600', false],
  ['0.450', '0.27', '4.2', false],
  ['1234.567', '0', '190', true],
])('%j between %j and %j: out of range is %j', (value, minValue, maxValue, expected) =>
  expect(isOutOfRange({ value, minValue, maxValue })).toBe(expected),
)

test.each<[string, ExaminationTestItem, boolean]>([
  ['is in range', { value: '25' }, false],
  ['has nothing to compare', { value: '' }, false],
])('the mark of a result that %s by now', (_, change, isMarked) => {
  const item: ExaminationTestItem = { value: '18', minValue: '20' }
  // Made while 18 and 20 can be compared, so the marker knows that the mark comes from the range.
  // That is why emptying the value later clears the mark instead of leaving it as the user's own.
  const compare = rangeMarker(item)
  compare()
  expect(item.anomalyFound).toBe(true)
  Object.assign(item, change)
  compare()
  expect(item.anomalyFound).toBe(isMarked)
})

/**
 * Noon in local time leaves twelve hours to either midnight: 5 hours later is still the same day,
 * 13 hours later is 01:00 of the next.
 */
const noon = new Date(2026, 2, 9, 12).getTime()
const hour = 3_600_000
const glucose = { _id: '2345-7', name: 'Glucose' }
const request: ExaminationTestItem = { _id: 'r', testCode: glucose, dueDate: noon }
const result: ExaminationTestItem = { _id: 'd', testCode: glucose, completed: true, completionDate: noon }
const all = [
  request,
  result,
  { ...result, _id: 'twin' },
  { ...result, _id: 'later', completionDate: noon + 50 * hour },
]

// The last two columns are whether the test is known on that day and the id of the open request it
// may answer. "later" is stored two days on, so once moved to noon it is not among its own twins
// and counts as known. The request that gets its result has no `completionDate`, hence no day to
// compare.
test.each<[string, ExaminationTestItem, boolean, string | undefined]>([
  ['a request of the same day', { testCode: glucose, dueDate: noon + 5 * hour }, true, undefined],
  ['a request of the next day', { testCode: glucose, dueDate: noon + 13 * hour }, false, undefined],
  ['a result of the same day', { ...result, _id: 'new' }, true, 'r'],
  ['a result of another day', { ...result, _id: 'new', completionDate: noon + 30 * hour }, false, 'r'],
  ['the stored result itself', result, false, 'r'],
  ['a stored twin', { ...result, _id: 'twin' }, false, 'r'],
  ['a stored result moved to the day of another', { ...result, _id: 'later' }, true, 'r'],
  ['the stored request that gets its result', { ...request, completed: true }, false, undefined],
  ['another test', { testCode: { _id: '718-7', name: 'Haemoglobin' }, dueDate: noon }, false, undefined],
  ['no test yet', { dueDate: noon }, false, undefined],
])('%s', (_, item, isKnown, openId) => {
  expect(isKnownTest(item, all)).toBe(isKnown)
  expect(openRequestFor(item, all)?._id).toBe(openId)
})

// Spaces are no entry, and neither is a bound alone, so the last row becomes a request again.
test.each<[ExaminationTestItem, boolean | undefined]>([
  [{ value: '4,2' }, true],
  [{ description: 'Haemolysed' }, true],
  [{ anomalyFound: true }, true],
  [{ value: ' ', minValue: '3' }, undefined],
])('among entered results %j is completed: %s', (entry, isCompleted) => {
  // The entry is spread last so that its own `anomalyFound` wins; the default is false because a
  // mark that is set counts as an entry by itself.
  const item = { completed: true, completionDate: 1, anomalyFound: false, ...entry }
  expect(asEntered(item).completed).toBe(isCompleted)
})

test('only a result that is a request again loses what its list would show', () => {
  const before: ExaminationTestItem = { ...result, dueDate: noon, value: '4,2', anomalyFound: true }
  // Copies, because `dropResult` changes the item it is given and `before` must stay as it was for
  // the comparison.
  const [same, again] = [{ ...before }, { ...before, completed: false }]
  for (const item of [same, again]) dropResult(item, before)
  expect(same).toEqual(before)
  expect(again).toEqual({ _id: 'd', testCode: glucose, completed: false, dueDate: noon })
})
