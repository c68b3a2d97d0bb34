import type { NamedEntry } from '@/framework/fields/picker/entries'

/** Companies that a report counts together. */
export interface CompanyContainer {
  _class: string
  name: string
  /** Of companies, or of the places, units or tenants that they belong to. */
  containedEntityIds: string[]
}

const container = (kind: string) => `com.halvestor.tulan.company.container.${kind}CompanyContainer`

const classes = {
  COMPANY: container('CompanyBucket'),
  COUNTRY: container('LocatedCountryCompanies'),
  CONTINENT: container('LocatedContinentCompanies'),
  PROVINCE: container('LocatedProvinceCompanies'),
  HIERARCHY: container('OrganizationalUnit'),
  MANAGINGENTITY: container('ManagingEntityCompanies'),
}

/** What companies can be compared by. */
export type Grouping = keyof typeof classes
export type Selections = Record<Grouping, NamedEntry[]>

export const groupings = Object.keys(classes) as Grouping[]

export const noSelections = (): Selections => ({
  COMPANY: [],
  COUNTRY: [],
  CONTINENT: [],
  PROVINCE: [],
  HIERARCHY: [],
  MANAGINGENTITY: [],
})

const containerOf = (grouping: Grouping, name: string, items: NamedEntry[]): CompanyContainer => ({
  _class: classes[grouping],
  name,
  containedEntityIds: items.map(({ _id }) => _id!),
})

/** Every selected item by itself. */
export const eachSelected = (selections: Selections): CompanyContainer[] =>
  groupings.flatMap((grouping) =>
    selections[grouping].map((item) => containerOf(grouping, item.name ?? '', [item])),
  )

/** All selected items of a kind together. */
export const groupsOfSelected = (selections: Selections, name: string): CompanyContainer[] =>
  groupings
    .filter((grouping) => selections[grouping].length)
    .map((grouping) => containerOf(grouping, name, selections[grouping]))
