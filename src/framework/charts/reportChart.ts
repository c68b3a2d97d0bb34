import type { RecordAddress } from '@/catalog'
import { dayHere } from '@/core/days'
import { type EntityQuery, queryOf } from '@/core/records/entityQuery'
import { i18nService } from '@/core/i18n/i18nService'
import type { Series, SeriesKind } from '@/ui/charts/options'
import { valueText } from '@/ui/translate'
import { cellText, type ChartCell } from './chartTable'

/** A single figure. */
export interface StatValue {
  /** Key of its title. */
  name: string
  value: number
}

export interface ReportPoint {
  /** What is counted: a text or its key, the code of a place, or a day in milliseconds; missing for records without. */
  name?: string | number
  /** Without a number where there was nothing to make an average of. */
  value?: { value?: number }
  /** Selects the records behind it. */
  query?: EntityQuery
}

/** A chart; its series are the groups of companies that are compared. */
export interface Aggregate {
  /** Key of its title. */
  name: string
  comparable?: boolean
  reportSize?: 'LARGE' | 'MEDIUM'
  value: { name: string; value?: ReportPoint[] }[]
}

export interface ListReport {
  statValues?: StatValue[]
  aggregates?: Aggregate[]
}

/** A chosen value: narrows the list to the records behind it, or leads there. */
export interface DrillDown {
  /** The chart's name. */
  chart: string
  /** The value's name, as it is shown. */
  name: string
  /** Missing where the records can't be told from others. */
  query?: EntityQuery
  /** All values of the chart that the list can be narrowed to. */
  options?: { name: string; query: EntityQuery }[]
}

export interface ReportChart {
  kind: SeriesKind
  categories: ChartCell[]
  series: Series[]
  /** What stands behind a value. */
  pointsAt(series: number, index: number): ReportPoint[]
}

const isMonth = (name: unknown): boolean => /^\d{2}\.\d{4}$/.test(String(name))
const momentOf = (time: number) => i18nService.getMoment(time)!

/** More days than these are told by the month. */
const mostDays = 62

/** One place for each day or month from the first to the last, also for those without a record. */
function periodsOf(days: number[]): { label: ChartCell; from: number; to: number }[] {
  const first = momentOf(Math.min(...days))
  const last = momentOf(Math.max(...days))
  const unit = last.diff(first, 'day') > mostDays ? 'month' : 'day'
  const start = first.startOf(unit)
  return Array.from({ length: last.startOf(unit).diff(start, unit) + 1 }, (_, index) => {
    const from = start.add(index, unit)
    const label = unit === 'day' ? from.valueOf() : from.format('MMM YYYY')
    return { label, from: from.valueOf(), to: from.endOf(unit).valueOf() }
  })
}

export const figureOf = (point?: ReportPoint): number | null => point?.value?.value ?? null

const sumOf = (points: ReportPoint[]): number =>
  points.reduce((sum, point) => sum + Number(figureOf(point)), 0)

/** The server's day. */
const dayIn = ({ name }: ReportPoint): number => dayHere(Number(name))

const dayLength = 86_400_000

/** Selects the records of the whole period, and not only those of a day in it that has some. */
function overPeriod(point: ReportPoint, { from, to }: { from: number; to: number }): ReportPoint {
  const day = momentOf(dayIn(point))
  // Where the server's days begin when they do here, their clocks change together.
  const isOurs = day.valueOf() === point.name
  function moved(value: number, moment: number): number {
    const days = Math.round(momentOf(moment).startOf('day').diff(day, 'day', true))
    return isOurs ? momentOf(value).add(days, 'day').valueOf() : value + days * dayLength
  }
  const fields = Object.entries(point.query ?? {}).map(([field, value]) => {
    const end = /(From|To)$/.exec(field)?.[0]
    return [field, end && typeof value === 'number' ? moved(value, end === 'From' ? from : to) : value]
  })
  return { ...point, ...(point.query && { query: Object.fromEntries(fields) as EntityQuery }) }
}

function chartOverTime({ value: groups }: Aggregate): ReportChart {
  const days = groups.flatMap(({ value = [] }) => value.map(dayIn)).filter(Number.isFinite)
  const periods = periodsOf(days)
  const pointsAt = (series: number, index: number) => {
    const period = periods[index]!
    const { value = [] } = groups[series]!
    const behind = value.filter((point) => dayIn(point) >= period.from && dayIn(point) <= period.to)
    return behind.map((point) => overPeriod(point, period))
  }
  return {
    kind: 'bar',
    categories: periods.map(({ label }) => label),
    series: groups.map(({ name }, series) => ({
      name: valueText(name),
      values: periods.map((_, index) => sumOf(pointsAt(series, index))),
    })),
    pointsAt,
  }
}

interface NamedRow {
  name: string
  /** By group. */
  points: (ReportPoint | undefined)[]
}

/** What groups count under one name stands side by side. Two departments of a company may share a name, too. */
function rowsOf(groups: Aggregate['value']): NamedRow[] {
  const rows = new Map<string, NamedRow>()
  groups.forEach(({ value = [] }, series) => {
    const met: Record<string, number> = {}
    for (const point of value) {
      const name = String(point.name ?? 'UNDEFINED')
      met[name] = (met[name] ?? 0) + 1
      const key = `${met[name]} ${name}`
      const row = rows.get(key) ?? { name, points: [] }
      row.points[series] = point
      rows.set(key, row)
    }
  })
  return [...rows.values()]
}

