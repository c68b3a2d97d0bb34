import dayjs from 'dayjs'
import { computed, reactive, ref, shallowReactive, shallowRef, watch } from 'vue'
import { offline } from '@/core/http/hooks'
import { page } from '@/core/page'
import { useRead } from '@/core/read/useRead'
import type { EntityQuery } from '@/core/records/types'
import { NotSaved } from '@/framework/records/entityDetail'
import { attempt } from '@/ui/attempt'
import { clock } from '@/ui/clock'
import {
  type AgendaSettings,
  changeRightOf,
  isPlanned,
  type Period,
  type Placement,
  type Schedulable,
  type ScheduleKind,
  scheduleService,
  schedulesWanted,
} from './schedule'

export type AgendaUnit = 'week' | 'day'

/** How long a finger rests on something before it is dragged instead of the page. */
export const longPressDelay = 350

/** A day, or a week from Monday on in every language. */
export function periodAround(date: number, unit: AgendaUnit): Period {
  const day = dayjs(date).startOf('day')
  const begin = unit === 'week' ? day.subtract((day.day() + 6) % 7, 'day') : day
  return { begin: begin.valueOf(), end: begin.add(1, unit).valueOf() }
}

const readableKinds = (): ScheduleKind[] => {
  const user = page.user!
  return [
    ...(user.isModuleEnabled('VISIT') ? (['VISIT'] as const) : []),
    ...(user.isModuleEnabled('APPOINTMENT') && user.hasPermission('APPOINTMENT_LIST')
      ? (['APPOINTMENT'] as const)
      : []),
  ]
}

/** The work of the shown week or day, and what can be done with it. */
export function useAgenda(
  settings: () => AgendaSettings,
  baseQuery: () => EntityQuery,
  unit: AgendaUnit,
  onChange: () => void,
) {
  const shownUnit = ref(unit)
  const date = ref(clock.now())
  const period = computed(() => periodAround(date.value, shownUnit.value))

  const read = useRead(
    () => schedulesWanted(settings(), baseQuery(), period.value, readableKinds()),
    scheduleService.read,
  )
  watch(
    () => settings().context?.refresh,
    () => void read.reload(),
  )

  /** The last answer stays while the next one is on its way. */
  const items = shallowRef<readonly Schedulable[]>()
  watch([() => read.data, () => read.hasFailed], ([data, hasFailed]) => {
    if (data || hasFailed) items.value = data
  })

  /** Shows a change once it is stored; false when it is not. */
  async function store(change: () => Promise<Schedulable | null>): Promise<boolean> {
    let saved: Schedulable | null | undefined
    await attempt(async () => {
      saved = await change().catch((failure: unknown) => {
        // Somebody else's plan stays, and is shown.
        if (failure instanceof NotSaved) void read.reload()
        throw failure
      })
    })
    if (saved === undefined) return false
    const _id = saved?._id
    if (saved) items.value = [...(items.value ?? []).filter((one) => one._id !== _id), saved]
    // An empty answer doesn't tell what is stored, and a read that was on its way may not know of it.
    if (!saved || read.isLoading) await read.reload()
    onChange()
    return true
  }

  const place = (item: Schedulable, placement: Placement) =>
    store(() => scheduleService.place(item, placement))

  /** What was dropped onto the calendar is shown there while it is being stored. */
  const dropped = shallowReactive(new Map<string, Placement>())
  const shown = computed(() => (items.value ?? []).map((item) => ({ ...item, ...dropped.get(item._id!) })))
  async function drop(item: Schedulable, placement: Placement): Promise<void> {
    const id = item._id!
    dropped.set(id, placement)
    await place(item, placement)
    // It may have been dropped elsewhere since.
    if (dropped.get(id) === placement) dropped.delete(id)
  }

  return reactive({
    read,
    period,
    date,
    unit: shownUnit,
    /** Turns to the day or week of a time, unless it is in sight. */
    show(time: number): void {
      const { begin, end } = period.value
      if (time < begin || time >= end) date.value = time
    },
    /** Not while it is first read, nor after that failed. */
    isKnown: computed(() => !!items.value),
    planned: computed(() => shown.value.filter(isPlanned)),
    waiting: computed(() => shown.value.filter((item) => !isPlanned(item))),
    mayChange: (item: Schedulable): boolean =>
      !offline.isOffline() && page.user!.hasPermission(changeRightOf(item)),
    place,
    drop,
    unschedule: (item: Schedulable) => store(() => scheduleService.unschedule(item)),
  })
}
