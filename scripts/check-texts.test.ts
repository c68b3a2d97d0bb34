/*
 * Runs checkTexts on a small, faultless set of files: one group of drills and one service message,
 * each in every language. A text case adds one more file and passes no code, so the result shows
 * only what that file breaks. A code case leaves the files alone and passes one piece of code
 * through `uses`. Results are compared as whole arrays, so the order of the problems counts too.
 */
import { describe, expect, it } from 'vitest'
import { checkTexts } from './check-texts.ts'
import { flatten, languages, type TextFile, type Texts } from './texts.ts'

const textFile = (folder: string, language: string, texts: Texts): TextFile => ({
  folder,
  language,
  texts: flatten(texts),
})

/**
 * COUNT is there for the placeholder cases, and TYPE is a group so that one case can put a text in
 * its place.
 */
const drills: Texts = { DRILL: { NEW: 'New drill', COUNT: '{{count}} of {{all}}', TYPE: { FIRE: 'Fire' } } }
const messages: Texts = { SERVICE_MESSAGES: { GENERAL: { STATUS_0: 'No connection. %s' } } }
const texts = [
  ...languages.map((language) => textFile('drills', language, drills)),
  ...languages.map((language) => textFile('core', language, messages)),
]

/**
 * A group, not a key: it covers GENERAL.STATUS_0 below it.
 */
const loginKeys = ['SERVICE_MESSAGES.GENERAL']

/**
 * The default file lies outside shell/login, so the check of the login page stays out of these
 * cases.
 */
const uses = (content: string, file = 'Drill.vue') => checkTexts(texts, [{ file, content }], loginKeys)

describe('texts', () => {
  it.each<[string, TextFile, string[]]>([
    [
      'in only one of the languages',
      textFile('a', 'en', { PLAN: { NAME: 'Plan' } }),
      ['PLAN.NAME is missing in tr, ro, ru, hr, de, az, nl (a/en.json has it)'],
    ],
    [
      'without the forms that a language needs for a count',
      textFile('core', 'en', { SERVICE_MESSAGES: { GENERAL: { STATUS_0_one: 'One. %s' } } }),
      [
        ['ro', 'few', 'one'],
        ['ru', 'few', 'many', 'one'],
        ['hr', 'few', 'one'],
        ['de', 'one'],
        ['nl', 'one'],
      ].flatMap(([language, ...forms]) =>
        forms.map((form) => `SERVICE_MESSAGES.GENERAL.STATUS_0_${form} is missing in ${language}`),
      ),
    ],
    [
      'of one group in two folders',
      textFile('a', 'tr', { DRILL: { NEW: 'Yeni tatbikat' } }),
      ['DRILL is in drills and in a: npm run texts -- move DRILL <folder>'],
    ],
    [
      'in a file that the build would pass over',
      textFile('drills', 'ge', { DRILL: { NEW: 'Neue Übung' } }),
      ['drills/ge.json is not named after a language'],
    ],
    [
      'that lose a placeholder',
      textFile('drills', 'de', { DRILL: { COUNT: '{{ count }}' } }),
      ['DRILL.COUNT has other placeholders in drills/de.json than in drills/en.json'],
    ],
    [
      'that repeat or turn round placeholders',
      textFile('drills', 'de', { DRILL: { COUNT: '{{all}}: {{ count }} ({{all}})' } }),
      [],
    ],
    [
      'in place of a group',
      textFile('drills', 'de', { DRILL: { TYPE: 'Art' } }),
      [
        'DRILL.TYPE is missing in tr, en, ro, ru, hr, az, nl (drills/de.json has it)',
        'DRILL.TYPE is a text and has keys under it (drills/de.json)',
      ],
    ],
  ])('%s', (_what, file, problems) => expect(checkTexts([...texts, file], [], loginKeys)).toEqual(problems))
})

it('refuses a key on the login page that its language file does not carry', () => {
  // Both keys have texts, but only STATUS_0 lies under a login key, so DRILL.NEW alone is
  // reported.
  expect(uses(`t('SERVICE_MESSAGES.GENERAL.STATUS_0') + t('DRILL.NEW')`, 'src/shell/login/a.ts')).toEqual([
    "DRILL.NEW is not in the login page's textKeys.json (src/shell/login/a.ts:1)",
  ])
})

describe('keys in the code', () => {
  // Each passes for its own reason: 'DRILL.TYPE' is a known group, Style.DANGER is an expression
  // in a bound attribute, DD.MM.YYYY is a date format, and the t of format( belongs to a longer
  // name.
  it.each([
    `<b>{{ $t('DRILL.NEW') }}</b>`,
    `const text = t(\`DRILL.TYPE.\${type}\`)`,
    `label({ prefix: 'DRILL.TYPE' })`,
    `showMessage('GENERAL.STATUS_0') // SERVICE_MESSAGES. is added there`,
    `<v-btn :color="Style.DANGER" @click="open(Kind.NEW)" />`,
    `<v-text-field format="DD.MM.YYYY" />`,
    `// t('DRILL.OLD')`,
    `format('old')`,
  ])('with a text, or none: %s', (code) => expect(uses(code)).toEqual([]))

  it.each([
    [`<b>{{ $t('OLD') }}</b>`, 'OLD'],
    [`t('DRILL.TYPE')`, 'DRILL.TYPE'],
    [`<html-form-element label="DRILL.OLD" />`, 'DRILL.OLD'],
    [`<html-form-element :label="isOld ? 'DRILL.OLD' : 'DRILL.NEW'" />`, 'DRILL.OLD'],
    [`column('drill.NEXT_DATE', 'name')`, 'drill.NEXT_DATE'],
    [`t(\`DRILL.STATE.\${state}\`)`, 'DRILL.STATE.*'],
  ])('without a text: %s', (code, key) =>
    expect(uses(`\n\n${code}\n${code}`)).toEqual([`${key} has no text (Drill.vue:3 and 1 more)`]),
  )
})
