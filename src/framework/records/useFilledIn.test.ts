import { flushPromises } from '@vue/test-utils'
import { effectScope, reactive } from 'vue'
import { expect, test } from 'vitest'
import type { TulanRecord } from '@/core/records/types'
import type { NeededRead } from './lifeCycle/neededReads'
import { useFilledIn } from './useFilledIn'

interface Plan extends TulanRecord {
  next?: number
}

function begin(record: Plan) {
  const needed: NeededRead[] = []
  const screen = reactive({
    record,
    beingEdited: true,
    needs: (read: NeededRead) => void needed.push(read),
  })
  const propose = effectScope().run(() => useFilledIn<Plan>(screen))!
  return { screen, propose, isAwaited: () => needed.some(({ isLoading }) => isLoading) }
}

test('a date follows each proposal until another one is typed, and again from the next edit on', () => {
  const { screen, propose } = begin({ next: 1 })
  for (const next of [2, 3]) {
    propose({ next })
    expect(screen.record.next).toBe(next)
  }
  screen.record.next = 10
  propose({ next: 4 })
  expect(screen.record.next).toBe(10)

  screen.beingEdited = false
  propose({ next: 5 })
  expect(screen.record.next).toBe(10)
  screen.beingEdited = true
  propose({ next: 6 })
  expect(screen.record.next).toBe(6)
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
  propose(read)
  propose(read)
  expect(await answer(0, 20)).toEqual([1, true])
  expect(await answer(1, 30)).toEqual([30, false])

  propose(() => Promise.reject(Object.assign(new Error('No answer'), { _ignorable: true })))
  await flushPromises()
  expect(isAwaited()).toBe(false)

  propose(read)
  screen.beingEdited = false
  expect(await answer(2, 40)).toEqual([30, false])
})
