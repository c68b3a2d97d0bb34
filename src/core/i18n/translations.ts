import { readAssetFile } from '@/core/assetFile'
import { addTexts, type Texts } from '@/ui/translate'

const folder = 'asset/json/translations/'
const fallback = 'en'
/** Languages that have every text, so that nobody has to wait for the fallback. */
const complete = ['tr', fallback]

/** A language without texts of its own for signing in shows the fallback's. */
const readLoginTexts = (language: string): Promise<Texts> =>
  readAssetFile<Texts>(`${folder}login/login.${language}.json`).catch(() => ({}))

async function readMainTexts(language: string): Promise<Texts> {
  const [login, main] = await Promise.all([
    readLoginTexts(language),
    readAssetFile<Texts>(`${folder}${language}.json`),
  ])
  return { ...login, ...main }
}

/** Loads the texts of a language, once a page; false when it has none. */
export type LoadTexts = (language: string) => Promise<boolean>

function textLoader(read: (language: string) => Promise<Texts>): LoadTexts {
  const loads = new Map<string, Promise<boolean>>()

  async function add(language: string): Promise<boolean> {
    try {
      addTexts(language, await read(language))
      return true
    } catch {
      loads.delete(language)
      return false
    }
  }
  function load(language: string): Promise<boolean> {
    const running = loads.get(language) ?? add(language)
    loads.set(language, running)
    return running
  }
  return async (language) => {
    const texts = load(language)
    const fallbackTexts = load(fallback)
    if (!complete.includes(language)) await fallbackTexts
    return texts
  }
}

export const loadLoginTexts = textLoader(readLoginTexts)
export const loadMainTexts = textLoader(readMainTexts)

const tableTexts = new Map<string, Texts>()

/** The texts of the data tables; none when they can't be read, and the next call tries again. */
export async function loadTableTexts(language: string): Promise<Texts> {
  const known = tableTexts.get(language)
  if (known) return known
  try {
    const texts = await readAssetFile<Texts>(`${folder}datatables/${language}.json`)
    tableTexts.set(language, texts)
    return texts
  } catch {
    return {}
  }
}
