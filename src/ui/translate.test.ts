/*
 * Checks the look-up of texts: by dotted key, in the current language and then in English, with
 * values filled in, and with a variant or a plural form read before the plain key. Texts, language
 * and variant are the module's own state and outlive a test, so each test adds keys of its own and
 * sets the language it needs.
 */
import { expect, test } from 'vitest'
import { addTexts, codeText, findText, t, useTexts, useVariant, valueText } from './translate'

test('keys, groups, plain texts and values', async () => {
  addTexts('en', { GROUP: { ONE: 'One', BY: 'By {{name}}' } })
  addTexts('tr', { GROUP: { ONE: 'Bir' } })
  await useTexts('tr')
  expect(t('GROUP.ONE')).toBe('Bir')
  // Turkish has no BY, so the English text is taken. The value goes in as it stands: its tags
  // aren't escaped and its `$t(...)` isn't looked up.
  expect(t('GROUP.BY', { name: '<b>$t(GROUP.ONE)</b>' })).toBe('By <b>$t(GROUP.ONE)</b>')
  expect(t('GROUP.BY', { name: 1.5 })).toBe('By 1,5')
  expect(t('GROUP')).toBe('GROUP')
  expect(findText('GROUP')).toBeUndefined()
  expect(t('Ref: 12. Halle')).toBe('Ref: 12. Halle')
  expect(findText('GROUP.OTHER')).toBeUndefined()
})

test('texts follow the language and whatever is added later', async () => {
  addTexts('en', { LATE: { ONE: 'One' } })
  addTexts('tr', { LATE: { ONE: 'Bir' } })
  await useTexts('tr')
  const shown = () => [t('LATE.ONE'), t('LATE.TWO')]
  expect(shown()).toEqual(['Bir', 'LATE.TWO'])
  addTexts('tr', { LATE: { TWO: 'İki' } })
  // The miss of LATE.TWO was remembered; adding texts clears that memory.
  expect(shown()).toEqual(['Bir', 'İki'])
  await useTexts('en')
  expect(shown()).toEqual(['One', 'LATE.TWO'])
})

test('a variant of a text stands in for it where there is one', async () => {
  addTexts('en', { NEW: 'New company', NEW_FACILITY: 'New facility', NAME: 'Name of {{name}}' })
  await useTexts('en')
  // Without values a text comes from the cache, with `{}` it is read afresh: both must follow the
  // variant.
  const shown = () => [t('NEW'), t('NEW', {}), t('NAME', { name: 'Mill' })]
  expect(shown()).toEqual(['New company', 'New company', 'Name of Mill'])
  useVariant('FACILITY')
  expect(shown()).toEqual(['New facility', 'New facility', 'Name of Mill'])
  useVariant()
  expect(shown()).toEqual(['New company', 'New company', 'Name of Mill'])
})

test('a count chooses the form that the language needs', async () => {
  addTexts('en', { PEOPLE: '{{count}} people', PEOPLE_one: '{{count}} person' })
  addTexts('ru', {
    PEOPLE: '{{count}} человека',
    PEOPLE_one: '{{count}} человек',
    PEOPLE_few: '{{count}} человека',
    PEOPLE_many: '{{count}} человек',
  })
  // 21 takes the form of 1 in Russian but not in English, where it is `other`; without a
  // PEOPLE_other the plain key serves.
  const shown = () => [1, 2, 5, 21].map((count) => t('PEOPLE', { count }))
  await useTexts('en')
  expect(shown()).toEqual(['1 person', '2 people', '5 people', '21 people'])
  await useTexts('ru')
  expect(shown()).toEqual(['1 человек', '2 человека', '5 человек', '21 человек'])
})

test('a code without a text is made readable', async () => {
  addTexts('en', { RISK: { STATE: { OPEN: 'Open risk' } } })
  await useTexts('en')
  const shown = {
    'RISK.STATE.OPEN': 'Open risk',
    'RISK.STATE.UNDER_REVIEW': 'Under review',
    'RISK.STATE.UnderReview': 'Under review',
    'RISK.STATE.com.example.RiskReview': 'Risk review',
    'RISK.STATE..RiskReview': 'Risk review',
    'RISK.STATE.Level 2.5': 'Level 2.5',
    'Hall 3, part B': 'Hall 3, part B',
    // The record has no state: whoever asked for its text is at fault.
    'RISK.STATE.undefined': 'RISK.STATE.undefined',
  }
  expect(Object.keys(shown).map((key) => codeText(key))).toEqual(Object.values(shown))
  // A department may be called so.
  expect(['RISK.STATE.MONITORED', 'CNC'].map(valueText)).toEqual(['Monitored', 'CNC'])
})
