/*
 * Checks which map is chosen for a set of place codes, and that the map data can be drawn. The map
 * files are made by the build plugin and served through a stubbed fetch, so the chart code loads
 * them as it would in a page.
 */
import { readFileSync } from 'node:fs'
import { beforeAll, expect, it, vi } from 'vitest'
import { clearContinentAndCountryNames, findMap, getMapDataByType } from '@/framework/charts/maps'
import { mapsPlugin } from './vite-maps.ts'

/** The files as a build ships them. */
beforeAll(() => {
  const files: Record<string, string> = {
    'asset/json/maps/tr.json': readFileSync('public/asset/json/maps/tr.json', 'utf8'),
  }
  const { generateBundle } = mapsPlugin() as unknown as { generateBundle(): void }
  generateBundle.call({
    emitFile: ({ fileName, source }: { fileName: string; source: string }) => (files[fileName] = source),
  })
  vi.stubGlobal('fetch', async (path: string) => new Response(files[path]))
})

// The codes must all fit on one map: Germany and France share Europe, Germany and the United
// States need the world. One unknown code leaves no map.
it.each([
  [['tr-34', 'tr-06'], 'TR'],
  [['de', 'fr'], 'EU'],
  [['eu', 'as'], 'CONTINENTS'],
  [['de', 'us'], 'WORLD'],
  [['de', 'atlantis'], undefined],
])('%o are shown on the map %s', async (codes, key) => {
  expect((await findMap(codes))?.key).toBe(key)
})

it('knows a continent by its name and its code, and nothing else', async () => {
  expect(await getMapDataByType('EU')).toEqual(await getMapDataByType('EUROPE'))
  expect(await getMapDataByType('ATLANTIS')).toBeUndefined()
})

it('draws no country across the whole map because it reaches over the date line', async () => {
  const { shapes } = (await getMapDataByType('WORLD'))!
  const russia = shapes.find(({ id }) => id === 'ru')!.geometry as GeoJSON.MultiPolygon
  // Two neighbouring points 180 degrees or more apart would draw a line across the map. The first
  // point has no predecessor and is compared with itself, which gives 0.
  for (const [ring] of russia.coordinates)
    for (const [index, [longitude = 0]] of ring!.entries())
      expect(Math.abs(longitude - (ring![index - 1]?.[0] ?? longitude))).toBeLessThan(180)
})

// After a continent or country prefix only the last part counts, in small letters. The dash in
// tr-34 is part of the code, so it stays whole.
it.each([
  ['Continent-EU-Germany', 'germany'],
  ['continents-eu', 'eu'],
  ['country-as-country-eu-x', 'x'],
  ['tr-34', 'tr-34'],
])('%s is the place %s', (key, code) => expect(clearContinentAndCountryNames(key)).toBe(code))
