import { t } from '@/ui/translate'
import { createLink, emptyCell } from '../markup'
import type { RendererKind } from '../rendererKind'

interface Unit {
  _id: string
  name?: string
  englishName?: string
}

/** The home page of a region, tenant or other unit; the query says which companies are looked at there. */
export const unitLink =
  <Row = object>(
    companyQuery: (unit: Unit, row: Row) => object,
    nameOf: (unit: Unit) => string | undefined = ({ name }) => name,
  ): RendererKind<Unit | null | undefined, Row> =>
  (unit, type, row) => {
    if (!unit) return emptyCell(type)
    const name = nameOf(unit) || t('UNDEFINED')
    if (type !== 'display') return name
    const parameters = [name, unit._id, JSON.stringify(companyQuery(unit, row))].map(encodeURIComponent)
    const [regionName, regionCode, query] = parameters
    return createLink({
      address: `unit-home?regionName=${regionName}&regionCode=${regionCode}&companyQuery=${query}`,
      name,
    })
  }
