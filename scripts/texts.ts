import { readFileSync, readdirSync, existsSync } from 'node:fs'
import { join, relative, sep } from 'node:path'

export const languages = ['tr', 'en', 'ro', 'ru', 'hr', 'de', 'az', 'nl'] as const
export type Texts = { [key: string]: string | Texts }

/** Which shipped file a folder's texts end up in. */
export type Bundle = 'login' | 'main' | 'datatables'

export interface TextFile {
  file: string
  language: string
  bundle: Bundle
  texts: Texts
}

function bundleOf(folder: string): Bundle {
  const path = folder.split(sep).join('/')
  if (path.startsWith('framework/table/')) return 'datatables'
  if (/^(ui|core|shell\/login)\/texts$/.test(path)) return 'login'
  return 'main'
}

export function readTextFiles(source: string): TextFile[] {
  const found: TextFile[] = []
  const visit = (folder: string) => {
    for (const entry of readdirSync(folder, { withFileTypes: true })) {
      const path = join(folder, entry.name)
      if (!entry.isDirectory()) continue
      if (entry.name !== 'texts') {
        visit(path)
        continue
      }
      for (const name of readdirSync(path).filter((n) => n.endsWith('.json'))) {
        found.push({
          file: path + sep + name,
          language: name.slice(0, -5),
          bundle: bundleOf(relative(source, path)),
          texts: JSON.parse(readFileSync(join(path, name), 'utf8')) as Texts,
        })
      }
    }
  }
  if (existsSync(source)) visit(source)
  return found
}

export function flatten(texts: Texts, prefix = ''): Map<string, string> {
  const flat = new Map<string, string>()
  for (const [key, value] of Object.entries(texts)) {
    if (typeof value === 'string') flat.set(prefix + key, value)
    else for (const [inner, text] of flatten(value, `${prefix}${key}.`)) flat.set(inner, text)
  }
  return flat
}

function merge(into: Texts, from: Texts): Texts {
  for (const [key, value] of Object.entries(from)) {
    const present = into[key]
    if (typeof value === 'object' && typeof present === 'object') merge(present, value)
    else into[key] = typeof value === 'object' ? merge({}, value) : value
  }
  return into
}

/** The language files as they are shipped: path under `asset/json/translations/` and content. */
export function mergedTexts(source: string): Map<string, Texts> {
  const files = new Map<string, Texts>()
  const address = (bundle: Bundle, language: string) =>
    ({
      login: `login/login.${language}.json`,
      main: `${language}.json`,
      datatables: `datatables/${language}.json`,
    })[bundle]
  for (const language of languages)
    for (const bundle of ['login', 'main', 'datatables'] as const) files.set(address(bundle, language), {})
  for (const { bundle, language, texts } of readTextFiles(source)) {
    const target = files.get(address(bundle, language))
    if (target) merge(target, texts)
  }
  // The main page takes a group that both files have from its own file, so that one holds the whole group.
  for (const language of languages) {
    const main = files.get(address('main', language))!
    for (const [group, texts] of Object.entries(files.get(address('login', language))!))
      if (main[group] && typeof texts === 'object')
        main[group] = merge(merge({}, texts), main[group] as Texts)
  }
  return files
}
