import { shallowRef, type App } from 'vue'

export type Texts = { [key: string]: string | Texts }
export type TextValues = Record<string, unknown>

const fallback = 'en'
let language = 'tr'
let locale = 'tr'
/** By language and dotted key. */
const languages = new Map<string, Map<string, string>>()

/** Grows with every change of texts or language; reading it makes a view follow them. */
const version = shallowRef(0)

/** Texts that need no values: a long list sorts its labels by them. */
const known = new Map<string, string | undefined>()

function startAnew(): void {
  known.clear()
  version.value++
}

function addGroup(flat: Map<string, string>, group: Texts, prefix = ''): void {
  for (const [name, text] of Object.entries(group))
    if (typeof text === 'string') flat.set(prefix + name, text)
    else addGroup(flat, text, `${prefix}${name}.`)
}

export function addTexts(code: string, added: Texts): void {
  const flat = languages.get(code) ?? new Map<string, string>()
  addGroup(flat, added)
  languages.set(code, flat)
  startAnew()
}

/** Numbers in texts are written as in the locale. */
export async function useTexts(code: string, numbersOf = code): Promise<void> {
  language = code
  locale = numbersOf
  startAnew()
}

let variant: string | undefined

/** For some users a text has other words: with "FACILITY", `KEY_FACILITY` is read in place of `KEY`. */
export function useVariant(name?: string): void {
  variant = name
  startAnew()
}

export function currentLanguage(): string {
  void version.value
  return language
}

const keyForm = /^[A-Z][A-Z0-9_]+(\.[\w-]+)+$/
const reported = new Set<string>()

/** Plain texts pass through `t` as well, so only what looks like a key is new. */
function isNewlyMissing(key: string): boolean {
  if (!languages.has(language) || !keyForm.test(key) || reported.has(key)) return false
  reported.add(key)
  return import.meta.env?.MODE !== 'test'
}

function reportMissing(key: string): string {
  if (isNewlyMissing(key)) console.error(`Missing text: ${key}`)
  return key
}

/** The text of a key in the current language; the key itself when it has none. */
export function t(key: string, values?: TextValues): string {
  return findText(key, values) ?? reportMissing(key)
}

/** "IN_PROGRESS" and "com.example.InProgress" as "In progress"; a plain text stays as it is. */
function readable(key: string): string {
  // The server's code may be new, or its text forgotten: the tests know which are new.
  if (isNewlyMissing(key)) console.debug(`Code without a text: ${key}`)
  const text = key.replace(/^([A-Z][A-Z0-9_]*\.)+/, '')
  const [, code] = /^\.?(?:[a-z]\w*\.)*([A-Za-z]\w*)$/.exec(text) ?? []
  if (!code) return text
  const words = code
    .replaceAll('_', ' ')
    .replaceAll(/([a-z\d])([A-Z])/g, '$1 $2')
    .trim()
    .toLowerCase()
  return words.charAt(0).toUpperCase() + words.slice(1)
}

/**
 * The text of a key that ends with a code of the server's, such as a state or a role. One that the client
 * doesn't know yet is made readable.
 *
 * @example codeText(`RISK.STATE.${risk.state}`)
 */
export const codeText = (key: string, values?: TextValues): string =>
  // Without a code the key is our mistake.
  findText(key, values) ?? (/\.(undefined|null)?$/.test(key) ? reportMissing(key) : readable(key))

/** What a report calls a value: a key, perhaps newer than the client, or somebody's own name, which stays as it is. */
export const valueText = (name: string): string => (keyForm.test(name) ? codeText(name) : t(name))

const written = (value: unknown): string =>
  typeof value === 'number' && !Number.isInteger(value)
    ? value.toLocaleString(locale, { maximumFractionDigits: 20, useGrouping: false })
    : String(value ?? '')

/** What a text names but isn't given stays as it is. */
const fillIn = (text: string, values: TextValues): string =>
  text.replace(/\{\{(\w+)\}\}/g, (place, name: string) =>
    Object.hasOwn(values, name) ? written(values[name]) : place,
  )

/** With a `count`, `KEY_one`, `KEY_few` and the like are read in place of `KEY`, as the language's grammar asks. */
function pluralForm(code: string, { count }: TextValues): string | undefined {
  return typeof count === 'number' ? new Intl.PluralRules(code).select(count) : undefined
}

function read(key: string, values?: TextValues): string | undefined {
  for (const code of [language, fallback]) {
    const flat = languages.get(code)
    const form = values && pluralForm(code, values)
    // An empty text is a missing one.
    const text =
      (variant && flat?.get(`${key}_${variant}`)) || (form && flat?.get(`${key}_${form}`)) || flat?.get(key)
    if (text) return values ? fillIn(text, values) : text
  }
  return undefined
}

/** The text of a key, or nothing when no language has it. */
export function findText(key: string, values?: TextValues): string | undefined {
  void version.value
  if (values) return read(key, values)
  if (!known.has(key)) known.set(key, read(key))
  return known.get(key)
}

declare module 'vue' {
  interface ComponentCustomProperties {
    $t: typeof t
  }
}

export const texts = {
  install(app: App): void {
    app.config.globalProperties.$t = t
  },
}
