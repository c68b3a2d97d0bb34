import type { RightId } from '@/catalog'
import { dayHere } from '@/core/days'
import type { SessionUser } from '@/core/session/sessionUser'
import { i18nService } from '@/core/i18n/i18nService'
import type { PairSeries } from '@/framework/charts/pairs'
import { t } from '@/ui/translate'

/** Minutes of one month. */
interface MonthOfVisits {
  /** Midnight of its first day, where the server is. */
  date: number
  /** Working time. */
  total?: number
  /** What the companies are owed. */
  required?: number
  /** What is planned for them. */
  count?: number
}

export interface CapacityStat {
  ratioStats?: MonthOfVisits[]
}

export interface CapacityMetric {
  /** Key of its heading. */
  name: string
  /** Below `stats/`. */
  count: string
  params?: { relatedUserId: string }
  /** Rights that the user must have, or must not. */
  permissions: readonly { name: RightId; condition: boolean }[]
}

const seesAll = [{ name: 'UI_METRICS_ENTITYBASED_CAPACITY', condition: true }] as const
const ownOnly = { name: 'MetricsEntityBasedCapacityDashboard', condition: false } as const

/** The capacity of all specialists and physicians, and that of the user. */
const metricsOf = (relatedUserId: string): CapacityMetric[] => [
  { name: 'VISIT.CAPACITY_SPECIALIST', count: 'VISIT_SAFETY/ALL', permissions: seesAll },
  { name: 'VISIT.CAPACITY_PHYSICIAN', count: 'VISIT_MEDICAL/ALL', permissions: seesAll },
  {
    name: 'VISIT.CAPACITY_SPECIALIST',
    count: 'VISIT_SAFETY/USERRELATED',
    params: { relatedUserId },
    permissions: [{ name: 'UI_METRICS_USERBASED_CAPACITY_SAFETY', condition: true }, ownOnly],
  },
  {
    name: 'VISIT.CAPACITY_PHYSICIAN',
    count: 'VISIT_MEDICAL/USERRELATED',
    params: { relatedUserId },
    permissions: [{ name: 'UI_METRICS_USERBASED_CAPACITY_MEDICAL', condition: true }, ownOnly],
  },
]

type Viewer = Pick<SessionUser, 'account' | 'isModuleEnabled' | 'hasPermission'>

export function shownMetrics(user: Viewer): CapacityMetric[] {
  if (!user.isModuleEnabled('VISIT')) return []
  return metricsOf(user.account._id).filter(({ permissions }) =>
    permissions.every(({ name, condition }) => user.hasPermission(name) === condition),
  )
}

/** Hours by month: worked, owed and planned. */
export function capacitySeries({ ratioStats = [] }: CapacityStat): PairSeries[] {
  const hours = (label: string, field: 'total' | 'required' | 'count'): PairSeries => ({
    label: t(label),
    data: ratioStats.map((month) => [
      i18nService.getMoment(dayHere(month.date))!.format('MM - YYYY'),
      (month[field] ?? 0) / 60,
    ]),
  })
  return [
    hours('VISIT.WORKING_HOURS', 'total'),
    hours('VISIT.REQUIRED_VISITS', 'required'),
    hours('VISIT.PLANNED_VISITS', 'count'),
  ]
}
