/*
 * Runs `useFilledIn` on a hand-made screen and checks when a proposed value may replace the one in
 * the record. `begin` collects what the screen is asked to wait for, so `isAwaited` tells whether
 * a save would be held back. The first two tests derive `next` from `from`; the last one decides
 * itself when each answer arrives.
 */
import { flushPromises } from '@vue/test-utils'
import { effectScope, reactive } from 'vue'
import { expect, test } from 'vitest'
import type { TulanRecord } from '@/core/records/types'
import type { NeededRead } from './lifeCycle/neededReads'
import { useFilledIn } from './useFilledIn'

interface Plan extends TulanRecord {
  from?: number
  next?: number
}

const day = 86_400_000

function begin(record: Plan) {
  const needed: NeededRead[] = []
  // `stored` is a copy, so a later change of `from` doesn't alter what would be proposed for the
  // stored record.
  const screen = reactive({
    record,
    stored: { ...record },
    isNew: !record._id,
    beingEdited: true,
    needs: (read: NeededRead) => void needed.push(read),
  })
  const propose = effectScope().run(() => useFilledIn<Plan>(screen))!
  async function startAt(from: number) {
    screen.record.from = from
    await propose((plan) => ({ next: plan.from! + 5 * day }))
    return screen.record.next
  }
  return { screen, propose, startAt, isAwaited: () => needed.some(({ isLoading }) => isLoading) }
}

test('a date follows each proposal until another one is typed', async () => {
  const { screen, startAt } = begin({ next: 1 })
  expect([await startAt(10 * day), await startAt(20 * day)]).toEqual([15 * day, 25 * day])
  screen.record.next = 26 * day
  expect(await startAt(30 * day)).toBe(26 * day)
  screen.beingEdited = false
  expect(await startAt(40 * day)).toBe(26 * day)
})

// From day 10 the proposal is day 15. A stored 15 therefore goes on following, to 25 and 35, while
// 11 counts as typed and stays.
test.each([
  ['was proposed', 15, [25, 35]],
  ['somebody has chosen', 11, [11, 11]],
])('a stored date that %s', async (_case, next, expected) => {
  const { startAt } = begin({ _id: 'p1', from: 10 * day, next: next * day })
  expect([await startAt(20 * day), await startAt(30 * day)]).toEqual(expected.map((one) => one * day))
})

test('a save waits for the newest proposal that is read, and for none that failed or was given up', async () => {
  const { screen, propose, isAwaited } = begin({ next: 1 })
  const answers: ((plan: Plan) => void)[] = []
  const read = () => new Promise<Plan>((resolve) => answers.push(resolve))
  async function answer(call: number, next: number): Promise<unknown> {
    answers[call]!({ next })
    await flushPromises()
    return [screen.record.next, isAwaited()]
  }
  void propose(read)
  void propose(read)
  expect(await answer(0, 20)).toEqual([1, true])
  expect(await answer(1, 30)).toEqual([30, false])

  void propose(() => Promise.reject(Object.assign(new Error('No answer'), { _ignorable: true })))
  await flushPromises()
  expect(isAwaited()).toBe(false)

  void propose(read)
  // The end of editing is watched synchronously, so the wait is over without a flush, and the late
  // 40 is dropped.
  screen.beingEdited = false
  expect(isAwaited()).toBe(false)
  expect(await answer(2, 40)).toEqual([30, false])
})
