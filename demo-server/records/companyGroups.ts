import { provinces } from '../areas/organisation/placeLists.ts'
import type { Reference } from '../context.ts'
import type { Records } from './records.ts'
import type { StoredRecord } from './store.ts'

export interface CompanyContainer extends StoredRecord {
  _class: string
  name: string
  containedEntityIds: string[]
}

export const childrenOf = (unit: StoredRecord) => (unit.childrenRefs ?? []) as Reference[]

/** Companies below units, at any depth. */
export function companiesBelow(records: Records, unitIds: string[]): Set<unknown> {
  const found = new Set(unitIds)
  // What is added on the way is gone through too.
  for (const id of found)
    for (const child of childrenOf(records.find('organizational-unit', id) ?? { _id: id }))
      found.add(child._id)
  return found
}

/** Companies of a group to compare, which names companies or the places, units or tenants they belong to. */
export function companiesOf(
  { _class, containedEntityIds }: CompanyContainer,
  companies: StoredRecord[],
  records: Records,
): Set<unknown> {
  if (_class.includes('AllCompanies')) return new Set(companies.map(({ _id }) => _id))
  if (_class.includes('OrganizationalUnit')) return companiesBelow(records, containedEntityIds)
  const ids = new Set(containedEntityIds)
  const place = /Located(Country|Continent|Province)/.exec(_class)?.[1]?.toLowerCase()
  const contained = companies.filter((company) => {
    const address = (company.address ?? {}) as Record<string, string>
    if (place) return ids.has(address[`${place}Id`] ?? '')
    return ids.has(_class.includes('ManagingEntity') ? String(company.ownerId) : company._id)
  })
  return new Set(contained.map((company) => company._id))
}

/** Continents by the codes of the United Nations, under which their names are known. */
const continents: Record<string, string> = {
  AF: '002',
  AS: '142',
  EU: '150',
  NA: '003',
  OC: '009',
  SA: '005',
}

/** One group for each place that the companies are in, or for each company. */
export function containersOfKind(
  _class: string | undefined,
  companies: StoredRecord[],
  language: string,
): CompanyContainer[] {
  if (!_class) return []
  const groupOf = (_id: string, name: string) => ({ _id, _class, name, containedEntityIds: [_id] })
  const place = /Located(Country|Continent|Province)/.exec(_class)?.[1]?.toLowerCase()
  if (!place) return companies.map(({ _id, name }) => groupOf(_id, String(name)))

  const regions = new Intl.DisplayNames(language, { type: 'region' })
  const nameOf = (id: string) => {
    if (place === 'province') return provinces.find(({ _id }) => _id === id)?.name ?? id
    return regions.of(
      place === 'continent' ? (continents[id] ?? id) : (new Intl.Locale(`und-${id}`).region ?? id),
    )
  }
  const ids = companies.map(({ address }) => (address as Record<string, string> | undefined)?.[`${place}Id`])
  return [...new Set(ids)].flatMap((id) => (id ? groupOf(id, nameOf(id) ?? id) : []))
}
