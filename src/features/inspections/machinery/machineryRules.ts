import dayjs from 'dayjs'
import { dayHere } from '@/core/days'
import { clock } from '@/ui/clock'
import type { Machinery } from './machinery'

const monthsIn: Record<string, number> = { YEARLY: 12, MONTHLY: 1 }

/** The cycle and the next check date that the machine's type prescribes, if it does. */
export function prescribedCheck({ machineryType: type, checkedAt }: Machinery) {
  const months = (type?.periodicCheckUnitSize ?? 0) * (monthsIn[type?.periodicCheckTimeUnit ?? ''] ?? 0)
  if (!months) return undefined
  const next = dayjs(dayHere(checkedAt ?? clock.now())).add(months, 'month')
  return { periodicCheckUnitSize: months, toBeCheckedAt: next.valueOf() }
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
