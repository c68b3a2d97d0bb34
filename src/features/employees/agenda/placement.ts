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

/** The first whole hour of a working day that is still to come. */
function nextWorkingHour(firstHour: number): number {
  const next = dayjs(clock.now()).add(1, 'hour').startOf('hour')
  if (next.hour() >= firstHour && next.hour() < firstHour + 9) return next.valueOf()
  const day = next.hour() < firstHour ? next : next.add(1, 'day')
  return day.hour(firstHour).valueOf()
}

interface PlacementOptions {
  /** Suggested for what isn't planned yet. */
  duration: number
  firstHour: number
  mayChange: boolean
  place(placement: Placement): Promise<boolean>
  unschedule(): Promise<boolean>
}

/** Asks when something takes place, for those who don't drag it; or only tells, without the right to change it. */
export async function openPlacement(item: Schedulable, options: PlacementOptions): Promise<void> {
  const { duration, firstHour, mayChange, place, unschedule } = options
  const planned = isPlanned(item)
  const entry = reactive<PlacementEntry>({
    dueDate: planned ? item.dueDate : nextWorkingHour(firstHour),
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