/** "03.2026", as a count of months. */
const monthOf = ({ name }: NamedRow): number => Number(name.slice(3)) * 12 + Number(name.slice(0, 2)) - 1

const mostMonths = 240

/** The months in their order, also those without a value between the first and the last. */
function everyMonth(rows: NamedRow[]): NamedRow[] {
  const months = rows.map(monthOf)
  const first = Math.min(...months)
  const length = Math.max(...months) - first + 1
  // A single mistyped year would leave no room for all others.
  if (length > mostMonths) return rows.toSorted((one, other) => monthOf(one) - monthOf(other))
  return Array.from({ length }, (_, index) => {
    const month = first + index
    const name = `${String((month % 12) + 1).padStart(2, '0')}.${Math.floor(month / 12)}`
    return rows[months.indexOf(month)] ?? { name, points: [] }
  })
}

/** The companies of places, by the places' ids. */
export type CompanyNames = ReadonlyMap<string, string>

function chartOfNames({ name: chart, value: groups }: Aggregate, companies?: CompanyNames): ReportChart {
  const found = rowsOf(groups)
  const isOverMonths = found.every(({ name }) => isMonth(name))
  const isRanked = groups.length === 1 && !isOverMonths
  const rows = isOverMonths ? everyMonth(found) : found
  if (isRanked) rows.sort((one, other) => Number(figureOf(other.points[0])) - Number(figureOf(one.points[0])))
  const categoryOf = ({ name, points }: NamedRow) => {
    const company = companies?.get(placeOf(chart, points.find(Boolean)) ?? '')
    return [valueText(name), company].filter(Boolean).join(' · ')
  }
  const plain = isRanked ? 'rows' : 'bar'
  return {
    kind: isOverMonths ? 'area' : plain,
    categories: rows.map(categoryOf),
    series: groups.map(({ name }, series) => ({
      name: valueText(name),
      values: rows.map(({ points }) => figureOf(points[series])),
    })),
    pointsAt: (series, index) => [rows[index]?.points[series] ?? []].flat(),
  }
}

export function reportChart(aggregate: Aggregate, companies?: CompanyNames): ReportChart {
  const points = aggregate.value.flatMap(({ value = [] }) => value)
  const isOverDays = points.some(({ name }) => typeof name === 'number')
  return isOverDays ? chartOverTime(aggregate) : chartOfNames(aggregate, companies)
}

type PlaceField = 'locationIds' | 'zoneIds' | 'departmentIds'

/** What charts of places are about, and how the records of one are asked for. */
const places: Record<string, { field: PlaceField; address: RecordAddress }> = {
  'LOCATION.NAME': { field: 'locationIds', address: 'location' },
  'ZONE.TITLE': { field: 'zoneIds', address: 'zone' },
  'DEPARTMENT.MULTIPLE_NAME': { field: 'departmentIds', address: 'department' },
}

/** The id of the one place that a value is about. */
function placeOf(chart: string, point?: ReportPoint): string | undefined {
  const place = places[chart]
  const ids = place && point?.query?.[place.field]
  return ids?.length === 1 ? ids[0] : undefined
}

/** Places of a chart that share their name, as those of several companies may. */
export function namesakes({ name: chart, value: groups }: Aggregate) {
  const ids = groups.flatMap(({ value = [] }) => {
    const isShared = ({ name }: ReportPoint) => value.filter((other) => other.name === name).length > 1
    return value.filter(isShared).flatMap((point) => placeOf(chart, point) ?? [])
  })
  return ids.length ? { address: places[chart]!.address, ids } : undefined
}

const isWider = (field: string, wanted: unknown, known: unknown): boolean =>
  field.endsWith('From') ? Number(wanted) < Number(known) : Number(wanted) > Number(known)

/** Adds the records of another point: of more time, or of another part of the place. */
function join(query: EntityQuery, more: EntityQuery = {}): EntityQuery {
  const joined: Record<string, unknown> = { ...query }
  for (const [field, wanted] of Object.entries(more)) {
    const known = joined[field]
    if (Array.isArray(known) && Array.isArray(wanted)) joined[field] = [...new Set([...known, ...wanted])]
    else if (known === undefined || !/(From|To)$/.test(field) || isWider(field, wanted, known))
      joined[field] = wanted
  }
  return queryOf(joined)
}

export function drillDownTo(chart: string, name: string, points: readonly ReportPoint[]): DrillDown {
  if (!points[0]?.query) return { chart, name }
  const query = points.map((point) => point.query).reduce<EntityQuery>(join, {})
  // Records without a place are asked for by a word of their own.
  const place = places[chart]
  if (place) query[place.field] ??= ['undefined']
  return { chart, name, query }
}

/** The values of a chart that a list can be narrowed to; none where groups of companies are compared. */
export function choicesOf(chart: string, { series, categories, pointsAt }: ReportChart) {
  if (series.length !== 1) return []
  return categories.flatMap((category, index) => {
    const { name, query } = drillDownTo(chart, cellText(category), pointsAt(0, index))
    return query ? [{ name, query }] : []
  })
}
