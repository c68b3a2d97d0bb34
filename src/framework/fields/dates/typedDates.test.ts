import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { i18nService } from '@/core/i18n/i18nService'
import { clock } from '@/ui/clock'
import { readDate, readMonth } from './typedDates'

beforeEach(() => vi.spyOn(clock, 'now').mockReturnValue(new Date(2026, 11, 26).getTime()))
afterEach(() => vi.restoreAllMocks())

const shown = (moment: number | undefined) =>
  moment && i18nService.getDateValueAsString(moment, 'YYYY-MM-DD HH:mm')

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
  ['18.12 1420', undefined],
  ['18.12 14:20', '2026-12-18 14:20'],
  ['2026-12-18T14:20:31', '2026-12-18 14:20'],
  ['18.12.2026 2:20 pm', '2026-12-18 14:20'],
  ['31.02.2026', undefined],
  ['18.12.202', undefined],
  ['18.12.2026 25:00', undefined],
  ['soon', undefined],
])('reads %s', (text, moment) => expect(shown(readDate(text, true))).toBe(moment))

test('reads the month first where the language writes it first', () => {
  vi.spyOn(i18nService, 'defaultDateFormat', 'get').mockReturnValue('MM/DD/YYYY')
  expect(shown(readDate('1/8/2026'))).toBe('2026-01-08 00:00')
})

test.each([
  ['12/2026', '2026-12-01 12:00'],
  ['2026-3', '2026-03-01 12:00'],
  ['122026', '2026-12-01 12:00'],
  ['13/2026', undefined],
  ['12', undefined],
])('reads the month %s', (text, moment) => expect(shown(readMonth(text))).toBe(moment))
