/*
 * These tests fix how dates are read from text, how format names are resolved and how long dates
 * are written in several languages. The language set by `useDateLocale` is shared state, so the
 * reading cases rely on the Turkish set up before them, and later cases set their own.
 */
import { beforeAll, expect, it } from 'vitest'
import { loadDateLocale, longDate, readDate, resolveFormat, useDateLocale } from './dates'

beforeAll(async () => {
  await loadDateLocale('tr')
  useDateLocale('tr')
})

// An incomplete or impossible date gives undefined and does not roll over: 31.02.2024 is not read
// as a day in March. A format without a day is different: 04.2024 as `MM.YYYY` means the first of
// April.
it.each([
  ['0', 'L', '1970-01-01'],
  [new Date(2024, 2, 3).getTime(), 'L', '2024-03-03'],
  ['03.04.2024', 'L', '2024-04-03'],
  ['3.4.2024', 'DD.MM.YYYY', '2024-04-03'],
  ['3 Nisan 2024', 'LL', '2024-04-03'],
  ['03-04-2024 17:05', 'DD-MM-YYYY HH:mm', '2024-04-03'],
  ['03.04', 'L', undefined],
  ['04.2024', 'MM.YYYY', '2024-04-01'],
  ['31.02.2024', 'L', undefined],
  ['03.13.2024', 'L', undefined],
  ['yarın', 'L', undefined],
  ['', 'L', undefined],
  [' ', 'L', undefined],
  [null, 'L', undefined],
  [Number.NaN, 'L', undefined],
])('reads %j as %s: %s', (value, format, day) => {
  expect(readDate(value, format)?.format('YYYY-MM-DD')).toBe(day)
})

// An unknown format falls back to the plain date, and spaces around or between the parts are
// evened out. The optional fourth value is a regional locale, which here puts the day before the
// month in English.
it.each([
  ['tr', 'L LT', 'DD.MM.YYYY HH:mm'],
  ['tr', 'l', 'D.M.YYYY'],
  ['tr', 'whatever', 'DD.MM.YYYY'],
  ['en', ' L   LT ', 'MM/DD/YYYY HH:mm'],
  ['en', 'llll', 'ddd, MMM D, YYYY HH:mm'],
  ['en', 'L', 'DD/MM/YYYY', 'en-GB'],
])('in %s "%s" is %s', (language, format, resolved, locale?: string) => {
  useDateLocale(language, locale)
  expect(resolveFormat(format)).toBe(resolved)
})

it('tells up to a month in days', () => {
  const now = readDate(Date.now(), 'L')!
  // The count must stay in days and not be rounded to a month. English is set on this one date,
  // whatever language the cases before have left.
  expect(now.subtract(27, 'day').locale('en').fromNow()).toBe('27 days ago')
})

// The region is `en-GB` throughout, yet the month must come out in the language itself, in
// Croatian and Russian in the inflected form used after a day.
it.each([
  ['en', '3 December 2026'],
  ['de', '3. Dezember 2026'],
  ['hr', '3. prosinca 2026'],
  ['ru', '3 декабря 2026'],
])('in %s a long date is "%s"', async (language, written) => {
  await loadDateLocale(language)
  useDateLocale(language, 'en-GB')
  expect(longDate(new Date(2026, 11, 3))).toBe(written)
})
