/*
 * Derives one TopoJSON file from the world-atlas package, with a layer of countries and a layer of
 * merged continents. A build emits it under a fixed name, and the dev server builds it anew for
 * each request to the same address. Both go through worldMap, which drops shapes without a known
 * continent.
 */
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { countries, type TCountryCode } from 'countries-list'
import { mergeArcs } from 'topojson-client'
import type { GeometryObject, Topology } from 'topojson-specification'
import type { Plugin } from 'vite'

const fileName = 'asset/json/maps/world.json'

type Shape = GeometryObject<{ name?: string }> & { type: 'Polygon' | 'MultiPolygon' }
interface Atlas extends Topology {
  objects: { countries: { type: 'GeometryCollection'; geometries: Shape[] } }
}

/** Shapes that have no code of their own, with the continent they lie in. */
const uncoded: Record<string, string> = { Kosovo: 'EU', 'N. Cyprus': 'AS', Somaliland: 'AF' }

function placeOf({ id, properties }: Shape) {
  // The atlas numbers its countries, and Intl.Locale turns such a number into letters: "276" gives
  // "und-276", whose region is "DE", so the shape ends up with the id "de" and the continent "EU".
  const code = id ? new Intl.Locale(`und-${id}`).region : undefined
  const continent = code ? countries[code as TCountryCode]?.continent : uncoded[properties?.name ?? '']
  return { id: code?.toLowerCase(), continent }
}

/** Countries by their two-letter codes, and the continents they make up. */
function worldMap(): string {
  const file = createRequire(import.meta.url).resolve('world-atlas/countries-110m.json')
  const atlas = JSON.parse(readFileSync(file, 'utf8')) as Atlas
  const shapes = atlas.objects.countries.geometries
    .map((shape) => ({ shape, ...placeOf(shape) }))
    .filter(({ continent }) => continent && continent !== 'AN')
  const continents = new Set(shapes.map(({ continent }) => continent!))
  const partsOf = (name: string) => shapes.filter(({ continent }) => continent === name)
  // Ids are unique within one layer only: "na" is Namibia among the countries and North America
  // among the continents.
  const geometries: Record<string, GeometryObject[]> = {
    countries: shapes.map(({ shape, id, continent }) => ({ ...shape, id, properties: { continent } })),
    continents: [...continents].map((continent) => ({
      ...mergeArcs(
        atlas,
        partsOf(continent).map(({ shape }) => shape as never),
      ),
      id: continent.toLowerCase(),
    })),
  }
  const objects = Object.fromEntries(
    Object.entries(geometries).map(([name, list]) => [
      name,
      { type: 'GeometryCollection', geometries: list },
    ]),
  )
  // Shapes hold no coordinates, only indexes into the atlas's arcs, so the arcs must stay as they
  // are while the layers are replaced.
  return JSON.stringify({ ...atlas, objects })
}

/** Makes the world map that charts load when they first need it. */
export function mapsPlugin(): Plugin {
  return {
    name: 'tulan-maps',
    generateBundle() {
      this.emitFile({ type: 'asset', fileName, source: worldMap() })
    },
    configureServer(server) {
      server.middlewares.use(`/${fileName}`, (_request, response) => {
        response.setHeader('Content-Type', 'application/json')
        response.end(worldMap())
      })
    },
  }
}
