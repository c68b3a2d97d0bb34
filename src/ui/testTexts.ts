import { addTexts, useTexts, type Texts } from './translate'

const files = import.meta.glob<Texts>('/src/**/texts/{en,tr}.json', { import: 'default' })

/**
 * Gives a unit test all of the product's texts, whichever folder owns them.
 *
 * @example
 * beforeAll(() => useRealTexts('en'))
 */
export async function useRealTexts(language: 'en' | 'tr'): Promise<void> {
  const wanted = Object.entries(files).filter(([path]) => path.endsWith(`/${language}.json`))
  for (const texts of await Promise.all(wanted.map(([, load]) => load()))) addTexts(language, texts)
  await useTexts(language)
}
