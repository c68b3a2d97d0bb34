import { shallowRef, type App } from 'vue'
import { createInstance } from 'i18next'

export type Texts = { [key: string]: string | Texts }
export type TextValues = Record<string, unknown>

const translator = createInstance()
void translator.init({
  lng: 'tr',
  fallbackLng: 'en',
  initAsync: false,
  resources: {},
  // Texts are shown as text, never as markup, so values need no escaping here.
  interpolation: { escapeValue: false, skipOnVariables: true },
  returnEmptyString: false,
  // A plain text that is no key comes back whole, with its colon.
  nsSeparator: false,
})

/** Grows with every change of texts or language; reading it makes a view follow them. */
const version = shallowRef(0)

/** Texts that need no values: a long list sorts its labels by them. */
const known = new Map<string, string | undefined>()

function startAnew(): void {
  known.clear()
  version.value++
}

export function addTexts(language: string, texts: Texts): void {
  translator.addResourceBundle(language, 'translation', texts, true, true)
  startAnew()
}

export async function useTexts(language: string): Promise<void> {
  await translator.changeLanguage(language)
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
  return translator.language
}

const keyForm = /^[A-Z][A-Z0-9_]+(\.[\w-]+)+$/
const reported = new Set<string>()

/** Plain texts pass through `t` as well, so only what looks like a key is reported. */
function reportMissing(key: string): string {
  const isLoaded = translator.hasResourceBundle(translator.language, 'translation')
  if (isLoaded && keyForm.test(key) && !reported.has(key) && import.meta.env?.MODE !== 'test') {
    reported.add(key)
    console.error(`Missing text: ${key}`)
  }
  return key
}

/** The text of a key in the current language; the key itself when it has none. */
export function t(key: string, values?: TextValues): string {
  return findText(key, values) ?? reportMissing(key)
}

function read(key: string, values?: TextValues): string | undefined {
  if (!translator.exists(key)) return undefined
  const text: unknown = translator.t(key, { context: variant, ...values, returnObjects: true })
  return typeof text === 'string' ? text : undefined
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
