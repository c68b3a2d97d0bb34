/*
 * Summarises a list of records as a total, a chart by creation day and a chart by company. Points
 * carry a query that narrows the list to what they count. When a comparison is asked for, the
 * company chart gets one series per chosen group instead of a single one.
 */
import type { EntityQuery } from '../src/offline/queryMatcher.ts'
import { companyIdsOf } from './query.ts'
import type { Records } from './records.ts'
import type { StoredRecord } from './store.ts'

interface Point {
  name: string | number
  value: { value: number }
  /** What a click on the point narrows the list to. */
  query?: EntityQuery
}

export interface ListReport {
  statValues: { name: string; value: number }[]
  aggregates: { name: string; comparable: boolean; value: { name: string; value: Point[] }[] }[]
}

interface CompanyContainer {
  _class: string
  name: string
  containedEntityIds: string[]
}

/**
 * Midnight in the server's time zone, as a timestamp, so records of one day share a key.
 */
const dayOf = (date: unknown) => new Date(Number(date)).setHours(0, 0, 0, 0)

/**
 * The map keeps the order in which keys first appear, so callers that need another order sort
 * afterwards.
 */
function count<Key>(keys: Key[]): [Key, number][] {
  const counts = new Map<Key, number>()
  for (const key of keys) counts.set(key, (counts.get(key) ?? 0) + 1)
  return [...counts]
}

/** Companies of a group to compare, which names companies or the places or tenants they belong to. */
function companiesOf(container: CompanyContainer, companies: StoredRecord[]): Set<unknown> {
  const ids = new Set(container.containedEntityIds)
  // A class containing "LocatedProvince" gives 'province', and the company's `provinceId` is then
  // compared with the group's ids. Other classes give undefined and compare the owner or the
  // company itself.
  const place = /Located(Country|Continent|Province)/.exec(container._class)?.[1]?.toLowerCase()
  const contained = companies.filter((company) => {
    const address = (company.address ?? {}) as Record<string, string>
    if (place) return ids.has(address[`${place}Id`] ?? '')
    return ids.has(container._class.includes('ManagingEntity') ? String(company.ownerId) : company._id)
  })
  return new Set(contained.map((company) => company._id))
}

/** Figures and charts that fit any list: how many records, since when, and in which companies. */
export function reportOf(
  records: Records,
  stem: string,
  list: StoredRecord[],
  body: EntityQuery,
): ListReport {
  const companies = records.all('company')
  const names = new Map(companies.map((company) => [company._id as unknown, String(company.name)]))
  // A record with two companies counts once for each, so the points can add up to more than the
  // list holds.
  const byCompany = (list: StoredRecord[]) =>
    count(list.flatMap(companyIdsOf)).map(([id, value]) => ({
      name: names.get(id) ?? '',
      value: { value },
      query: { companyIds: [id] },
    }))
  // Records without a creation date are left out here but still count in the total. The range ends
  // 86,399,999 ms after midnight, the last millisecond of a 24-hour day.
  const byDay = count(list.filter((one) => one.creationDate).map((one) => dayOf(one.creationDate)))
    .toSorted(([a], [b]) => a - b)
    .map(([day, value]) => ({
      name: day,
      value: { value },
      query: { creationDateFrom: day, creationDateTo: day + 86_399_999 },
    }))

  const containers = body.comparisonNeeded ? ((body.companyContainers ?? []) as CompanyContainer[]) : []
  const compared = containers.map((container) => {
    const ids = companiesOf(container, companies)
    return {
      name: container.name,
      value: byCompany(list.filter((one) => companyIdsOf(one).some((id) => ids.has(id)))),
    }
  })
  return {
    statValues: [{ name: `${stem}.MULTIPLE_NAME`, value: list.length }],
    aggregates: [
      {
        name: 'REPORT.GENERAL.CREATIONDATE_COUNT',
        comparable: false,
        value: [{ name: 'REPORT.GENERAL.CREATIONDATE_COUNT', value: byDay }],
      },
      {
        name: 'COMPANY.MULTIPLE_NAME',
        comparable: true,
        value: compared.length ? compared : [{ name: 'COMPANY.MULTIPLE_NAME', value: byCompany(list) }],
      },
    ],
  }
}
