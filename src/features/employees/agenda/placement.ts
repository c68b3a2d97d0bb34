import dayjs from 'dayjs'
import { reactive } from 'vue'
import { openForm } from '@/ui/dialogs/dialogs'
import { clock } from '@/ui/clock'
import { t } from '@/ui/translate'
import { describe } from './describe'
import PlacementForm from './PlacementForm.vue'
import { isPlanned, type Placement, type Planned, type Schedulable } from './schedule'

/** What is typed of when something takes place. */
export interface PlacementEntry {
  dueDate?: number
  minutes?: number
}

const hour = 3_600_000

/** The first whole hour of a working day that is still to come, in the shown period if that is ahead. */
export function nextWorkingHour(firstHour: number, shownFrom: number): number {
  const next = dayjs(Math.max(clock.now() + hour, shownFrom)).startOf('hour')
  const isOver = next.hour() >= firstHour + 9
  let day = isOver ? next.add(1, 'day') : next
  while (day.day() % 6 === 0) day = day.add(1, 'day')
  const isLaterToday = day === next && next.hour() >= firstHour
  return isLaterToday ? next.valueOf() : day.hour(firstHour).valueOf()
}

/** The first such hour at which the people who do it have nothing else planned. */
export function freeHour(
  { assigneeRefs }: Schedulable,
  { duration, firstHour, shownFrom, planned }: PlacementSuggestion,
): number {
  const people = new Set(assigneeRefs?.map(({ _id }) => _id))
  const taken = planned
    .filter((one) => one.assigneeRefs?.some(({ _id }) => people.has(_id)))
    .map(({ dueDate, durationInMilliseconds = hour }) => ({ dueDate, end: dueDate + durationInMilliseconds }))
  for (let start = nextWorkingHour(firstHour, shownFrom); ;) {
    const inTheWay = taken.find(({ dueDate, end }) => dueDate < start + duration && end > start)
    if (!inTheWay) return start
    start = nextWorkingHour(firstHour, inTheWay.end + hour - 1)
  }
}

interface PlacementSuggestion {
  /** Suggested for what isn't planned yet. */
  duration: number
  firstHour: number
  /** The begin of what the calendar shows. */
  shownFrom: number
  /** What the calendar holds already. */
  planned: readonly Planned[]
}

interface PlacementOptions extends PlacementSuggestion {
  mayChange: boolean
  place(placement: Placement): Promise<boolean>
  unschedule(): Promise<boolean>
}

/** Asks when something takes place, for those who don't drag it; or only tells, without the right to change it. */
export async function openPlacement(item: Schedulable, options: PlacementOptions): Promise<void> {
  const { duration, mayChange, place, unschedule } = options
  const planned = isPlanned(item)
  const entry = reactive<PlacementEntry>({
    dueDate: planned ? item.dueDate : freeHour(item, options),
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
