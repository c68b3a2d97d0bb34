/*
 * Checks which files the text loaders fetch and in what order: English follows only when the
 * wanted file fails, as `nl.json` does here.
 */
import { expect, it, vi } from 'vitest'

it.each([
  { loader: 'loadMainTexts', language: 'tr', fetched: ['tr.json'] },
  { loader: 'loadMainTexts', language: 'de', fetched: ['de.json'] },
  { loader: 'loadLoginTexts', language: 'de', fetched: ['login/login.de.json'] },
  { loader: 'loadMainTexts', language: 'nl', fetched: ['nl.json', 'en.json'] },
] as const)('$loader fetches $fetched for $language', async ({ loader, language, fetched }) => {
  const files: string[] = []
  vi.stubGlobal('fetch', async (path: string) => {
    files.push(path.replace('asset/json/translations/', ''))
    return new Response('{}', { status: path.endsWith('nl.json') ? 500 : 200 })
  })
  // The loaders remember the languages they have loaded, so each case needs a fresh module with
  // empty maps.
  vi.resetModules()
  const loaders = await import('./translations')
  expect(await loaders[loader](language)).toBe(language !== 'nl')
  expect(files).toEqual(fetched)
})
