/*
 * Checks the handling of translation files on small in-memory samples, without touching the disk.
 * The samples go through the functions that ship, serialize, add and move texts, and the results
 * are compared by key, language and folder. Adding and moving change the given array in place, so
 * a test calls one of them and then looks at the same array again.
 */
import { describe, expect, it } from 'vitest'
import { addTexts, moveGroup, parseInput } from './edit-texts.ts'
import { flatten, pathOf, serialize, shippedTexts, type TextFile, type Texts } from './texts.ts'

const textFile = (folder: string, language: string, texts: Texts): TextFile => ({
  folder,
  language,
  texts: flatten(texts),
})
/**
 * Builds new files on each call, because the tests change them. German lacks FORMS.NAME and has no
 * table file, which leaves gaps for English to fill.
 */
const sample = () => [
  textFile('ui', 'en', { FORMS: { NAME: 'Name', YES: 'Yes' } }),
  textFile('ui', 'tr', { FORMS: { NAME: 'Ad', YES: 'Evet' } }),
  textFile('ui', 'de', { FORMS: { YES: 'Ja' } }),
  textFile('table', 'en', { TABLE: { SEARCH: 'Search' } }),
  textFile('table', 'tr', { TABLE: { SEARCH: 'Ara' } }),
]
/**
 * Shows where a key is and with what text, as in "ui/en.json Name", in the order of the files.
 */
const places = (files: TextFile[], key: string) =>
  files.filter((file) => file.texts.has(key)).map((file) => `${pathOf(file)} ${file.texts.get(key)}`)

it('ships complete files, English where a language has no text, and only its own keys to the login page', () => {
  const shipped = shippedTexts(sample(), ['FORMS.YES'])
  expect(shipped.get('de.json')).toEqual({ FORMS: { NAME: 'Name', YES: 'Ja' }, TABLE: { SEARCH: 'Search' } })
  expect(shipped.get('login/login.tr.json')).toEqual({ FORMS: { YES: 'Evet' } })
  expect(shipped.get('datatables/tr.json')).toEqual({ TABLE: { SEARCH: 'Ara' } })
})

it('ships no English plural form with a translated text', () => {
  const shipped = shippedTexts(
    [
      textFile('ui', 'en', { ROWS: '{{count}} rows', ROWS_one: '{{count}} row' }),
      textFile('ui', 'tr', { ROWS: '{{count}} satır' }),
    ],
    [],
  )
  // ROWS_one is a plural form of ROWS, which Turkish has, so the English form is dropped.
  // Otherwise a count of one would show English amid Turkish.
  expect(shipped.get('tr.json')).toEqual({ ROWS: '{{count}} satır' })
  // Azerbaijani has no file here, so both English texts fill in together.
  expect(shipped.get('az.json')).toEqual({ ROWS: '{{count}} rows', ROWS_one: '{{count}} row' })
})

it('writes keys in one order, whatever order they came in', () => {
  const content = serialize(new Map(['M.a', 'M.2', 'M.B', 'M.10', 'A'].map((key) => [key, ''])))
  // Keys are compared as strings: digits, then capitals, then small letters, and 10 before 2. A
  // plain JSON.stringify would put 2 before 10.
  expect(content.match(/\w+/g)).toEqual(['A', 'M', '10', '2', 'B', 'a'])
})

describe('adding', () => {
  // The same two keys as lines with bars, as tabbed lines with Windows line ends, and as JSON with
  // either a list or an object per key.
  it.each([
    'FORMS.AGE | Age | Yaş\n\nDRILL.NAME | Drill | Tatbikat\n',
    'FORMS.AGE\tAge\tYaş\r\nDRILL.NAME\tDrill\tTatbikat',
    '{ "FORMS.AGE": ["Age", "Yaş"], "DRILL.NAME": { "en": "Drill", "tr": "Tatbikat" } }',
  ])('puts a key where its group is, and a new group into the given folder: %j', (input) => {
    const files = sample()
    // The folder is used for DRILL only, a group that no file has yet. FORMS stays in ui, where
    // its other keys are.
    addTexts(files, parseInput(input), { folder: 'drill' })
    expect(places(files, 'FORMS.AGE')).toEqual(['ui/en.json Age', 'ui/tr.json Yaş'])
    expect(places(files, 'DRILL.NAME')).toEqual(['drill/en.json Drill', 'drill/tr.json Tatbikat'])
  })

  it('changes an existing text only when told to', () => {
    const files = sample()
    const input = parseInput('FORMS.NAME | Title | Ad')
    // The result names the keys whose existing text differs and was kept. Here English has Name
    // instead of Title, while the Turkish Ad is the same.
    expect(addTexts(files, input)).toEqual(['FORMS.NAME'])
    expect(places(files, 'FORMS.NAME')).toContain('ui/en.json Name')
    expect(addTexts(files, input, { replace: true })).toEqual([])
    expect(places(files, 'FORMS.NAME')).toContain('ui/en.json Title')
  })

  it.each([
    ['DRILL.NAME | Drill | Tatbikat', 'No folder owns DRILL'],
    ['FORMS.AGE | Age', 'expected a key'],
    ['FORMS.AGE | Age | years | Yaş', 'expected a key'],
    ['FORMS.AGE | Age |', 'missing in tr'],
    ['FORMS.AGE | {{years}} years | Yaş', 'other placeholders'],
    ['FORMS.NAME.SHORT | Short name | Kısa ad', 'FORMS.NAME is a text and has keys under it'],
  ])('refuses %j', (input, message) => expect(() => addTexts(sample(), parseInput(input))).toThrow(message))
})

it('gathers a group in one folder, in every language', () => {
  const files = [...sample(), textFile('forms', 'en', { FORMS: { YES: 'Yes, please' } })]
  moveGroup(files, 'FORMS', 'forms')
  // Where both folders have the key, the text in the target folder stays: "Yes, please" wins over
  // "Yes". The Turkish and German files in forms come into being through the move.
  expect(places(files, 'FORMS.YES')).toEqual([
    'forms/en.json Yes, please',
    'forms/tr.json Evet',
    'forms/de.json Ja',
  ])
  expect(places(files, 'TABLE.SEARCH')).toEqual(['table/en.json Search', 'table/tr.json Ara'])
})
