import { page } from '@/core/page'
import type { EntityReference } from '@/core/records/types'
import type { Aggregate, ListReport, ReportPoint, StatValue } from '@/framework/charts/reportChart'

/** What a narrowed list calls its figures. */
const narrowedNames: Record<string, string> = { 'INCIDENT.ALL': 'REPORT.INCIDENT.INCIDENTS' }

/** Where records name the places that a report's queries select. */
const placeFields = { departmentIds: 'departmentRef', zoneIds: 'zoneRefs', locationIds: 'locationRef' }

type Located = { companyRef?: EntityReference | null } & Record<string, unknown>

function companyOf({ query }: ReportPoint, rows: readonly object[]): string | undefined {
  const [selects, field] = Object.entries(placeFields).find(([ids]) => query?.[ids]) ?? []
  if (!selects || !field) return undefined
  const [id] = [query![selects]].flat()
  const isThere = (row: object) => [(row as Located)[field]].flat().some((place) => Object(place)._id === id)
  return (rows.find(isThere) as Located | undefined)?.companyRef?.name
}

/** Places of several companies may have one name; the records behind them tell whose they are. */
function withCompanies(aggregate: Aggregate, rows: readonly object[]): Aggregate {
  const value = aggregate.value.map((group) => {
    const names = group.value.map(({ name }) => name)
    const points = group.value.map((point) => {
      const company = names.indexOf(point.name) !== names.lastIndexOf(point.name) && companyOf(point, rows)
      return company ? { ...point, name: `${point.name} (${company})` } : point
    })
    return { ...group, value: points }
  })
  return { ...aggregate, value }
}

/** The report as the list of its rows shows it; `isNarrowed` once the user has added a filter. */
export function shownReport(report: ListReport, rows: readonly object[], isNarrowed: boolean): ListReport {
  const isForUser = ({ name }: StatValue) => name !== 'NCR.AVERAGE_AGE' || !page.user?.isEmployeeUser()
  const renamed = (stat: StatValue) => ({ ...stat, name: narrowedNames[stat.name] ?? stat.name })
  const statValues = report.statValues?.filter(isForUser)
  return {
    ...report,
    statValues: isNarrowed ? statValues?.map(renamed) : statValues,
    aggregates: report.aggregates?.map((aggregate) => withCompanies(aggregate, rows)),
  }
}
