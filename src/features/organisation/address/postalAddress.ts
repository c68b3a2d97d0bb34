/*
 * Turns an address, or the first one of a list, into a single line of cell text. Ids become names
 * through the shared lists and lookups, so these must be filled before a cell is drawn; an address
 * that yields no text gets the empty cell.
 */
import { lists } from '@/core/records/storableLists'
import { lookups } from '@/framework/renderers/lookups'
import { emptyCell } from '@/framework/renderers/markup'
import type { RendererKind } from '@/framework/renderers/rendererKind'

interface PostalAddress {
  countryId?: string
  provinceId?: string
  provinceOrSubDivisionId?: string
  districtId?: string
  addressText?: string
}

/** Where it is, from the country down. Without a province the written address stands in. */
function placeOf({
  countryId = '',
  provinceId = '',
  provinceOrSubDivisionId = '',
  districtId,
  addressText,
}: PostalAddress): string | undefined {
  const country = lookups.countries[countryId]?.name
  // An unknown country id blocks the written address: with countryId "1" and a street but no
  // province, the code falls through to undefined.
  if (addressText && !provinceId && (!countryId || country))
    return country ? `${country} / ${addressText}` : addressText
  if (!provinceId && !provinceOrSubDivisionId) return undefined
  const province = lists.provinces?.[provinceId]
  const district = province?.children?.find(({ _id }) => _id === districtId)
  const subdivision = lookups.subdivisions[provinceOrSubDivisionId]
  // Names that were not found drop out, so no stray separators remain.
  return [country, province?.name, subdivision?.name, district?.name].filter(Boolean).join(' / ')
}

export const postalAddress: RendererKind<PostalAddress | PostalAddress[] | null | undefined> = (
  value,
  type,
) => {
  const [address] = [value].flat()
  return (address && placeOf(address)) || emptyCell(type)
}
