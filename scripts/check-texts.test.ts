import { describe, expect, it } from 'vitest'
import { checkTexts } from './check-texts.ts'
import { languages, type Bundle, type Texts } from './texts.ts'

const textFile = (file: string, texts: Texts, bundle: Bundle = 'main') => ({
  file,
  language: /(\w+)\.json$/.exec(file)![1]!,
  bundle,
  texts,
})

const drills: Texts = { DRILL: { NEW: 'New drill', COUNT: '{{count}} of {{all}}', TYPE: { FIRE: 'Fire' } } }
const messages: Texts = { SERVICE_MESSAGES: { GENERAL: { STATUS_0: 'No connection. %s' } } }
const texts = [
  textFile('drills/en.json', drills),
  textFile('drills/tr.json', drills),
  ...languages.map((language) => textFile(`core/${language}.json`, messages, 'login')),
]

const uses = (content: string, file = 'Drill.vue') => checkTexts(texts, [{ file, content }])

describe('texts', () => {
  it.each<[string, ReturnType<typeof textFile>, string[]]>([
    [
      'in only one of the two languages',
      textFile('a/en.json', { PLAN: { NAME: 'Plan' } }),
      ['PLAN.NAME is missing in tr (a/en.json has it)'],
    ],
    [
      'in the login files of some languages only',
      textFile('a/tr.json', { LOGIN: 'Giriş' }, 'login'),
      ['LOGIN is missing in en, ro, ru, hr, de, az, nl (a/tr.json has it)'],
    ],
    [
      'in two files',
      textFile('a/tr.json', { DRILL: { NEW: 'Yeni tatbikat' } }),
      ['DRILL.NEW stands in drills/tr.json and in a/tr.json'],
    ],
    [
      'that lose a placeholder',
      textFile('a/de.json', { DRILL: { COUNT: '{{ count }}' } }),
      ['DRILL.COUNT has other placeholders in a/de.json than in drills/en.json'],
    ],
    [
      'that repeat or turn round placeholders',
      textFile('a/de.json', { DRILL: { COUNT: '{{all}}: {{ count }} ({{all}})' } }),
      [],
    ],
    [
      'in place of a group',
      textFile('a/de.json', { DRILL: { TYPE: 'Art' } }),
      [
        'DRILL.TYPE is missing in en, tr (a/de.json has it)',
        'DRILL.TYPE is a text and a group of texts at once (a/de.json)',
      ],
    ],
  ])('%s', (_what, file, problems) => expect(checkTexts([...texts, file], [])).toEqual(problems))
})

describe('keys in the code', () => {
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
    [`column('drill.49bazfhmq4jv5qkaf1', 'name')`, 'drill.49bazfhmq4jv5qkaf1'],
    [`t(\`DRILL.STATE.\${state}\`)`, 'DRILL.STATE.*'],
  ])('without a text: %s', (code, key) =>
    expect(uses(`\n\n${code}\n${code}`)).toEqual([`${key} has no text (Drill.vue:3 and 1 more)`]),
  )
})
