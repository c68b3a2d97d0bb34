import { shallowReactive } from 'vue'
import type { Dayjs } from 'dayjs'
import type { ModuleCondition } from '@/catalog'
import { myrest } from '@/core/http/myrest'
import { page } from '@/core/page'
import { sharedConstants } from '@/core/sharedConstants'
import { storedText } from '@/core/storage'
import { useTexts, type Texts } from '@/ui/translate'
import { loadComponentTexts, useComponentTexts } from './componentTexts'
import { loadDateLocale, readDate, resolveFormat, useDateLocale, type DateValue } from './dates'
import { searchWithLocale } from './searchWithLocale'
import { loadLoginTexts, loadMainTexts, loadTableTexts } from './translations'

interface Language {
  locale: string
  name: string
  /** Offered to users with this module only. */
  module?: ModuleCondition
}

const languages: Record<string, Language> = {
  tr: { locale: 'tr-TR', name: 'TÜRKÇE' },
  en: { locale: 'en-GB', name: 'ENGLISH' },
  ro: { locale: 'ro-RO', name: 'Română', module: 'LANG_ROMANIAN' },
  ru: { locale: 'ru-RU', name: 'русский', module: 'LANG_RUSSIAN' },
  hr: { locale: 'hr-HR', name: 'HRVATSKA', module: 'LANG_CROATIAN' },
  de: { locale: 'de-DE', name: 'DEUTSCH', module: 'LANG_GERMAN' },
  // Chrome, Edge and Opera have no data of Azerbaijani. Its numbers are written like Turkish ones.
  az: { locale: 'tr-TR', name: 'AZERI', module: 'LANG_AZERI' },
  nl: { locale: 'nl-NL', name: 'Nederlands', module: 'LANG_DUTCH' },
}
const defaultLanguage = 'tr'
const preferredLanguage = storedText('preferred_language')

const state = shallowReactive({
  language: defaultLanguage,
  locale: languages[defaultLanguage]!.locale,
  defaultDateFormat: 'DD.MM.YYYY',
  defaultDateTimeFormat: 'DD.MM.YYYY HH:mm',
})
let loadTexts = loadMainTexts

function known(code: string | null | undefined): string | undefined {
  const language = code?.toLowerCase() ?? ''
  return Object.hasOwn(languages, language) ? language : undefined
}

const determineInitialLanguage = (): string =>
  known(page.user?.languageId) ??
  known(preferredLanguage.load()) ??
  known(navigator.language?.slice(0, 2)) ??
  defaultLanguage

function choose(language: string): void {
  const browser = navigator.language ?? ''
  state.language = language
  state.locale = language === 'en' && browser.includes('en-') ? browser : languages[language]!.locale
  preferredLanguage.save(language)
}

/** Shows the chosen language everywhere, once its texts and formats are here. */
async function show(): Promise<void> {
  const { language, locale } = state
  const [hasTexts, hasDates] = await Promise.all([
    loadTexts(language),
    loadDateLocale(language),
    loadComponentTexts(language),
  ])
  if (language !== state.language) return
  if (hasTexts) await useTexts(language, locale)
  useComponentTexts(language)
  useDateLocale(hasDates ? language : 'en', locale)
  state.defaultDateFormat = resolveFormat('L')
  state.defaultDateTimeFormat = resolveFormat('L LT')
  // Screen readers and capital letters ("i" and "İ") go by it.
  document.body.lang = language
  page.currentLanguage = language
  page.currentLocale = locale
  if (page.user) page.user.languageId = language
}

const formatDate = (value: DateValue, format = state.defaultDateFormat): string | null =>
  readDate(value, format)?.format(format) ?? null

export const i18nService = {
  get language(): string {
    return state.language
  },
  get locale(): string {
    return state.locale
  },
  get defaultDateFormat(): string {
    return state.defaultDateFormat
  },
  get defaultDateTimeFormat(): string {
    return state.defaultDateTimeFormat
  },

  determineInitialLanguage,

  /**
   * Chooses a language and loads what the page needs of it; to be awaited before the page shows.
   * Only the main page leaves the language unpublished: its user's own follows with `setUserLang`.
   */
  async start(kind: 'login' | 'main' | 'tokened'): Promise<void> {
    loadTexts = kind === 'login' ? loadLoginTexts : loadMainTexts
    choose(determineInitialLanguage())
    if (kind !== 'main') sharedConstants.setConstants(state.language, state.locale)
    await show()
  },

  /** Switches to a language that the client knows; publishes the current one in any case. */
  async setUserLang(code?: string): Promise<void> {
    const language = known(code)
    if (language) choose(language)
    sharedConstants.setConstants(state.language, state.locale)
    if (language) await show()
  },

  /** Stores the user's language on the server, then reloads the page in it. */
  async changeCurrentUserLanguage(code: string): Promise<string> {
    const language = known(code)
    if (!language) throw new Error('Invalid language code')
    if (page.user) {
      const answer = await myrest({
        method: 'POST',
        root: 'tulan',
        segments: ['user', page.user._id, 'update-language'],
        data: { key: 'language', value: language },
      })
      if (!answer.ok) throw new Error('Failed to update language preference')
    }
    // The user may decline the reload: numbers and dates then stay in the language of the page.
    preferredLanguage.save(language)
    location.reload()
    return language
  },

  /** True when the server has stored the tenant's language. */
  async changeCurrentManagingEntityLanguage(code: string): Promise<boolean> {
    const answer = await myrest({
      method: 'POST',
      root: 'tulan',
      segments: ['managing-entity', 'update-language'],
      data: { key: 'language', value: code },
    })
    return answer.ok
  },

  async getDefaultLanguageForNewUser(): Promise<string | undefined> {
    const answer = await myrest<{ defaultLanguage?: string } | undefined>({
      method: 'GET',
      root: 'tulan',
      segments: ['user', 'action', 'default-language-for-newuser'],
    })
    return answer.ok ? answer.data?.defaultLanguage : undefined
  },

  /** The languages that the user may choose: code to name. */
  async getApplicableLanguages(): Promise<Record<string, string>> {
    const applicable = Object.entries(languages).filter(
      ([, { module }]) => !module || page.user?.isModuleEnabled(module),
    )
    return Object.fromEntries(applicable.map(([code, { name }]) => [code, name]))
  },

  /** Reads a date: milliseconds since 1970, or text in the format; null when it is none. */
  getMoment: (value: DateValue, format = state.defaultDateFormat): Dayjs | null => readDate(value, format),

  /** A format with its locale-dependent tokens ("L", "LT") written out. */
  getMomentFormat: (format?: string): string =>
    format?.trim() ? resolveFormat(format) : state.defaultDateFormat,

  getDateValueAsString: formatDate,
  getNumericDateFormat: formatDate,

  getNumericDateValue: (value: DateValue, format = state.defaultDateFormat): number | null =>
    readDate(value, format)?.valueOf() ?? null,

  searchWithLocale,

  dataTableLanguage: (): Promise<Texts> => loadTableTexts(state.language),
}
