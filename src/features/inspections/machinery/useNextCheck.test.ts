/*
 * Tests how a machine's next check date follows its type, cycle and last check, and when a value
 * the user typed has to stay. Time is faked and the server answers only when a test calls an entry
 * of `answers`, so each test decides what happens between a request and its answer. `edit` sets up
 * a machine under `useNextCheck`; the last groups cover `followCheck` on merged records and
 * answers that arrive too late or are of no use.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { testServer } from '@/core/http/testServer'
import type { Machinery } from './machinery'
import { followCheck } from './machineryRules'
import { useNextCheck } from './useNextCheck'

/**
 * Without a zone in the text, this is midnight in the local zone, as the date rules expect.
 */
const day = (text: string) => new Date(`${text}T00:00`).getTime()
const typeOf = (periodicCheckTimeUnit: string, periodicCheckUnitSize?: number) => ({
  _id: '1',
  name: 'Crane',
  periodicCheckTimeUnit,
  periodicCheckUnitSize,
})

/** One function a request; the test says when and how it is answered. */
const answers: ((body: unknown, status?: number) => void)[] = []
const server = testServer(
  () => new Promise((resolve) => answers.push((body, status) => resolve({ body, status }))),
)
/**
 * The default is exactly the pause before a request, so one call is enough to have it sent.
 */
const pass = (time = 100) => vi.advanceTimersByTimeAsync(time)

/**
 * Three months after the stored last check, so this date counts as filled in and not as typed.
 */
const planned = day('2024-06-15')
const stored: Machinery = {
  checkedAt: day('2024-03-15'),
  periodicCheckUnitSize: 3,
  toBeCheckedAt: planned,
}

/** A machine whose next check follows from the last one, and what is changed in its form. */
function edit(fields: Machinery = {}, from = stored) {
  // A copy, as the tests change the machine and `stored` is shared.
  const machine = { ...from }
  // The composable notes here which values were filled in, so it must run before `fields` are
  // applied. Otherwise the changes would count as the starting point. The scope gives its
  // `onScopeDispose` something to attach to.
  const nextCheck = effectScope().run(() => useNextCheck(machine))!
  return { machine: Object.assign(machine, fields), nextCheck }
}

beforeEach(() => {
  // Only these timers are faked; promises and other timers run as usual. The 31st shows what
  // happens when the next month is shorter.
  vi.useFakeTimers({ now: day('2025-01-31'), toFake: ['Date', 'setTimeout', 'clearTimeout'] })
  // Both arrays are emptied in place, so `answers[0]` belongs to the first request of the current
  // test.
  answers.length = server.seen.length = 0
})
afterEach(() => void vi.useRealTimers())

// 31 August plus six months becomes 28 February, the last day of that month. Without a last check,
// counting starts today. A missing size or an unsupported unit prescribes no cycle and leaves both
// fields unset.
test.each([
  ['YEARLY', 2, day('2024-03-15'), 24, day('2026-03-15')],
  ['MONTHLY', 6, day('2024-08-31'), 6, day('2025-02-28')],
  ['MONTHLY', 1, null, 1, day('2025-02-28')],
  // Typed in Baku.
  ['MONTHLY', 1, Date.parse('2024-03-01T00:00+04:00'), 1, day('2024-04-01')],
  ['YEARLY', undefined, day('2024-03-15'), undefined, undefined],
  ['WEEKLY', 2, day('2024-03-15'), undefined, undefined],
])('a type with %s %s sets cycle and date without a request', async (unit, size, checkedAt, months, date) => {
  const { machine, nextCheck } = edit({ checkedAt }, {})
  nextCheck.selectMachineryType(typeOf(unit, size))
  await pass()
  expect([machine.periodicCheckUnitSize, machine.toBeCheckedAt]).toEqual([months, date])
  // The pause has passed by now, so a request would have been seen.
  expect(server.seen).toEqual([])
})

