/*
 * Checks how the planning table judges due dates and groups rows, with the clock fixed at noon on
 * 10 March 2026.
 */
import { expect, test } from 'vitest'
import { clock } from '@/ui/clock'
import { type ItemGroups, planningTableService as service } from './planningTableService'

const hour = 3_600_000
const day = 24 * hour
// Has to precede the tables below, which call the clock while the tests are being collected.
clock.now = () => new Date(2026, 2, 10, 12).getTime()

// Two hours ago is still planned, because without `hasTime` an item has its whole day.
test.each([
  [{ dueDate: '09/03/2026' }, 'Late', 'danger'],
  [{ dueDate: '09/03/2026', completed: true }, 'Completed', 'success'],
  [{ dueDate: '10/03/2026' }, 'Planned', 'warning'],
  [{ dueDate: '03/11/2026' }, 'Planned', 'warning'],
  [{ dueDate: String(clock.now() - day) }, 'Late', 'danger'],
  [{ dueDate: clock.now() - 2 * hour }, 'Planned', 'warning'],
  [{}, 'Planned', 'warning'],
])('%j is %s', (item, state, colour) => {
  expect(service.getCompletionState(item)).toBe(state)
  expect(service.getCssClassFromCompletionState(item, { present: true })).toBe(colour)
  expect(service.getCssClassFromCompletionState(item, {})).toBe('')
})

// Twelve hours before noon is midnight, the start of the day, which counts as a date without a
// time.
test.each([
  [clock.now() - hour, 'Late'],
  [clock.now() + hour, 'Planned'],
  [clock.now() - 12 * hour, 'Planned'],
])('what is due at a moment is late after it, unless only its day is known', (dueDate, state) => {
  expect(service.getCompletionState({ dueDate }, true)).toBe(state)
})

test('the first row of a group spans all of them', () => {
  const itemOf = (name?: string) => ({ dummy: name === undefined ? undefined : { name } })
  // `constructor` is inherited by every plain object; it must not pass for a group, hence the span
  // of 0.
  const [one, two, nameless, odd] = [itemOf('a'), itemOf('a'), itemOf(), itemOf('constructor')]
  const groups: ItemGroups<typeof one> = { a: [one, two] }
  expect(service.isItemFirstOfGroup(one, groups, 'dummy', 'name')).toBe(true)
  expect(service.isItemFirstOfGroup(two, groups, 'dummy', 'name')).toBe(false)
  expect(service.getGroupRowSpan(two, groups, 'dummy', 'name')).toBe(2)
  expect(service.getGroupRowSpan(odd, groups, 'dummy', 'name')).toBe(0)
  // This call also adds the missing group under the empty name, which is why the merged rows below
  // include `nameless`.
  expect(service.isItemFirstOfGroup(nameless, groups, 'dummy', 'name')).toBe(true)
  expect(service.getMergedItems(groups)).toEqual([one, two, nameless])
})
