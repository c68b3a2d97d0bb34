/*
 * Checks momentOfLimit against a clock fixed at 9:30 on 26 December 2026, so that distances from
 * now have known results.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { i18nService } from '@/core/i18n/i18nService'
import { clock } from '@/ui/clock'
import { momentOfLimit } from './limits'

const now = new Date(2026, 11, 26, 9, 30).getTime()
beforeEach(() => vi.spyOn(clock, 'now').mockReturnValue(now))
afterEach(() => vi.restoreAllMocks())

// A distance in days reaches the day's edge even without a whole: "+0d" as last gives 23:59, while
// "+1h" stays at 10:30.
test.each([
  ['0d', 'first', undefined, '2026-12-26 00:00'],
  ['+0d', 'last', undefined, '2026-12-26 23:59'],
  ['+1h', 'last', undefined, '2026-12-26 10:30'],
  ['-1w', 'first', 'day', '2026-12-19 00:00'],
  ['+0d', 'last', 'month', '2026-12-31 23:59'],
  [now, 'first', 'day', '2026-12-26 00:00'],
  [now, 'last', undefined, '2026-12-26 09:30'],
  [undefined, 'last', 'day', undefined],
] as const)('%s as the %s moment, counting whole %s', (limit, edge, whole, moment) => {
  const found = momentOfLimit(limit, edge, whole)
  // An undefined result skips the formatting and is compared as it is.
  expect(found && i18nService.getDateValueAsString(found, 'YYYY-MM-DD HH:mm')).toBe(moment)
})