// The stored cycle of 3 has no type behind it, so it counts as typed. In the second row it equals
// the type's cycle and therefore moves on to 24, while the date stays at 5.
test.each([
  ['a stored cycle and date', {}, {}, [3, planned]],
  ['a typed date', {}, { machineryType: typeOf('MONTHLY', 3), toBeCheckedAt: 5 }, [24, 5]],
  ['a typed cycle', { periodicCheckUnitSize: 18 }, {}, [18, day('2025-09-15')]],
])('%s outlasts another type, chosen twice', async (_name, typed, own, expected) => {
  const { machine, nextCheck } = edit({}, { ...stored, ...own })
  if (Object.keys(typed).length) {
    Object.assign(machine, typed)
    nextCheck.getNextMachineryCheckDate()
    await pass()
    answers[0]!(day('2025-09-15'))
    await nextCheck.settled()
  }
  nextCheck.selectMachineryType(typeOf('YEARLY', 1))
  // The second choice shows that a kept value isn't taken for a filled-in one after the first.
  nextCheck.selectMachineryType(typeOf('YEARLY', 2))
  expect([machine.periodicCheckUnitSize, machine.toBeCheckedAt]).toEqual(expected)
})

test("a new last check asks with the type's cycle, and the answer decides", async () => {
  const { machine, nextCheck } = edit({ checkedAt: stored.checkedAt, machineryType: typeOf('YEARLY', 2) }, {})
  nextCheck.lastCheckChanged()
  // The date is worked out locally at once, 24 months on; the server's answer replaces it later.
  expect(machine.toBeCheckedAt).toBe(day('2026-03-15'))
  await pass()
  expect(server.seen).toMatchObject([
    { path: 'tulan/machinery/getNextMachineryCheckDate/24', body: day('2024-03-15') },
  ])
  answers[0]!(77)
  await nextCheck.settled()
  expect(machine.toBeCheckedAt).toBe(77)
})

// Filled-in dates are recognised by day, so an hour's difference doesn't make this one look typed.
test('a date that was stored as another hour of its day follows the last check', async () => {
  const { machine, nextCheck } = edit(
    { checkedAt: day('2024-04-15') },
    { ...stored, toBeCheckedAt: planned + 3_600_000 },
  )
  nextCheck.lastCheckChanged()
  await pass()
  answers[0]!(day('2024-07-15'))
  await nextCheck.settled()
  expect(machine.toBeCheckedAt).toBe(day('2024-07-15'))
})

test.each([{ checkedAt: null }, { periodicCheckUnitSize: null }, { periodicCheckUnitSize: 1.5 }])(
  'nothing is asked with %o',
  async (fields) => {
    edit(fields).nextCheck.getNextMachineryCheckDate()
    await pass()
    expect(server.seen).toEqual([])
  },
)

// The edited copy implies 15 January, three months after 15 October. A date equal to that moves to
// six months after the merged check, 15 July; 1 February differs and stays.
test.each([
  ['follows a cycle and a check from two people', day('2025-01-15'), day('2025-07-15')],
  ['that was typed stays', day('2025-02-01'), day('2025-02-01')],
])('a next check that %s', (_name, toBeCheckedAt, expected) => {
  const edited = { checkedAt: day('2024-10-15'), periodicCheckUnitSize: 3, toBeCheckedAt }
  const merged = { ...edited, checkedAt: day('2025-01-15'), periodicCheckUnitSize: 6 }
  followCheck(merged, edited)
  expect(merged.toBeCheckedAt).toBe(expected)
})

type NextCheck = ReturnType<typeof useNextCheck>
test.each<[string, (nextCheck: NextCheck) => void, unknown, number]>([
  ['after a newer request', (next) => next.getNextMachineryCheckDate(), 77, 200],
  ['after a typed date', (next) => next.dropRequest(), 77, 200],
  ['that is empty', () => {}, null, 200],
  ['that is a failure', () => {}, {}, 500],
])('an answer %s changes nothing', async (_name, meanwhile, body, status) => {
  const { machine, nextCheck } = edit({ periodicCheckUnitSize: 18 })
  nextCheck.getNextMachineryCheckDate()
  // Taken before `meanwhile` runs, since a newer request or `dropRequest` replaces the promise
  // that `settled` hands out.
  const first = nextCheck.settled()
  await pass()
  meanwhile(nextCheck)
  answers[0]!(body, status)
  await first
  expect(machine.toBeCheckedAt).toBe(planned)
})
