/*
 * Checks in one table how momentOn completes a date without a time, with 28 December 2026 as the
 * day. Rows give the field's former moment, the rules and the expected moment as short texts,
 * which are parsed without an offset and so mean local time, as in momentOn itself.
 */
import { expect, test } from 'vitest'
import { type DayRules, momentOn } from './dayWithoutTime'

/** "28 09:00" of December 2026. */
const at = (text: string) => Date.parse(`2026-12-${text.replace(' ', 'T')}`)

// In "more than the begin" the former 18:30 equals first and the working day's end at 18:00 is
// earlier still, so 23:59 is taken. In the last row first lies on the 29th, no candidate passes,
// and the wanted 17:30 comes back.
test.each<[what: string, former: string | undefined, rules: DayRules, moment: string]>([
  ['the start of the working day', undefined, {}, '28 09:00'],
  ['a period that begins with the whole day', undefined, { period: 'begin' }, '28 00:00'],
  ['a period that ends with the whole day', undefined, { period: 'end' }, '28 23:59'],
  ['the time that the field had', '14 17:30', { period: 'end' }, '28 17:30'],
  ['the whole day where an older record ends at midnight', '14 00:00', { period: 'end' }, '28 23:59'],
  ['a time of its own where it had the whole day', '14 23:59', {}, '28 09:00'],
  ['no end before the begin', '14 08:00', { period: 'end', first: at('28 10:00') }, '28 23:59'],
  ['the end of the working day', undefined, { period: 'workEnd', first: at('28 14:00') }, '28 18:00'],
  ['the whole day in which something begins', undefined, { first: at('28 08:10') }, '28 23:59'],
  ['the whole day after a late begin', undefined, { period: 'workEnd', first: at('28 18:30') }, '28 23:59'],
  ['more than the begin', '14 18:30', { period: 'workEnd', first: at('28 18:30') }, '28 23:59'],
  ['a begin on the first day', undefined, { period: 'begin', first: at('28 00:00') }, '28 00:00'],
  ['the working day after the begin', undefined, { first: at('27 10:30') }, '28 09:00'],
  ['nothing later than the limit', undefined, { last: at('28 08:10') }, '28 08:10'],
  ['a day that is refused all the same', '14 17:30', { first: at('29 10:00') }, '28 17:30'],
])('a date without a time stands for %s', (_what, former, rules, moment) => {
  expect(momentOn(at('28 00:00'), former ? at(former) : undefined, rules)).toBe(at(moment))
})
