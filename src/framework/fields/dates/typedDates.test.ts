/*
 * Checks how readDate and readMonth understand typed text, comparing the moments as local text in
 * one format. The clock is fixed for each test, because short and missing years are worked out
 * from today. Some tests also replace the default date format, which decides between day first and
 * month first; restoring the mocks keeps that from reaching other tests.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { i18nService } from '@/core/i18n/i18nService'
import { clock } from '@/ui/clock'
import { readDate, readMonth } from './typedDates'

beforeEach(() => vi.spyOn(clock, 'now').mockReturnValue(new Date(2026, 11, 26).getTime()))
afterEach(() => vi.restoreAllMocks())

const shown = (moment: number | undefined) =>
  moment && i18nService.getDateValueAsString(moment, 'YYYY-MM-DD HH:mm')

// "010285" means 1985 because 2085 is more than 20 years after 2026. "31.02.2026" gives nothing:
// Date would roll it over to 3 March, and such days are dropped.
test.each([
  ['18.12.2026', '2026-12-18 00:00'],
  ['8/1/26', '2026-01-08 00:00'],
  ['18 12 2026', '2026-12-18 00:00'],
  ['2026-12-18', '2026-12-18 00:00'],
  ['18122026', '2026-12-18 00:00'],
  ['010285', '1985-02-01 00:00'],
  ['18.12.', '2026-12-18 00:00'],
  ['12/18/2026', '2026-12-18 00:00'],
  ['18.12.2026 14:20', '2026-12-18 14:20'],
  ['181220261420', '2026-12-18 14:20'],
  ['18.12 14:20', '2026-12-18 14:20'],
  ['18.12. 14:20', '2026-12-18 14:20'],
  ['18.12, 1420', '2026-12-18 14:20'],
  ['18.12 14', '2026-12-18 14:00'],
  ['18.12 2027', '2027-12-18 00:00'],
  ['18. 12. 27', '2027-12-18 00:00'],
  ['18. 12. 2027. 14:20', '2027-12-18 14:20'],
  ['2026-12-18T14:20:31', '2026-12-18 14:20'],
  ['18.12.2026 2:20 pm', '2026-12-18 14:20'],
  ['31.02.2026', undefined],
  ['18.12.202', undefined],
  ['18.12.2026 25:00', undefined],
  ['soon', undefined],
])('reads %s', (text, moment) => expect(shown(readDate(text, { withTime: true }))).toBe(moment))

/**
 * Without an offset the text means local midnight, which is also where readDate's days begin.
 */
const day = (text: string) => new Date(`${text}T00:00`).getTime()

// From 26 December 2026, "15.1" is 20 days ahead in 2027 but 345 days back in 2026. Where no year
// fits the limits, the nearest day is still returned, as with "15.1" within December. A first
// moment 1 ms into the 26th still lets that day through, since only its day counts.
test.each([
  ['15.1', {}, '2027-01-15 00:00'],
  ['1.1.', {}, '2027-01-01 00:00'],
  ['15/11', {}, '2026-11-15 00:00'],
  ['15.1', { last: day('2026-12-26') }, '2026-01-15 00:00'],
  ['15.11', { first: day('2026-12-26') }, '2027-11-15 00:00'],
  ['26.12', { first: day('2026-12-26') + 1, last: day('2026-12-27') }, '2026-12-26 00:00'],
  ['15.3', { first: day('2031-06-01') }, '2032-03-15 00:00'],
  ['29.2', {}, '2028-02-29 00:00'],
  ['29.2', { last: day('2026-12-26') }, '2024-02-29 00:00'],
  ['15.1', { first: day('2026-12-01'), last: day('2026-12-31') }, '2027-01-15 00:00'],
  ['30.2', {}, undefined],
  ['15.11', { ahead: true }, '2027-11-15 00:00'],
  ['26.12', { ahead: true }, '2026-12-26 00:00'],
  ['15.11', { ahead: true, last: day('2026-12-31') }, '2026-11-15 00:00'],
  ['15.11.2026', { ahead: true }, '2026-11-15 00:00'],
])('without its year, %s between %j is the nearest day', (text, limits, found) =>
  expect(shown(readDate(text, limits))).toBe(found),
)

// The texts come from Intl, so separators and day periods differ by locale. With day and month
// swapped, 5 January would be read as 1 May, so a wrong order shows.
test.each(['en-GB', 'en-US', 'tr', 'de', 'nl', 'ro', 'hr', 'ru', 'az'])('reads what %s writes', (locale) => {
  const format = locale === 'en-US' ? 'MM/DD/YYYY' : 'DD.MM.YYYY'
  vi.spyOn(i18nService, 'defaultDateFormat', 'get').mockReturnValue(format)
  const written = (options: Intl.DateTimeFormatOptions) =>
    new Date(2027, 0, 5, 14, 35).toLocaleString(locale, options)
  const time = { hour: 'numeric', minute: 'numeric' } as const
  const texts = [
    written({ dateStyle: 'short', timeStyle: 'short' }),
    written({ day: 'numeric', month: 'numeric', ...time }),
  ]
  // Each text stays beside its result so that a failure shows which one was misread.
  expect(texts.map((text) => [text, shown(readDate(text, { withTime: true }))])).toEqual(
    texts.map((text) => [text, '2027-01-05 14:35']),
  )
})

// Both orders make a date here, 8 January or 1 August, so the format alone decides.
test('reads the month first where the language writes it first', () => {
  vi.spyOn(i18nService, 'defaultDateFormat', 'get').mockReturnValue('MM/DD/YYYY')
  expect(shown(readDate('1/8/2026'))).toBe('2026-01-08 00:00')
})

// A month becomes noon on its first day. "122026" is split after two digits, and "2026-3" is read
// year first because its first number is longer than two digits.
test.each([
  ['12/2026', '2026-12-01 12:00'],
  ['2026-3', '2026-03-01 12:00'],
  ['122026', '2026-12-01 12:00'],
  ['13/2026', undefined],
  ['12', undefined],
])('reads the month %s', (text, moment) => expect(shown(readMonth(text))).toBe(moment))
