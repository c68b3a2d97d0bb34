/*
 * Checks the order of the register, the outcome shown for each kind of record and the page that a
 * reported record opens. The last test compares the parameters with the url in the module of the
 * assessments, so the two can't drift apart unnoticed.
 */
import { beforeAll, expect, test } from 'vitest'
import { useRealTexts } from '@/ui/testTexts'
import returnToWorkModule from '../returnToWork/module'
import { type AdmissionRecord, newestDayFirst, outcomeOf, reportedPage } from './admissionRegister'

// The outcomes below are compared as English words, not as keys, so the texts must be there first.
beforeAll(() => useRealTexts('en'))

test('the newest day comes first, and its records stay as the server lists them', () => {
  // Built in local time, as the comparison cuts to local midnight; the result therefore doesn't
  // depend on the time zone. Month 2 is March.
  const at = (_id: string, day: number, hour: number) => ({
    _id,
    occuranceDate: new Date(2026, 2, day, hour).getTime(),
  })
  const records = [at('noon', 3, 12), at('next morning', 4, 8), at('evening', 3, 18), at('morning', 3, 7)]
  // Noon, evening and morning of 3 March compare as equal, so the stable sort leaves them as they
  // were although their hours are out of order.
  expect(records.toSorted(newestDayFirst).map(({ _id }) => _id)).toEqual([
    'next morning',
    'noon',
    'evening',
    'morning',
  ])
})

// A missing result gives an empty text, but a missing `approve` reads as not vaccinated. The
// result of an intervention is ignored because its class matches neither kind.
test.each<[AdmissionRecord, string]>([
  [{ _class: '.PeriodicExamination', result: 'MAYWORK' }, 'Fit for work'],
  [{ _class: '.ReturnToWorkAssessment', result: 'CANNOTWORK' }, 'Unfit for work'],
  [{ _class: '.AdHocExamination' }, ''],
  [{ _class: '.Vaccination', approve: true }, 'Vaccinated'],
  [{ _class: '.Vaccination' }, 'Not vaccinated'],
  [{ _class: '.Intervention', result: 'MAYWORK' }, ''],
])('the outcome of %j is "%s"', (record, outcome) => expect(outcomeOf(record)).toBe(outcome))

// Any state but NOT_SENT adds the scroll parameter. No page comes back for a vaccination, even one
// that was sent, nor for a record without a state.
test.each<[string, string | undefined, object | undefined]>([
  ['.AdmittanceExamination', 'NOT_SENT', { examinationId: 'r' }],
  ['.AdHocExamination', 'STEP1_ERROR', { examinationId: 'r', scrollToSendLog: 'true' }],
  ['.ReturnToWorkAssessment', 'SENT_SUCCESSFUL', { returnToWorkAssessmentId: 'r', scrollToSendLog: 'true' }],
  ['.Vaccination', 'SENT_SUCCESSFUL', undefined],
  ['.PeriodicExamination', undefined, undefined],
])('a %s in state %s opens with %j', (_class, ministerySendState, params) =>
  expect(reportedPage({ _id: 'r', _class, ministerySendState })?.params).toEqual(params),
)

test('the page of an assessment hears that it opens at its submissions', () => {
  // STEP1_ERROR makes the parameters hold `scrollToSendLog` beside the id; with NOT_SENT only the
  // id would be checked.
  const { params } = reportedPage({ _class: '.ReturnToWorkAssessment', ministerySendState: 'STEP1_ERROR' })!
  const { url } = returnToWorkModule.pages!.states!.edit!
  for (const name of Object.keys(params)) expect(url).toContain(name)
})
