import { effectScope, reactive } from 'vue'
import { expect, test } from 'vitest'
import { useFilledIn } from './useFilledIn'

test('a date follows each proposal until another one is typed, and again from the next edit on', () => {
  const screen = reactive({ record: { _id: 'plan', next: 1 }, beingEdited: true })
  const propose = effectScope().run(() => useFilledIn(screen))!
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
