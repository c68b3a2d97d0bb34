/*
 * Turns a list of records that was already selected into figures and charts. `reportOf` counts
 * them by day, company and place, then lets the area of the list add or replace parts. When groups
 * of companies are compared, each group gets its own series, and the queries behind its points are
 * narrowed to its companies. That step has to follow the area's report so that its charts are
 * covered too, and the choice of wanted charts comes last.
 */
import type { EntityQuery } from '../../src/offline/queryMatcher.ts'
import { areas } from '../areas.ts'
import { type CompanyContainer, companiesOf, containersOfKind } from './companyGroups.ts'
import type { Reference } from '../context.ts'
import { companyIdsOf } from './query.ts'
import type { Records } from './records.ts'
import type { StoredRecord } from './store.ts'

export interface Point {
  name: string | number
  value: { value: number }
  /** What a click on the point narrows the list to. */
  query?: EntityQuery
}

export interface ListReport {
  statValues: { name: string; value: number }[]
  aggregates: { name: string; comparable: boolean; value: { name: string; value: Point[] }[] }[]
}

/** What a report is made of; `groups` has the companies of each group to compare. */
export interface ReportRequest {
  records: Records
  list: StoredRecord[]
  groups: { name: string; includes: (record: StoredRecord) => boolean }[]
  /** Those that every list has. */
  charts: ListReport['aggregates']
}

/**
 * `setHours` returns the timestamp of midnight in the server's time zone, so all records of one
 * day share a key.
 */
const dayOf = (date: unknown) => new Date(Number(date)).setHours(0, 0, 0, 0)

/**
 * Keys come back in the order of their first appearance: a, b, a gives a with 2, then b with 1.
 */
function count<Key>(keys: Key[]): [Key, number][] {
  const counts = new Map<Key, number>()
  for (const key of keys) counts.set(key, (counts.get(key) ?? 0) + 1)
  return [...counts]
}

/** Places that records name, as charts of their lists. */
const places = [
  { chart: 'DEPARTMENT.MULTIPLE_NAME', field: 'departmentRef', query: 'departmentIds' },
  { chart: 'ZONE.TITLE', field: 'zoneRefs', query: 'zoneIds' },
  { chart: 'LOCATION.NAME', field: 'locationRef', query: 'locationIds' },
]
/**
 * Only the most frequent places get a point; the others are left out, not added up.
 */
const mostPlaces = 15

function countByPlace(list: StoredRecord[]) {
  return places.flatMap(({ chart, field, query }) => {
    // The field may hold one reference, several or none; `flatMap` levels all three.
    const references = list.flatMap((one) => (one[field] ?? []) as Reference | Reference[])
    const names = new Map(references.map(({ _id, name = '' }) => [_id, name]))
    const points = count(references.map(({ _id }) => _id))
      .toSorted(([, a], [, b]) => b - a)
      .slice(0, mostPlaces)
      .map(([id, value]) => ({ name: names.get(id)!, value: { value }, query: { [query]: [id] } }))
    return points.length ? [{ name: chart, comparable: false, value: [{ name: chart, value: points }] }] : []
  })
}

/** Figures and charts that fit any list: how many records, since when, where, and in which companies. */
export function reportOf(
  records: Records,
  stem: string,
  list: StoredRecord[],
  body: EntityQuery,
): ListReport {
  const companies = records.all('company')
  const names = new Map(companies.map((company) => [company._id as unknown, String(company.name)]))
  // The set counts a record once per company even if it names the company twice. A record about A
  // and B adds 1 to both, so the points may add up to more than the list.
  const byCompany = count(list.flatMap((record) => [...new Set(companyIdsOf(record))])).map(
    ([id, value]) => ({
      name: names.get(id) ?? '',
      value: { value },
      query: { companyIds: [id] },
    }),
  )
  // Records without a creation date are skipped, so the days may add up to less than the total.
  const byDay = (list: StoredRecord[]) =>
    count(list.filter((one) => one.creationDate).map((one) => dayOf(one.creationDate)))
      .toSorted(([a], [b]) => a - b)
      .map(([day, value]) => ({
        name: day,
        value: { value },
        query: { creationDateFrom: day, creationDateTo: day + 86_399_999 },
      }))

  // Groups sent by the caller come first, followed by groups built from companies that occur in
  // the list. Without a comparison there are none, and the chart by date keeps a single series.
  const containers = body.comparisonNeeded
    ? [
        ...((body.companyContainers ?? []) as CompanyContainer[]),
        ...containersOfKind(
          body.companyContainerClassToUseForComparison as string | undefined,
          companies.filter(({ _id }) => list.some((record) => companyIdsOf(record).includes(_id))),
          records.user.languageId,
        ),
      ]
    : []
  const groups = containers.map((container) => {
    const ids = companiesOf(container, companies, records)
    return {
      name: container.name,
      companyIds: [...ids],
      // A record whose companies fall into two groups counts in both.
      includes: (record: StoredRecord) => companyIdsOf(record).some((id) => ids.has(id)),
    }
  })
  const report: ListReport = {
    statValues: [{ name: `${stem}.MULTIPLE_NAME`, value: list.length }],
    aggregates: [
      {
        name: 'REPORT.GENERAL.CREATIONDATE_COUNT',
        // Records that belong to the tenant as a whole can't be compared by company.
        comparable: !list.length || list.some((record) => companyIdsOf(record).length),
        value: groups.length
          ? groups.map(({ name, includes }) => ({ name, value: byDay(list.filter(includes)) }))
          : [{ name: 'REPORT.GENERAL.CREATIONDATE_COUNT', value: byDay(list) }],
      },
      {
        name: 'COMPANY.MULTIPLE_NAME',
        comparable: false,
        value: [{ name: 'COMPANY.MULTIPLE_NAME', value: byCompany }],
      },
      ...countByPlace(list),
    ],
  }
  // `Object.assign` replaces whole properties, so an area that returns `aggregates` must include
  // the `charts` it was given to keep them. An area without a report changes nothing.
  Object.assign(report, areas.report(stem)?.({ records, list, groups, charts: report.aggregates }))
  // Series are matched to groups by name. The point's own query is spread last, so companies that
  // it already names win over those of the group.
  for (const { name, companyIds } of groups)
    for (const point of report.aggregates.flatMap(
      ({ value }) => value.find((group) => group.name === name)?.value ?? [],
    ))
      if (point.query) point.query = { companyIds, ...point.query }
  // No names, or an empty list, means all charts; the totals in `statValues` stay in either case.
  const wanted = body.reportsToFilter as string[] | undefined
  if (!wanted?.length) return report
  return { ...report, aggregates: report.aggregates.filter(({ name }) => wanted.includes(name)) }
}
