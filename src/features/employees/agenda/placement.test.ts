/*
 * Checks the times that are suggested for planning, first the next working hour alone, then the
 * first gap in the plans of certain people. Each test freezes the clock, and the real one is
 * restored afterwards.
 */
import dayjs from 'dayjs'
import { afterEach, expect, test, vi } from 'vitest'
import { freeHour, nextWorkingHour } from './placement'

afterEach(() => void vi.useRealTimers())

// The first of May 2024 was a Wednesday.
test.each([
  ['later today', '2024-05-01 10:20', '2024-04-29', '2024-05-01 11:00'],
  ['before work', '2024-05-01 05:20', '2024-04-29', '2024-05-01 08:00'],
  ['after work', '2024-05-01 17:20', '2024-04-29', '2024-05-02 08:00'],
  ['after the last working day', '2024-05-03 17:20', '2024-04-29', '2024-05-06 08:00'],
  ['at the weekend', '2024-05-04 10:20', '2024-04-29', '2024-05-06 08:00'],
  ['in a later week', '2024-05-01 10:20', '2024-05-13', '2024-05-13 08:00'],
])('suggests a working hour %s', (_when, now, shownFrom, expected) => {
  vi.useFakeTimers({ now: new Date(now) })
  const suggested = nextWorkingHour(8, dayjs(shownFrom).valueOf())
  expect(dayjs(suggested).format('YYYY-MM-DD HH:mm')).toBe(expected)
})

test('suggests a time at which the same people have nothing else planned', () => {
  vi.useFakeTimers({ now: new Date('2024-05-01 10:20') })
  const visit = (who: string, begin: string, minutes: number) => ({
    assigneeRefs: [{ _id: who }],
    dueDate: dayjs(begin).valueOf(),
    durationInMilliseconds: minutes * 60_000,
  })
  // The visits are not in order of time, so the search has to cope with an unsorted plan.
  const planned = [
    visit('other', '2024-05-06 14:30', 60),
    visit('me', '2024-05-06 11:00', 210),
    visit('me', '2024-05-06 08:00', 120),
  ]
  const suggestion = {
    duration: 2 * 3_600_000,
    firstHour: 8,
    shownFrom: dayjs('2024-05-06').valueOf(),
    planned,
  }
  const timeFor = (who: string, more: typeof planned = []) =>
    dayjs(
      freeHour({ assigneeRefs: [{ _id: who }] }, { ...suggestion, planned: [...planned, ...more] }),
    ).format('DD HH:mm')
  // From 08:00 the first visit pushes the start to 10:00, where two hours would run into the visit
  // at 11:00. That one ends at 14:30, which is rounded up to 15:00.
  expect(timeFor('me')).toBe('06 15:00')
  // With 15:00 to 17:00 taken too, the next start would be 17:00, nine hours after the first, so
  // the next day is suggested.
  expect(timeFor('me', [visit('me', '2024-05-06 15:00', 120)])).toBe('07 08:00')
  expect(timeFor('other')).toBe('06 08:00')
})
