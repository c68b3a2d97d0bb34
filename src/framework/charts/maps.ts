import type { Feature, Geometry, Position } from 'geojson'
import { feature } from 'topojson-client'
import type { GeometryCollection, Topology } from 'topojson-specification'
import { readAssetFile } from '@/core/assetFile'
import { once } from '@/core/once'

interface Place {
  continent?: string
  /** Only provinces have theirs. */
  name?: string
}
/** The outline of a place, whose code is the shape's id. */
export type Shape = Feature<Geometry, Place>
type Layer = GeometryCollection<Place>

type Bounds = [northWest: [number, number], southEast: [number, number]]

export interface MapData {
  shapes: Shape[]
  /** The part that is shown, where some places reach far beyond it. */
  bounds?: Bounds
}

/** What crosses the date line goes on beyond it, and not back over the whole map. */
function unbroken(ring: Position[]): Position[] {
  let turns = 0
  const longitudes = ring.map(([longitude = 0], index) => {
    const before = ring[index - 1]?.[0] ?? longitude
    if (Math.abs(longitude - before) > 180) turns += longitude < before ? 1 : -1
    return longitude + 360 * turns
  })
  const shift = Math.min(...longitudes) < -180 ? 360 : 0
  return ring.map(([, latitude = 0], index) => [longitudes[index]! + shift, latitude])
}

function shapesOf(topology: Topology, layer: Layer): Shape[] {
  const { features } = feature(topology, layer)
  for (const { geometry } of features) {
    if (geometry.type === 'Polygon') geometry.coordinates = geometry.coordinates.map(unbroken)
    if (geometry.type === 'MultiPolygon')
      geometry.coordinates = geometry.coordinates.map((rings) => rings.map(unbroken))
  }
  return features
}

// Both were made from Natural Earth, which is in the public domain.
const readWorld = once(async () => {
  const world = await readAssetFile<Topology<{ countries: Layer; continents: Layer }>>(
    'asset/json/maps/world.json',
  )
  const { countries, continents } = world.objects
  return { countries: shapesOf(world, countries), continents: shapesOf(world, continents) }
})
const readProvinces = once(async () => {
  const turkey = await readAssetFile<Topology<{ provinces: Layer }>>('asset/json/maps/tr.json')
  return shapesOf(turkey, turkey.objects.provinces)
})

const continentCodes: Record<string, string> = {
  ASIA: 'AS',
  EUROPE: 'EU',
  AFRICA: 'AF',
  NORTH_AMERICA: 'NA',
  SOUTH_AMERICA: 'SA',
}
const continents = Object.values(continentCodes)

const europe: Bounds = [
  [-25, 72],
  [45, 34],
]

/** The map of the "CONTINENTS", of the "WORLD", of one continent by its name or code, or of Turkey ("TR"). */
export async function getMapDataByType(key: string): Promise<MapData | undefined> {
  if (key === 'TR') return { shapes: await readProvinces() }
  const code = continentCodes[key] ?? key
  if (!['CONTINENTS', 'WORLD', ...continents].includes(code)) return undefined
  const world = await readWorld()
  if (code === 'CONTINENTS') return { shapes: world.continents }
  if (code === 'WORLD') return { shapes: world.countries }
  const shapes = world.countries.filter(({ properties }) => properties.continent === code)
  return { shapes, bounds: code === 'EU' ? europe : undefined }
}

/** The closest map that has all the places. */
export async function findMap(codes: readonly string[]): Promise<(MapData & { key: string }) | undefined> {
  for (const key of ['TR', 'CONTINENTS', ...continents, 'WORLD']) {
    const map = await getMapDataByType(key)
    const known = new Set(map?.shapes.map(({ id }) => id))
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
