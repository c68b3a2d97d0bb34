/*
 * Compares the language files with each other and with the keys found in the code, and answers
 * with one line for each problem. checkTexts first regroups the texts by key, so that a key's
 * languages can be compared side by side, while the checks of folders and file names work on the
 * files themselves. Keys in the code are found by regular expressions, once against all texts and
 * once, for the login page, against those it carries. Run as a script, it also looks for
 * untranslated and unsorted texts in src; when imported, it only offers its functions.
 */
import { readFileSync, readdirSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { plainTexts, plainTextsInCode } from './plain-texts.ts'
import {
  groupOf,
  isCovered,
  isSaved,
  languages,
  pathOf,
  pluralForms,
  pluralOf,
  prefixesOf,
  readLoginKeys,
  readTextFiles,
  type TextFile,
} from './texts.ts'

export interface CodeFile {
  file: string
  content: string
}

/**
 * One text of a key in one file. A key has two entries of the same language when two files carry
 * it.
 */
interface Entry {
  language: string
  text: string
  file: string
}

/** Date formats, the states of task forms and the id of a summary group look like keys and are none. */
const notKey = /^[DMY]+(\.[DMY]+)+$|^task\.wizard\.|^HEALTHDATA_STATE\.INCOMPLETE_EXAMINATION$/

/**
 * The look-behind keeps out names that merely end in t, such as format('old'). A template with ${
 * doesn't match here; keyBeginning takes those.
 */
const translateCall =
  /(?:(?<![\w.$])\$?t|\b(?:findText|translate))\(\s*(?:'([^'\n]+)'|"([^"\n]+)"|`([^`$\n]+)`)/g
/**
 * Needs a dot and a last part in upper case; the parts before may be in lower case, as in
 * 'drill.NEXT_DATE'.
 */
const keyLiteral = /(['"`])([A-Za-z][\w-]*(?:\.[\w-]+)*\.[A-Z][A-Z0-9_]*)\1/g
/**
 * Takes the fixed beginning of a template: `DRILL.STATE.${state}` gives "DRILL.STATE.".
 */
const keyBeginning = /`([A-Z][A-Z0-9_]*\.[\w.-]*)\$\{/g
/** In a template the quotes around a bound attribute hold an expression, not a text. */
const boundAttribute = /(\s(?:[:@#]|v-)[^\s"'=>]*=)"([^"]*)"/g
/**
 * Matches whole lines only and leaves their line breaks, so the line numbers in the reports stay
 * right. A comment after code on the same line is still searched.
 */
const commentLine = /^[ \t]*(\/\/|\/?\*).*$/gm

const loginCode = /shell[\\/]login[\\/]/

/**
 * Keys stay in the order in which the files first bring them, which is also the order of the
 * reports.
 */
function entriesByKey(files: TextFile[]): Map<string, Entry[]> {
  const byKey = new Map<string, Entry[]>()
  for (const file of files)
    for (const [key, text] of file.texts) {
      const entry = { language: file.language, text, file: pathOf(file) }
      byKey.set(key, [...(byKey.get(key) ?? []), entry])
    }
  return byKey
}

/** The placeholders of a text in a comparable form: "{{name}}" by name, "%s" by position. */
function placeholders(text: string): string {
  // "{{count}} of {{all}}" and "{{all}}: {{ count }} ({{all}})" both end as "all,count". Two "%s"
  // become "%0,%1", so a text with only one of them differs.
  const names = [...text.matchAll(/\{\{\s*([^}\s]+)\s*\}\}/g)].map((match) => match[1]!)
  const positions = [...text.matchAll(/%s/g)].map((_, index) => `%${index}`)
  return [...new Set([...names, ...positions])].toSorted().join()
}

function problemsOf(
  key: string,
  entries: Entry[],
  needed: string[],
  reference = entries.find((entry) => entry.language === 'en') ?? entries[0]!,
): string[] {
  const problems: string[] = []
  // An empty text counts as missing.
  const missing = needed.filter((language) => !entries.some((one) => one.language === language && one.text))
  if (missing.length) problems.push(`${key} is missing in ${missing.join(', ')} (${reference.file} has it)`)
  for (const { text, file } of entries)
    if (placeholders(text) !== placeholders(reference.text))
      problems.push(`${key} has other placeholders in ${file} than in ${reference.file}`)
  return problems
}

function textProblems(texts: Map<string, Entry[]>, loginKeys: string[], needed: string[]): string[] {
  const prefixes = new Set([...texts.keys()].flatMap(prefixesOf))
  /** Once English has a form of its own for one, every language needs the forms of its grammar. */
  const formProblems = (key: string, entries: Entry[]) => {
    // Can't be undefined: only keys whose base form is itself a text get here.
    const base = pluralOf(key)!
    const hasForm = (language: string, form: string) =>
      texts.get(`${base}_${form}`)?.some((entry) => entry.language === language && entry.text)
    // Only the `_one` key asks for the forms, so they are reported once for each base. With
    // STATUS_0_one in English alone, Russian lacks few, many and one: three lines.
    const missing = key.endsWith('_one')
      ? needed.flatMap((language) =>
          pluralForms(language)
            .filter((form) => !hasForm(language, form))
            .map((form) => `${base}_${form} is missing in ${language}`),
        )
      : []
    // No language is needed here, since grammars differ in their forms. Placeholders are compared
    // with the English base text; without one, undefined lets problemsOf choose its own reference.
    return [
      ...missing,
      ...problemsOf(
        key,
        entries,
        [],
        texts.get(base)?.find((one) => one.language === 'en'),
      ),
    ]
  }
  return [
    ...[...texts].flatMap(([key, entries]) => [
      ...(texts.has(pluralOf(key) ?? '') ? formProblems(key, entries) : problemsOf(key, entries, needed)),
      ...(prefixes.has(key) ? [`${key} is a text and has keys under it (${entries[0]!.file})`] : []),
    ]),
    ...loginKeys
      .filter((name) => !texts.has(name) && !prefixes.has(name))
      .map((name) => `${name} is in the login page's textKeys.json and has no text`),
  ]
}

function fileProblems(files: TextFile[]): string[] {
  // Folders are kept in a set, so the languages of one folder count once and only a second folder
  // makes a problem.
  const owners = new Map<string, Set<string>>()
  for (const { folder, texts } of files)
    for (const group of new Set([...texts.keys()].map(groupOf)))
      owners.set(group, (owners.get(group) ?? new Set<string>()).add(folder))
  return [
    ...files
      .filter((file) => !languages.includes(file.language))
      .map((file) => `${pathOf(file)} is not named after a language`),
    ...[...owners]
      .filter(([, folders]) => folders.size > 1)
      .map(
        ([group, folders]) =>
          `${group} is in ${[...folders].join(' and in ')}: npm run texts -- move ${group} <folder>`,
      ),
  ]
}

/** The keys in the code that have no text, with the places that use them. */
function unknownKeys(texts: Map<string, unknown>, codeFiles: CodeFile[]): Map<string, string[]> {
  const keys = [...texts.keys()]
  // Groups count as names too, so that code may pass on a prefix like 'DRILL.TYPE'.
  const names = new Set(keys.flatMap((key) => [key, ...prefixesOf(key)]))
  // Service messages are looked up without the name of their group.
  const spellings = (key: string) => [key, `SERVICE_MESSAGES.${key}`]
  const isName = (key: string) => notKey.test(key) || spellings(key).some((name) => names.has(name))
  const isBeginning = (text: string) =>
    spellings(text).some((name) => keys.some((key) => key.startsWith(name)))

  const unknown = new Map<string, string[]>()
  for (const { file, content } of codeFiles) {
    const withoutComments = content.replaceAll(commentLine, '')
    // `:color="Style.DANGER"` becomes `:color=(Style.DANGER)`, which is no literal any more, while
    // keys in single quotes inside the expression are still found.
    const code = file.endsWith('.vue')
      ? withoutComments.replaceAll(boundAttribute, '$1($2)')
      : withoutComments
    const check = (pattern: RegExp, isKnown: (key: string) => boolean, ending = '') => {
      for (const match of code.matchAll(pattern)) {
        // The patterns have different groups: keyLiteral captures the quote before the key, and
        // translateCall fills one of three. The last filled one is the key in each.
        const key = match.slice(1).findLast((part) => part)!
        if (isKnown(key)) continue
        const place = `${file}:${code.slice(0, match.index).split('\n').length}`
        const places = unknown.get(key + ending) ?? []
        // t('DRILL.OLD') matches both translateCall and keyLiteral; without this test one line
        // would count as two places.
        if (!places.includes(place)) unknown.set(key + ending, [...places, place])
      }
    }
    // Stricter than the next check: a call needs a text, not just a group.
    check(translateCall, (key) => texts.has(key))
    check(keyLiteral, isName)
    check(keyBeginning, isBeginning, '*')
  }
  return unknown
}

/**
 * What is wrong with the texts and with the keys that the code uses, one line each. The `needed` languages are
 * those that every text must be in.
 */
export function checkTexts(
  textFiles: TextFile[],
  codeFiles: CodeFile[],
  loginKeys: string[] = [],
  needed = languages,
): string[] {
  const texts = entriesByKey(textFiles)
  const unknown = unknownKeys(texts, codeFiles)
  // The same search with only the texts that the login page carries. A key without any text turns
  // up here as well and is filtered out below, so it is reported once.
  const notOnLoginPage = unknownKeys(
    new Map([...texts].filter(([key]) => isCovered(key, loginKeys))),
    codeFiles.filter(({ file }) => loginCode.test(file)),
  )
  const where = ([place, ...others]: string[]) =>
    others.length ? `${place} and ${others.length} more` : place
  return [
    ...fileProblems(textFiles),
    ...textProblems(texts, loginKeys, needed),
    ...[...unknown].map(([key, places]) => `${key} has no text (${where(places)})`),
    ...[...notOnLoginPage]
      .filter(([key]) => !unknown.has(key))
      .map(([key, places]) => `${key} is not in the login page's textKeys.json (${where(places)})`),
  ]
}

/**
 * A .vue file below features/ goes through both searches, for its template and for its code.
 */
const untranslated = (codeFiles: CodeFile[]): string[] =>
  codeFiles.flatMap(({ file, content }) =>
    [
      ...(file.endsWith('.vue') ? plainTexts(content) : []),
      ...(/[\\/]features[\\/]/.test(file) ? plainTextsInCode(content) : []),
    ].map(({ line, text }) => `${file}:${line}: "${text}" is in one language only`),
  )

function readCode(source: string): CodeFile[] {
  return readdirSync(source, { recursive: true, encoding: 'utf8' })
    .filter((name) => /\.(ts|vue)$/.test(name) && !/\.(test|d)\.ts$/.test(name))
    .map((name) => ({ file: join(source, name), content: readFileSync(join(source, name), 'utf8') }))
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  const files = readTextFiles('src')
  const code = readCode('src')
  const problems = [
    ...checkTexts(files, code, readLoginKeys('src')),
    ...untranslated(code),
    ...files.filter((file) => !isSaved(file)).map((file) => `${pathOf(file)} is not sorted: npm run format`),
  ]
  for (const problem of problems) console.error(problem)
  // Setting the code instead of calling exit() lets the messages be written out first.
  if (problems.length) process.exitCode = 1
}
