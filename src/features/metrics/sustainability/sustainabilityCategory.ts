import type { ReferenceItem } from '@/core/records/types'

/** An item of a sustainability standard, such as GRI 403-9. Records keep the items as the catalogue has them. */
export interface SustainabilityCategory extends ReferenceItem {
  _class?: string
  categoryId?: string
  category?: string
  subcategoryId?: string
  subCategory?: string
}

/** What matches the chosen items and isn't chosen itself, each once. */
export function candidatesFor(
  chosen: readonly SustainabilityCategory[],
  matches: ReadonlyMap<string, readonly SustainabilityCategory[]>,
): SustainabilityCategory[] {
  const found = chosen.flatMap(({ _id }) => matches.get(_id) ?? [])
  const free = found.filter(({ _id }) => !chosen.some((item) => item._id === _id))
  return [...new Map(free.map((item) => [item._id, item])).values()]
}
