import { onScopeDispose } from 'vue'
import { fillIn, filledInDay } from '@/core/records/fillIn'
import { otherwise, post } from '@/core/records/requests'
import { clock } from '@/ui/clock'
import type { Machinery, MachineryType } from './machinery'
import { nextCheckDate, prescribedCycle } from './machineryRules'

/** Between a change and its request. */
const pause = 100

/**
 * Keeps the next check date of an edited machine in step with its type, its cycle and its last check, until the
 * user types another one.
 *
 * @example
 * const nextCheck = useNextCheck(record)
 * // <html-form-element v-model="record.checkedAt" kind="date" @change="nextCheck.lastCheckChanged" />
 */
export function useNextCheck(machine: Machinery) {
  let newest = 0
  let running: Promise<void> | undefined

  const asPrescribed = () => ({
    periodicCheckUnitSize: prescribedCycle(machine),
    toBeCheckedAt: filledInDay(machine.toBeCheckedAt, nextCheckDate(machine)),
  })
  let filledIn = asPrescribed()
  function fill(field: keyof typeof filledIn, value: number | undefined): void {
    fillIn(machine, { [field]: value }, { [field]: filledIn[field] })
    filledIn[field] = value
  }
  function followType(): void {
    const cycle = prescribedCycle(machine)
    if (!cycle) return
    dropRequest()
    fill('periodicCheckUnitSize', cycle)
    fill('toBeCheckedAt', nextCheckDate(machine))
  }

  function dropRequest(): void {
    newest++
    running = undefined
  }
  onScopeDispose(dropRequest)

  async function request(call: number): Promise<void> {
    await clock.wait(pause)
    const { periodicCheckUnitSize: months, checkedAt } = machine
    if (call !== newest || !months || months < 1 || !Number.isInteger(months) || !checkedAt) return
    const path = ['machinery/getNextMachineryCheckDate', String(months)] as const
    const date = await post<number | null>(path, { data: checkedAt }).catch(otherwise(null))
    if (date && call === newest) fill('toBeCheckedAt', date)
  }

  function getNextMachineryCheckDate(): void {
    running = request(++newest)
  }

  return {
    /** Before an edit. */
    begin: () => void (filledIn = asPrescribed()),
    getNextMachineryCheckDate,
    selectMachineryType(type: MachineryType | null | undefined): void {
      machine.machineryType = machine.machineryTypeRef = type
      followType()
    },
    lastCheckChanged(): void {
      followType()
      getNextMachineryCheckDate()
    },
    /** An answer that is still on its way no longer counts. */
    dropRequest,
    /** Resolves when no answer that counts is on its way. */
    settled: async (): Promise<void> => running,
  }
}
