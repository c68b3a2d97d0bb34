/*
 * Checks how minutes are split over trainings and topics, and how a recalculation keeps totals,
 * shares and dates of a session in step. The share functions are tested bare, with tables of
 * numbers. The other tests go through formOf, which shares out a session's total and returns
 * helpers to change it and read the minutes. Calls within one test build on each other, since they
 * alter the same session.
 */
import { expect, test } from 'vitest'
import { dayOf } from '@/core/days'
import type { SessionSpec, TrainingSession } from '../training/trainingSession'
import { calendarService } from './calendarService'
import { addOwnCategory, evenShares, shareSessionTotal, toggleCategory, weightedShares } from './durations'
import { type Change, recalculate, type RecalculateTrigger } from './recalculate'

const minute = 60_000

test.each([
  [10, 3, [3, 3, 4]],
  [10, 4, [3, 3, 3, 1]],
  // Rounding up must not leave a debt to the last one.
  [2, 4, [1, 1, 0, 0]],
  [0, 2, [0, 0]],
])('%d minutes in %d even shares', (total, count, shares) => {
  expect(evenShares(total, count)).toEqual(shares)
})

// In the third row each share is 2/3 rounded up to 1; the first two use up the total, so the last
// halves the one before it.
test.each([
  [100, [30, 60], 90, [34, 66]],
  [100, [60], 90, [67]],
  [2, [1, 1, 1], 3, [1, 0.5, 0.5]],
  [90, [30, 30, 30], 90, [30, 30, 30]],
  // Topics longer than their training.
  [60, [90, 30], 60, [60, 0]],
])('%d minutes by the weights %j of %d', (total, parts, whole, shares) => {
  expect(
    weightedShares(
      total,
      parts.map((part) => ({ part, whole })),
    ),
  ).toEqual(shares)
})

const specOf = (_id: string, fixedValueInMinutes: number, topics: number[] = []): SessionSpec => ({
  _id,
  minDurationInMinutesCalculator: { fixedValueInMinutes },
  defaultTrainingCategories: topics.map((defaultDurationMins, index) => ({
    _id: `${_id}.${index + 1}`,
    defaultDurationMins,
  })),
})

/**
 * Local time, as the service reads hours locally. Month 0 is January, and 5 January 2026 is a
 * Monday, so days 5 and 6 have no weekend hours.
 */
const day = (date: number, hour: number, minutes = 0) => new Date(2026, 0, date, hour, minutes).getTime()

function formOf(specs: SessionSpec[], session: TrainingSession = {}) {
  const form = {
    session: {
      dueDate: day(5, 9),
      endDate: day(5, 18),
      durationInMilliseconds: 60 * minute,
      durationInMinutes: 60,
      autoCalculateTrainingDuration: true,
      ...session,
    } as TrainingSession,
    specs,
    isNew: true,
    workingHours: calendarService.createDefaultWorkingHours(),
  }
  // Runs after the fields are merged, because it reads durationInMilliseconds; it also creates the
  // specDurations that the minutes helper relies on.
  shareSessionTotal(form.session, specs)
  return {
    form,
    change: (trigger: RecalculateTrigger, changed: Change & TrainingSession = {}) => {
      const { minutes, spec, ...fields } = changed
      Object.assign(form.session, fields)
      return recalculate(form, trigger, { minutes, spec })
    },
    minutes: () =>
      specs.map(({ _id }) => {
        const { duration, categoryDurations } = form.session.specDurations![_id!]!
        return [duration, ...categoryDurations.map((topic) => topic.duration)]
      }),
  }
}

test('choosing trainings rounds their shares up, a changed total cuts them off', () => {
  const { change, form, minutes } = formOf([specOf('a', 10), specOf('b', 10)], {
    durationInMilliseconds: 95 * minute,
  })
  // 95 / 2 is 47.5: rounded up to 48 here, cut to 47 below, where 95.7 has first become 95.
  expect(minutes()).toEqual([[48], [48]])
  change('SESSION_TOTAL', { durationInMinutes: 95.7 })
  expect(minutes()).toEqual([[47], [47]])
  expect(form.session).toMatchObject({ durationInMinutes: 95, durationInMilliseconds: 95 * minute })
})

