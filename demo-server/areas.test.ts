// @vitest-environment node
import { expect, test } from 'vitest'
import { type Area, orderedSeeds } from './areas.ts'
import { useServer } from './testing/testServer.ts'

const server = useServer()
const area = (name: string, ...after: string[]): Area => ({ seeds: { [name]: { after, fill() {} } } })

test('seeds run by name, each after those that it needs, in whatever order they were found', () => {
  // Going by name, `chemicals` comes first, then `drills` pulls `plans` in ahead of itself, and
  // `tasks` ends the list; `plans` is skipped when its own turn comes.
  const found = [area('drills', 'plans'), area('plans'), area('chemicals'), area('tasks')]
  for (const all of [found, found.toReversed()])
    expect([...orderedSeeds(all).keys()]).toEqual(['chemicals', 'plans', 'drills', 'tasks'])
})

test.each([
  [[area('a'), area('a')], 'Two areas have the seed "a"'],
  [[area('a', 'b')], '"b", which no area has'],
  [[area('a', 'b'), area('b', 'a')], 'wait for each other'],
])('a mistake among the seeds stops the server: %#', (all, message) => {
  expect(() => orderedSeeds(all)).toThrow(message)
})

test("a new record gets its area's defaults for what it doesn't bring", async () => {
  const admin = await server.signIn('admin')
  // Sends two records at once: the empty one shows the default, the other that a sent value beats
  // it.
  const { data } = await admin.post('tulan/command-request', [{}, { approvalState: 'APPROVED' }])
  expect(data).toMatchObject([{ approvalState: 'PENDING' }, { approvalState: 'APPROVED' }])
})

test('a reset takes back what was made, changed and deleted, also on the disk', async () => {
  const { store, control } = server.get()
  // Needs at least two sample zones, as one is renamed and the other removed.
  const before = store.all('zone')
  store.put('zone', { _id: 'new' })
  // Puts a changed copy: writing into `before[0]` would alter the very list that the result is
  // compared with.
  store.put('zone', { ...before[0]!, name: 'Changed' })
  store.remove('zone', before[1]!._id)
  await control!.reset(true)
  expect(store.all('zone')).toEqual(before)
  store.refresh()
  expect(store.all('zone')).toEqual(before)
})
