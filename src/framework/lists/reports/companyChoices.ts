/*
 * Works out which companies, units, tenants and places a report can compare, keyed by `Grouping`.
 * `readChoices` asks for companies and units side by side, then derives the places from the
 * companies found, so its two waits can't be merged into one. Tenants come from the viewer without
 * a request.
 */
import type { CompanyRecord } from '@/core/companies/company'
import { companyService } from '@/core/companies/companyService'
import { get } from '@/core/records/requests'
import type { EntityQuery } from '@/core/records/types'
import { viewer } from '@/core/session/viewer'
import type { NamedEntry } from '@/framework/fields/picker/entries'
import { byName } from '../byName'
import { hasFields } from '../listQuery'
import type { Grouping } from './companyGroups'

interface Unit extends NamedEntry {
  childParties?: Unit[]
}

/** The upper two levels of the tenant's chart. */
async function readUnits(): Promise<Unit[]> {
  // A failed request counts as no chart; without the catch, `Promise.all` in `readChoices` would
  // reject and no choices would be offered.
  const root = await get<Unit | null>('organizational-unit/cached').catch(() => null)
  // Each unit stands right before its children: A with A1, then B, gives A, A1, B. The root is
  // left out.
  return (root?.childParties ?? []).flatMap((unit) => [unit, ...(unit.childParties ?? [])])
}

const readCompanies = (query?: EntityQuery): Promise<CompanyRecord[]> =>
  hasFields(query)
    ? companyService.getAuthorizedCompaniesByQuery(query)
    : companyService.getAuthorizedCompanies()

/**
 * A single item has nothing to be compared with, so one gives an empty list just as none does.
 */
const several = <Item>(items: Item[]): Item[] => (items.length > 1 ? items : [])

/** Known at once. */
export const tenantsToCompare = (): NamedEntry[] => several(viewer()?.managingEntities ?? [])

/** What there is to compare, of the companies that a query chooses. */
export async function readChoices(query?: EntityQuery): Promise<Partial<Record<Grouping, NamedEntry[]>>> {
  const user = viewer()
  const isGlobal = !!user?.isModuleEnabled('GLOBAL')
  const [companies, units] = await Promise.all([
    readCompanies(query),
    user?.isModuleEnabled('HIERARCHY') ? readUnits() : [],
  ])
  const [provinces, continents, countries] = await Promise.all([
    companyService.getSelectableProvinces(companies),
    isGlobal ? companyService.getSelectableContinents(companies) : [],
    isGlobal ? companyService.getSelectableCountries(companies) : [],
  ])
  // `COMPANY` and `HIERARCHY` don't pass through `several`, so a lone company or unit is still
  // offered.
  return {
    COMPANY: byName(companies),
    MANAGINGENTITY: tenantsToCompare(),
    HIERARCHY: units,
    PROVINCE: several(provinces),
    CONTINENT: several(continents),
    COUNTRY: several(countries),
  }
}
