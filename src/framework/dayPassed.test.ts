/*
 * Pins the clock to a leap day and checks the wording for days around it, in words and in counted
 * units.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { i18nService } from '@/core/i18n/i18nService'
import { clock } from '@/ui/clock'
import { dayPassed } from './dayPassed'

afterEach(() => void vi.restoreAllMocks())

test.each([
  [new Date(2028, 1, 27), '2 days ago'],
  [new Date(2028, 1, 28), 'yesterday'],
  [new Date(2028, 1, 29), 'today'],
  [new Date(2028, 2, 1), 'tomorrow'],
  [new Date(2028, 2, 3), 'in 3 days'],
  [new Date(2029, 1, 28), 'in a year'],
])('%s is %s all day long', (day, expected) => {
  vi.spyOn(i18nService, 'locale', 'get').mockReturnValue('en-GB')
  // Midnight and half past eleven at night must agree, since only whole days are compared.
  for (const now of [new Date(2028, 1, 29), new Date(2028, 1, 29, 23, 30)]) {
    vi.spyOn(clock, 'now').mockReturnValue(now.getTime())
    expect(dayPassed(day.getTime())).toBe(expected)
  }
})
