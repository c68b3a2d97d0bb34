import { readAssetFile } from '@/core/assetFile'
import { addTexts, type Texts } from '@/ui/translate'

const folder = 'asset/json/translations/'
const fallback = 'en'

/** Loads the texts of a language, once a page; false when its file can't be read. */
export type LoadTexts = (language: string) => Promise<boolean>

/** Each shipped file is complete, so the fallback language is fetched only when the wanted file fails. */
function textLoader(fileOf: (language: string) => string): LoadTexts {
  const loads = new Map<string, Promise<boolean>>()

  async function add(language: string): Promise<boolean> {
    try {
      addTexts(language, await readAssetFile<Texts>(folder + fileOf(language)))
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
    if (await load(language)) return true
    await load(fallback)
    return false
  }
}

export const loadLoginTexts = textLoader((language) => `login/login.${language}.json`)
export const loadMainTexts = textLoader((language) => `${language}.json`)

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
