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
