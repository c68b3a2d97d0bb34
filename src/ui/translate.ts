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

export function addTexts(language: string, texts: Texts): void {
  translator.addResourceBundle(language, 'translation', texts, true, true)
  version.value++
}

export async function useTexts(language: string): Promise<void> {
  await translator.changeLanguage(language)
  version.value++
}

export function currentLanguage(): string {
  void version.value
  return translator.language
}

/** The text of a key in the current language; the key itself when it has none. */
export function t(key: string, values?: TextValues): string {
  return findText(key, values) ?? key
}

/** The text of a key, or nothing when no language has it. */
export function findText(key: string, values?: TextValues): string | undefined {
  void version.value
  if (!translator.exists(key)) return undefined
  const text: unknown = translator.t(key, { ...values, returnObjects: true })
  return typeof text === 'string' ? text : undefined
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
