/*
 * Tests the grouping of dated items by day and the two components that show them. The grouping is
 * called directly with a fixed current time; the components are mounted with the same kind of
 * items and judged by their buttons, their callbacks and the dialogs they open.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { openDialogs } from '@/ui/dialogs/dialogs'
import { useRealTexts } from '@/ui/testTexts'
import { vuetify } from '@/ui/theme/vuetify'
import CustomTimeline from './CustomTimeline.vue'
import { daysOf, type Scheduled } from './scheduled'
import ScheduledTimeline from './ScheduledTimeline.vue'

enableAutoUnmount(afterEach)
beforeEach(() => useRealTexts('en'))

/**
 * Months count from 0, so 2 is March. The time is local, as are the day borders in daysOf.
 */
const at = (day: number, hour = 9) => new Date(2026, 2, day, hour).getTime()
const item = (title: string, dueDate: number): Scheduled => ({ _id: title, title, name: title, dueDate })
/**
 * Deliberately out of order, with two items on the 9th, so that both sorting and grouping show.
 */
const items = [item('late', at(9, 16)), item('next', at(11)), item('early', at(9, 8))]

// On the 10th, which has no items, the 9th stays marked. At 1 o'clock on the 11th that day is
// marked already, though its item is due at 9, because the start of the day is compared.
test.each([
  [at(8), [false, false]],
  [at(10), [true, false]],
  [at(11, 1), [false, true]],
])('items are grouped by day, and the last day that has begun is marked (%#)', (now, marked) => {
  const days = daysOf(items, now)
  expect(days.map((day) => day.items.map(({ title }) => title))).toEqual([['early', 'late'], ['next']])
  expect(days.map(({ isCurrent }) => isCurrent)).toEqual(marked)
})

test('the line loads a month by default, and again only for another range', async () => {
  const changeDataInterval = vi.fn()
  const dateRange = reactive<{ begin?: Date; end?: Date }>({})
  const line = mount(ScheduledTimeline, { props: { scheduleds: items, dateRange, changeDataInterval } })
  expect(line.findAll('button').map((button) => button.text())).toEqual(['early', 'late', 'next'])
  // A precision of -1 allows a difference of less than 5 days from 30, so a calendar month of any
  // length passes.
  expect((+dateRange.end! - +dateRange.begin!) / 86_400_000).toBeCloseTo(30, -1)

  dateRange.end = new Date(at(20))
  await flushPromises()
  const other = { begin: new Date(at(1)), end: new Date(at(2)) }
  await line.setProps({ dateRange: other })
  // Counts the calls over the whole test: the mount, the end moved in place and the new range
  // object together make two.
  expect(changeDataInterval).toHaveBeenCalledTimes(2)
  expect(changeDataInterval).toHaveBeenLastCalledWith(other.begin, other.end, 10, 1, false)
})

test('an appointment is cancelled only after the question, and without being opened', async () => {
  const [click, unschedule] = [vi.fn(), vi.fn(() => false)]
  const _class = 'com.halvestor.tulan.model.health.Appointment'
  // Both items fall on one day, but only the first can be unscheduled, hence the single button
  // expected below.
  const scheduleds = [{ ...item('visit', at(9)), _class, click, unschedule }, item('other', at(9))]
  const days = mount(CustomTimeline, {
    props: { scheduleds },
    global: { plugins: [vuetify], mocks: { $t: String } },
  })
  expect(days.findAll('.v-btn')).toHaveLength(1)
  // The first round dismisses the question and the second confirms it, so one call of unschedule
  // in total shows that the dismissal did nothing.
  for (const answer of [undefined, true]) {
    await days.get('.v-btn').trigger('click')
    await vi.waitUntil(() => openDialogs.length)
    openDialogs[0]!.close(answer)
    await flushPromises()
  }
  // No click has arrived, so pressing the button inside the item does not open the item as well.
  expect([unschedule.mock.calls.length, click.mock.calls.length]).toEqual([1, 0])
  await days.get('.custom-timeline__item').trigger('click')
  expect(click).toHaveBeenCalledWith(scheduleds[0])
})
