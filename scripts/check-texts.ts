import { readFileSync, readdirSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { flatten, languages, readTextFiles, type TextFile } from './texts.ts'

export interface CodeFile {
  file: string
  content: string
}

interface Entry {
  language: string
  text: string
  file: string
  isForLogin: boolean
}

/** Date formats look like keys and are none. */
const notKey = /^[DMY]+(\.[DMY]+)+$/

const translateCall =
  /(?:(?<![\w.$])\$?t|\b(?:findText|translate))\(\s*(?:'([^'\n]+)'|"([^"\n]+)"|`([^`$\n]+)`)/g
const keyLiteral = /(['"`])([A-Za-z][\w-]*(?:\.[\w-]+)*\.(?:[A-Z][A-Z0-9_]*|49baz\w+))\1/g
const keyBeginning = /`([A-Z][A-Z0-9_]*\.[\w.-]*)\$\{/g
/** In a template the quotes around a bound attribute hold an expression, not a text. */
const boundAttribute = /(\s(?:[:@#]|v-)[^\s"'=>]*=)"([^"]*)"/g
const commentLine = /^[ \t]*(\/\/|\/?\*).*$/gm

function entriesByKey(files: TextFile[]): Map<string, Entry[]> {
  const byKey = new Map<string, Entry[]>()
  for (const { file, language, bundle, texts } of files)
    for (const [key, text] of flatten(texts)) {
      const entry = { language, text, file, isForLogin: bundle === 'login' }
      byKey.set(key, [...(byKey.get(key) ?? []), entry])
    }
  return byKey
}

/** "A.B.C" is in "A" and "A.B". */
const groupsOf = (key: string): string[] => [...key.matchAll(/\./g)].map((point) => key.slice(0, point.index))

/** The names that a text has places for, and its "%s" by their number. */
function placeholders(text: string): string {
  const names = [...text.matchAll(/\{\{\s*([^}\s]+)\s*\}\}/g)].map((match) => match[1]!)
  const positions = [...text.matchAll(/%s/g)].map((_, index) => `%${index}`)
  return [...new Set([...names, ...positions])].toSorted().join()
}

function problemsOf(key: string, entries: Entry[]): string[] {
  const problems: string[] = []
  const reference = entries.find((entry) => entry.language === 'en') ?? entries[0]!
  const needed = entries.some((entry) => entry.isForLogin) ? languages : ['en', 'tr']
  const missing = needed.filter((language) => entries.every((entry) => entry.language !== language))
  if (missing.length) problems.push(`${key} is missing in ${missing.join(', ')} (${reference.file} has it)`)
  for (const [index, { language, text, file }] of entries.entries()) {
    const twin = entries.slice(0, index).find((entry) => entry.language === language)
    if (twin) problems.push(`${key} stands in ${twin.file} and in ${file}`)
    if (placeholders(text) !== placeholders(reference.text))
      problems.push(`${key} has other placeholders in ${file} than in ${reference.file}`)
  }
  return problems
}

function textProblems(texts: Map<string, Entry[]>): string[] {
  const groups = new Set([...texts.keys()].flatMap(groupsOf))
  return [...texts].flatMap(([key, entries]) => [
    ...problemsOf(key, entries),
    ...(groups.has(key) ? [`${key} is a text and a group of texts at once (${entries[0]!.file})`] : []),
  ])
}

/** The keys in the code that no text answers to, with the places that use them. */
function unknownKeys(texts: Map<string, unknown>, codeFiles: CodeFile[]): Map<string, string[]> {
  const keys = [...texts.keys()]
  const names = new Set(keys.flatMap((key) => [key, ...groupsOf(key)]))
  // Service messages are looked up without the name of their group.
  const spellings = (key: string) => [key, `SERVICE_MESSAGES.${key}`]
  const isName = (key: string) => notKey.test(key) || spellings(key).some((name) => names.has(name))
  const isBeginning = (text: string) =>
    spellings(text).some((name) => keys.some((key) => key.startsWith(name)))

  const unknown = new Map<string, string[]>()
  for (const { file, content } of codeFiles) {
    const withoutComments = content.replaceAll(commentLine, '')
    const code = file.endsWith('.vue')
      ? withoutComments.replaceAll(boundAttribute, '$1($2)')
      : withoutComments
    const check = (pattern: RegExp, isKnown: (key: string) => boolean, ending = '') => {
      for (const match of code.matchAll(pattern)) {
        const key = match.slice(1).findLast((part) => part)!
        if (isKnown(key)) continue
        const place = `${file}:${code.slice(0, match.index).split('\n').length}`
        const places = unknown.get(key + ending) ?? []
        if (!places.includes(place)) unknown.set(key + ending, [...places, place])
      }
    }
    check(translateCall, (key) => texts.has(key))
    check(keyLiteral, isName)
    check(keyBeginning, isBeginning, '*')
  }
  return unknown
}

/** What is wrong with the texts and with the keys that the code uses, one line each. */
export function checkTexts(textFiles: TextFile[], codeFiles: CodeFile[]): string[] {
  const texts = entriesByKey(textFiles)
  const unknown = [...unknownKeys(texts, codeFiles)].map(([key, [place, ...others]]) => {
    const more = others.length ? ` and ${others.length} more` : ''
    return `${key} has no text (${place}${more})`
  })
  return [...textProblems(texts), ...unknown]
}

function readCode(source: string): CodeFile[] {
  return readdirSync(source, { recursive: true, encoding: 'utf8' })
    .filter((name) => /\.(ts|vue)$/.test(name) && !/\.(test|d)\.ts$/.test(name))
    .map((name) => ({ file: join(source, name), content: readFileSync(join(source, name), 'utf8') }))
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  const problems = checkTexts(readTextFiles('src'), readCode('src'))
  for (const problem of problems) console.error(problem)
  if (problems.length) process.exitCode = 1
}
