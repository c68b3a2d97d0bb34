import { expect, test } from 'vitest'
import { countDays, type SickLeave, sickLeaveFault } from './sickLeave'

test.each([
  ['2025-03-10', '2025-03-10', undefined],
  ['2025-03-10', '2025-03-11', undefined],
  ['2025-03-10', '2025-03-12', 'ILLEGAL'],
  ['2025-03-10', '2025-03-09', 'INVALID'],
])('a sick leave from %s to %s: %s', (begin, end, fault) => {
  const at = (date: string, time: string) => +new Date(`${date}T${time}`)
  expect(sickLeaveFault({ beginDate: at(begin, '00:00'), endDate: at(end, '15:30') })).toBe(fault)
})

test('a report from a page of its own, changed with its examination, has one number of days', () => {
  const report: SickLeave = {
    beginDate: +new Date('2025-03-10T09:30'),
    endDate: +new Date('2025-03-11T00:00'),
    durationInDays: 1,
  }
  countDays(report)
  expect(report).toMatchObject({ durationInDays: 2, durationDay: 2 })
})
