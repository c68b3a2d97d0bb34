import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope, reactive } from 'vue'
import { page, type SessionUserLike } from '@/core/page'
import type { Drill } from './drill'
import { useDrillCopy } from './drillCopy'

const signIn = (_id: string) => (page.user = { _id } as SessionUserLike)
const [a, b] = [
  { _id: 'a', type: 'COMPANY' },
  { _id: 'b', type: 'COMPANY' },
]

/** Opens the form, does something in it and leaves; answers with what the form was filled with. */
function visit(
  drill: Drill,
  work: (drill: Drill, forget: () => void) => void = () => {},
  beingEdited = true,
) {
  const scope = effectScope()
  const record = reactive(structuredClone(drill)) as Drill
  const onRestored = vi.fn()
  const forget = scope.run(() => useDrillCopy({ record, beingEdited }, onRestored))!
  const filled = JSON.parse(JSON.stringify(record)) as Drill
  work(record, forget)
  scope.stop()
  return { filled, isRestored: onRestored.mock.calls.length > 0 }
}

beforeEach(() => {
  sessionStorage.clear()
  signIn('ayse')
})

test('only what was changed comes back, to the same drill and user', () => {
  const drill = { _id: 'd1', name: 'Fire', location: 'Yard', companyRefs: [a] }
  visit(drill, (one) => (one.name = 'Flood'))
  expect(visit({ ...drill, _id: 'd2' }).isRestored).toBe(false)
  expect(visit({ companyRefs: [a] }).isRestored).toBe(false)
  expect(visit(drill, undefined, false).isRestored).toBe(false)
  signIn('can')
  expect(visit(drill).isRestored).toBe(false)
  signIn('ayse')
  expect(visit({ ...drill, location: 'Hall' }).filled).toMatchObject({ name: 'Flood', location: 'Hall' })
})

test("a new drill's own company stays the first", () => {
  const drill = { companyRefs: [a] }
  visit(drill, (one) => (one.companyRefs = [b, a]))
  expect(visit({ companyRefs: [b] }).isRestored).toBe(false)
  expect(visit(drill).filled.companyRefs).toEqual([a, b])
})

test('nothing is kept of an untouched form, or of one that was saved or given up', () => {
  visit({ companyRefs: [a] })
  visit({ companyRefs: [a] }, (one, forget) => {
    one.name = 'Fire'
    forget()
  })
  expect(sessionStorage).toHaveLength(0)
})

test('saving a drill forgets what was kept of it, and of no other', () => {
  const [one, other] = [{ _id: 'd1' }, { _id: 'd2' }]
  visit(one, (drill) => (drill.name = 'Fire'))
  visit(other, (_, forget) => forget(), false)
  expect(sessionStorage).toHaveLength(1)
  visit(one, (_, forget) => forget(), false)
  expect(sessionStorage).toHaveLength(0)
})
