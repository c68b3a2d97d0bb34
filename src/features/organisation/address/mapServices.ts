import type { Address } from '@/core/companies/company'
import { lists } from '@/core/records/storableLists'

export type Geolocation = NonNullable<Address['geolocation']>
export type Point = Required<Geolocation>

/** Services outside the system; the build's settings name them, and one that is not named is missing. */
export const mapServices = {
  /** Address of the map's pictures, with the places {z}, {x} and {y}. */
  get tiles(): string | undefined {
    return import.meta.env.VITE_MAP_TILES || undefined
  },
  /** Whose map it is. */
  get credit(): string | undefined {
    return import.meta.env.VITE_MAP_CREDIT || undefined
  },
  /** Where the way to a point is shown; the device's own map unless the settings say otherwise. */
  routeTo({ latitude, longitude }: Point): string {
    const address: string = import.meta.env.VITE_MAP_ROUTE || 'geo:{latitude},{longitude}'
    return address.replace('{latitude}', String(latitude)).replace('{longitude}', String(longitude))
  },
}

export const pointOf = ({ latitude, longitude }: Geolocation = {}): Point | undefined =>
  typeof latitude === 'number' && typeof longitude === 'number' ? { latitude, longitude } : undefined

/** "40.8376, 29.4108", as maps write it. */
export function readPoint(text: string): Point | undefined {
  const [, latitude, longitude] = /^\s*(-?\d+(?:\.\d+)?)\s*[,;\s]\s*(-?\d+(?:\.\d+)?)\s*$/.exec(text) ?? []
  const point = { latitude: Number(latitude), longitude: Number(longitude) }
  return Math.abs(point.latitude) <= 90 && Math.abs(point.longitude) <= 180 ? point : undefined
}

async function search(text: string): Promise<Point | undefined> {
  const address: string = import.meta.env.VITE_ADDRESS_SEARCH || ''
  if (!address || !text) return undefined
  const answer = await fetch(address.replace('{address}', encodeURIComponent(text)))
  const [found] = answer.ok ? ((await answer.json()) as { lat: string; lon: string }[]) : []
  return found && { latitude: Number(found.lat), longitude: Number(found.lon) }
}

/** Where the written address is; its town when the street is unknown. */
export async function findAddress({
  addressText,
  provinceId = '',
  districtId,
}: Address): Promise<Point | undefined> {
  const province = lists.provinces?.[provinceId]
  const district = province?.children?.find(({ _id }) => _id === districtId)
  const town = [district?.name, province?.name].filter(Boolean).join(', ')
  const whole = [addressText?.trim(), town].filter(Boolean).join(', ')
  try {
    return (await search(whole)) ?? (await search(town))
  } catch {
    return undefined
  }
}
