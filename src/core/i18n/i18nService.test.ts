/*
 * Runs the one shared `i18nService` against a mocked server call, a chosen browser language and a
 * small table of translation files. Local storage and the page's user are cleared before each
 * test, but the service keeps its language and loaded texts from one test to the next, so tests
 * that depend on a language choose it first.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { myrest } from '@/core/http/myrest'
import { page } from '@/core/page'
import { sharedConstants } from '@/core/sharedConstants'
import { t } from '@/ui/translate'
import { i18nService } from './i18nService'

vi.mock('@/core/http/myrest')

const preferred = () => localStorage.getItem('preferred_language')
const browser = (language: string) => vi.spyOn(navigator, 'language', 'get').mockReturnValue(language)
const signIn = (languageId?: string, modules: string[] = []) => {
  page.user = {
    _id: 'u1',
    languageId,
    isModuleEnabled: (module) => modules.some((id) => id === module),
    createRef: () => ({ _id: 'u1', type: 'MANAGING_USER' }),
  }
}

/**
 * Keyed by the path below the translations folder. What is absent here, such as `de.json` or
 * `hr.json`, is answered with 404, so the loader reports a failure and turns to English.
 */
const files: Record<string, object> = {
  'en.json': { MAIN: { LIST: 'List' } },
  'tr.json': { MAIN: { LIST: 'Liste' } },
  'nl.json': { MAIN: { LIST: 'Lijst' } },
  'datatables/tr.json': { EMPTY: 'Kayıt yok' },
}

beforeEach(() => {
  localStorage.clear()
  page.user = undefined
  vi.stubGlobal('fetch', async (path: string) => {
    const file = files[path.replace('asset/json/translations/', '')]
    return new Response(JSON.stringify(file ?? 'missing'), { status: file ? 200 : 404 })
  })
})
afterEach(() => vi.restoreAllMocks())

// The user's language wins over the stored one, that over the browser's, and Turkish comes last.
// "xx" is unknown and passed over. English takes the browser's locale only if that contains "en-",
// so a browser set to "nl" gives "en-GB".
describe('the first language', () => {
  it.each([
    { browser: 'en-US', language: 'en', locale: 'en-US' },
    { browser: 'fr-FR', language: 'tr', locale: 'tr-TR' },
    { browser: 'en-US', stored: 'de', language: 'de', locale: 'de-DE' },
    { browser: 'en-US', stored: 'xx', language: 'en', locale: 'en-US' },
    { browser: 'nl', stored: 'en', language: 'en', locale: 'en-GB' },
    { browser: 'en-US', stored: 'de', user: 'RO', language: 'ro', locale: 'ro-RO' },
  ])('$browser, $stored stored, user $user: $locale', async ({ browser: own, stored, user, ...chosen }) => {
    browser(own)
    if (stored) localStorage.setItem('preferred_language', stored)
    if (user) signIn(user)
    await i18nService.start('main')
    expect(i18nService).toMatchObject(chosen)
    expect(preferred()).toBe(chosen.language)
    expect(page).toMatchObject({ currentLanguage: chosen.language, currentLocale: chosen.locale })
  })

  it('is published by pages without a user of their own', async () => {
    const publish = vi.spyOn(sharedConstants, 'setConstants')
    browser('en-US')
    await i18nService.start('main')
    expect(publish).not.toHaveBeenCalled()
    // This also leaves the service reading the login files until the next `start`, so the
    // following test must start with 'main' before it looks for `MAIN.LIST`.
    await i18nService.start('login')
    expect(publish).toHaveBeenCalledWith('en', 'en-US')
  })
})

