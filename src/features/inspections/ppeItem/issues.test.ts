/*
 * Checks the rules of bulk issues: what counts as a repeat of a stored issue, and how definitions
 * and employees are paired. Repeats are compared by employee, definition and day, so the times are
 * chosen around midnight.
 */
import { expect, test } from 'vitest'
import { describeIssue, issuesFor, repeats } from './issues'

/** With seconds, as a clock says it. */
const at = (day: number, hour: number) => new Date(2025, 2, day, hour, 0, 1).getTime()
/**
 * Leaves out the definition or the date when it isn't given, which makes an issue that can't be
 * compared.
 */
const issue = (employee: string, spec: string | undefined, givenAt?: number) => ({
  employeeRef: { _id: employee },
  personalProtectiveEquipmentSpecRef: spec ? { _id: spec } : undefined,
  givenAt,
})

test.each([
  ['later on the same day', issue('ada', 'helmet', at(4, 23)), true],
  ['early on the next day', issue('ada', 'helmet', at(5, 0)), false],
  ['to somebody else', issue('bo', 'helmet', at(4, 8)), false],
  ['of other equipment', issue('ada', 'boots', at(4, 8)), false],
  ['without a definition', issue('ada', undefined, at(4, 8)), false],
  ['without a date', issue('ada', 'helmet'), false],
])('whether an issue %s repeats a stored one', (_, item, isRepeat) => {
  // The second and third have no definition or no date. They are stored on purpose: two incomplete
  // issues must not count as repeats of each other.
  const stored = [issue('ada', 'helmet', at(4, 8)), issue('ada', undefined, at(4, 8)), issue('ada', 'helmet')]
  expect(repeats(stored)(item)).toBe(isRepeat)
})

test('each definition goes to each employee, definition by definition', () => {
  const specs = [
    { _id: 's1', name: 'Helmet' },
    { _id: 's2', name: 'Boots' },
  ]
  const employees = [
    { _id: 'e1', name: 'Ada', internalUniqueName: '17' },
    { _id: 'e2', name: 'Bo' },
  ]
  // The outer order is that of the definitions, the inner that of the employees. A number follows
  // the name in brackets with a space before the closing one, and Bo, who has none, gets no
  // brackets.
  expect(issuesFor(specs, employees, {}).map(describeIssue)).toEqual([
    'Helmet - Ada (17 )',
    'Helmet - Bo',
    'Boots - Ada (17 )',
    'Boots - Bo',
  ])
})
