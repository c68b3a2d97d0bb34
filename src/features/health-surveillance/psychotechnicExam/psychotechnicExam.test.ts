/*
 * Checks dueEntries at a fixed time and compares only the employee ids of the entries it returns.
 */
import { expect, test } from 'vitest'
import { dueEntries, type PsychotechnicExam } from './psychotechnicExam'

const now = 1000
/**
 * The _id is absent unless a case sets it, and an entry without one ranks as older than any entry
 * that has one.
 */
const entry = (employee: string, fields: Partial<PsychotechnicExam>): PsychotechnicExam => ({
  employeeRef: { _id: employee, name: employee, type: 'EMPLOYEE' },
  ...fields,
})

// In 'examined again since' the entry of 600 is the newest and its 2000 is still ahead, so the
// overdue 500 and 90 no longer count. In the last case the stored entry has no dates and ranks as
// 0, which still beats the -Infinity of the one without an id.
test.each<[string, PsychotechnicExam[], string[]]>([
  ['on the day itself', [entry('a', { _id: '1', nextMandatoryDate: now })], ['a']],
  ['a date to come', [entry('a', { _id: '1', nextMandatoryDate: now + 1 })], []],
  ['no date', [entry('a', { _id: '1' }), entry('b', { _id: '2', nextMandatoryDate: null })], []],
  [
    'examined again since',
    [
      entry('a', { _id: '1', examinationDate: 100, nextMandatoryDate: 500 }),
      entry('a', { _id: '2', examinationDate: 600, nextMandatoryDate: 2000 }),
      entry('a', { _id: '3', examinationDate: 50, nextMandatoryDate: 90 }),
    ],
    [],
  ],
  [
    'late twice',
    [
      entry('a', { _id: '1', examinationDate: 100, nextMandatoryDate: 500 }),
      entry('a', { _id: '2', examinationDate: 400, nextMandatoryDate: 800 }),
    ],
    ['a'],
  ],
  ['never examined', [entry('a', { nextMandatoryDate: 10 })], ['a']],
  [
    'an entry of the server for somebody who was examined',
    [entry('a', { nextMandatoryDate: 10 }), entry('a', { _id: '1', nextMandatoryDate: 2000 })],
    [],
  ],
])('due: %s', (_, entries, expected) =>
  expect(dueEntries(entries, now).map(({ employeeRef }) => employeeRef!._id)).toEqual(expected),
)
