/*
 * Checks the path of a month's values from table rows to what is sent: rows are made for entered
 * metrics, pasted cells are split and rewritten in the marks of the page's language, and the
 * filled-in texts become values with references. The language decides how a number is read, so the
 * tests that depend on it replace the locale getter.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { i18nService } from '@/core/i18n/i18nService'
import type { MetricSpec } from '../metric'
import { copiedColumn, enteredValues, pasted, withRows } from './monthEntry'

// Without this, the language mocked by one test would still apply in the next.
afterEach(() => vi.restoreAllMocks())

const spec = (name: string, externalId: number, kind = 'MetricSpec'): MetricSpec => ({
  _id: name,
  name,
  _class: `com.halvestor.tulan.model.metric.${kind}`,
  externalId,
})
const lostDays = spec('lost_days', 10)
const hours = spec('worked_hours', 2)
const company = { _id: 'c1', _class: 'com.halvestor.tulan.model.company.HseCompany', name: 'Metal' }

test('new rows are added once, in order, and leave typed values alone', () => {
  const typed = withRows([], [lostDays]).map((row) => ({ ...row, text: '3' }))
  const rows = withRows(typed, [lostDays, spec('water', 11), hours, spec('rate', 1, 'DependentMetricSpec')])
  // 'lost_days' is known already, and 'rate' is left out as calculated although its number 1 is
  // the lowest. The added rows follow their numbers, 2 before 11, but come after the existing
  // ones.
  expect(rows.map((row) => [row.spec._id, row.text])).toEqual([
    ['lost_days', '3'],
    ['worked_hours', ''],
    ['water', ''],
  ])
})

test.each([
  ['12,5', undefined],
  ['1.234,5\r\n\r\n7\r\n', ['1.234,5', '', '7']],
  ['4\tApril\n5\tMay', ['4', '5']],
])('cells copied as %j are the column %j', (text, column) => expect(copiedColumn(text)).toEqual(column))

// One mark with three digits behind it can be read both ways, so '12,375' is flagged. '1.234,5'
// has both marks and '0.125' starts with a zero, which leaves one reading and no flag.
test.each([
  ['12,375', 'en', { text: '12.375', pastedAs: 'decimals' }],
  ['12.375', 'en', { text: '12375', pastedAs: 'thousands' }],
  ['12,375', 'tr', { text: '12,375', pastedAs: 'decimals' }],
  ['1.234,5', 'en', { text: '1234.5' }],
  ['1,234.5', 'tr', { text: '1234,5' }],
  ['0.125', 'tr', { text: '0,125' }],
  ['none', 'en', { text: 'none' }],
])('%s is pasted on a page in "%s" as %j', (text, language, expected) => {
  vi.spyOn(i18nService, 'locale', 'get').mockReturnValue(language)
  expect(pasted(text)).toEqual(expected)
})

test('what is typed has the marks of the user', () => {
  const sentBy = (language: string) => {
    vi.spyOn(i18nService, 'locale', 'get').mockReturnValue(language)
    const rows = ['12.375', '12,375'].map((text) => ({ spec: lostDays, text }))
    return enteredValues(rows, 0, company).map(({ value }) => value)
  }
  expect([sentBy('en'), sentBy('tr')]).toEqual([
    ['12.375', '12375'],
    ['12375', '12.375'],
  ])
})

test('only what is filled in is sent, with a decimal point', () => {
  const march = new Date(2026, 2, 1, 12).getTime()
  const values = ['1.234,5', ' ', '0', '12 500,25'].map((text) => ({ spec: lostDays, text }))
  const sent = enteredValues(values, march, company)
  // The blank row is dropped, but '0' stays, because emptiness is judged by the text and not by
  // the number.
  expect(sent.map(({ value }) => value)).toEqual(['1234.5', '0', '12500.25'])
  expect(sent[0]).toMatchObject({
    companyRef: { type: company._class, _id: 'c1', name: 'Metal' },
    specRef: { type: lostDays._class, _id: 'lost_days' },
    validOnDate: march,
  })
})
