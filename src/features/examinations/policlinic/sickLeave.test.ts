import { expect, test } from 'vitest'
import { followReason, type SickLeave, sickLeaveFault } from './sickLeave'

test.each([
  ['2025-03-10', '2025-03-10', undefined],
  ['2025-03-10', '2025-03-11', undefined],
  ['2025-03-10', '2025-03-12', 'ILLEGAL'],
  ['2025-03-10', '2025-03-09', 'INVALID'],
])('a sick leave from %s to %s: %s', (begin, end, fault) => {
  const at = (date: string, time: string) => +new Date(`${date}T${time}`)
  expect(sickLeaveFault({ beginDate: at(begin, '00:00'), endDate: at(end, '15:30') })).toBe(fault)
})

test.each([
  ['none', undefined, 'INCIDENT'],
  ['the reason of the examination', 'EXAM', 'INCIDENT'],
  ['another one', 'MATERNAL', 'MATERNAL'],
])('a corrected examination changes a sick leave that has %s', (_, examinationReportContext, expected) => {
  const report: SickLeave = { examinationReportContext }
  const reason = (examinationReason: string) => ({ examinationReason })
  followReason(report, reason('OCCUPATIONAL_ACCIDENT'), reason('GENERAL_EXAMINATION'))
  expect(report.examinationReportContext).toBe(expected)
})