describe('switching', () => {
  it('brings the texts and formats along', async () => {
    browser('tr')
    await i18nService.start('main')
    expect(t('MAIN.LIST')).toBe('Liste')
    expect(i18nService.defaultDateTimeFormat).toBe('DD.MM.YYYY HH:mm')

    await i18nService.setUserLang('NL')
    expect(t('MAIN.LIST')).toBe('Lijst')
    expect(document.body.lang).toBe('nl')
    expect(i18nService.defaultDateFormat).toBe('DD-MM-YYYY')
    // `Date.UTC` counts months from 0, so 4 is May. A number isn't parsed; the format only writes
    // it.
    expect(i18nService.getDateValueAsString(Date.UTC(2024, 4, 3), 'D MMMM')).toBe('3 mei')
  })

  it('keeps the texts shown when those of the new language cannot be had', async () => {
    await i18nService.setUserLang('nl')
    // There is no `hr.json`, so `useTexts` is skipped and the Dutch texts stay, although the
    // service's language does become "hr".
    await i18nService.setUserLang('hr')
    expect(t('MAIN.LIST')).toBe('Lijst')
  })

  it('ends with the language chosen last, however late the other answers', async () => {
    // Both calls set the language before their first await, so it is "tr" by the time the Russian
    // files are answered, and `show` drops them.
    await Promise.all([i18nService.setUserLang('ru'), i18nService.setUserLang('tr')])
    expect(page.currentLanguage).toBe('tr')
    expect(t('MAIN.LIST')).toBe('Liste')
  })

  it('publishes the current language when asked for an unknown one', async () => {
    await i18nService.setUserLang('de')
    // Spied on only now, because the switch to German has already published the same two values.
    const publish = vi.spyOn(sharedConstants, 'setConstants')
    await i18nService.setUserLang('xx')
    expect(i18nService.language).toBe('de')
    expect(publish).toHaveBeenCalledWith('de', 'de-DE')
  })
})

describe('a change made by the user', () => {
  const reload = () => vi.spyOn(location, 'reload').mockImplementation(() => {})

  it('is stored on the server first, then here', async () => {
    await i18nService.setUserLang('tr')
    signIn('tr')
    const reloaded = reload()
    vi.mocked(myrest).mockResolvedValueOnce({ ok: false, data: {}, status: 500 })
    await expect(i18nService.changeCurrentUserLanguage('de')).rejects.toThrow(
      'Failed to update language preference',
    )
    expect([i18nService.language, preferred()]).toEqual(['tr', 'tr'])
    expect(reloaded).not.toHaveBeenCalled()

    vi.mocked(myrest).mockResolvedValueOnce({ ok: true, data: {}, status: 200 })
    await expect(i18nService.changeCurrentUserLanguage('de')).resolves.toBe('de')
    expect(myrest).toHaveBeenLastCalledWith(
      expect.objectContaining({
        segments: ['user', 'u1', 'update-language'],
        data: { key: 'language', value: 'de' },
      }),
    )
    // Only the stored choice changes; the language in memory is left to the reload, which does
    // nothing here.
    expect([i18nService.language, preferred()]).toEqual(['tr', 'de'])
    expect(reloaded).toHaveBeenCalledOnce()
  })

  it('is refused for a language that the client does not have', async () => {
    await expect(i18nService.changeCurrentUserLanguage('fr')).rejects.toThrow('Invalid language code')
  })
})

it('offers the languages whose module the user has', async () => {
  // Turkish and English need no module, so they are offered without a user. Comparing the keys as
  // an array checks their order too, which `toEqual` on objects ignores.
  expect(Object.keys(await i18nService.getApplicableLanguages())).toEqual(['tr', 'en'])
  signIn('tr', ['LANG_DUTCH', 'LANG_ROMANIAN'])
  expect(await i18nService.getApplicableLanguages()).toEqual({
    tr: 'TÜRKÇE',
    en: 'ENGLISH',
    ro: 'Română',
    nl: 'Nederlands',
  })
})

it('reads the texts of the tables again after a failure', async () => {
  await i18nService.setUserLang('tr')
  const file = files['datatables/tr.json']!
  // The failure has to come first: once read, the texts stay in a map and the missing file would
  // go unnoticed.
  delete files['datatables/tr.json']
  expect(await i18nService.dataTableLanguage()).toEqual({})
  files['datatables/tr.json'] = file
  expect(await i18nService.dataTableLanguage()).toEqual(file)
})
