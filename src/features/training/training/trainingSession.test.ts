/*
 * Pins down how raw values are read: minimum durations on both sides of the limit between minutes
 * and milliseconds, dates as numbers or texts, and the trainings that a certificate preselects.
 */
import { expect, test } from 'vitest'
import { requiredSpecs } from './sessionReads'
import { fixedMinutesOf, timeOf } from './trainingSession'

test.each([
  [undefined, undefined],
  [45, 45],
  [1200, 1200],
  [59_999, 59_999],
  [60_000, 1],
  [2_700_000, 45],
])('a fixed minimum of %s means %s minutes', (fixedValueInMinutes, minutes) => {
  expect(fixedMinutesOf({ minDurationInMinutesCalculator: { fixedValueInMinutes } })).toBe(minutes)
})

// Date counts months from 0, so the 3 in the expected values is April.
test.each([
  [1000, 1000],
  ['03/04/2026', new Date(2026, 3, 3).getTime()],
  ['2026-04-03T00:00:00Z', Date.UTC(2026, 3, 3)],
  ['soon', undefined],
  [undefined, undefined],
])('the date %s is read as %s', (date, time) => expect(timeOf(date)).toBe(time))

const spec = (_id: string, satisfies?: string) => ({
  _id,
  ...(satisfies && { satisfyingTrainingSpecRef: { _id: satisfies } }),
})
test.each([
  ['the tenant’s only one of the kind', [spec('own', 'TDK'), spec('TDK')], ['own']],
  ['the required one, when the tenant has two', [spec('a', 'TDK'), spec('b', 'TDK'), spec('TDK')], ['TDK']],
  ['nothing, when there is none', [spec('a')], []],
])('a certificate preselects %s', (_, specs, chosen) => {
  // Neither the empty id nor the repeated one may add a training to the result.
  const certificate = { requiredTrainingSpecRefs: [{ _id: 'TDK' }, { _id: '' }, { _id: 'TDK' }] }
  expect(requiredSpecs(certificate, specs).map(({ _id }) => _id)).toEqual(chosen)
})
