import { existsSync, mkdirSync, readFileSync, readdirSync, rmSync, rmdirSync, writeFileSync } from 'node:fs'
import { basename, dirname, join } from 'node:path'

export const languages = ['tr', 'en', 'ro', 'ru', 'hr', 'de', 'az', 'nl']

export type Texts = { [key: string]: string | Texts }

/** One `texts/<language>.json`. */
export interface TextFile {
  /** The `texts` folder that it is in. */
  folder: string
  language: string
  /** By dotted key. */
  texts: Map<string, string>
}

export const pathOf = ({ folder, language }: TextFile): string => join(folder, `${language}.json`)

/** The first segment of a key. All keys of a group are in one folder. */
export const groupOf = (key: string): string => key.split('.')[0]!

const pluralForm = /_(zero|one|two|few|many)$/

/** The key whose plural form this one is. */
export const pluralOf = (key: string): string | undefined =>
  pluralForm.test(key) ? key.replace(pluralForm, '') : undefined

/** The plural forms that a language's texts with a count have beside the plain one. */
export const pluralForms = (language: string): string[] =>
  ['tr', 'az'].includes(language)
    ? []
    : new Intl.PluralRules(language)
        .resolvedOptions()
        .pluralCategories.filter((form) => form !== 'other')
        .toSorted()

/** "A.B.C" is under "A" and "A.B". */
export const prefixesOf = (key: string): string[] =>
  [...key.matchAll(/\./g)].map((dot) => key.slice(0, dot.index))

/** Whether the key is one of the names or under one of them. */
export const isCovered = (key: string, names: string[]): boolean =>
  names.some((name) => key === name || key.startsWith(`${name}.`))

export function flatten(texts: Texts, prefix = '', flat = new Map<string, string>()): Map<string, string> {
  for (const [key, value] of Object.entries(texts)) {
    if (typeof value === 'string') flat.set(prefix + key, value)
    else flatten(value, `${prefix}${key}.`, flat)
  }
  return flat
}

function nest(flat: Iterable<[string, string]>): Texts {
  const root: Texts = Object.create(null)
  for (const [key, text] of flat) {
    const segments = key.split('.')
    const last = segments.pop()!
    let parent: string | Texts = root
    for (const segment of segments)
      if (typeof parent === 'object') parent = parent[segment] ??= Object.create(null) as Texts
    if (typeof parent === 'string' || typeof parent[last] === 'object')
      throw new Error(`${key}: a key can't be a text and have keys under it`)
    parent[last] = text
  }
  return root
}

/** A file's content: nested, sorted by key, one text a line. */
export function serialize(texts: Map<string, string>): string {
  // JSON.stringify would put keys that are numbers first.
  const print = (value: string | Texts, indent: string): string => {
    if (typeof value === 'string') return JSON.stringify(value)
    const lines = Object.keys(value)
      .toSorted()
      .map((key) => `${indent}  ${JSON.stringify(key)}: ${print(value[key]!, `${indent}  `)}`)
    return lines.length ? `{\n${lines.join(',\n')}\n${indent}}` : '{}'
  }
  return `${print(nest(texts), '')}\n`
}

function readJson<T>(path: string): T {
  try {
    return JSON.parse(readFileSync(path, 'utf8')) as T
  } catch (error) {
    throw new Error(`${path}: ${(error as Error).message}`, { cause: error })
  }
}

export function readTextFiles(source: string): TextFile[] {
  return readdirSync(source, { recursive: true, encoding: 'utf8' })
    .filter((name) => name.endsWith('.json') && basename(dirname(name)) === 'texts')
    .toSorted()
    .map((name) => ({
      folder: join(source, dirname(name)),
      language: basename(name, '.json'),
      texts: flatten(readJson(join(source, name))),
    }))
}

export const isSaved = (file: TextFile): boolean =>
  existsSync(pathOf(file)) &&
  readFileSync(pathOf(file), 'utf8').replaceAll('\r\n', '\n') === serialize(file.texts)

/** Writes the files that differ from what is on disk, and deletes those without texts. */
export function writeTextFiles(files: TextFile[]): void {
  for (const file of files.filter((one) => one.texts.size && !isSaved(one))) {
    mkdirSync(file.folder, { recursive: true })
    writeFileSync(pathOf(file), serialize(file.texts))
  }
  for (const file of files.filter((one) => !one.texts.size && existsSync(pathOf(one)))) {
    rmSync(pathOf(file))
    if (!readdirSync(file.folder).length) rmdirSync(file.folder)
  }
}

/** The keys and key prefixes that the login page loads. Each is translated into every language. */
export const readLoginKeys = (source: string): string[] => readJson(join(source, 'shell/login/textKeys.json'))

/** The language files as they are shipped, by their path under `asset/json/translations/`. Each is complete. */
export function shippedTexts(files: TextFile[], loginKeys: string[]): Map<string, Texts> {
  const textsIn = (language: string) =>
    files.filter((file) => file.language === language).flatMap((file) => [...file.texts])
  const english = textsIn('en')
  return new Map(
    languages.flatMap((language) => {
      const own = new Map(textsIn(language))
      // An English plural form doesn't belong to a text that is translated.
      const gaps = english.filter(([key]) => !own.has(pluralOf(key) ?? key))
      const all = [...new Map([...gaps, ...own])]
      const only = (names: string[]) => nest(all.filter(([key]) => isCovered(key, names)))
      return [
        [`${language}.json`, nest(all)],
        [`login/login.${language}.json`, only(loginKeys)],
        [`datatables/${language}.json`, only(['TABLE'])],
      ]
    }),
  )
}
