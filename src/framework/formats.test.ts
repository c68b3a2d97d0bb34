/*
 * Compares the formats with the texts that a Turkish user reads. Texts and date locale are loaded
 * before the first case, because the expected words depend on them, and the clock stands still at
 * noon on 15 March 2026, from which ages and distances are counted.
 */
import { beforeAll, expect, it, vi } from 'vitest'
import { loadDateLocale, useDateLocale } from '@/core/i18n/dates'
import { clock } from '@/ui/clock'
import { useRealTexts } from '@/ui/testTexts'
import * as formats from './formats'

/**
 * A day without a time is read as midnight in UTC, one with a time as local time.
 */
const at = (text: string) => new Date(text).getTime()

beforeAll(async () => {
  await useRealTexts('tr')
  await loadDateLocale('tr')
  useDateLocale('tr')
  vi.spyOn(clock, 'now').mockReturnValue(at('2026-03-15T12:00'))
})

// Somebody born on 16 March 1960 turns 66 only tomorrow and is still 65; a birth on the 15th gives
// 66.
it.each<[() => unknown, unknown]>([
  [() => formats.dateFormat(at('2026-03-05')), '05.03.2026'],
  [() => formats.dateFormat(null), ''],
  [() => formats.dateFormat(0), ''],
  [() => formats.dateWithTime(at('2026-03-05T09:07')), '05.03.2026 09:07'],
  [() => formats.dateFormatWithIndefinite(at('2050-12-31')), '31.12.2050'],
  [() => formats.dateFormatWithIndefinite(at('2099-12-31')), 'Süresiz'],
  [() => formats.timePassed(at('2026-03-12T12:00')), '3 gün önce'],
  [() => formats.timePassed(at('2026-05-15T12:00')), '2 ay sonra'],
  [() => formats.dateDiff(2 * 3_600_000), '2 saat'],
  [() => formats.milliToMinute(90 * 60_000), 90],
  [() => formats.age(at('1960-03-16')), 65],
  [() => formats.age(at('1960-03-15')), 66],
  [() => formats.age(undefined), undefined],
  [() => formats.yesNoUnknown(undefined), 'Bilinmiyor'],
  [() => formats.yesNoUnspecified(null), 'Belirtilmemiş'],
  [() => formats.classToDisplayName('com.halvestor.tulan.model.employee.Employee'), 'Çalışanlar'],
  [() => formats.classToDisplayName('com.halvestor.UnknownType'), 'Unknown type'],
])('%s gives %j', (write, expected) => {
  expect(write()).toBe(expected)
})

// "Maß" is compared as "mass": the second "s" ends at the same letter as the first, so "ß" is
// marked once.
it.each([
  ['IŞIK & ışık', 'isik', '<mark>IŞIK</mark> &amp; <mark>ışık</mark>'],
  ['<b>Straße</b>', 'ss', '&lt;b&gt;Stra<mark>ß</mark>e&lt;/b&gt;'],
  ['Maß', 's', 'Ma<mark>ß</mark>'],
  ['İzmir', ' ', 'İzmir'],
])('marks in %j what was searched by %j', (text, searched, shown) => {
  expect(String(formats.highlight(text, searched))).toBe(shown)
})

it('finds items by any of the named properties', () => {
  const items = [{ name: 'Kaynak', operation: { name: 'İstif' } }, { name: 'Vinç' }]
  const found = (searched: Record<string, string>) =>
    formats.propsFilter(items, searched).map(({ name }) => name)
  expect(found({ name: 'vinc', 'operation.name': 'vinc' })).toEqual(['Vinç'])
  expect(found({ name: 'istif', 'operation.name': 'istif' })).toEqual(['Kaynak'])
  // Every text contains the empty one, so nothing is filtered out.
  expect(found({ name: '' })).toEqual(['Kaynak', 'Vinç'])
})