test('the minutes of a training go down to its topics and up to the session', () => {
  // The shares expected below need a whole of 90, while the next test passes a plain 60 for a
  // whole of 60: a fixed value can come in milliseconds or in minutes.
  const spec = specOf('a', 90 * minute, [30, 60])
  const { change, form, minutes } = formOf([spec, specOf('b', 10)], { durationInMilliseconds: 180 * minute })
  const { specDurations } = form.session
  specDurations!.a!.duration = 100
  expect(change('SPEC_DURATION', { spec })).toBe(190)
  expect(minutes()).toEqual([[100, 34, 66], [90]])

  specDurations!.a!.categoryDurations[0]!.duration = 10
  // 10 + 66 makes 76 for this training; with the other's 90 that is 166, or 2 h 46 min after nine.
  expect(change('CATEGORY_DURATION', { spec })).toBe(166)
  expect(specDurations!.a).toMatchObject({ duration: 76, durationChangedManually: true })
  expect(form.session.endDate).toBe(day(5, 11, 46))
  // The sum is the same as before, so no total comes back to tell the user.
  expect(change('CATEGORY_DURATION', { spec })).toBeUndefined()
})

test('a topic that is taken out and put back has its share again', () => {
  const spec = specOf('a', 60, [20, 40])
  const { form, minutes } = formOf([spec])
  const topic = spec.defaultTrainingCategories![1]!
  toggleCategory(form.session, spec, topic)
  expect(minutes()).toEqual([[20, 20]])
  toggleCategory(form.session, spec, topic)
  // Taking the topic out cut the training to 20 minutes, and only these are shared now: 20 * 20 /
  // 60 rounds up to 7, and the last topic gets the remaining 13.
  expect(minutes()).toEqual([[20, 7, 13]])
})

test('topics that a user adds are numbered and share evenly', () => {
  const spec = specOf('a', 10)
  const { change, form, minutes } = formOf([spec], { durationInMilliseconds: 10 * minute })
  for (let count = 0; count < 3; count++) addOwnCategory(form.session.specDurations!.a!)
  change('CUSTOM_CATEGORY', { spec })
  expect(minutes()).toEqual([[10, 3, 3, 4]])
  const { categoryDurations } = form.session.specDurations!.a!
  categoryDurations.splice(0, 1)
  addOwnCategory(form.session.specDurations!.a!)
  // The next number is the highest plus one; the count plus one would give a second 3 here.
  expect(categoryDurations.map(({ categoryRef }) => categoryRef._id)).toEqual([2, 3, 4])
})

// Unless a case says otherwise, it starts from day 5, 9:00 to 18:00, with 60 minutes. An end on
// day 6 at 11:00 makes 480 minutes for the first day, its lunch taken off, and 120 for the second:
// 600.
test.each<[string, RecalculateTrigger, Change & TrainingSession, TrainingSession]>([
  ['a total moves the end', 'SESSION_PRESET', { minutes: 480 }, { endDate: day(5, 18) }],
  ['a short one does not', 'SESSION_PRESET', { minutes: 15 }, { endDate: day(5, 18), durationInMinutes: 15 }],
  [
    'an end that is too near moves on',
    'END_DATE',
    { endDate: day(5, 9, 30), durationInMinutes: 120 },
    { endDate: day(5, 10), durationInMinutes: 60 },
  ],
  ['an end sets the total', 'END_DATE', { endDate: day(6, 11) }, { durationInMinutes: 600 }],
  ['an end before the start changes nothing', 'END_DATE', { endDate: day(2, 9) }, { durationInMinutes: 60 }],
  ['a start takes the end along', 'DUE_DATE', { dueDate: day(6, 14) }, { endDate: day(6, 15) }],
  ['an early one keeps its hour', 'DUE_DATE', { dueDate: day(6, 7) }, { endDate: day(6, 8) }],
  [
    'a start leaves an end that is set by hand',
    'DUE_DATE',
    { dueDate: day(5, 10), autoCalculateTrainingDuration: false },
    { endDate: day(5, 18) },
  ],
  [
    'the end of a short session is never before its start',
    'DUE_DATE',
    { dueDate: day(6, 9), durationInMilliseconds: 15 * minute },
    { endDate: day(6, 10), durationInMinutes: 15 },
  ],
  [
    'the total of another session moves the end',
    'TEMPLATE_APPLY',
    { durationInMilliseconds: 90 * minute },
    { endDate: day(5, 10, 30), durationInMinutes: 90, specDurations: { a: { duration: 60 } } as never },
  ],
  ['the switch moves the end', 'AUTO_CALC_TOGGLED', {}, { endDate: day(5, 10) }],
])('%s', (_, trigger, changed, expected) => {
  const { change, form } = formOf([specOf('a', 10)])
  change(trigger, changed)
  expect(form.session).toMatchObject(expected)
  // The certified day has to match the end even where the end stayed as it was.
  expect(form.session.certificationDate).toBe(dayOf(form.session.endDate!))
})
