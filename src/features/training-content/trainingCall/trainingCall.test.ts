/*
 * Checks how a preview is reduced to counts and to a limited list of employees without contact
 * data, above all where the number and the list disagree.
 */
import { expect, test } from 'vitest'
import { countsOf, missingContactsOf, type TrainingCallPreview } from './trainingCall'

const employees = (count: number) =>
  Array.from({ length: count }, (_, index) => ({
    employeeId: `e${index}`,
    employeeName: `Employee ${index}`,
  }))

// The columns after the preview are the count, the rows and the overflow. The overflow goes by the
// list, not by the count: 60 listed employees give 50 rows and 10 more, although the count says
// 120. A count of 0 is kept even beside a list of one.
test.each<[string, TrainingCallPreview, number, number, number]>([
  [
    'more than are listed',
    { numberOfEmployeesMissingContact: 120, employeesMissingContact: employees(60) },
    120,
    50,
    10,
  ],
  ['a list without a count', { employeesMissingContact: employees(3) }, 3, 3, 0],
  [
    'a count of none beside a list',
    { numberOfEmployeesMissingContact: 0, employeesMissingContact: employees(1) },
    0,
    1,
    0,
  ],
  ['nothing', {}, 0, 0, 0],
])('missing contacts: %s', (_, preview, count, rows, overflow) => {
  expect(countsOf(preview).numberOfEmployeesMissingContact).toBe(count)
  expect(missingContactsOf(preview)).toMatchObject({ rows: { length: rows }, overflowCount: overflow })
})

test('an employee without a name is shown by id', () =>
  expect(missingContactsOf({ employeesMissingContact: [{ employeeId: 'e1' }] }).rows).toEqual([
    { employeeId: 'e1', employeeName: 'e1' },
  ]))
