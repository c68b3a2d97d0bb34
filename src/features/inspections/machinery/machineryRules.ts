import dayjs from 'dayjs'
import { dayHere } from '@/core/days'
import { fillIn, filledInDay } from '@/core/records/fillIn'
import { clock } from '@/ui/clock'
import type { Machinery } from './machinery'

const monthsIn: Record<string, number> = { YEARLY: 12, MONTHLY: 1 }

/** In months, if the machine's type prescribes one. */
export const prescribedCycle = ({ machineryType: type }: Machinery): number | undefined =>
  (type?.periodicCheckUnitSize ?? 0) * (monthsIn[type?.periodicCheckTimeUnit ?? ''] ?? 0) || undefined

/** As it follows from the cycle and the last check. */
export const nextCheckDate = ({ periodicCheckUnitSize: months, checkedAt }: Machinery): number | undefined =>
  months
    ? dayjs(dayHere(checkedAt ?? clock.now()))
        .add(months, 'month')
        .valueOf()
    : undefined

/** Moves the next check to where cycle and last check put it, unless it was typed in the machine as `edited`. */
export function followCheck(machine: Machinery, edited: Machinery): void {
  const toBeCheckedAt = nextCheckDate(machine)
  const before = filledInDay(machine.toBeCheckedAt, nextCheckDate(edited))
  if (toBeCheckedAt) fillIn(machine, { toBeCheckedAt }, { toBeCheckedAt: before })
}

/** Fills in what the form's fields are bound to. */
export function prepareMachinery(machine: Machinery): void {
  machine.machineryType = machine.machineryTypeRef
  if (machine.zoneRef && !machine.zoneRefs?.length) machine.zoneRefs = [machine.zoneRef]
}

/** The area fields write `departmentRef` and `zoneRefs`; nothing older may be stored beside them. */
export function tidyMachinery(machine: Machinery): void {
  delete machine.department
  machine.zoneRef = machine.zoneRefs?.[0]
}
