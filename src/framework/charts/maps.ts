import type { GeometryObject, Topology } from 'topojson-specification'
import { readAssetFile } from '@/core/assetFile'
import { once } from '@/core/once'

interface Place {
  continent?: string
  /** Only provinces have theirs. */
  name?: string
}
type Shape = GeometryObject<Place> & { properties?: Place }
export interface Layer {
  type: 'GeometryCollection'
  geometries: Shape[]
}

// Both made from Natural Earth, which is in the public domain.
const readWorld = once(() =>
  readAssetFile<Topology<{ countries: Layer; continents: Layer }>>('asset/json/maps/world.json'),
)
const readProvinces = once(() => readAssetFile<Topology<{ provinces: Layer }>>('asset/json/maps/tr.json'))

const continentCodes: Record<string, string> = {
  ASIA: 'AS',
  EUROPE: 'EU',
  AFRICA: 'AF',
  NORTH_AMERICA: 'NA',
  SOUTH_AMERICA: 'SA',
}
const continents = Object.values(continentCodes)

type Bounds = [northWest: [number, number], southEast: [number, number]]
const inhabited: Bounds = [
  [-168, 76],
  [179, -55],
]
const europe: Bounds = [
  [-25, 72],
  [45, 34],
]

export interface MapData {
  topology: Topology
  /** The shapes of the map, with the codes of their places as ids. */
  layer: Layer
  /** The part that is shown, where some places reach far beyond it. */
  bounds?: Bounds
}

/** The map of the continents, of the "WORLD", of one continent by its name or code, or of Turkey ("TR"). */
export async function getMapDataByType(key: string): Promise<MapData | undefined> {
  if (key === 'TR') {
    const topology = await readProvinces()
    return { topology, layer: topology.objects.provinces }
  }
  const code = continentCodes[key] ?? key
  if (!['CONTINENTS', 'WORLD', ...continents].includes(code)) return undefined
  const topology = await readWorld()
  const { countries, continents: all } = topology.objects
  if (code === 'CONTINENTS') return { topology, layer: all, bounds: inhabited }
  if (code === 'WORLD') return { topology, layer: countries, bounds: inhabited }
  const geometries = countries.geometries.filter(({ properties }) => properties?.continent === code)
  return { topology, layer: { ...countries, geometries }, bounds: code === 'EU' ? europe : undefined }
}

/** The closest map that has all the places. */
export async function findMap(codes: readonly string[]): Promise<(MapData & { key: string }) | undefined> {
  for (const key of ['TR', 'CONTINENTS', ...continents, 'WORLD']) {
    const map = await getMapDataByType(key)
    const known = new Set(map?.layer.geometries.map(({ id }) => id))
    if (map && codes.every((code) => known.has(code))) return { ...map, key }
  }
  return undefined
}

const parts = ['af', 'as', 'eu', 'na', 'sa']
const prefixes = [
  'continents-',
  ...parts.map((part) => `continent-${part}-`),
  ...parts.map((part) => `country-${part}-`),
]

/** The code of a place without the names of the maps that it was found on. */
export const clearContinentAndCountryNames = (key: string): string =>
  prefixes.reduce((rest, prefix) => rest.replace(prefix, ''), key.toLowerCase())
