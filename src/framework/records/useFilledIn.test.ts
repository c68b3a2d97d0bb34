import { effectScope, reactive } from 'vue'
import { expect, test } from 'vitest'
import type { TulanRecord } from '@/core/records/types'
import { useFilledIn } from './useFilledIn'

interface Plan extends TulanRecord {
  next?: number
}

test('a date follows each proposal until another one is typed, and again from the next edit on', () => {
  const record: Plan = { next: 1 }
  const screen = reactive({ record, beingEdited: true })
  const propose = effectScope().run(() => useFilledIn<Plan>(screen))!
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
