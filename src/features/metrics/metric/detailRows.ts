import { type Aggregate, figureOf } from '@/framework/charts/reportChart'
import type { Tone } from '@/framework/renderers/markup'
import { t } from '@/ui/translate'

/** A value of one month, of a group of companies or of all together. */
export interface DetailRow {
  _id: string
  name: string
  scope: string
  /** 1 for totals. */
  level: 1 | 2
  value: number
}

/** "03.2025" comes after all months of 2024. */
const inTime = (name: string) => name.replace(/^(\d{2})\.(\d{4})$/, '$2.$1')
const byText = (one: string, other: string) => (one < other ? -1 : Number(one > other))
/** Orders months, and other periods by their names. */
export const byPeriod = (one: string, other: string): number => byText(inTime(one), inTime(other))

/** Decimal fractions don't add up exactly by themselves. */
export const addTo = (totals: Map<string, number>, period: string, value: number) =>
  totals.set(period, Number(((totals.get(period) ?? 0) + value).toFixed(10)))

/** The values of a metric; several groups have their totals first, unless it is a rate. */
export function detailRows({ value: groups }: Aggregate, isRate: boolean): DetailRow[] {
  const totals = new Map<string, number>()
  const rows = groups.flatMap(({ name: scope, value: points = [] }) =>
    points.map((point): DetailRow => {
      const name = String(point.name)
      const value = figureOf(point) ?? 0
      addTo(totals, name, value)
      return { _id: `${scope} ${name}`, name, scope, level: 2, value }
    }),
  )
  if (groups.length > 1 && !isRate)
    for (const [name, value] of totals)
      rows.push({ _id: `total ${name}`, name, scope: t('TOTAL'), level: 1, value })
  return rows.toSorted(
    (one, other) =>
      one.level - other.level || byText(one.scope, other.scope) || byPeriod(one.name, other.name),
  )
}

export type Mark = 'ABOVE' | 'WITHIN' | 'MISSING'
export const markTones: Record<Mark, Tone> = { ABOVE: 'error', WITHIN: 'success', MISSING: 'warning' }

/** How a value stands to its target; 0 may also mean that nobody reported any. */
export const marksOf = (value: number | null | undefined, target: number): Mark[] => [
  Number(value ?? 0) > target ? 'ABOVE' : 'WITHIN',
  ...(value ? [] : ['MISSING' as const]),
]
