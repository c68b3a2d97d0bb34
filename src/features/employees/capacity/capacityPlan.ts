import dayjs from 'dayjs'
import { post } from '@/core/records/requests'
import type { EntityReference } from '@/core/records/types'
import type { Params } from '@/framework/router/stateDef'
import { go } from '@/framework/router/router'
import { clock } from '@/ui/clock'
import { codeText } from '@/ui/translate'

/** Minutes of a user's month. */
export interface MonthlyLoad {
  /** As in "2026-11". */
  month: string
  capacityMinutes: number
  /** What the services take. */
  requiredMinutes: number
  plannedMinutes: number
}

export interface CapacityPlan {
  beginDate: number
  endDate: number
  capacities: { userRef: EntityReference; managingRole: string; months: MonthlyLoad[] }[]
  /** Reads the plan of another period; does nothing unless both ends are given. */
  changeInterval(begin?: number, end?: number): void
}

export interface CapacityReport {
  capacities: {
    userRef: EntityReference
    managingRole: string
    workDedication?: object
    monthlyCapacityMinutes: number
    monthlyRequiredMinutes: number
    companies: { companyRef: EntityReference; requiredMinutesPerMonth: number }[]
  }[]
}

const address = 'capacity-plan/managing-entity'

/** What the address says, else the months around this one. */
export function periodOf({ beginDate, endDate }: Params): { beginDate: number; endDate: number } {
  const now = dayjs(clock.now())
  return {
    beginDate: beginDate ? Number(beginDate) : now.subtract(1, 'month').startOf('month').valueOf(),
    endDate: endDate ? Number(endDate) : now.add(1, 'month').endOf('month').valueOf(),
  }
}

export async function readCapacityPlan({ params }: { params: Params }): Promise<CapacityPlan> {
  const period = periodOf(params)
  const plan = await post<Partial<CapacityPlan> | null>(address, { data: period })
  return {
    capacities: [],
    ...period,
    ...plan,
    changeInterval(begin, end) {
      if (begin && end) void go('capacity-plan', { beginDate: String(begin), endDate: String(end) })
    },
  }
}

export const readCapacityReport = async (): Promise<CapacityReport> => ({
  capacities: [],
  ...(await post<Partial<CapacityReport> | null>(address)),
})

/** How much of the working time is taken, in whole percent. */
export const loadOf = (required: number, capacity: number): number =>
  capacity ? Math.round((100 * required) / capacity) : required ? Infinity : 0

export const roleName = (role: string): string => codeText(`BACKEND.ROLE.${role}`)
