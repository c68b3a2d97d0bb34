/*
 * Supplies the Vuetify components with their own texts in the chosen language.
 * `loadComponentTexts` fetches a locale file on demand and adds it to the messages, while
 * `useComponentTexts` makes a language the current one; loading alone switches nothing.
 */
import type { LocaleMessages } from 'vuetify'
import { loadFile } from '@/ui/loadFile'
import { vuetify } from '@/ui/theme/vuetify'

type Loaded = Promise<{ default: LocaleMessages[string] }>

/** Turkish and English come with the components. */
const others: Record<string, () => Loaded> = {
  // Each path is written out, so that a bundler can split every language into a file of its own.
  ro: () => import('vuetify/lib/locale/ro.js'),
  ru: () => import('vuetify/lib/locale/ru.js'),
  hr: () => import('vuetify/lib/locale/hr.js'),
  de: () => import('vuetify/lib/locale/de.js'),
  az: () => import('vuetify/lib/locale/az.js'),
  nl: () => import('vuetify/lib/locale/nl.js'),
}

/** Loads the components' own texts; without them they speak English. */
export async function loadComponentTexts(language: string): Promise<void> {
  const { messages } = vuetify.locale
  const load = others[language]
  // A language without an entry and a file that fails to load both give undefined, and the
  // messages then stay as they are.
  const texts = load && (await loadFile(load).catch(() => undefined))
  if (texts) messages.value = { ...messages.value, [language]: texts.default }
}

export const useComponentTexts = (language: string): void => {
  vuetify.locale.current.value = language
}
