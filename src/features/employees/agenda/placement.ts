import dayjs from 'dayjs'
import { reactive } from 'vue'
import { openForm } from '@/ui/dialogs/dialogs'
import { clock } from '@/ui/clock'
import { t } from '@/ui/translate'
import { describe } from './describe'
import PlacementForm from './PlacementForm.vue'
import { isPlanned, type Placement, type Schedulable } from './schedule'

/** What is typed of when something takes place. */
export interface PlacementEntry {
  dueDate?: number
  minutes?: number
}

/** The first whole hour of a working day that is still to come, in the shown period if that is ahead. */
export function nextWorkingHour(firstHour: number, shownFrom: number): number {
  const next = dayjs(Math.max(clock.now() + 3_600_000, shownFrom)).startOf('hour')
  const isOver = next.hour() >= firstHour + 9
  let day = isOver ? next.add(1, 'day') : next
  while (day.day() % 6 === 0) day = day.add(1, 'day')
  const isLaterToday = day === next && next.hour() >= firstHour
  return isLaterToday ? next.valueOf() : day.hour(firstHour).valueOf()
}

interface PlacementOptions {
  /** Suggested for what isn't planned yet. */
  duration: number
  firstHour: number
  /** The begin of what the calendar shows. */
  shownFrom: number
  mayChange: boolean
  place(placement: Placement): Promise<boolean>
  unschedule(): Promise<boolean>
}

/** Asks when something takes place, for those who don't drag it; or only tells, without the right to change it. */
export async function openPlacement(item: Schedulable, options: PlacementOptions): Promise<void> {
  const { duration, firstHour, shownFrom, mayChange, place, unschedule } = options
  const planned = isPlanned(item)
  const entry = reactive<PlacementEntry>({
    dueDate: planned ? item.dueDate : nextWorkingHour(firstHour, shownFrom),
    minutes: Math.round((planned ? (item.durationInMilliseconds ?? duration) : duration) / 60_000),
  })
  await openForm({
    title: describe(item).title,
    body: PlacementForm,
    props: { item, entry, mayChange },
    saveLabel: t(mayChange ? 'ACTIONS.SAVE' : 'ACTIONS.CLOSE'),
    onSave: () =>
      !mayChange || place({ dueDate: entry.dueDate!, durationInMilliseconds: entry.minutes! * 60_000 }),
    ...(planned && mayChange && { aside: { label: t('AGENDA.UNSCHEDULE'), act: unschedule } }),
  })
}
