/*
 * Checks the two rules of a sick leave given on a walk-in examination: how long it may be, and
 * when its context follows the reason of the examination. The second test depends on the order of
 * its calls, since a follower remembers what it has seen and given.
 */
import { expect, test } from 'vitest'
import type { Examination } from '../examination/examination'
import { reasonFollower, type SickLeave, sickLeaveFault } from './sickLeave'

// Both ends count: the 10th to the 11th is 2 days, the most allowed; to the 12th is 3, and to the
// 9th is 0.
test.each([
  ['2025-03-10', '2025-03-10', undefined],
  ['2025-03-10', '2025-03-11', undefined],
  ['2025-03-10', '2025-03-12', 'ILLEGAL'],
  ['2025-03-10', '2025-03-09', 'INVALID'],
])('a sick leave from %s to %s: %s', (begin, end, fault) => {
  // The end lies later in its day than the beginning, which shows that hours don't add to the
  // count.
  const at = (date: string, time: string) => +new Date(`${date}T${time}`)
  expect(sickLeaveFault({ beginDate: at(begin, '00:00'), endDate: at(end, '15:30') })).toBe(fault)
})

test('a sick leave has the reason of its examination, also at a second try', () => {
  let follow = reasonFollower({ examinationReason: 'GENERAL_EXAMINATION' })
  const after = (
    examinationReportContext: string | undefined,
    examinationReason: string,
    before?: Examination,
  ) => {
    const report: SickLeave = { examinationReportContext }
    follow(report, { examinationReason }, before)
    return report.examinationReportContext
  }
  expect(after(undefined, 'OCCUPATIONAL_ACCIDENT')).toBe('INCIDENT')
  // The call before gave INCIDENT, so the follower may replace it.
  expect(after('INCIDENT', 'OCCUPATIONAL_DISEASE')).toBe('OCC_DISEASE')
  // The leave could not be stored, and the edit was cancelled.
  expect(after('EXAM', 'OCCUPATIONAL_DISEASE')).toBe('OCC_DISEASE')
  // Chosen on its own page, also while the examination says the same for a time.
  follow = reasonFollower({ examinationReason: 'GENERAL_EXAMINATION' })
  // This new follower has given nothing but EXAM, so INCIDENT counts as somebody's choice.
  expect(after('INCIDENT', 'OCCUPATIONAL_ACCIDENT')).toBe('INCIDENT')
  const accident = { examinationReason: 'OCCUPATIONAL_ACCIDENT' }
  // The examination said INCIDENT in the call before, so `before` brings no news and the choice
  // stays.
  expect(after('INCIDENT', 'GENERAL_EXAMINATION', accident)).toBe('INCIDENT')
  // A colleague has changed the examination too.
  const disease = { examinationReason: 'OCCUPATIONAL_DISEASE' }
  // OCC_DISEASE was not yet known here, so it counts as given and is replaced.
  expect(after('OCC_DISEASE', 'OCCUPATIONAL_ACCIDENT', disease)).toBe('INCIDENT')
})
