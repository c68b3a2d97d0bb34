/*
 * Turns the figures that companies have reported into the one number of a tile. metricCount picks
 * the metric by name, groups its figures by company and adds up what valueOfCompany makes of each
 * group under the tile's rule.
 */
import dayjs from 'dayjs'
import { dayHere } from '@/core/days'
import type { TulanRecord } from '@/core/records/types'
import type { StatDef } from '@/framework/tiles/statDefs'
import { clock } from '@/ui/clock'

/** A figure that a company has reported. */
export interface Metric extends TulanRecord {
  name: string
  value: number | string
  validOnDate: number
}

type Rule = Pick<StatDef, 'onlyLast' | 'onlyLastValueOfPreviousMonth'>

function valueOfCompany(
  metrics: readonly Metric[],
  { onlyLast, onlyLastValueOfPreviousMonth }: Rule,
): number {
  // This rule goes before onlyLast when both are set. Among several figures of that month the last
  // in the list counts, and a company without one adds 0.
  if (onlyLastValueOfPreviousMonth) {
    const month = dayjs(clock.now()).subtract(1, 'month')
    return Number(
      metrics.findLast(({ validOnDate }) => month.isSame(dayHere(validOnDate), 'month'))?.value ?? 0,
    )
  }
  if (onlyLast) {
    const [first, ...others] = metrics
    // A group is made together with its first metric, so first exists. The strict comparison keeps
    // the earlier entry of equal dates.
    const latest = others.reduce((last, next) => (next.validOnDate > last.validOnDate ? next : last), first!)
    return Number(latest.value)
  }
  return metrics.reduce((sum, { value }) => sum + Number(value), 0)
}

/** What a tile shows of a metric: one number a company, added up. Undefined when nobody has reported any. */
export function metricCount(metrics: readonly Metric[], name: string, rule: Rule): number | undefined {
  const byCompany = new Map<string | undefined, Metric[]>()
  for (const metric of metrics)
    if (metric.name === name) {
      // Figures without a company share the key undefined and so form one group.
      const id = metric.companyRef?._id
      byCompany.set(id, [...(byCompany.get(id) ?? []), metric])
    }
  if (!byCompany.size) return undefined
  return [...byCompany.values()].reduce((sum, own) => sum + valueOfCompany(own, rule), 0)
}
