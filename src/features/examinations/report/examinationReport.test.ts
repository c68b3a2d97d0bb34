/*
 * Checks how the dates and the day counts of a report keep each other right. Either the dates give
 * the count, or typed days give the end, and in both cases the start of work follows the end
 * unless it was set apart. The other tests cover what is sent to the server, the links that belong
 * to a cause, and reports written by a walk-in examination.
 */
import { expect, test } from 'vitest'
import {
  alignDays,
  beginDateChanged,
  daysOf,
  dropOtherCauses,
  type ExaminationReport,
  moveEnd,
  reportContexts,
  reportDaysTyped,
  reportToSend,
} from './examinationReport'

// Clocks change in Turkey's old time zone data and in most others within these days.
const march = (day: number, hour = 0) => new Date(2015, 2, day, hour).getTime()

// First and last day both count, so the 10th to the 13th is 4 whatever the hour. The 27th to the
// 30th stays 4 even if a clock change makes a day shorter. An end before the beginning gives 0,
// not a negative count.
test.each([
  ['the first day is also the last', march(10), march(10), 1, march(11)],
  ['three days later, by another time of day', march(10, 15), march(13), 4, march(14)],
  ['across a clock change', march(27), march(30), 4, march(31)],
  ['before the beginning', march(10), march(8), 0, march(9)],
])('days are counted from the dates: %s', (_, beginDate, endDate, days, workStartDate) => {
  const report: ExaminationReport = { beginDate, autoCalculateInput: true }
  moveEnd(report, endDate)
  expect(report).toMatchObject({ durationInDays: days, workStartDate })
})

// Three days from the 27th end on 27 + 3 - 1 = 29, and work starts on the 30th.
test('typed days give the end of the leave, also when its beginning moves', () => {
  const report: ExaminationReport = { beginDate: march(27), reportDays: 3, autoCalculateInput: false }
  reportDaysTyped(report)
  expect(report).toMatchObject({ beginDate: march(27), endDate: march(29), workStartDate: march(30) })

  // The start of work was the day after the old end, so it moves along with the new one.
  report.beginDate = march(2)
  beginDateChanged(report, false)
  expect(report).toMatchObject({ endDate: march(4), workStartDate: march(5), reportDays: 3 })

  // The 9th isn't the day after the 4th, so it counts as set by hand and stays. The typed days
  // become 5, from the 2nd to the 6th.
  report.workStartDate = march(9)
  moveEnd(report, march(6))
  expect(report).toMatchObject({ reportDays: 5, workStartDate: march(9) })
  expect(reportToSend({ ...report, durationInDays: 9 })).toMatchObject({
    reportDays: 5,
    durationInDays: null,
  })
})

// Typing was chosen but `reportDays` is null, so the dates decide: the 2nd to the 4th is 3.
test('days that were to be typed, but were not, are counted', () => {
  const dates = { beginDate: march(2), endDate: march(4) }
  expect(reportToSend({ ...dates, reportDays: null, autoCalculateInput: false })).toMatchObject({
    autoCalculateInput: true,
    durationInDays: 3,
    reportDays: null,
  })
})

// The three shapes keep their days in different fields. Only fields that hold a number are
// changed; a null stays null.
test.each<[ExaminationReport]>([
  [{ durationDay: 1, durationInDays: 1, reportDays: null, autoCalculateInput: true }],
  [{ durationDay: 1, durationInDays: null, reportDays: 1, autoCalculateInput: false }],
  [{ durationDay: 1 }],
])('a walk-in examination also changes the days that its report got elsewhere: %o', (report) => {
  alignDays(report, 2)
  expect(daysOf(report)).toBe(2)
  expect(daysOf(reportToSend(report))).toBe(2)
})

// The 9 is at odds with the dates on purpose, to show that it is counted anew. The stored report
// keeps its end and gets 3 days; the new one is cut to its first day, with work on the 13th.
test('another first day begins a new report anew, and is counted in a stored one', () => {
  const dates = { beginDate: march(12), endDate: march(14), workStartDate: march(15), durationInDays: 9 }
  const stored: ExaminationReport = { ...dates, durationDay: 9 }
  beginDateChanged(stored, false)
  expect(stored).toMatchObject({ ...dates, durationInDays: 3, durationDay: 3 })
  const made: ExaminationReport = { ...dates }
  beginDateChanged(made, true)
  expect(made).toMatchObject({ endDate: march(12), workStartDate: march(13), durationInDays: 1 })
  expect(reportToSend({ ...made, autoCalculateInput: true, reportDays: 4 })).toMatchObject({
    durationInDays: 1,
    reportDays: null,
  })
})

test('a report is stored without the incident or disease of another cause', () => {
  const before: ExaminationReport = {
    examinationReportContext: 'INCIDENT',
    relatedIncidentRef: { _id: 'fall', type: 'INCIDENT', name: 'Fall' },
    relatedIncidentId: 'fall',
  }
  // Only the context differs between the two copies, so it alone decides whether both incident
  // fields go.
  const [same, other] = [{ ...before }, { ...before, examinationReportContext: 'OCC_DISEASE' }]
  for (const report of [same, other]) dropOtherCauses(report, before)
  expect(same).toEqual(before)
  expect(other).toEqual({ examinationReportContext: 'OCC_DISEASE' })
})

test('what a walk-in examination wrote is understood', () => {
  const report: ExaminationReport = { durationDay: 2, examinationReportContext: 'EXAM' }
  expect(daysOf(report)).toBe(2)
  // EXAM keeps its own name in the choice, while a report without a context is offered
  // STD_EXAMINATION.
  expect(reportContexts(report, 'MALE')).toEqual(['EXAM', 'INCIDENT', 'OCC_DISEASE'])
  expect(reportContexts({}, 'FEMALE')).toEqual(['STD_EXAMINATION', 'INCIDENT', 'OCC_DISEASE', 'MATERNAL'])
})
