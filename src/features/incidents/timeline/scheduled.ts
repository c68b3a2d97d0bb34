import dayjs from 'dayjs'
import { longDate } from '@/core/i18n/dates'
import type { EntityReference, TulanRecord } from '@/core/records/types'

/** A dated record as its host has prepared it for a timeline. */
export interface Scheduled extends TulanRecord {
  dueDate: number
  /** Classes of its symbol. */
  icon?: string
  title?: string
  description?: string
  assigneeRefs?: EntityReference[]
  employeeRef?: EntityReference
  appointmentType?: string
  timelineColor?: string
  click?(item?: Scheduled): unknown
  /** Cancels an appointment. */
  unschedule?(): unknown
}

export interface ScheduledDay {
  label: string
  items: Scheduled[]
  /** Today, or else the last day before it that has items. */
  isCurrent: boolean
}

export const byDueDate = (items: readonly Scheduled[]): Scheduled[] =>
  items.toSorted((one, other) => one.dueDate - other.dueDate)

export function daysOf(items: readonly Scheduled[], now: number): ScheduledDay[] {
  const days = new Map<number, Scheduled[]>()
  for (const item of byDueDate(items)) {
    const day = dayjs(item.dueDate).startOf('day').valueOf()
    days.set(day, [...(days.get(day) ?? []), item])
  }
  const current = [...days.keys()].findLast((day) => day <= now)
  return [...days].map(([day, items]) => ({
    label: longDate(day, 'DD MMMM YY - dddd'),
    items,
    isCurrent: day === current,
  }))
}
